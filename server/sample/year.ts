import { addMonths, dateOf, monthOf, today } from '../../contract/days.ts'

/**
 * The sample's academic year, named after the calendar year in which it began. It is in its seventh month whenever the
 * sample is built, so that all that has happened in the classes fits into it, and something is still to come.
 */
export function sampleYear(day = today()) {
  const first = monthOf(addMonths(day, -6))
  return { year: first.slice(0, 4), yearStart: dateOf(first) }
}
