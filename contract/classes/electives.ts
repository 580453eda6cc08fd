import { type AnyDay, dayOf } from '../days.ts'
import type { Classyear, RollLine } from './classyear.ts'

/** What the student had chosen on that day. */
const electivesOn = (day: AnyDay, { electives, formerElectives = [] }: RollLine) =>
  formerElectives.find(({ until }) => dayOf(day) < dayOf(until))?.electives ?? electives

/**
 * Whether somebody on the roll took the subject on a day: for marks, homework, assessments and class work alike. Who has
 * chosen nothing yet may take any.
 */
export function takersOf({ subList = [] }: Pick<Classyear, 'subList'>, subId: string | undefined) {
  const isElective = subList.some(each => each.subId === subId && each.elective)
  // A choice is kept as code and name, and the name may have changed since.
  const codes = subList.map(each => each.subId).sort((one, other) => other.length - one.length)
  const isIt = (chosen: string) => codes.find(code => chosen === code || chosen.startsWith(`${code}-`)) === subId
  return (line: RollLine, day: AnyDay) => {
    const electives = isElective ? electivesOn(day, line) : undefined
    return !electives?.length || electives.some(isIt)
  }
}
