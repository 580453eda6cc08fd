import { isDeepStrictEqual } from 'node:util'
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeTemplate } from '../../contract/fees/records.ts'
import type { Meant } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { reckoned } from './accounts.ts'
import { Charges, codesIn, isNamed, type Terms, termsIn } from './charges.ts'
import { assertMayCorrect } from './guards.ts'
import { accountOf } from './ledger.ts'
import { Years } from './years.ts'

/** What a class asks and of whom hangs on these, beside its roll. */
const priced = ['feeTemplate', 'busStop', 'closedOn', 'year', 'typeOfClass'] as const

/** The accounts follow whatever changes a place or a price, in the same change. */
export class Following {
  readonly #classes = new Map<string, Classyear | undefined>()
  readonly #templates = new Map<string, FeeTemplate>()
  #rates: Terms['rates'] | undefined
  readonly #wrong: ((of: Classyear) => boolean)[] = []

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

  /** What somebody means by a change that concerns these classes. */
  explain(meant: Meant | undefined, isOf: (of: Classyear) => boolean) {
    if (meant === 'slip') this.#wrong.push(isOf)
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
    if (!concerned.size) return
    const former = [...this.#classes.values()].flatMap(before => before ?? [])
    const people = [...concerned].flatMap(id => this.store.get(Students, id) ?? [])
    for (const [schoolID, classes] of groupBy([...former, ...changed, ...repriced], aClass => aClass.schoolID!)) {
      const own = new Set(people.flatMap(student => (student.schoolID === schoolID ? student._id : [])))
      const years = new Years(this.store, schoolID)
      for (const year of new Set(classes.flatMap(aClass => aClass.year ?? [])))
        this.#followIn(schoolID, year, years, own)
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

  #followIn(schoolID: string, year: string, years: Years, students: ReadonlySet<string>) {
    const terms = termsIn(this.store, schoolID, year)
    const classes = years.openIn(year, terms.classes)
    if (!classes.length) return
    const isMeant = (id: string | undefined) => !!id && students.has(id)
    const charges = new Charges({ ...terms, classes }, years, isMeant)
    const former = {
      charges: new Charges(this.#formerTerms({ ...terms, classes }, year), years, isMeant),
      isWrong: (of: Classyear) => this.#wrong.some(isOf => isOf(of)),
    }
    for (const id of students) {
      const account = accountOf(this.store, this.store.need(Students, id), year)
      const next = reckoned(account, charges, former)
      if (next === account) continue
      assertMayCorrect(this.store.by, account, next)
      this.store.put(StudentFees, next)
    }
  }

  #formerTerms({ classes, templates, rates }: Terms, year: string): Terms {
    const known = new Set(classes.map(aClass => aClass._id))
    const others = [...this.#classes.values()].flatMap(before =>
      before?.year === year && !known.has(before._id) ? before : [],
    )
    return {
      classes: [
        ...classes.flatMap(aClass => (this.#classes.has(aClass._id) ? (this.#classes.get(aClass._id) ?? []) : aClass)),
        ...others,
      ].filter(aClass => aClass.year === year),
      templates: templates.map(template => this.#templates.get(template._id) ?? template),
      rates: this.#rates ?? rates,
    }
  }
}
