import type { ReportPeriod } from '../../contract/attendance/reports.ts'
import { type AnyDay, type Day, formatDay, todayAnywhere } from '../../contract/days.ts'
import { assertPeriod, wrong } from '../core/rights/access.ts'
import { Overtaken } from '../core/rights/refusals.ts'

export function refuseFuture(date: Day) {
  if (date > todayAnywhere().latest) throw wrong('Date is in future')
}

/** Two people may submit the same sheet at once: what the second knew of it no longer holds. */
export function refuseOutdated(known: string | undefined, version: string) {
  if (known !== undefined && known !== version)
    throw new Overtaken('Somebody else has just recorded this attendance. Please submit yours again.')
}

/** The period as a report names it. Refuses one that is none. */
export function periodOf(from: Day, to: Day): ReportPeriod {
  assertPeriod(from, to)
  return { sDate: formatDay(from), eDate: formatDay(to) }
}

/** One date alone means that day. Nothing without a date. */
export function dated<Leave extends { leaveStartDate?: AnyDay; leaveEndDate?: AnyDay }>(leave: Leave) {
  const from = leave.leaveStartDate ?? leave.leaveEndDate
  const to = leave.leaveEndDate ?? from
  return from && to ? [{ ...leave, leaveStartDate: from, leaveEndDate: to }] : []
}

/** "on 05-Jan-27", "from 05-Jan-27 to 08-Jan-27"; nothing without a date. */
export function daysOfLeave(leave: { leaveStartDate?: AnyDay; leaveEndDate?: AnyDay }) {
  const [days] = dated(leave)
  if (!days) return ''
  const [from, to] = [days.leaveStartDate, days.leaveEndDate].map(day => formatDay(day))
  return from === to ? `on ${from}` : `from ${from} to ${to}`
}
