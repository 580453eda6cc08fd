import { rolesOf } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dayAt, formatDay, today } from '../../contract/days.ts'
import { personOf } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { historyOf } from '../core/signIn/signIns.ts'

/** An account of a school, with who it is there. */
export interface Member {
  user: User
  role: Partial<UsrRole>
}

/** Whether an account is more than a family's. */
export const isStaff = (role: Partial<UsrRole>) => rolesOf(role).some(name => name !== 'student' && name !== 'parent')

/** So many days count as "lately". */
export const lately = 30

export const firstOfLately = () => addDays(today(), 1 - lately)

/** The days on which the account was used lately. */
export function daysUsed({ user }: Member, first = firstOfLately()) {
  return historyOf(user).days.filter(day => day >= first)
}

export function lastSignIn({ user }: Member) {
  const { last } = historyOf(user)
  return last ? formatDay(dayAt(last)) : 'never'
}

/** The ids of the student whose account it is, or of the parent's children. */
export const studentKeysOf = ({ schoolId, student, studentId, parent, parentOf = [] }: Partial<UsrRole> = {}) =>
  (student && studentId ? [studentId] : parent ? parentOf : []).map(id => `${schoolId}-${id}`)

export const studentsOf = (store: Records, role: Partial<UsrRole> | undefined) =>
  studentKeysOf(role).flatMap(id => store.get(Students, id) ?? [])

/** The contact to whom the account belongs, or the student; nothing where nobody has said whose it is. */
export const ownerId = (store: Records, { userId, student }: Partial<UsrRole>, studentKey: string) =>
  student ? studentKey : store.get(Accounts, userId)?.contactIds?.[studentKey]

/** Whether nobody knows which of a student's contacts an account belongs to, or that one is off the list. */
export const isOpen = (user: Pick<User, 'contactIds'>, student: Student) =>
  !!student.status && !!student.contact?.length && !personOf(user, student)

/** The students of an account of whom that holds. */
export function openStudents(store: Records, user: User) {
  const role = store.first(RoleRecords, { userId: user._id })
  if (!role?.parent) return []
  return studentsOf(store, role).filter(each => isOpen(user, each))
}

/** Whether any of the student's contacts has lost the access. */
export const hasEnded = ({ _id, accessEnded = [] }: Student) => accessEnded.some(id => id !== _id)

/**
 * Whether an account doesn't open the student's pages, though it is one of the family's: its owner's access has ended, or it may be
 * that person's, for all that anybody has said.
 */
export function isClosed(store: Records, role: Partial<UsrRole>, student: Student) {
  const owner = ownerId(store, role, student._id)
  return owner === undefined ? hasEnded(student) : !!student.accessEnded?.includes(owner)
}

/** The students whose pages it does open. */
export const openedBy = (role: Partial<UsrRole> | undefined) => role?.alist?.addInfo?.stdlistKey ?? []

/** The students whose pages an account could open by its former role record, and can't by the present one. */
export const studentsLost = (was: UsrRole | undefined, is: UsrRole | undefined) =>
  openedBy(was).filter(id => !openedBy(is).includes(id))

/** By their user names. */
export function membersOf(store: Records, school: string): Member[] {
  const roles = new Map(store.find(RoleRecords, { schoolId: school }).map(role => [role.userId, role]))
  return store
    .find(Accounts, { 'profile.schoolID': school }, { sort: { username: 1 } })
    .map(user => ({ user, role: roles.get(user._id) ?? {} }))
}

export const isStudents = ({ role }: Member) => !!role.student
export const isParents = (member: Member) => !isStudents(member)

/** Answers the accounts of each student's family, by the id of the student's record. The student's own come first. */
export function familiesOf(members: Member[]): (studentId: string | undefined) => Member[] {
  const inOrder = [...members.filter(isStudents), ...members.filter(isParents)]
  const ties = inOrder.flatMap(member => openedBy(member.role).map(id => ({ id, member })))
  const byStudent = groupBy(ties, tie => tie.id)
  return (studentId = '') => byStudent.get(studentId)?.map(tie => tie.member) ?? []
}

/** The classes, groups and routes that run, in the order of their names. */
export const classesOf = (store: Records, school: string) =>
  store.find(Classes, { schoolID: school, status: true }).sort((a, b) => compare(a._id, b._id))

export const accountCalled = (store: Records, userId: string) => store.get(Accounts, userId)?.username ?? userId
