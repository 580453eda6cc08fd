import { formatDay } from '../days.ts'
import { isSameId } from '../ids.ts'
import { subjectCalled } from '../people/names.ts'
import type { Classyear, StaffRollLine, subTObj } from './classyear.ts'
import { isAwaited } from './stays.ts'

/** What classes are called, and what is in them. */

/**
 * What the subjects of a class are called, by their codes, wherever each needs a name of its own. Two may be called the same:
 * their categories tell them apart, or else their codes.
 */
export function subjectNames(subList: readonly subTObj[] = []) {
  const ways = [
    subjectCalled,
    (of: subTObj) => `${subjectCalled(of)} (${of.subjectCategory})`,
    (of: subTObj) => `${subjectCalled(of)} (${of.subId})`,
  ]
  const isOwn = (of: subTObj) => (way: (of: subTObj) => string) =>
    subList.every(other => other.subId === of.subId || !isSameId(way(other), way(of)))
  return new Map(subList.map(of => [of.subId, (ways.find(isOwn(of)) ?? ways[2]!)(of)]))
}

/** "5-A"; groups and routes have no section. */
export const className = ({ class1, section }: Pick<Classyear, 'class1' | 'section'>) =>
  [class1, section].filter(Boolean).join('-')

/** As a class is offered for choice: "Fifth-5 B(2024)". */
export const classLabel = ({ classDescription, class1, section, year }: Classyear) =>
  `${classDescription ? `${classDescription}-` : ''}${class1}${section ? ` ${section}` : ''}${year ? `(${year})` : ''}`

export type Naming = Partial<Pick<Classyear, 'schoolID' | 'year' | 'class1' | 'section'>>

export const classIdOf = ({ schoolID, year, class1, section }: Naming) =>
  [schoolID, year, class1, section].filter(Boolean).join('-')

/** Why these can't be the parts of a new class's id. */
export function newClassProblem({ year, class1, section }: Naming) {
  if (!year) return 'year required!'
  if (!/^\d{4}$/.test(year)) return 'The year must have four digits!'
  if (!class1) return 'Class required!'
  for (const [name, code = ''] of Object.entries({ Class: class1, Section: section })) {
    if (/\s/.test(code)) return `${name} cannot have spaces!`
    if (code.includes('-')) return `${name} cannot have dashes!`
  }
}

/** "Class-Teacher", or "Class-Teacher from 01-Feb-27". */
export const roleIn = (aClass: Pick<Classyear, 'validStDt'>, { headTeacher, doj }: StaffRollLine) =>
  [headTeacher, isAwaited(aClass, { doj }) && `from ${formatDay(doj)}`].filter(Boolean).join(' ')

/** Said of a line with `enteredBy`. */
export const untilConfirmed =
  'The records of a student whom a teacher has added stay shut until the office confirms the place. Please ask it to press “Confirm” under “Class Students”.'
