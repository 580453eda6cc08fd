import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft, staysOf } from '../../contract/classes/stays.ts'
import { dayOf } from '../../contract/days.ts'
import { isToCome } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'

/** Who changes the section in the middle of a year takes the marks along: they count where the student has been last. */

/** The other sections of the year in which students of this one have been. */
export function neighboursOf(store: Records, aClass: Classyear) {
  const { _id, schoolID, year, typeOfClass, class1, studentList = [] } = aClass
  if (typeOfClass !== 'Main') return []
  const own = new Set(studentList.map(line => line._id))
  return store
    .find(Classes, { schoolID, year, typeOfClass, class1, _id: { $ne: _id } })
    .filter(other => other.studentList?.some(line => own.has(line._id)))
}

/** The latest of those that have begun. */
const lastStay = (line: RollLine) => staysOf(line).findLast(stay => !isToCome(stay))
const begun = ({ doj }: RollLine) => (doj ? dayOf(doj) : '')

/** The numbers of those who have left the one class and gone on to the other. */
export function movedOn({ studentList: from = [] }: Classyear, { studentList: to = [] }: Classyear) {
  const next = new Map(to.map(line => [line._id, lastStay(line)]))
  const hasMoved = (line: RollLine) => {
    const [here, there] = [lastStay(line), next.get(line._id)]
    return !!here && !!there && hasLeft(here) && (!hasLeft(there) || begun(there) > begun(here))
  }
  return new Set(from.filter(hasMoved).map(line => line.studentID))
}
