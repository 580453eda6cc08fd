import type { RollLine } from '../../../contract/classes/classyear.ts'
import { hasLeft, isOverBy } from '../../../contract/classes/stays.ts'
import { type AnyDay, dateOf, formatDay, isWithin, today } from '../../../contract/days.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { wrong } from '../../core/rights/refusals.ts'
import { defined, ended, isToCome, type Said, tidied } from './stays.ts'

/** The lists of a class have one line for each student and each employee. Here these are entered, ended and struck out. */

type Line = Pick<RollLine, '_id' | 'doj' | 'dol'>

/** Who has left the school may stay on a list, but comes back to none. */
export function assertAtSchool(person: Student | Teacher | undefined, line: Line, known: Line | undefined) {
  if (!person || person.status || hasLeft(line) || (known && !hasLeft(known))) return
  const name = 'studentID' in person ? studentCalled(person) : person.teacherName
  throw wrong(`${name} has left the school. Please make the record active first.`)
}

/**
 * Puts somebody on the list, where what isn't given stays as it is; `first` is the day of joining for want of another. Answers
 * whether nobody was there until now.
 */
export function enter<T extends Line>(
  list: T[],
  person: Student | Teacher,
  given: Said<T>,
  first = dateOf(today()),
  asKept = (line: T, _known: T | undefined) => line,
) {
  const at = list.findIndex(each => each._id === given._id)
  const known = list[at]
  const isNew = !known || hasLeft(known) || isOverBy(known, given.doj ?? undefined)
  // A row with a day of leaving, or with an emptied one, corrects the known stay.
  const begins = isNew && !(known && given.dol !== undefined)
  const said = { ...known, ...(begins && { doj: first, dol: null }), ...defined(given) }
  const wanted = Object.fromEntries(Object.entries(said).filter(([, value]) => value != null)) as unknown as T
  if (given.dol && !isWithin(given.dol, wanted.doj, undefined))
    throw wrong(`The day of leaving can’t be before that of joining, ${formatDay(wanted.doj)}.`)
  assertAtSchool(person, wanted, known)
  write(list, given._id!, asKept(wanted, known))
  return isNew || isToCome(known)
}

/** Whoever writes a line writes it here, and it is kept as `tidied` has it. */
function write<T extends Line>(list: T[], id: string, line: T | undefined) {
  const at = list.findIndex(each => each._id === id)
  const kept = line && tidied(line)
  list.splice(at < 0 ? list.length : at, 1, ...(kept ? [kept] : []))
}

/** Puts in the place of somebody's line what is left of it. Answers whether that is anything else. */
export function revise<T extends Line>(list: T[], id: string, rest: (line: T) => T | undefined) {
  const line = list.find(each => each._id === id)
  const left = line && rest(line)
  if (left !== line) write(list, id, left)
  return left !== line
}

/** Who is away from that day on. Who has left before then, or is to, does so. */
export const end = (list: Line[], id: string, on: AnyDay) =>
  revise(list, id, line => (isOverBy(line, on) ? line : ended(line, on)))

/** Who was to leave stays after all. */
export const keep = (list: Line[], id: string) =>
  revise(list, id, line => (hasLeft(line) ? line : { ...line, dol: undefined }))

export const restore = <T extends Line>(list: T[], line: T) => write(list, line._id!, line)

export const strike = (list: Line[], id: string) => revise(list, id, () => undefined)
