import { isDeepStrictEqual } from 'node:util'
import { isOperator, rolesOf } from '../../contract/access.ts'
import { Accounts, ListedUsers, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { RoleClass, RoleList, User, UsrRole } from '../../contract/accounts/user.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { atWorkIn } from '../../contract/classes/stays.ts'
import { runningFirst } from '../../contract/classes/years.ts'
import { dayOf, isWithin, today } from '../../contract/days.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { isToCome } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'
import { isClosed, studentsOf } from './owners.ts'

/** Of whoever runs a school alone, or steps in wherever somebody is missing: the work of most offices is for its own role. */
export const allOffices = {
  admin: true,
  superApprover: true,
  seniorMgmt: true,
  feeMgmt: true,
  leaveMgmt: true,
  fleetMgmt: true,
  inventory: true,
  tailor: true,
  admissions: true,
  attendanceemp: true,
  attendancestd: true,
} as const satisfies Partial<UsrRole>

/** Stores who a person is in a school, and whom and what that reaches. */
export function assignRoles(store: Records, role: Omit<UsrRole, '_id'> & { _id?: string }) {
  const { userId, schoolId, oDate } = role
  const user = store.get(Accounts, userId)
  // Only an operator is in a school without a role there.
  if (user && !rolesOf({ ...role, alist: undefined }).length && !isOperator(user)) return withdrawRoles(store, user)
  const _id = store.first(RoleRecords, { userId })?._id ?? role._id
  store.put(RoleRecords, { ...role, ...listsOf(store, role), _id })
  if (!user) return
  // An account that an operator gives to another school loses its roles. This one has just been given them.
  store.withoutRules.update(Accounts, userId, { set: { 'profile.schoolID': schoolId } })
  listAsChanged(store, userId, schoolId, oDate)
}

/** A record without roles would still belong to the school and get its messages. The account stays the school's. */
export function withdrawRoles(store: Records, { _id: userId, profile }: User) {
  for (const role of store.find(RoleRecords, { userId })) store.remove(RoleRecords, role._id)
  if (profile?.schoolID) listAsChanged(store, userId, profile.schoolID)
  else store.remove(ListedUsers, userId)
}

/** What stays of an account's roles without the employment. */
export const asParent = ({ userId, schoolId, parent, parentOf }: Omit<UsrRole, '_id'>) => ({
  userId,
  schoolId,
  parent,
  parentOf,
  oDate: new Date(),
})

const listAsChanged = (store: Records, userId: string, schoolId: string, oDate = new Date()) =>
  void store.put(ListedUsers, { _id: userId, schoolId, oDate })

/** Whether an account is more than a family's. */
export const isStaff = (role: Partial<UsrRole>) => rolesOf(role).some(name => name !== 'student' && name !== 'parent')

/** Whether an account is only a family's, and its children have all left that school. Then the next one may have it. */
export const isFree = (role: UsrRole) => !isStaff(role) && !!role.alist?.addInfo?.stdlist?.every(each => each.left)

/** Whether the school has given the employee a main class to teach. */
const hasMainClass = (store: Records, { schoolId, employeeId }: Omit<UsrRole, '_id'>) =>
  store
    .find(Classes, { 'classTeacher._id': `${schoolId}-${employeeId}`, status: true, typeOfClass: 'Main' })
    .flatMap(atWorkIn)
    .some(
      each => each.teacherID === employeeId && ['Teacher', 'Class-Teacher', 'Coordinator'].includes(each.headTeacher!),
    )

export function rebuildRoleList(store: Records, role: UsrRole) {
  const set = listsOf(store, role)
  if (!isDeepStrictEqual(role.alist, set.alist)) store.update(RoleRecords, role._id, { set })
}

function listsOf(store: Records, role: Omit<UsrRole, '_id'>) {
  const addInfo = roleList(store, role)
  return { alist: { addInfo }, ...(role.asListed && { teacher: addInfo.teacher }) }
}

/** Gathers whom and what the user's roles reach: own record or children, their classes, the classes served. */
function roleList(store: Records, role: Omit<UsrRole, '_id'>): RoleList {
  const students = studentsOf(store, role).filter(each => !isClosed(store, role, each))
  const { currYear = '' } = store.get(Schools, role.schoolId) ?? {}
  const classlist = students.flatMap(student =>
    attended(store, student, currYear).map(one => ({
      ...entryOf(one),
      studentId: student._id,
      studentName: studentCalled(student),
    })),
  )
  const employee = role.employee ? store.get(Employees, `${role.schoolId}-${role.employeeId}`) : undefined
  const served = employee || role.driverOf ? runningFirst(servedBy(store, role, employee), currYear) : []
  return {
    student: !!role.student && students.length > 0,
    parent: !!role.parent && students.length > 0,
    teacher: role.asListed ? hasMainClass(store, role) : !!role.teacher,
    stdlist: students.map(student => ({
      id: student._id,
      studentName: studentCalled(student),
      picture: student.picture ?? '',
      left: !student.status,
      ...(isToCome(student) && { from: dayOf(student.doj!) }),
    })),
    stdlistKey: students.map(student => student._id),
    classlist,
    classlistKey: [...new Set(classlist.map(each => each.id))],
    classtlist: served.map(one => ({ ...entryOf(one), section: one.section ?? '' })),
    classtlistKey: served.map(one => one._id),
    sId: [role.schoolId, ...served.map(one => one._id)],
    ...(employee && {
      empId: employee.teacherID,
      empIdf: employee._id,
      empName: employee.teacherName,
      empurl: employee.picture_url?.src ?? '',
    }),
  }
}

/** A student's classes. One that is running is the family's from the child's first day there; one that has yet to begin gathers them before. */
function attended(store: Records, { currClasses = [] }: Student, currYear: string) {
  const isToBegin = ({ validStDt, year = '' }: Classyear) => year > currYear || !isWithin(today(), validStDt, undefined)
  return currClasses.flatMap(({ classId, showHide, from }) => {
    const aClass = showHide ? undefined : store.get(Classes, classId)
    return aClass && (!from || isToBegin(aClass)) ? [aClass] : []
  })
}

const servedBy = (store: Records, { schoolId, driverOf }: Omit<UsrRole, '_id'>, employee: Teacher | undefined) =>
  store
    .find(Classes, { schoolID: schoolId, status: true }, { sort: { class1: 1, section: 1 } })
    .filter(
      one =>
        one._id === driverOf ||
        (employee &&
          (one.busDriver?.includes(employee.teacherID) || atWorkIn(one).some(each => each._id === employee._id))),
    )

const entryOf = (one: Classyear): RoleClass => ({
  id: one._id,
  desc: one.classDescription ?? className(one),
  type: one.typeOfClass ?? '',
  classNo: className(one),
  ...(one.year && { year: one.year }),
  ...(one.classbadgeId && { classbadgeId: one.classbadgeId }),
})
