import { hasLeft } from '../../../contract/setup/classyear.ts'
import type { Records } from '../../core/records/store.ts'
import { Rolls } from './rolls.ts'

/**
 * The one way in which classes, groups and bus routes and their members change. Each class is written once when the work
 * is done, and with it all that follows: its seats, the students' and employees' own lists and the role lists. So give it
 * all rows of a sheet at once; what those rows set off, such as a student's leaving, becomes part of the same change. A
 * step that throws has changed nothing, and the work may go on after it.
 */
export function changeMembership<T>(store: Records, work: (rolls: Rolls) => T): T {
  if (underWay) return work(underWay)
  const rolls = new Rolls(store)
  underWay = rolls
  try {
    const result = work(rolls)
    rolls.settle()
    return result
  } finally {
    underWay = undefined
  }
}

let underWay: Rolls | undefined

/** Days of leaving that were set in advance come by themselves. */
export function daily(store: Records) {
  changeMembership(store, rolls => {
    // Lists that were kept in another order are put right here.
    for (const { _id: schoolID, currYear } of store.find('School'))
      if (store.first('Classyear', { schoolID, status: true, year: { $ne: currYear } })) turnYear(store, schoolID)
    for (const of of store.find('Classyear', { status: true })) {
      for (const { _id } of of.studentList?.filter(hasLeft) ?? []) {
        const student = store.get('Student', _id)
        if (!student?.currClasses?.some(each => each.classId === of._id)) continue
        rolls.studentChanged(student)
        rolls.change(of._id, {})
      }
      for (const { _id } of of.classTeacher?.filter(hasLeft) ?? []) {
        const employee = store.get('Teacher', _id)
        if (employee) rolls.employeeChanged(employee)
      }
    }
  })
}

/** Everybody's lists begin with the running year. */
export function turnYear(store: Records, schoolID: string) {
  changeMembership(store, rolls => {
    for (const of of store.find('Classyear', { schoolID, status: true })) rolls.classChanged(of, undefined)
  })
}
