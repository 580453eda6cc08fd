import { isDeepStrictEqual } from 'node:util'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { atWorkIn, type Classyear, className, hasLeft, type StObj } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { runningFirst } from '../../../contract/classes/years.ts'
import type { EmployeeClass, Teacher } from '../../../contract/people/employee.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student, studentClsSchema } from '../../../contract/people/student.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { rebuildRoleList } from '../../accounts/roleLists.ts'
import type { Records } from '../../core/records/records.ts'
import { followApproval } from '../../messages/approvers.ts'
import { defined, isToCome } from './stays.ts'

/** The ids of those whose lists may no longer agree with the classes. */
export type Concerned = Record<'schools' | 'students' | 'employees' | 'classes', Set<string>> & {
  /** By student, the classes in which they never were after all. */
  never: Map<string, string[]>
}

/** What people are called is said by their own records. The lists of the classes only repeat it. */
function renameMembers(store: Records, { schools, students, employees }: Concerned) {
  for (const schoolID of schools)
    for (const aClass of store.find(Classes, { schoolID })) {
      const studentList = renamed(aClass.studentList, students, id => store.get(Students, id), namesOfStudent)
      const classTeacher = renamed(aClass.classTeacher, employees, id => store.get(Employees, id), namesOfEmployee)
      if (studentList || classTeacher) store.put(Classes, { ...aClass, ...defined({ studentList, classTeacher }) })
    }
}

export const namesOfStudent = (student: Student) => {
  const { _id, studentID, admissionNo } = student
  return defined({ _id, studentID, studentName: studentCalled(student), admissionNo })
}

export const namesOfEmployee = ({ _id, teacherID, teacherName }: Teacher) => ({ _id, teacherID, teacherName })

/** The list with the names that these people have now; nothing where it has them already. */
function renamed<T extends { _id?: string }, P>(
  list: T[] | undefined,
  ids: Set<string>,
  personOf: (id: string) => P | undefined,
  namesOf: (person: P) => Partial<T>,
) {
  const next = list?.map(line => {
    const person = ids.has(line._id!) && personOf(line._id!)
    const names = person ? namesOf(person) : {}
    return Object.entries(names).every(([field, value]) => line[field as keyof T] === value)
      ? line
      : { ...line, ...names }
  })
  return next?.some((line, place) => line !== list![place]) ? next : undefined
}

/** The classes say who belongs to them. Students, employees and role records only repeat it, each for itself. */
export function mirrorClasses(store: Records, concerned: Concerned) {
  const { schools, students, employees } = concerned
  if (![students, employees, concerned.classes].some(each => each.size)) return
  renameMembers(store, concerned)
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
      const key = (id: string | undefined) => `${schoolId}-${id}`
      if (
        [role.studentId, ...(role.parentOf ?? [])].some(id => students.has(key(id))) ||
        employees.has(key(role.employeeId)) ||
        concerned.classes.has(role.driverOf ?? '')
      ) {
        rebuildRoleList(store, role)
        const served = store.get(RoleRecords, role._id)?.alist?.addInfo?.classtlistKey ?? []
        followApproval(store, role, served, role.alist?.addInfo?.classtlistKey ?? [])
      }
    }
}

const isMain = (aClass: Classyear) => aClass.typeOfClass === 'Main'

function mirrorStudents(store: Records, classes: Classyear[], { students, never }: Concerned) {
  const current = new Map<string | undefined, studentClsSchema[]>([...students].map(id => [id, []]))
  const places = classes
    .filter(aClass => aClass.status)
    .flatMap(aClass => (aClass.studentList ?? []).map(place => ({ of: aClass, place })))
    .filter(({ place }) => current.has(place._id) && !hasLeft(place))
  // Where the student is today comes before what is only noted for later.
  places.sort(
    (a, b) => Number(isMain(b.of)) - Number(isMain(a.of)) || Number(isToCome(a.place)) - Number(isToCome(b.place)),
  )
  for (const { of, place } of places) current.get(place._id)!.push(membership(of, place))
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
    const atWork = new Set(aClass.status ? atWorkIn(aClass) : [])
    for (const place of aClass.classTeacher ?? [])
      lists.get(place._id)?.push({
        cls: className(aClass),
        year: aClass.year ?? '',
        type: aClass.typeOfClass ?? '',
        role: place.headTeacher ?? '',
        status: atWork.has(place),
      })
  }
  for (const [id, clsList] of lists) {
    const employee = store.get(Employees, id)
    if (employee && !isDeepStrictEqual(clsList, employee.clsList))
      store.update(Employees, employee._id, { set: { clsList } })
  }
}

/** The place in a class as the student's own record has it. */
export const membership = (aClass: Classyear, place?: StObj): studentClsSchema => ({
  classId: aClass._id,
  class1: aClass.class1,
  cls: className(aClass),
  type: aClass.typeOfClass,
  status: true,
  section: aClass.section,
  year: aClass.year,
  feeId: place?.feeId,
  classDescription: aClass.classDescription,
  showHide: !!aClass.hideClass,
  ...(place?.enteredBy && { enteredBy: place.enteredBy }),
  ...(place && isToCome(place) && { from: place.doj }),
})

/** The student's classes, with those that no longer have the student among the old ones, unless that was a mistake. */
function classLists({ currClasses = [], oldClasses = [] }: Student, now: studentClsSchema[], never: string[] = []) {
  const isIn = (list: studentClsSchema[], { classId }: studentClsSchema) => list.some(each => each.classId === classId)
  const left = currClasses.filter(each => !isIn(oldClasses, each)).map(each => ({ ...each, status: false }))
  const old = [...oldClasses, ...left].filter(each => !isIn(now, each) && !never.includes(each.classId!))
  return { currClasses: now, oldClasses: old }
}

/** The student's other main classes of that year. */
export const mainsBeside = (store: Records, id: string, { _id, typeOfClass, year }: Classyear) =>
  store
    .need(Students, id)
    .currClasses?.filter(
      each => typeOfClass === 'Main' && each.type === 'Main' && each.year === year && each.classId !== _id,
    ) ?? []
