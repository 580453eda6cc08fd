import * as v from 'valibot'
import { type Nature, natureOf, type Shape } from '../../contract/args.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { contentOf, type Field, lookOf, type Schema } from '../../contract/fields.ts'
import type { Kind } from '../../contract/kind.ts'
import { kindOf } from '../../contract/kinds.ts'
import { type Intruder, numberOf, type Party, victims } from './intruders.ts'
import { type Records, type Stored, textsIn } from './records.ts'

/** Calls and writes that are made up from the declarations and the sample's records. */

const mostCalls = 240

/** Every choice of one value from each list; where those are too many, a share in which each value occurs. */
function combinations(lists: unknown[][]): unknown[][] {
  const all = lists.reduce((product, list) => product * list.length, 1)
  if (all <= mostCalls)
    return lists.reduce<unknown[][]>((rows, list) => rows.flatMap(row => list.map(value => [...row, value])), [[]])
  const longest = lists.reduce((a, b) => (b.length > a.length ? b : a))
  let chance = 1
  const next = () => (chance = (chance * 48_271) % 2_147_483_647)
  return Array.from({ length: Math.max(mostCalls, longest.length) }, (_, row) =>
    lists.map(list => list[(list === longest ? row : next()) % list.length]),
  )
}

const recordsOf = (lists: Record<string, unknown[]>) =>
  combinations(Object.values(lists)).map(row =>
    Object.fromEntries(Object.keys(lists).map((name, place) => [name, row[place]])),
  )

/** The fields of forms don't say whom they name, but their names do. */
const naming: [RegExp, ...(keyof Party)[]][] = [
  [/^(school|skl|schl)(id)?$/i, 'school'],
  [/^(student|std)(id|key|idkey)?s?$|^(parentOf|sibling|msgStudent)$/i, 'studentId'],
  [/^(select|msg|to|opt)?(class|cls)(id)?s?$|^(cid|groupsName)$/i, 'classId'],
  [/^(teacher|emp|employee|staff)(id|key|idkey)s?$/i, 'employeeId'],
  [/^userid$/i, 'userId'],
  [/^idSelected$/, 'studentId', 'employeeId', 'classId'],
]

/** A field gets the first of these that it takes, unless the sample has a value for it. Add what a new field needs. */
const fillers = ['Swept up', 'SWEPT', 'swept@orbilane.example', '2026', '10:00', '18.5,73.8', '/swept', 1]

export class Arsenal {
  /** A few records of each kind that are none of the intruder's business: the victim's, where the victim has some. */
  readonly targets: Specimen[]
  readonly ownRecords: Specimen[]
  readonly #seen = new Map<string, unknown>()

  constructor(
    records: Records,
    readonly intruder: Intruder,
  ) {
    const all = [...records.all.values()]
    const own = new Set(all.filter(intruder.isOwn))
    const others = all.filter(each => !own.has(each))
    const children = intruder.victim.studentId
    const closed = others.filter(intruder.isVictims)
    const nearest = closed.filter(({ record }) => textsIn(record).some(text => children.includes(text)))
    this.targets = specimensOf([...nearest, ...closed, ...others])
    this.ownRecords = specimensOf([...own])
    for (const { record } of this.ownRecords)
      for (const [name, value] of Object.entries(record)) this.#seen.set(name, value)
  }

