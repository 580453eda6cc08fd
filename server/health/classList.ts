import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft, wasThereOn } from '../../contract/classes/stays.ts'
import type { AnyDay } from '../../contract/days.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'

/** A student's line in the list of a class. Of one who has left, the class records only the days before. */
export function lineOf(store: Records, classId: string, studentId: string, day: AnyDay) {
  const line = store.get(Classes, classId)?.studentList?.find(each => each._id === studentId)
  if (!line || (hasLeft(line) && !wasThereOn(day, line))) throw wrong('This student is not in this class.')
  return line
}
