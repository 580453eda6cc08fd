import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import { personOf } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Person } from '../../contract/people/userIds.ts'
import type { Records } from '../core/records/records.ts'

/**
 * A family's account belongs to the student, or to one of the student's contacts, by id. It is known from the code that went to
 * that contact, or from the office. Until then it signs as “Parent of …”.
 */

/** The ids of the student whose account it is, or of the parent's children. */
export const studentKeysOf = ({ schoolId, student, studentId, parent, parentOf = [] }: Partial<UsrRole> = {}) =>
  (student && studentId ? [studentId] : parent ? parentOf : []).map(id => `${schoolId}-${id}`)

export const studentsOf = (store: Records, role: Partial<UsrRole> | undefined) =>
  studentKeysOf(role).flatMap(id => store.get(Students, id) ?? [])

/** Of an employee's accounts, or of all that a student's family has, also those that don't open the student's pages. */
export function rolesFor(store: Records, person: Person) {
  if ('teacherID' in person) return store.find(RoleRecords, { 'alist.addInfo.empIdf': person._id })
  const { _id, schoolID: schoolId, studentID: id } = person
  return store
    .find(RoleRecords, { schoolId, $or: [{ parentOf: id }, { studentId: id }] })
    .filter(role => studentKeysOf(role).includes(_id))
}

/** The contact to whom the account belongs, or the student; nothing where nobody has said whose it is. */
export const ownerId = (store: Records, { userId, student }: Partial<UsrRole>, studentKey: string) =>
  student ? studentKey : store.get(Accounts, userId)?.contactIds?.[studentKey]

/** Whether nobody knows which of a student's contacts an account belongs to, or that one is off the list. */
export const isOpen = (user: User | undefined, student: Student) =>
  !!student.status && !!student.contact?.length && !personOf(user, student)

/** The students of an account of whom that holds. */
export function openStudents(store: Records, user: User) {
  const role = store.first(RoleRecords, { userId: user._id })
  return role?.parent ? studentsOf(store, role).filter(each => isOpen(user, each)) : []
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
