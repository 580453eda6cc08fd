import dayjs from 'dayjs'
import type { Day } from '../../contract/attendance/calls.ts'

export const today = (): Day => dayjs().format('YYYY-MM-DD')

/** Today's calendar date on this device, as the start of that day in UTC. */
export const startOfToday = () => new Date(today())

/** What is wrong with a date for which attendance is to be taken. */
export function dayProblem(date: Day, now = today()): string | undefined {
  if (!date) return 'Date needs to be entered'
  if (!dayjs(date).isValid()) return 'Date is incorrect'
  if (date > now) return 'Date is in future'
  return undefined
}
