import { isDeepStrictEqual } from 'node:util'
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { today } from '../../contract/days.ts'
import type { FeeTemplate, FormerTerms } from '../../contract/fees/records.ts'
import type { Meant } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { codesIn, isNamed, type Terms } from './charges.ts'
import { reprice } from './repricing.ts'

/** What a class asks and of whom hangs on these, beside its roll. */
const priced = ['feeTemplate', 'busStop', 'closedOn', 'year', 'typeOfClass'] as const

/** The accounts follow whatever changes a place or a price. This gathers what one change has altered. */
export class Following {
  readonly #classes = new Map<string, Classyear | undefined>()
  readonly #templates = new Map<string, FeeTemplate>()
  #rates: Terms['rates'] | undefined
  readonly #wrong = new Set<string>()

  constructor(readonly store: Records) {}

  // Of several changes to one, the first knows what it was.

  classChanged(id: string, before: Classyear | undefined) {
    if (!this.#classes.has(id)) this.#classes.set(id, before)
  }
  templateChanged(before: FeeTemplate) {
    if (!this.#templates.has(before._id)) this.#templates.set(before._id, before)
  }
  ratesChanged(before: Terms['rates']) {
    this.#rates ??= before
  }

  /** What somebody means by a change of what these classes ask. */
  explain(meant: Meant | undefined, classes: readonly Pick<Classyear, '_id'>[]) {
    if (meant === 'slip') for (const { _id } of classes) this.#wrong.add(_id)
  }

  /** `students` are those whose place in a class has changed. */
  follow(students: ReadonlySet<string>) {
    const hasNewPrices = this.#templates.size > 0 || !!this.#rates
    const changed = [...this.#classes.keys()].flatMap(id => this.store.get(Classes, id) ?? [])
    const repriced = (hasNewPrices ? this.store.find(Classes) : changed).filter(this.#isRepriced)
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
    return (
      priced.some(field => before && !isDeepStrictEqual(before[field], aClass[field])) ||
      [...this.#templates.values()].some(each => each.schoolID === aClass.schoolID && isNamed(each, codesIn(aClass))) ||
      (!!this.#rates && isRoute(aClass))
    )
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
