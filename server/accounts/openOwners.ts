import { management } from '../../contract/access.ts'
import { notKnown, type OpenOwner } from '../../contract/accounts/ids.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User } from '../../contract/accounts/user.ts'
import { ownersAmong } from '../../contract/people/contacts.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, Refused, wrong } from '../core/rights/access.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { takeUpRequests } from './formerIds.ts'
import { accountBy } from './members.ts'
import { hasEnded, isOpen, openStudents } from './owners.ts'
import { rebuildRoleList } from './roleLists.ts'

/** Accounts of which nobody knows whose they are, and how the office says it. */

/** Stores which of a student's contacts an account belongs to, or that nobody knows it. */
export function noteOwner(store: Records, userId: string, { _id }: Student, contactId: string | undefined) {
  const { [_id]: _, ...others } = store.need(Accounts, userId).contactIds ?? {}
  store.update(Accounts, userId, { set: { contactIds: contactId ? { ...others, [_id]: contactId } : others } })
  if (contactId) takeUpRequests(store, userId, { persons: contactId })
  for (const role of store.find(RoleRecords, { userId })) rebuildRoleList(store, role)
}

/** The office's word on whose an account is. Answers that person, or nobody where the office doesn't know it. */
export function sayOwner({ everything, is }: Context, userId: string, student: Student, contactId: string) {
  if (!is(management)) throw new Refused()
  const owner = student.contact?.find(each => each._id === contactId)
  if (!owner && contactId !== notKnown.value) throw wrong('This person is no longer among the contacts.')
  noteOwner(everything, userId, student, owner?._id)
  return owner
}

/** Those of these students of whom it makes a difference whose the account is, and nobody has said it. Without an account it is a new one. */
const openAmong = (students: Student[], user?: User): OpenOwner[] =>
  students
    .filter(each => isOpen(user, each) && (isUsed(user) || hasEnded(each)))
    .map(each => ({ userId: user?._id ?? '', username: user?.username ?? '', ...ownersAmong(each) }))

export const methods: Handlers = {
  openOwners: managers(({ store, school }, of) =>
    store
      .find(Accounts, { 'profile.schoolID': school()._id }, { sort: { username: 1 } })
      .flatMap(user => openAmong(openStudents(store, user), user))
      .filter(each => !of || [each.username, each.student].includes(of)),
  ),

  openOwnersFor: managers((context, userId, students) =>
    openAmong(
      students.map(id => context.studentOf(id)),
      userId ? accountBy(context, userId) : undefined,
    ),
  ),

  setOwner: managers((context, userId, studentId, contactId) => {
    const student = context.studentOf(studentId)
    const owner = sayOwner(context, accountBy(context, userId)._id, student, contactId)
    if (!owner) return 'A code has to show whose this user id is.'
    const opensNothing = student.accessEnded?.includes(contactId)
    return `This is the user id of ${owner.name}.${opensNothing ? ` It opens nothing of ${studentCalled(student)}: that person’s access has ended.` : ''}`
  }),
}
