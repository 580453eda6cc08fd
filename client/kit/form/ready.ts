import { applyChange, isRecord, valueAt } from '../../../contract/change.ts'
import { checkChange, checkRecord, checkSlips, firstOf, lacking, type Problem } from '../../../contract/check.ts'
import { plainText } from '../../../contract/markup.ts'
import { merged } from '../../../contract/merged.ts'
import { type Draft, join } from './draft.ts'
import type { Values } from './entered.ts'
import type { Shown } from './shown.ts'

/** What of a form is to be saved, and what is wrong with it. */

/**
 * Adds to the values what nobody enters: who wrote them, where they belong, what follows from them. What doesn't follow from
 * them is given as it was drawn, since the page may be about something else once a file has arrived.
 */
export type Stamp = Values | ((values: Values, stored: Values) => Values)

/** What the form asks for beyond what the schema does. A stored record's old gaps don't count. */
export function lackingIn(draft: Draft, isUpdate: boolean) {
  const entered = draft.entered.peek()
  const asked = draft.shown.filter(each => draft.shows(each) && (!isUpdate || each.key in entered))
  return lacking(
    asked.map(({ key, look: { label, missing } }) => [key, { label, missing }]),
    draft.record.peek(),
  )
}

/** What the schema finds wrong with the fields that show. */
export function faultsIn(draft: Draft, isUpdate: boolean) {
  const isShown = (path: string) => draft.shown.some(({ key }) => `${path}.`.startsWith(`${key}.`))
  return (ready(draft, isUpdate).problems ?? []).filter(({ path }) => isShown(path))
}

/** What is wrong, in one sentence that calls the fields what the form calls them. */
export function inOneSentence({ shown }: Draft, problems: Problem[]) {
  const labels = Object.fromEntries(shown.map(({ key, look }) => [key, look.label?.trim()]))
  return firstOf(
    problems.map(each => (labels[each.path] ? { ...each, text: `${labels[each.path]} ${each.fault}` } : each)),
  )
}

/**
 * What is to be saved, as the schema wants it, the record that comes of it, and what stood in the form's fields before; or
 * what is wrong. An update holds what the person touched, a new record all of it. Fields that don't show take no part.
 */
export function ready(draft: Draft, isUpdate: boolean, stamp: Stamp = {}) {
  const { schema, shown } = draft
  const stamped = typeof stamp === 'function' ? stamp : () => stamp
  const stored = draft.stored.peek()
  const away = awayIn(draft, shown)
  const isAway = (path: string) => away.includes(path)
  const was = Object.fromEntries(shown.map(({ key }) => [key, valueAt(stored, key)]))
  const { entered, problems: overtaken } = withOthers(draft, stored)
  if (overtaken.length) return { problems: overtaken }
  if (isUpdate) {
    const touched = Object.fromEntries(Object.entries(entered).filter(([key]) => !isAway(key)))
    const change = { set: { ...touched, ...stamped(touched, stored) } }
    const { value, problems } = checkChange(schema, change, isAway)
    if (problems) return { problems }
    const after = checkSlips(schema, applyChange(stored, value), stored)
    return after.problems ? { problems: after.problems } : { sent: value, after: after.value, was }
  }
  // A box that nobody ticked says no.
  const unticked = shown.filter(({ key, look }) => look.input === 'yesno' && !isAway(key) && !draft.at(key).peek())
  const set = Object.fromEntries(unticked.map(({ key }) => [key, false]))
  // Some forms send a stored record back whole.
  const record = stored._id ? applyChange(stored, { set: entered }) : draft.record.peek()
  const values = Object.entries(applyChange(record, { unset: away, set }))
  const whole = Object.fromEntries(values.map(([key, value]) => [key, trimmed(value)]))
  const { value, problems } = checkRecord(schema, applyChange(whole, { set: stamped(whole, stored) }), isAway)
  return problems ? { problems } : { sent: value, after: value as Values, was }
}

/** The paths of fields whose conditions aren't met, in groups and lists too. */
function awayIn(draft: Draft, shown: Shown[], holder = ''): string[] {
  return shown.flatMap(each => {
    const path = join(holder, each.key)
    if (!draft.shows(each, holder)) return [path]
    const value = each.parts && draft.at(path).value
    const records = Array.isArray(value) ? value.map((_, index) => join(path, String(index))) : [path]
    return each.parts ? records.flatMap(record => awayIn(draft, each.parts!, record)) : []
  })
}

/**
 * What the person has changed, together with what others have changed meanwhile. Where that is the very same, the person
 * is told, once: whoever then saves again means it.
 */
function withOthers(draft: Draft, stored: Values) {
  const problems: Problem[] = []
  const { base, values } = draft.entry
  const entered = Object.entries(values.peek()).map(([key, mine]) => {
    const now = valueAt(stored, key)
    const clashes: unknown[] = []
    const value = merged(base[key], trimmed(mine), now, { clash: theirs => clashes.push(theirs) }) ?? null
    if (clashes.length && stored._id) {
      problems.push(overtaken(draft, key, isRecord(clashes[0]) ? textsIn(clashes[0]) : now))
      values.value = { ...values.peek(), [key]: value }
      draft.entry.beganWith({ [key]: now })
    }
    return [key, value]
  })
  return { entered: Object.fromEntries(entered) as Values, problems }
}

function overtaken({ shown }: Draft, key: string, now: unknown): Problem {
  const { label, choices, secret, input } = shown.find(each => each.key === key)?.look ?? {}
  const words = input === 'rich' ? plainText(String(now)) : now
  const says = !choices && !secret && ['string', 'number'].includes(typeof now) && `: “${words}”`
  const fault = `has been changed by somebody else${says || ''}. Save again to put yours in its place.`
  return { path: key, text: `${label ?? key} ${fault}`, fault }
}

/** Says who stands there now. */
const textsIn = ({ _id, ...entry }: Values) =>
  Object.values(entry)
    .filter(value => value && typeof value === 'string')
    .join(', ')

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : value)
