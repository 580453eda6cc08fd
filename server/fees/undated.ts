import { Classes } from '../../contract/classes/kinds.ts'
import { type Day, dayOf } from '../../contract/days.ts'
import { isAdded } from '../../contract/fees/account.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import { type FeeTemplate, payCode, type SchemaFee1, type SchemaPay } from '../../contract/fees/records.ts'
import { spanOf } from '../../contract/fees/schedule.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { codesIn, isNamed } from './charges.ts'

/**
 * Templates on record may not say for which school year their items are. They get that once, and keep it: from the accounts
 * that hold the item, or else by its dates, which is a guess.
 */
export function daily(store: Records) {
  const undated = store.find(FeeTemplates).filter(({ feeObj }) => feeObj.some(item => !item.year))
  for (const [schoolID, templates] of groupBy(undated, template => template.schoolID)) {
    const books = booksOf(store, schoolID)
    for (const template of templates) store.withoutRules.put(FeeTemplates, dated(store, template, books))
  }
}

/** What the accounts of a year hold of the templates, by their codes. */
interface Book {
  year: string
  last: Day
  items: Map<string, SchemaPay>
}

function booksOf(store: Records, schoolID: string): Book[] {
  const charged = store
    .find(StudentFees, { schoolID })
    .flatMap(({ year, feePay = [] }) => feePay.flatMap(item => (isAdded(item) ? [] : { year, item })))
  return [...groupBy(charged, each => each.year)].map(([year, lines]) => {
    const items = new Map(lines.map(({ item }) => [item.paycd, item]))
    return { year, last: spanOf([...items.values()]).last, items }
  })
}

function dated(store: Records, template: FeeTemplate, books: Book[]): FeeTemplate {
  const { schoolID } = template
  const { currYear } = store.need(Schools, schoolID)
  const running = books.find(({ year }) => year === currYear)
  const years = store
    .find(Classes, { schoolID })
    .flatMap(aClass => (isNamed(template, codesIn(aClass)) ? (aClass.year ?? []) : []))
    .sort()
  const yearOf = (item: SchemaFee1) => {
    const booked = books.find(
      ({ items }) => items.get(payCode(template, item))?.paySt.getTime() === item.paySt.getTime(),
    )
    if (booked) return booked.year
    if (running && dayOf(item.paySt) > running.last) return String(Number(currYear) + 1)
    return years.find(year => year >= currYear) ?? currYear
  }
  const feeObj = template.feeObj.map(item => ({ ...item, year: item.year ?? yearOf(item) }))
  const earlier = feeObj.flatMap(item =>
    books.flatMap(({ year, items }) => {
      const booked = items.get(payCode(template, item))
      if (!booked || year === item.year) return []
      const { title, paySt, payEn, validSt, validEn, months } = booked
      // What was booked of a bus is one passenger's fare.
      return { ...item, year, title, payIn: months ? item.payIn : booked.payIn, paySt, payEn, validSt, validEn }
    }),
  )
  return { ...template, feeObj, ...(earlier.length && { earlier }) }
}
