import type { Classyear } from '../../contract/classes/classyear.ts'
import { daysBetween } from '../../contract/days.ts'
import { isAdded } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeTemplate, SchemaFee1, SchemaPay } from '../../contract/fees/records.ts'
import { spanOf } from '../../contract/fees/schedule.ts'
import type { Records } from '../core/records/records.ts'
import { seriesOf } from './places.ts'

/** What the accounts of a year hold of the templates. */
interface Book {
  first: SchemaPay
  last: SchemaPay
  /** By their codes. */
  items: Map<string, SchemaPay>
  classes: Set<string>
}

/**
 * For which year a template asks. The office writes next year's dates over this year's, or adds them, while this year's classes
 * go on: what this year asks stands in its accounts by then.
 */
export class Years {
  readonly #books = new Map<string, Book>()

  constructor(store: Records, schoolID: string) {
    for (const { year, feePay = [] } of store.find(StudentFees, { schoolID }))
      for (const item of feePay) {
        if (isAdded(item)) continue
        const book = this.#books.get(year) ?? { first: item, last: item, items: new Map(), classes: new Set() }
        this.#books.set(year, book)
        if (item.paySt < book.first.paySt) book.first = item
        if (item.payEn > book.last.payEn) book.last = item
        book.items.set(item.paycd, item)
        book.classes.add(item.classId)
      }
  }

  /** Whose fees the office has opened, by working them out: those of the main classes are all. */
  openIn(year: string, classes: readonly Classyear[]) {
    const known = this.#books.get(year)?.classes
    const opened = new Set(classes.flatMap(aClass => (known?.has(aClass._id) ? seriesOf(aClass) : [])))
    return classes.filter(aClass => opened.has('Main') || opened.has(seriesOf(aClass)))
  }

  spanOf(year = '') {
    const book = this.#books.get(year)
    return book && spanOf([book.first, book.last])
  }

  itemsIn({ code, feeObj }: FeeTemplate, year: string) {
    return feeObj.flatMap(item => {
      const paycd = `${code}-${item.uniqueId}`
      if (!this.#isOfAnother(year, paycd, item)) return { ...item, paycd }
      const booked = this.#books.get(year)?.items.get(paycd)
      if (!booked) return []
      const { title, paySt, payEn, validSt, validEn } = booked
      // What was booked of a bus is one passenger's fare.
      const payIn = booked.months ? item.payIn : booked.payIn
      return { uniqueId: item.uniqueId, title, payIn, paySt, payEn, validSt, validEn, paycd }
    })
  }

  /** It stands in the accounts of another year, or begins after this one is over. */
  #isOfAnother(year: string, paycd: string, { paySt }: SchemaFee1) {
    const isThere = ([other, { items }]: [string, Book]) =>
      other !== year && items.get(paycd)?.paySt.getTime() === paySt.getTime()
    const { first, last } = this.#books.get(year) ?? {}
    return [...this.#books].some(isThere) || (!!last && paySt > last.payEn && daysBetween(first!.paySt, paySt) >= 345)
  }
}
