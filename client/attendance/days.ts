import { type Day, isDay, today } from '../../contract/days.ts'

/** What is wrong with a date for which attendance is to be taken. */
export function dayProblem(date: Day, now = today()): string | undefined {
  if (!date) return 'Date needs to be entered'
  if (!isDay(date)) return 'Date is incorrect'
  if (date > now) return 'Date is in future'
  return undefined
}
