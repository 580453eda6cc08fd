/*
 * Gives a school year to template items that lack one, and lists beside them what the same items
 * cost in other years. daily gathers the booked items of a school's accounts, groups them by pay
 * code and hands them to dated, which matches them to each template.
 */
import type { CalendarDate } from '../../contract/days.ts'
import { isAdded } from '../../contract/fees/account.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import { type FeeTemplate, payCode } from '../../contract/fees/records.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'

/**
 * Templates on record may not say for which school year their items are. They get that once, and keep it: from the accounts
 * that hold the item, or else by its dates, which is a guess.
 */
export function daily(store: Records) {
  // A template whose items all have a year is left alone, so a second run finds nothing to do.
  const undated = store.find(FeeTemplates).filter(({ feeObj }) => feeObj.some(item => !item.year))
  for (const [schoolID, templates] of groupBy(undated, template => template.schoolID)) {
    const { currYear } = store.need(Schools, schoolID)
    const items = bookedIn(store, schoolID)
    const running = items.filter(({ year }) => year === currYear)
    // Without the length check a school with nothing booked would count as over, because every
    // holds for an empty list. With 2026 running and the last booked item ending on 2027-05-31, an
    // item from 2027-06-01 goes to 2027, and one from 2027-03-01 to 2026.
    const isOver = (day: CalendarDate) => running.length > 0 && running.every(({ payEn }) => payEn < day)
    const byDate = (day: CalendarDate) => (isOver(day) ? String(Number(currYear) + 1) : currYear)
    const booked = groupBy(items, ({ paycd }) => paycd)
    for (const template of templates) store.withoutRules.put(FeeTemplates, dated(template, booked, byDate))
  }
}

/**
 * Added items are left out, and the account's year overrides any on the item.
 */
const bookedIn = (store: Records, schoolID: string) =>
  store
    .find(StudentFees, { schoolID })
    .flatMap(({ year, feePay = [] }) => feePay.flatMap(item => (isAdded(item) ? [] : { ...item, year })))

function dated(
  template: FeeTemplate,
  booked: ReadonlyMap<string, ReturnType<typeof bookedIn>>,
  byDate: (day: CalendarDate) => string,
): FeeTemplate {
  const items = template.feeObj.map(item => {
    const own = groupBy(booked.get(payCode(template, item)) ?? [], ({ year }) => year)
    // The last booking of a year stands for all of that year.
    const known = [...own.values()].map(alike => alike.at(-1)!)
    const same = known.find(({ paySt }) => paySt.getTime() === item.paySt.getTime())
    // A year already there wins, then that of a booking with the same first day, then the guess.
    const year = item.year ?? same?.year ?? byDate(item.paySt)
    const others = known.filter(each => each.year !== year)
    const earlier = others.map(({ year, title, payIn, paySt, payEn, validSt, validEn, months }) => {
      // What was booked of a bus is one passenger's fare.
      return { ...item, year, title, payIn: months ? item.payIn : payIn, paySt, payEn, validSt, validEn }
    })
    return { item: { ...item, year }, earlier }
  })
  return { ...template, feeObj: items.map(({ item }) => item), earlier: items.flatMap(({ earlier }) => earlier) }
}
