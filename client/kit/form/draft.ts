import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals'
import { applyChange } from '../../../contract/change.ts'
import { checkChange, checkRecord, type Problem } from '../../../contract/check.ts'
import { contentOf, type Field, type Look, lookOf, type Schema } from '../../../contract/fields.ts'
import { matcher } from '../../../contract/query.ts'

export type Values = Record<string, unknown>

/** What a form shows of a record: a field, or a group or list with what it shows of that. */
export interface Shown {
  /** Where the value stands in the record that holds it. */
  key: string
  field: Field
  look: FormLook & { required: boolean }
  parts?: Shown[]
}

/** A form's own words and choices for a field. Choices may follow what else was entered. */
export type FormLook = Omit<Look, 'choices'> & {
  choices?: Look['choices'] | ((record: Values) => Look['choices'])
}

/**
 * The fields to show, in this order: all that aren't hidden, or those named. "contact.name" is of the contacts no more
 * than their names; "profile.userName" stands alone, without its group.
 */
export function shownFields(
  record: Record<string, Field>,
  names: readonly string[] = Object.keys(record),
  looks: Partial<Record<string, FormLook>> = {},
  within = '',
): Shown[] {
  const shown = new Map<string, Shown>()
  for (const name of names) {
    const [key = '', ...rest] = name.split('.')
    const field = record[key]
    if (!field) throw new Error(`There is no field ${within}${name}`)
    const { entries, item } = contentOf(field)
    const path = `${within}${key}.`
    if (entries && rest.length) {
      for (const part of shownFields(entries, [rest.join('.')], looks, path))
        shown.set(`${key}.${part.key}`, { ...part, key: `${key}.${part.key}` })
      continue
    }
    const look = { ...lookOf(field), ...looks[within + key] }
    if (look.input === 'hidden' || shown.has(key)) continue
    const inner = look.input ? undefined : (entries ?? (item && contentOf(item).entries))
    const some = names.flatMap(each => (each.startsWith(`${key}.`) ? each.slice(key.length + 1) : []))
    const parts = inner && shownFields(inner, some.length ? some : undefined, looks, path)
    shown.set(key, { key, field, look, parts })
  }
  return [...shown.values()]
}

/** Adds to the values what nobody enters: who wrote them, where they belong, what follows from them. */
export type Stamp = (values: Values, stored: Values) => Values

/**
 * What a form holds: the record as it is stored, and over it what the person has entered. Each input reads its own place,
 * so that a key press draws one input and not the form.
 */
export class Draft {
  readonly stored: Signal<Values>
  /** By the key of the field that the form shows. A list or a group is entered as a whole. */
  readonly entered = signal<Values>({})
  /** What is said to be wrong, by path. */
  readonly problems = signal<Record<string, string>>({})
  readonly record: ReadonlySignal<Values> = computed(() => applyChange(this.stored.value, { set: this.entered.value }))
  shown: Shown[] = []
  readonly #places = new Map<string, ReadonlySignal<unknown>>()
  /** Work that a submit waits for, such as running uploads. */
  readonly held = signal<readonly Promise<unknown>[]>([])

  constructor(
    readonly id: string,
    readonly schema: Schema,
    stored: Values,
  ) {
    this.stored = signal(stored)
  }

  /** What stands at a path, such as "contact.1.name". */
  at(path: string): ReadonlySignal<unknown> {
    if (!path) return this.record
    let place = this.#places.get(path)
    if (!place) {
      const [, holder = '', name = ''] = path.match(/^(?:(.*)\.)?([^.]+)$/) ?? []
      const held = this.at(holder)
      place = computed(() => (held.value as Values | undefined)?.[name] ?? undefined)
      this.#places.set(path, place)
    }
    return place
  }

  /** The record at a path, read field by field: whoever reads one is told only when that one changes. */
  within = (holder: string) =>
    new Proxy<Values>({}, { get: (_, name) => this.at([holder, String(name)].filter(Boolean).join('.')).value })

  enter(path: string, value: unknown) {
    const key = this.shown.find(each => path === each.key || path.startsWith(`${each.key}.`))?.key ?? path
    // Emptied is not the same as never touched.
    const record = applyChange(this.record.peek(), { set: { [path]: value ?? null } })
    this.entered.value = { ...this.entered.peek(), [key]: valueAt(record, key) }
    const told = Object.entries(this.problems.peek())
    const others = told.filter(([at]) => at !== path && !at.startsWith(`${path}.`))
    if (others.length < told.length) this.problems.value = Object.fromEntries(others)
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

  /**
   * What is to be saved, as the schema wants it, and the record that comes of it; or what is wrong. An update holds what
   * the person touched, a new record all of it. Fields that don't show take no part.
   */
  ready(isUpdate: boolean, stamp: Stamp = () => ({})) {
    const stored = this.stored.peek()
    const away = this.shown.filter(each => !this.shows(each)).map(each => each.key)
    const here = (key: string) => !away.includes(key)
    if (isUpdate) {
      const touched = Object.fromEntries(Object.entries(this.entered.peek()).filter(([key]) => here(key)))
      const values = trimmed(touched)
      const { value, problems } = checkChange(this.schema, { set: { ...values, ...stamp(values, stored) } })
      return problems ? { problems } : { sent: value, after: applyChange(stored, value) }
    }
    // A box that nobody ticked says no.
    const unticked = this.shown.filter(({ key, look }) => look.input === 'yesno' && here(key) && !this.at(key).peek())
    const values = trimmed(
      applyChange(this.record.peek(), {
        unset: away,
        set: Object.fromEntries(unticked.map(({ key }) => [key, false])),
      }),
    )
    const { value, problems } = checkRecord(this.schema, applyChange(values, { set: stamp(values, stored) }))
    return problems ? { problems } : { sent: value, after: value as Values }
  }

  hold = (work: Promise<unknown>) => {
    const release = () => {
      this.held.value = this.held.peek().filter(other => other !== work)
    }
    this.held.value = [...this.held.peek(), work]
    work.then(release, release)
  }

  /** Resolves once nothing is held any more; throws when some of it failed. */
  async settled() {
    while (this.held.peek().length) await Promise.all(this.held.peek())
  }

  /** What was sent is saved. What was entered since then stays. */
  saved(sent: Values, stored = this.stored.peek()) {
    const since = Object.entries(this.entered.peek()).filter(([key, value]) => sent[key] !== value)
    this.stored.value = stored
    this.entered.value = Object.fromEntries(since)
  }

  /** Back to what is stored. */
  reset() {
    this.entered.value = {}
    this.problems.value = {}
  }
}

/** What a field says of its own problem. */
export const sayingOf = (problems: Problem[]) =>
  Object.fromEntries(problems.map(({ path, fault }) => [path, `This ${fault}`]))

const valueAt = (record: unknown, path: string) =>
  path.split('.').reduce<unknown>((value, name) => (value as Values | undefined)?.[name], record)

const trimmed = (values: Values) =>
  Object.fromEntries(
    Object.entries(values).map(([key, value]) => [key, typeof value === 'string' ? value.trim() : value]),
  )

/** Choices that follow what else was entered in the same record, or are always the same. */
export const choicesOf = ({ choices }: FormLook, draft: Draft, holder: string) =>
  typeof choices === 'function' ? choices(draft.within(holder)) : choices
