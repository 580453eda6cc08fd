import { wrong } from '../core/access.ts'
import type { Records } from '../core/store.ts'

/** A student's line in the list of a class. */
export function lineOf(store: Records, classId: string, studentId: string) {
  const line = store.get('Classyear', classId)?.studentList?.find(each => each._id === studentId)
  if (!line) throw wrong('This student is not in this class.')
  return line
}
