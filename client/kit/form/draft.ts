import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals'
import { useId, useMemo } from 'preact/hooks'
import { applyChange, valueAt } from '../../../contract/change.ts'
import { checkChange, checkRecord, checkSlips, firstOf, lacking, type Problem } from '../../../contract/check.ts'
import { type Day, today } from '../../../contract/days.ts'
import type { Schema } from '../../../contract/fields.ts'
import { plainText } from '../../../contract/markup.ts'
import { merged } from '../../../contract/merged.ts'
import { matcher } from '../../../contract/query.ts'
import type { Files } from '../files/underWay.tsx'
import type { FormLook, Shown } from './shown.ts'

export type Values = Record<string, unknown>

/** Adds to the values what nobody enters: who wrote them, where they belong, what follows from them. */
export type Stamp = (values: Values, stored: Values) => Values

/** For each place of entries: what was stored under a key when the person began to change it. */
export const bases = new WeakMap<Signal<Values>, Values>()

/** For each place: the day on which the person began to write there. */
export const daysBegun = new WeakMap<Signal<Values>, Day>()

/**
 * What a form holds: the record as it is stored, and over it what the person has entered. Each input reads its own place,
 * so that a key press draws one input and not the form.
 */
export class Draft {
  readonly stored = signal<Values>({})
  readonly #unkept = signal<Values>({})
  readonly #keptIn = signal(this.#unkept)
  /** What the screen has filled in by itself. */
  readonly #offered: Values = {}
  /** What is said to be wrong, by path. */
  readonly problems = signal<Record<string, string>>({})
  readonly record: ReadonlySignal<Values> = computed(() => applyChange(this.stored.value, { set: this.entered.value }))
  readonly #places = new Map<string, ReadonlySignal<unknown>>()
  schema!: Schema
  /** Those that a submit waits for. */
  files!: Files
  shown: Shown[] = []

  constructor(readonly id: string) {}

  /** By the key of the field that the form shows. A list or a group is entered as a whole. */
  get entered() {
    return this.#keptIn.value
  }

  /** Each record has a place of its own for what is entered. The first takes over what was filled in before. */
  keepIn(place: Signal<Values>) {
    if (this.#keptIn.peek() === this.#unkept) place.value = { ...this.#unkept.peek(), ...place.peek() }
    this.#keptIn.value = place
    this.problems.value = {}
  }

  /** Whether these entries say something that neither the stored record nor the screen's own offer does. */
  differs(entered: Values, stored: Values) {
    return Object.entries(entered).some(
      ([key, value]) => value !== this.#offered[key] && asSaid(value) !== asSaid(valueAt(stored, key)),
    )
  }

  /** What a form offers by the calendar stays as it was seen, also for whoever sends it the next morning. */
  get day() {
    return (this.differs(this.entered.value, this.stored.peek()) && daysBegun.get(this.entered)) || today()
  }

  /** Takes the record as it is now. What was entered stays. */
  follow(stored: Values) {
    this.stored.value = stored
  }

  /** What stands at a path, such as "contact.1.name". */
  at(path: string): ReadonlySignal<unknown> {
    if (!path) return this.record
    const known = this.#places.get(path)
    if (known) return known
    const dot = path.lastIndexOf('.')
    const holder = this.at(path.slice(0, Math.max(dot, 0)))
    const place = computed(() => (holder.value as Values | undefined)?.[path.slice(dot + 1)] ?? undefined)
    this.#places.set(path, place)
    return place
  }

  /** The record at a path, read field by field: whoever reads one is told only when that one changes. */
  within(holder: string): Values {
    return new Proxy<Values>({}, { get: (_, name) => this.at(join(holder, String(name))).value })
  }

  /** What the form says now: `values.title`. */
  readonly values = this.within('')

  enter(path: string, value: unknown) {
    if (!this.differs(this.entered.peek(), this.stored.peek())) daysBegun.set(this.entered, today())
    const key = this.shown.find(each => path === each.key || path.startsWith(`${each.key}.`))?.key ?? path
    if (!(key in this.entered.peek())) this.#beganWith({ [key]: valueAt(this.stored.peek(), key) })
    // Emptied is not the same as never touched.
    const next = value ?? null
    const whole = () => valueAt(applyChange(this.record.peek(), { set: { [path]: next } }), key)
    this.entered.value = { ...this.entered.peek(), [key]: path === key ? next : whole() }
    const told = Object.entries(this.problems.peek())
    const others = told.filter(([at]) => at !== path && !at.startsWith(`${path}.`))
    if (others.length < told.length) this.problems.value = Object.fromEntries(others)
    this.#dropUnoffered()
  }

  /** A shirt's size is none of a blazer: what was chosen goes when its choices have followed something else. */
  #dropUnoffered() {
    for (const { key, look } of this.shown) {
      const choices = typeof look.choices === 'function' && look.choices(this.record.peek())
      const chosen = valueAt(this.record.peek(), key)
      if (!Array.isArray(choices) || !chosen || !(key in this.entered.peek())) continue
      const offered = choices.map(choice => (typeof choice === 'string' ? choice : choice.value))
      const left = [chosen].flat().filter(value => offered.includes(value))
      if (left.length < [chosen].flat().length) this.enter(key, left.length ? left : undefined)
    }
  }

