import { Classes } from '../../../contract/classes/kinds.ts'
import { className } from '../../../contract/classes/names.ts'
import { atWorkIn, hasLeft } from '../../../contract/classes/stays.ts'
import type { EmployeeClass } from '../../../contract/people/employee.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { inHalves } from '../../core/records/inHalves.ts'
import type { Records } from '../../core/records/records.ts'
import { Rolls } from './rolls.ts'
import { isAway } from './stays.ts'

/**
 * Who belongs to a class, a group or a bus route is said by the class, in one line for each person. Diya joins 5 A in June,
 * moves to 5 B in September, and comes back in December:
 *
 *     rolls.join('GRN-2026-5-A', diya, { doj: '2026-06-01' })   5 A: { doj: June }
 *
 *     rolls.join('GRN-2026-5-B', diya, { doj: '2026-09-01' })   5 A: { doj: June, dol: September }
 *     rolls.leave('GRN-2026-5-A', diya._id, '2026-09-01')       5 B: { doj: September }
 *
 *     rolls.join('GRN-2026-5-A', diya, { doj: '2026-12-01' })   5 A: { doj: December, earlier: [{ doj: June, dol: September }] }
 *     rolls.leave('GRN-2026-5-B', diya._id, '2026-12-01')       5 B: { doj: September, dol: December }
 *
 * On the day of a move she belongs to the new class. A move that is noted for later leaves her where she is until then.
 * Her own record and her family's account repeat the classes, and follow by themselves (`mirrors.ts`). What such a line
 * keeps of the past is said in `stays.ts`, and what else follows in `consequences.ts`.
 */

/**
 * The one way in which classes, groups and bus routes and their members change. Each class is written once when the work
 * is done, and with it all that follows: its seats, the students' and employees' own lists, the role lists, the fees. So
 * give it all rows of a sheet at once; what those rows set off, such as a student's leaving, becomes part of the same
 * change. A step that throws has changed nothing, and the work may go on after it.
 */
export function changeMembership<T>(store: Records, work: (rolls: Rolls) => T): T {
  const { underWay } = store
  if (underWay.work instanceof Rolls) return work(underWay.work)
  const rolls = new Rolls(store)
  underWay.work = rolls
  try {
    const result = work(rolls)
    rolls.settle()
    return result
  } finally {
    underWay.work = undefined
  }
}

/**
 * For what nobody has asked for, such as the work of the night: what is refused to one is written in the log, and holds up
 * nobody else.
 */
export function eachForItself<T>(store: Records, all: readonly T[], work: (one: T, rolls: Rolls) => void) {
  const doFor = (some: readonly T[]) =>
    changeMembership(store, rolls => {
      for (const one of some) work(one, rolls)
    })
  for (const { error } of inHalves(store, all, doFor)) console.error(error)
}

/** Days of joining and leaving that were noted in advance come by themselves. */
export function daily(store: Records) {
  eachForItself(store, store.find(Classes, { status: true }), (aClass, rolls) => {
    rolls.tidy(aClass._id)
    for (const line of aClass.studentList ?? []) {
      const student = store.get(Students, line._id)
      const known = student?.currClasses?.find(each => each.classId === aClass._id)
      if (student && known && (hasLeft(line) || !!known.from !== isAway(line))) rolls.personChanged(student)
    }
    const atWork = atWorkIn(aClass)
    for (const line of aClass.classTeacher ?? []) {
      const isNews = (each: EmployeeClass) =>
        each.status !== atWork.includes(line) && each.cls === className(aClass) && each.year === aClass.year
      const employee = store.get(Employees, line._id)
      if (!employee?.clsList?.some(isNews)) continue
      if (hasLeft(line)) rolls.release(aClass._id, employee._id, line.dol)
      rolls.personChanged(employee)
    }
  })
}

/** Everybody's lists begin with the running year. */
export function turnYear(store: Records, schoolID: string) {
  changeMembership(store, rolls => {
    for (const aClass of store.find(Classes, { schoolID, status: true })) rolls.classChanged(aClass, aClass, true)
  })
}
