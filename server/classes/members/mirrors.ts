/*
 * Brings the lists that repeat class membership back into step: the students' current and old
 * classes, the employees' class lists and the role lists. `mirrorClasses` reads the classes of the
 * concerned schools once and has the students' and employees' lists worked out from them, not
 * adjusted by what has changed. A student or employee is written only if the result differs, and
 * the role lists are rebuilt last.
 */
import { isDeepStrictEqual } from 'node:util'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { atWorkIn, type Classyear, className, hasLeft, type RollLine } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { runningFirst } from '../../../contract/classes/years.ts'
import type { EmployeeClass } from '../../../contract/people/employee.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import type { Student, studentClsSchema } from '../../../contract/people/student.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { rebuildRoleList } from '../../accounts/roleLists.ts'
import type { Records } from '../../core/records/records.ts'
import { followApproval } from '../../messages/approvers.ts'
import { isAway } from './stays.ts'

/** The ids of those whose lists may no longer agree with the classes. */
export type Concerned = Record<'schools' | 'students' | 'employees' | 'classes', Set<string>> & {
  /** By student, the classes in which they never were after all. */
  never: Map<string, string[]>
}

/** The classes say who belongs to them. Students, employees and role records only repeat it, each for itself. */
export function mirrorClasses(store: Records, concerned: Concerned) {
  const { schools, students, employees } = concerned
  if (![students, employees, concerned.classes].some(each => each.size)) return
  // The order made here carries on into the lists below: employees get their entries class by
  // class, and the sort of the students' lines is stable, so equals stay in this order. Closed
  // classes are read too, because an employee's list keeps them with `status` false.
  const classes = [...schools].flatMap(schoolID =>
    runningFirst(
      store.find(Classes, { schoolID }, { sort: { year: -1, class1: 1, section: 1 } }),
      store.get(Schools, schoolID)?.currYear,
    ),
  )
  mirrorStudents(store, classes, concerned)
  mirrorEmployees(store, classes, employees)
  for (const schoolId of schools)
    for (const role of store.find(RoleRecords, { schoolId })) {
      // Role records hold ids without the school, the concerned sets hold them with it: `S1001` of
      // `GRN` is looked up as `GRN-S1001`. `driverOf` is a whole class id and is compared as it
      // stands.
      const key = (id: string | undefined) => `${schoolId}-${id}`
      if (
        [role.studentId, ...(role.parentOf ?? [])].some(id => students.has(key(id))) ||
        employees.has(key(role.employeeId)) ||
        concerned.classes.has(role.driverOf ?? '')
      ) {
        rebuildRoleList(store, role)
        // `role` was read before the rebuilding and stands for the list as it was, so the new one
        // is fetched from the store to compare the two.
        const served = store.get(RoleRecords, role._id)?.alist?.addInfo?.classtlistKey ?? []
        followApproval(store, role, served, role.alist?.addInfo?.classtlistKey ?? [])
      }
    }
}

const isMain = (aClass: Classyear) => aClass.typeOfClass === 'Main'

function mirrorStudents(store: Records, classes: Classyear[], { students, never }: Concerned) {
  // Everybody concerned begins with an empty list, so a student who is in no class any more is
  // still reached below and loses the current entries.
  const current = new Map<string | undefined, studentClsSchema[]>([...students].map(id => [id, []]))
  // A closed class gives no lines here, so its members lose it from `now` and `classLists` puts it
  // among their old ones. A line that is only to come does count.
  const lines = classes
    .filter(aClass => aClass.status)
    .flatMap(aClass => (aClass.studentList ?? []).map(line => ({ of: aClass, line })))
    .filter(({ line }) => current.has(line._id) && !hasLeft(line))
  // Where the student is today comes before what is only noted for later.
  lines.sort((a, b) => Number(isMain(b.of)) - Number(isMain(a.of)) || Number(isAway(a.line)) - Number(isAway(b.line)))
  // Being a main class weighs more than being there today: a main class that begins next week
  // comes before a group the child is in now.
  for (const { of, line } of lines) current.get(line._id)!.push(membership(of, line))
  for (const [id = '', now] of current) {
    const student = store.get(Students, id)
    if (!student) continue
    const { currClasses, oldClasses = [] } = student
    const lists = classLists(student, now, never.get(id))
    if (!isDeepStrictEqual(lists, { currClasses, oldClasses })) store.update(Students, id, { set: lists })
  }
}

function mirrorEmployees(store: Records, classes: Classyear[], ids: Set<string>) {
  const lists = new Map<string | undefined, EmployeeClass[]>([...ids].map(id => [id, []]))
  for (const aClass of classes) {
    // The set holds the line objects themselves, so `has` only finds lines taken from this same
    // record; a copy of a line would count as not at work.
    const atWork = new Set(aClass.status ? atWorkIn(aClass) : [])
    for (const line of aClass.classTeacher ?? [])
      lists.get(line._id)?.push({
        cls: className(aClass),
        year: aClass.year ?? '',
        type: aClass.typeOfClass ?? '',
        role: line.headTeacher ?? '',
        status: atWork.has(line),
      })
  }
  for (const [id, clsList] of lists) {
    const employee = store.get(Employees, id)
    if (employee && !isDeepStrictEqual(clsList, employee.clsList))
      store.update(Employees, employee._id, { set: { clsList } })
  }
}

/** The membership of a class as the student's own record has it. */
export const membership = (aClass: Classyear, line?: RollLine): studentClsSchema => ({
  classId: aClass._id,
  class1: aClass.class1,
  cls: className(aClass),
  type: aClass.typeOfClass,
  status: true,
  section: aClass.section,
  year: aClass.year,
  feeId: line?.feeId,
  classDescription: aClass.classDescription,
  showHide: !!aClass.hideClass,
  ...(line?.enteredBy && { enteredBy: line.enteredBy }),
  ...(line && isAway(line) && { from: line.doj }),
})

/** The student's classes, with those that no longer have the student among the old ones, unless that was a mistake. */
function classLists({ currClasses = [], oldClasses = [] }: Student, now: studentClsSchema[], never: string[] = []) {
  const isIn = (list: studentClsSchema[], { classId }: studentClsSchema) => list.some(each => each.classId === classId)
  // Every class held so far is first taken for left, and the next step drops those still in `now`.
  // Had A and now has B: A becomes old. Back in A: A goes from the old ones, and B takes its
  // place.
  const left = currClasses.filter(each => !isIn(oldClasses, each)).map(each => ({ ...each, status: false }))
  const old = [...oldClasses, ...left].filter(each => !isIn(now, each) && !never.includes(each.classId!))
  return { currClasses: now, oldClasses: old }
}

/** The student's other main classes of that year. */
export const otherMainClasses = (store: Records, id: string, { _id, typeOfClass, year }: Classyear) =>
  store
    .need(Students, id)
    .currClasses?.filter(
      each => typeOfClass === 'Main' && each.type === 'Main' && each.year === year && each.classId !== _id,
    ) ?? []