  #beganWith(values: Values, place = this.entered) {
    bases.set(place, { ...bases.get(place), ...values })
  }

  /**
   * What the person has changed, together with what others have changed meanwhile. Where that is the very same, the person
   * is told, once: whoever then saves again means it.
   */
  #withOthers(stored: Values) {
    const problems: Problem[] = []
    const entered = Object.entries(this.entered.peek()).map(([key, mine]) => {
      const now = valueAt(stored, key)
      let clashes = false
      const value = merged(bases.get(this.entered)?.[key], trimmed(mine), now, () => (clashes = true)) ?? null
      if (clashes && stored._id) {
        problems.push(this.#overtaken(key, now))
        this.entered.value = { ...this.entered.peek(), [key]: value }
        this.#beganWith({ [key]: now })
      }
      return [key, value]
    })
    return { entered: Object.fromEntries(entered) as Values, problems: problems.length ? problems : undefined }
  }

  #overtaken(key: string, now: unknown): Problem {
    const { label, choices, secret } = this.shown.find(each => each.key === key)?.look ?? {}
    const says = !choices && !secret && ['string', 'number'].includes(typeof now) && `: “${plainText(String(now))}”`
    const fault = `has been changed by somebody else${says || ''}. Save again to put yours in its place.`
    return { path: key, text: `${label ?? key} ${fault}`, fault }
  }

  /** Fills a field for the person. It is saved with the rest, but nobody is asked before it is lost. */
  offer(key: string, value: unknown) {
    this.#offered[key] = value
    this.enter(key, value)
  }

  /** Says what is wrong with a field that the person has filled and left. */
  left(path: string) {
    const value = this.at(path).peek()
    if (value === undefined || value === valueAt(this.stored.peek(), path)) return
    const { problems = [] } = checkChange(this.schema, { set: { [path]: value } })
    this.complain(sayingOf(problems.filter(problem => problem.path === path && value !== '')))
  }

  complain(told: Record<string, string>) {
    this.problems.value = { ...this.problems.peek(), ...told }
  }

  /** Whether the record that holds a field meets the field's conditions. */
  shows({ look: { when } }: Shown, holder = ''): boolean {
    return !when || matcher(when)((this.at(holder).value ?? {}) as Values)
  }

  /** What the form asks for beyond what the schema does. A stored record's old gaps don't count. */
  lacking(isUpdate: boolean) {
    const entered = this.entered.peek()
    const asked = this.shown.filter(each => this.shows(each) && (!isUpdate || each.key in entered))
    return lacking(
      asked.map(({ key, look: { label, missing } }) => [key, { label, missing }]),
      this.record.peek(),
    )
  }

  /** What the schema finds wrong with the fields that show. */
  faults(isUpdate: boolean) {
    const isShown = (path: string) => this.shown.some(({ key }) => `${path}.`.startsWith(`${key}.`))
    return (this.ready(isUpdate).problems ?? []).filter(({ path }) => isShown(path))
  }

  /** What is wrong, in one sentence that calls the fields what this form calls them. */
  told(problems: Problem[]) {
    const labels = Object.fromEntries(this.shown.map(({ key, look }) => [key, look.label?.trim()]))
    return firstOf(
      problems.map(each => (labels[each.path] ? { ...each, text: `${labels[each.path]} ${each.fault}` } : each)),
    )
  }

  /** The paths of fields whose conditions aren't met, in groups and lists too. */
  #away(shown: Shown[], holder = ''): string[] {
    return shown.flatMap(each => {
      const path = join(holder, each.key)
      if (!this.shows(each, holder)) return [path]
      const value = each.parts && this.at(path).value
      const records = Array.isArray(value) ? value.map((_, place) => join(path, String(place))) : [path]
      return each.parts ? records.flatMap(record => this.#away(each.parts!, record)) : []
    })
  }

  /**
   * What is to be saved, as the schema wants it, the record that comes of it, and what stood in the form's fields before; or
   * what is wrong. An update holds what the person touched, a new record all of it. Fields that don't show take no part.
   */
  ready(isUpdate: boolean, stamp: Stamp = () => ({})) {
    const stored = this.stored.peek()
    const away = this.#away(this.shown)
    const isAway = (path: string) => away.includes(path)
    const was = Object.fromEntries(this.shown.map(({ key }) => [key, valueAt(stored, key)]))
    const { entered, problems: overtaken } = this.#withOthers(stored)
    if (overtaken) return { problems: overtaken }
    if (isUpdate) {
      const touched = Object.fromEntries(Object.entries(entered).filter(([key]) => !isAway(key)))
      // What the person's own answers have put away, such as the allergy of a child who has none, goes with them.
      const holds = ({ key, field, look: { when } }: Shown) =>
        field.type === 'optional' && valueAt(stored, key) != null && !!when && matcher(when)(stored)
      const dropped = this.shown.filter(each => isAway(each.key) && holds(each)).map(({ key }) => [key, null])
      const change = { set: { ...touched, ...Object.fromEntries(dropped), ...stamp(touched, stored) } }
      const { value, problems } = checkChange(this.schema, change, isAway)
      if (problems) return { problems }
      const after = checkSlips(this.schema, applyChange(stored, value), stored)
      return after.problems ? { problems: after.problems } : { sent: value, after: after.value, was }
    }
    // A box that nobody ticked says no.
    const unticked = this.shown.filter(
      ({ key, look }) => look.input === 'yesno' && !isAway(key) && !this.at(key).peek(),
    )
    const set = Object.fromEntries(unticked.map(({ key }) => [key, false]))
    // Some forms send a stored record back whole.
    const record = stored._id ? applyChange(stored, { set: entered }) : this.record.peek()
    const values = Object.entries(applyChange(record, { unset: away, set }))
    const whole = Object.fromEntries(values.map(([key, value]) => [key, trimmed(value)]))
    const { value, problems } = checkRecord(this.schema, applyChange(whole, { set: stamp(whole, stored) }), isAway)
    return problems ? { problems } : { sent: value, after: value as Values, was }
  }

  /** What was sent from a place is saved, as it is in the record `after` that. What was entered since then stays. */
  saved(sent: Values, after: Values, place = this.entered) {
    this.#beganWith(Object.fromEntries(Object.keys(sent).map(key => [key, valueAt(after, key)])), place)
    const later = Object.entries(place.peek()).filter(([key, value]) => sent[key] !== value)
    // With what it takes for them to show.
    const fields = this.shown.filter(({ key }) => later.some(([each]) => each === key))
    const conditions = fields.flatMap(({ look }) => Object.keys(look.when ?? {})).filter(key => key in sent)
    place.value = Object.fromEntries([...conditions.map(key => [key, sent[key]]), ...later])
  }

  /** Back to what is stored. */
  reset() {
    this.entered.value = {}
    this.problems.value = {}
    this.files.clear()
  }
}

/** For a screen that reads or fills its form. */
export function useDraft(): Draft {
  const id = useId()
  return useMemo(() => new Draft(id), [])
}

/** What a field says of its own problem. */
export const sayingOf = (problems: Problem[]) =>
  Object.fromEntries(problems.map(({ path, fault }) => [path, `This ${fault}`]))

/** A field that was emptied, or a box that isn't ticked, says the same as one that nobody touched. */
const asSaid = (value: unknown) =>
  (value || value === 0) && !(Array.isArray(value) && !value.length) ? JSON.stringify(value) : ''

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : value)

/** The path of a field in the record at another path; the form's own record has none. */
export const join = (holder: string, key: string) => (holder ? `${holder}.${key}` : key)

/** Choices that follow what else was entered in the same record, or are always the same. */
export const choicesOf = ({ choices }: FormLook, draft: Draft, holder: string) =>
  typeof choices === 'function' ? choices(draft.within(holder)) : choices