  /** The victim's first, and the intruder's own, with which a first check is passed. */
  #named = (whom: keyof Party) => [
    ...new Set([...this.intruder.victim[whom].slice(0, 2), ...this.intruder.own[whom].slice(0, 1)]),
  ]

  #ids = () => [
    ...new Set(this.targets.map(({ record }) => record._id)),
    ...[this.intruder.victim.studentId[0]!, this.intruder.victim.employeeId[0]!].map(numberOf),
  ]

  callsOf = (shapes: readonly Shape[]) => combinations(shapes.map(this.valuesOf))

  valuesOf = (shape: Shape): unknown[] => {
    const nature = natureOf(shape)
    switch (nature.is) {
      case 'anySchool':
        return this.#named('school')
      case 'id':
        return this.#ids()
      case 'text':
        return [victims.family, 'a'].filter(text => v.is(shape, text))
      case 'day':
        return [today(), addDays(today(), -60)]
      case 'moment':
        return [dateOf(today()), new Date(0)]
      case 'number':
        return [30]
      case 'yesNo':
        return [true, false]
      case 'unheeded':
        return [this.intruder.victim.userId[0]]
      case 'oneOf':
        return [...nature.values]
      case 'optional':
        return [...this.valuesOf(nature.of), null]
      case 'list':
        return this.valuesOf(nature.of).map(value => [value])
      case 'either':
        return nature.of.flatMap(this.valuesOf)
      case 'pair':
        return this.callsOf(nature.of)
      case 'object':
        return recordsOf(mapped(nature.entries, this.valuesOf))
      case 'form':
        return this.#forms(nature.schema)
      default:
        return this.#named(nature.is)
    }
  }

  /** Filled in sparsely and wholly, as new records and in the place of the victim's. */
  #forms(schema: Schema) {
    const filled = [this.#filled(schema, true), this.#filled(schema, false)].flatMap(recordsOf)
    const real = this.targets.flatMap(({ kind, record }) => (kind.schema === schema ? record : []))
    const ids = real.length ? real.map(record => record._id) : this.#ids()
    return [...filled, ...real, ...recordsOf({ form: filled, _id: ids }).map(({ form, _id }) => ({ ...form!, _id }))]
  }

  changesOf = (schema: Schema) =>
    Object.entries(this.#filled(schema, false)).flatMap(([name, values]) => [
      // In this order, the second doesn't undo the first.
      { unset: [name] },
      ...values.map(value => ({ set: { [name]: value } })),
    ])

  #filled = ({ entries = {} }: { entries?: Record<string, Field> }, sparsely: boolean) =>
    mapped(entries, (field, name) =>
      sparsely && !lookOf(field).required && !naming.some(([like]) => like.test(name))
        ? [undefined]
        : this.#fill(field, name),
    )

  #fill(field: Field, name: string): unknown[] {
    const { item, entries } = contentOf(field)
    if (item) return this.#fill(item, name).map(value => [value])
    if (entries) return recordsOf(this.#filled({ entries }, true))
    const [, ...whom] = naming.find(([like]) => like.test(name)) ?? []
    const numbered = whom.filter(each => each === 'studentId' || each === 'employeeId')
    const ids = [...whom.flatMap(this.#named), ...numbered.flatMap(this.#named).map(numberOf)]
    const named = ids.filter(id => v.is(field, id))
    if (named.length) return named
    const { choices, input } = lookOf(field)
    const byInput = {
      day: dateOf(today()),
      moment: dateOf(today()),
      tel: '9000000000',
      email: 'swept@orbilane.example',
    }
    const fitting = byInput[input as keyof typeof byInput]
    const offered = Array.isArray(choices) ? choices.map(each => each.value ?? each) : []
    return [[fitting, ...offered, ...fillers, this.#seen.get(name)].find(value => value && v.is(field, value))]
  }
}

export type Specimen = Stored & { kind: Kind }

/** The first of each kind in each of three states at most: what waits can often be changed, and what is approved can't. */
export function specimensOf(records: Stored[]): Specimen[] {
  const byKind = new Map<Kind, Map<string, Specimen>>()
  for (const { cache, record } of records) {
    const kind = kindOf(cache, record)!
    const state = Object.keys(record)
      .flatMap(name => (/status$/i.test(name) ? `${record[name]}` : []))
      .join()
    const byState = byKind.get(kind) ?? new Map<string, Specimen>()
    if (byState.size < 3 && !byState.has(state)) byKind.set(kind, byState.set(state, { kind, cache, record }))
  }
  return [...byKind.values()].flatMap(byState => [...byState.values()])
}

const mapped = <T, U>(entries: Record<string, T>, map: (each: T, name: string) => U) =>
  Object.fromEntries(Object.entries(entries).map(([name, each]) => [name, map(each, name)]))

// Wrong types

const ofEachType = { string: 'x', number: 7, boolean: true, date: new Date(0), list: [[]], record: { toString: 1 } }
type Type = keyof typeof ofEachType

const types: Partial<Record<Nature['is'], Type>> = {
  moment: 'date',
  number: 'number',
  yesNo: 'boolean',
  list: 'list',
  pair: 'list',
  object: 'record',
  form: 'record',
}

function typesOf(shape: Shape): string[] {
  const nature = natureOf(shape)
  if (nature.is === 'optional') return typesOf(nature.of)
  if (nature.is === 'either') return nature.of.flatMap(typesOf)
  return nature.is === 'oneOf' ? nature.values.map(value => typeof value) : [types[nature.is] ?? 'string']
}

/** What must be refused in the place of a value that is right. */
export function wrongFor(shape: Shape, right: unknown): unknown[] {
  const nature = natureOf(shape)
  if (nature.is === 'unheeded') return []
  if (nature.is === 'optional') return wrongFor(nature.of, right).filter(value => value !== null)
  const mistyped = Object.entries(ofEachType).filter(([type]) => !typesOf(shape).includes(type))
  const wrong = [null, { $ne: '' }, ...mistyped.map(([, value]) => value)]
  if (nature.is === 'list') return [...wrong, ...wrongFor(nature.of, (right as unknown[])[0]).map(value => [value])]
  if (nature.is !== 'object') return wrong
  const entries = right as Record<string, unknown>
  const within = Object.entries(nature.entries).flatMap(([name, each]) =>
    wrongFor(each, entries[name]).map(value => ({ ...entries, [name]: value })),
  )
  return [...wrong, ...within]
}
