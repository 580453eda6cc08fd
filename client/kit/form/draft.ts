import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { useId, useMemo } from 'preact/hooks'
import { applyChange, valueAt } from '../../../contract/change.ts'
import { checkChange, type Problem } from '../../../contract/check.ts'
import { today } from '../../../contract/days.ts'
import type { Schema } from '../../../contract/fields.ts'
import { matcher } from '../../../contract/query.ts'
import { useScope } from '../../core/work/entry.ts'
import type { Files } from '../files/underWay.tsx'
import { Entered, type Values } from './entered.ts'
import type { FormLook, Shown } from './shown.ts'

export type { Values }

/**
 * What a form holds: the record as it is stored, and over it what the person has entered. Each input reads its own value,
 * so that a key press draws one input and not the form.
 */
export class Draft {
  /** The record as it is now. */
  readonly stored = signal<Values>({})
  readonly #unkept = new Entered()
  readonly #entered = signal(this.#unkept)
  /** What the screen has filled in by itself. */
  readonly #offered: Values = {}
  /** What is said to be wrong, by path. */
  readonly problems = signal<Record<string, string>>({})
  readonly record: ReadonlySignal<Values> = computed(() => applyChange(this.stored.value, { set: this.entered.value }))
  readonly #values = new Map<string, ReadonlySignal<unknown>>()
  schema!: Schema
  /** Those that a submit waits for. */
  files!: Files
  shown: Shown[] = []

  constructor(readonly id: string) {}

  get entered() {
    return this.#entered.value.values
  }

  /** What the person has entered for the record that the form shows now. The first takes over what was filled in before. */
  get entry() {
    return this.#entered.value
  }
  set entry(entered) {
    const { values } = entered
    if (this.#entered.peek() === this.#unkept) values.value = { ...this.#unkept.values.peek(), ...values.peek() }
    this.#entered.value = entered
    this.problems.value = {}
  }

  /** Whether these entries say something that neither the stored record nor the screen's own offer does. */
  differs(entered: Values, stored: Values) {
    return Object.entries(entered).some(
      ([key, value]) => value !== this.#offered[key] && asSaid(value) !== asSaid(valueAt(stored, key)),
    )
  }

  /**
   * What a form offers by the calendar stays as it was seen, also for whoever sends it the next morning. Who has only chosen
   * from lists has yet to begin.
   */
  get day() {
    return this.#isWritten(this.entered.value) ? this.entry.begun : today()
  }
  #isWritten(entered: Values) {
    const isChosen = (key: string) => this.shown.some(each => each.key === key && each.look.choices)
    const written = Object.entries(entered).filter(([key]) => !isChosen(key))
    return this.differs(Object.fromEntries(written), this.stored.peek())
  }

  /** What stands at a path, such as "contact.1.name". */
  at(path: string): ReadonlySignal<unknown> {
    if (!path) return this.record
    let value = this.#values.get(path)
    if (!value) {
      const dot = path.lastIndexOf('.')
      const holder = this.at(path.slice(0, Math.max(dot, 0)))
      value = computed(() => (holder.value as Values | undefined)?.[path.slice(dot + 1)] ?? undefined)
      this.#values.set(path, value)
    }
    return value
  }

  /** The record at a path, read field by field: whoever reads one is told only when that one changes. */
  within(holder: string): Values {
    return new Proxy<Values>({}, { get: (_, name) => this.at(join(holder, String(name))).value })
  }

  /** What the form says now: `values.title`. */
  readonly values = this.within('')

  enter(path: string, value: unknown) {
    if (!this.#isWritten(this.entered.peek())) this.entry.begun = today()
    const key = this.shown.find(each => path === each.key || path.startsWith(`${each.key}.`))?.key ?? path
    if (!(key in this.entered.peek())) this.entry.beganWith({ [key]: valueAt(this.stored.peek(), key) })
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

  /**
   * What was sent is saved, as it is in the record `after` that. What was entered since then stays. By now the form may show
   * another record, such as the first one of its kind, which came of this.
   */
  saved(sent: Values, after: Values, entered = this.entry) {
    entered.beganWith(Object.fromEntries(Object.keys(sent).map(key => [key, valueAt(after, key)])))
    const later = Object.entries(entered.values.peek()).filter(([key, value]) => sent[key] !== value)
    // With what it takes for them to show.
    const fields = this.shown.filter(({ key }) => later.some(([each]) => each === key))
    const conditions = fields.flatMap(({ look }) => Object.keys(look.when ?? {})).filter(key => key in sent)
    entered.values.value = Object.fromEntries([...conditions.map(key => [key, sent[key]]), ...later])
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
  return useMemo(() => new Draft(id), [useScope()])
}

/** What a field says of its own problem. */
export const sayingOf = (problems: Problem[]) =>
  Object.fromEntries(problems.map(({ path, fault }) => [path, `This ${fault}`]))

/** A field that was emptied, or a box that isn't ticked, says the same as one that nobody touched. */
const asSaid = (value: unknown) =>
  (value || value === 0) && !(Array.isArray(value) && !value.length) ? JSON.stringify(value) : ''

/** The path of a field in the record at another path; the form's own record has none. */
export const join = (holder: string, key: string) => (holder ? `${holder}.${key}` : key)

/** Choices that follow what else was entered in the same record, or are always the same. */
export const choicesOf = ({ choices }: FormLook, draft: Draft, holder: string) =>
  typeof choices === 'function' ? choices(draft.within(holder)) : choices
