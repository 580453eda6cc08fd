import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, dayAt, formatDay, today } from '../../contract/days.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, Refused, wrong } from '../core/rights/access.ts'
import { historyOf } from '../core/signIn/signIns.ts'
import { openedBy } from './owners.ts'
import { isFree } from './roleLists.ts'

/** The accounts of a school, and how much they are used. */

/** An account of a school, with who it is there. */
export interface Member {
  user: User
  role: Partial<UsrRole>
}

/** So many days count as "lately". */
export const lately = 30

export const firstOfLately = () => addDays(today(), 1 - lately)

/** The days on which the account was used lately. */
export const daysUsed = ({ user }: Member, first = firstOfLately()) => historyOf(user).days.filter(day => day >= first)

export function lastSignIn({ user }: Member) {
  const { last } = historyOf(user)
  return last ? formatDay(dayAt(last)) : 'never'
}

/** The accounts that a school looks after: those of its people, and of those who have asked it for access. */
export function accountBy({ store, everything }: Context, userId: string): User {
  const user = everything.get(Accounts, userId)
  if (!user) throw wrong('This account no longer exists.')
  if (store.get(Accounts, userId)) return user
  const elsewhere = everything.first(RoleRecords, { userId })
  if (elsewhere && !isFree(elsewhere)) throw wrong('This account belongs to another school.')
  if (!store.first('WrkFlw', { creationId: userId })) throw new Refused()
  return user
}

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

/** All accounts of a school, those that were used lately, and in each class those of each student's family. */
export function usageIn(store: Records, school: string) {
  const members = membersOf(store, school)
  const first = firstOfLately()
  const active = new Set(members.filter(each => daysUsed(each, first).length))
  const familyOf = familiesOf(members)
  const classes = classesOf(store, school).map(aClass => ({
    aClass,
    families: presentIn(aClass).map(each => familyOf(each._id)),
  }))
  return { members, active, classes }
}
