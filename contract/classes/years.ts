import { type AnyDay, type CalendarDate, dayOf, formatDay, isWithin, today } from '../days.ts'
import type { School } from '../setup/school.ts'

/** While two years overlap, their classes stand side by side under the same names. */

interface Dated {
  year?: string
}

export const yearAfter = ({ currYear }: Pick<School, 'currYear'>) => String(Number(currYear) + 1)

/** The school's year on a day from today on. The office says when the next one begins, and then it does so by itself. */
export function yearOn({ currYear, nextYear = '', nextYearStDt }: School, day: AnyDay) {
  return nextYear > currYear && nextYearStDt && isWithin(day, nextYearStDt, undefined) ? nextYear : currYear
}

/** Those of the running year first, and otherwise in the order given. */
export const runningFirst = <T extends Dated>(classes: readonly T[], running: string | undefined) =>
  classes.toSorted((one, other) => Number(other.year === running) - Number(one.year === running))

/** A class's name in a list: with its year, where the list has more than one. */
export const withYear = (name: string, { year }: Dated, among: readonly Dated[]) =>
  year && among.some(other => other.year && other.year !== year) ? `${name} (${year})` : name

/** Of who is yet to come: "from 04-Jan-27". */
export const fromWhen = (day: CalendarDate | undefined) =>
  day && dayOf(day) > today() ? `from ${formatDay(day)}` : undefined

/** As a student's or an employee's own record has it. */
interface Membership extends Dated {
  cls?: string
  from?: CalendarDate
}

const withStart = (name: string, { from }: Membership) => [name, fromWhen(from)].filter(Boolean).join(' ')

/** The names of all these: "5-B", "5-A from 04-Jan-27". */
export const namesOf = (classes: readonly Membership[] = [], among: readonly Dated[] = classes) =>
  classes.map(each => withStart(withYear(each.cls ?? '', each, among), each))

/** The same in one line, each with its year: "5-B(2026), 5-A(2026) from 04-Jan-27". */
export const datedNames = (classes: readonly Membership[] = []) =>
  classes.map(each => withStart(`${each.cls}(${each.year})`, each)).join(', ')
