import type { ReportPeriod } from '../../contract/attendance/reports.ts'
import { type Day, formatDay, todayAnywhere } from '../../contract/days.ts'
import { assertPeriod, wrong } from '../core/access.ts'

export function refuseFuture(date: Day) {
  if (date > todayAnywhere().latest) throw wrong('Date is in future')
}

/** The period as a report names it. Refuses one that is none. */
export function periodOf(from: Day, to: Day): ReportPeriod {
  assertPeriod(from, to)
  return { sDate: formatDay(from), eDate: formatDay(to) }
}
