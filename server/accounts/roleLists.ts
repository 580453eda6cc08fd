import { isDeepStrictEqual } from 'node:util'
import { rolesOf } from '../../contract/access.ts'
import { Accounts, ListedUsers, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { RoleClass, RoleList, User, UsrRole } from '../../contract/accounts/user.ts'
import { atWorkIn, type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { runningFirst } from '../../contract/classes/years.ts'
import { dayOf, isWithin, today } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { studentClsSchema } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { isToCome } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'
import { isClosed, studentsOf } from './members.ts'

/** Stores who a person is in a school: the flags, the role assignments that follow from them, and the role list. */
export function assignRoles(store: Records, role: Omit<UsrRole, '_id'> & { _id?: string }) {
  const before = store.first(RoleRecords, { userId: role.userId })
  const addInfo = roleList(store, role)
  const listed = role.asListed && { teacher: addInfo.teacher }
  const saved = store.put(RoleRecords, { ...role, ...listed, _id: before?._id ?? role._id, alist: { addInfo } })
  const user = store.get(Accounts, role.userId)
  if (user) {
    const elsewhere = (user.roles ?? []).filter(each => each.scope !== role.schoolId && each.scope !== before?.schoolId)
    const here = rolesOf(saved).map(name => ({ role: name, scope: saved.schoolId }))
    const set = { roles: [...elsewhere, ...here], 'profile.schoolID': saved.schoolId }
    // An account that an operator gives to another school loses its roles. This one has just been given them.
    store.withoutRules.update(Accounts, user._id, { set })
    listAsChanged(store, user._id, saved.schoolId, saved.oDate)
  }
}

/** A record without roles would still belong to the school and get its messages. The account stays the school's. */
export function withdrawRoles(store: Records, user: User) {
  for (const role of store.find(RoleRecords, { userId: user._id })) store.remove(RoleRecords, role._id)
  store.update(Accounts, user._id, { set: { roles: user.roles?.filter(each => !each.scope) ?? [] } })
  const schoolId = user.profile?.schoolID
  if (schoolId) listAsChanged(store, user._id, schoolId)
  else store.remove(ListedUsers, user._id)
}

export const listAsChanged = (store: Records, userId: string, schoolId: string, oDate = new Date()) =>
  void store.put(ListedUsers, { _id: userId, schoolId, oDate })

/** Whether an account is only a family's, and its children have all left that school. Then the next one may have it. */
export const isFree = (role: UsrRole) =>
  rolesOf(role).every(each => each === 'student' || each === 'parent') &&
  !!role.alist?.addInfo?.stdlist?.every(each => each.left)

/** Whether the school has given the employee a main class to teach. */
const teaches = (store: Records, { schoolId, employeeId }: Omit<UsrRole, '_id'>) =>
  store
    .find(Classes, { 'classTeacher._id': `${schoolId}-${employeeId}`, status: true, typeOfClass: 'Main' })
    .flatMap(atWorkIn)
    .some(
      each => each.teacherID === employeeId && ['Teacher', 'Class-Teacher', 'Coordinator'].includes(each.headTeacher!),
    )

export function rebuildRoleList(store: Records, role: UsrRole) {
  const alist = { addInfo: roleList(store, role) }
  if (isDeepStrictEqual(role.alist, alist)) return
  if (isDeepStrictEqual(rolesOf(role), rolesOf({ ...role, alist })))
    store.update(RoleRecords, role._id, { set: { alist } })
  else assignRoles(store, role)
}

/** Gathers whom and what the user's roles reach: own record or children, their classes, the classes served. */
function roleList(store: Records, role: Omit<UsrRole, '_id'>): RoleList {
  const key = (id: string) => `${role.schoolId}-${id}`
  const students = studentsOf(store, role).filter(each => !isClosed(store, role, each))
  const entry = (one: Classyear): RoleClass => ({
    id: one._id,
    desc: one.classDescription ?? className(one),
    type: one.typeOfClass ?? '',
    classNo: className(one),
    ...(one.year && { year: one.year }),
    ...(one.classbadgeId && { classbadgeId: one.classbadgeId }),
  })
  const { currYear = '' } = store.get(Schools, role.schoolId) ?? {}
  // A class that is running is a family's from the child's first day there. One that has yet to begin gathers them before.
  const isToBegin = ({ validStDt, year = '' }: Classyear) => year > currYear || !isWithin(today(), validStDt, undefined)
  const theirs = ({ classId, showHide, from }: studentClsSchema) => {
    const aClass = showHide ? undefined : store.get(Classes, classId)
    return aClass && (!from || isToBegin(aClass)) ? [aClass] : []
  }
  const classlist = students.flatMap(student =>
    (student.currClasses ?? [])
      .flatMap(theirs)
      .map(one => ({ ...entry(one), studentId: student._id, studentName: studentCalled(student) })),
  )
  const employee = role.employee && role.employeeId ? store.get(Employees, key(role.employeeId)) : undefined
  const classes =
    employee || role.driverOf
      ? store.find(Classes, { schoolID: role.schoolId, status: true }, { sort: { class1: 1, section: 1 } })
      : []
  const served = runningFirst(classes, currYear).filter(
    one =>
      (employee && atWorkIn(one).some(each => each._id === employee._id)) ||
      (employee && one.busDriver?.includes(employee.teacherID)) ||
      one._id === role.driverOf,
  )
  return {
    student: !!role.student && students.length > 0,
    parent: !!role.parent && students.length > 0,
    teacher: role.asListed ? teaches(store, role) : !!role.teacher,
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
    classtlist: served.map(one => ({ ...entry(one), section: one.section ?? '' })),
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
