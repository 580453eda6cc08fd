import { isDeepStrictEqual } from 'node:util'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { today } from '../../contract/days.ts'
import type { FeeTemplate, FormerTerms } from '../../contract/fees/records.ts'
import type { Meant } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import type { Terms } from './charges.ts'
import { reprice } from './repricing.ts'

/** What a class asks and of whom hangs on these, beside its roll. */
const priced = ['feeTemplate', 'busStop', 'closedOn', 'year', 'typeOfClass'] as const

/** The accounts follow whatever changes a place or a price. This gathers what one change has altered. */
export class Following {
  readonly #classes = new Map<string, Classyear | undefined>()
  readonly #templates = new Map<string, FeeTemplate>()
  #rates: Terms['rates'] | undefined
  /** The classes that rest on a changed template or rate. */
  readonly #repriced = new Set<string>()
  readonly #wrong = new Set<string>()

  constructor(readonly store: Records) {}

  // Of several changes to one, the first knows what it was.

  classChanged(id: string, before: Classyear | undefined) {
    if (!this.#classes.has(id)) this.#classes.set(id, before)
  }
  templateChanged(before: FeeTemplate, users: readonly Classyear[]) {
    if (!this.#templates.has(before._id)) this.#templates.set(before._id, before)
    for (const { _id } of users) this.#repriced.add(_id)
  }
  ratesChanged(before: Terms['rates'], routes: readonly Classyear[]) {
    this.#rates ??= before
    for (const { _id } of routes) this.#repriced.add(_id)
  }

  /** What somebody means by a change of what these classes ask. */
  explain(meant: Meant | undefined, classes: readonly Pick<Classyear, '_id'>[]) {
    if (meant === 'slip') for (const { _id } of classes) this.#wrong.add(_id)
  }

  /** `students` are those whose place in a class has changed. */
  follow(students: ReadonlySet<string>) {
    const classesOf = (ids: Iterable<string>) => [...ids].flatMap(id => this.store.get(Classes, id) ?? [])
    const changed = classesOf(this.#classes.keys())
    const repriced = [...changed.filter(this.#isRepriced), ...classesOf(this.#repriced)]
    const concerned = new Set([
      ...students,
      ...repriced.flatMap(({ studentList = [] }) => studentList.map(line => line._id!)),
    ])
    const people = groupBy(
      [...concerned].flatMap(id => this.store.get(Students, id) ?? []),
      student => student.schoolID,
    )
    if (!people.size) return
    const before = [...this.#classes.values()].flatMap(each => each ?? [])
    for (const [schoolID, classes] of groupBy([...before, ...changed, ...repriced], aClass => aClass.schoolID!)) {
      const years = [...new Set(classes.flatMap(({ year }) => year ?? []))]
      const own = people.get(schoolID)?.map(student => student._id)
      if (own) reprice(this.store, { schoolID, day: today(), years, students: own, former: this.#former })
    }
  }

  #isRepriced = (aClass: Classyear) => {
    const before = this.#classes.get(aClass._id)
    return !!before && priced.some(field => !isDeepStrictEqual(before[field], aClass[field]))
  }

  get #former(): FormerTerms {
    return {
      classes: [...this.#classes].map(([_id, before]) => ({ _id, before })),
      templates: [...this.#templates.values()],
      rates: this.#rates && [...this.#rates],
      wrong: [...this.#wrong],
    }
  }
}
