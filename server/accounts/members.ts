import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dayAt, formatDay, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import { familyOf, notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { historyOf } from '../core/signIn/signIns.ts'

/** An account of a school, with who it is there. */
export interface Member {
  user: User
  username: string
  role: Partial<UsrRole>
}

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

/** The ids in the school of the student whose account it is, or of the parent's children. */
export const studentsOf = ({ student, studentId, parent, parentOf = [] }: Partial<UsrRole>) =>
  student && studentId ? [studentId] : parent ? parentOf : []

export const studentKeysOf = (role: Partial<UsrRole> = {}) => studentsOf(role).map(id => `${role.schoolId}-${id}`)

/** The students whose pages an account could open by its former role record, and can't by the present one. */
export const studentsLost = (was: UsrRole, is: UsrRole | undefined) =>
  studentKeysOf(was).filter(id => !studentKeysOf(is).includes(id))

/** By their user names. */
export function membersOf(store: Records, school: string): Member[] {
  const roles = new Map(store.find(RoleRecords, { schoolId: school }).map(role => [role.userId, role]))
  return store
    .find(Accounts, { 'profile.schoolID': school }, { sort: { username: 1 } })
    .map(user => ({ user, username: user.username ?? '', role: roles.get(user._id) ?? {} }))
}

export interface Family {
  students: Member[]
  parents: Member[]
}

/** Answers the accounts of each student's family, by the student's id in the school. */
export function familiesOf(members: Member[]): (studentID: string | undefined) => Family {
  const ties = members.flatMap(member => studentsOf(member.role).map(id => ({ id, member })))
  const byStudent = groupBy(ties, tie => tie.id)
  return (studentID = '') => {
    const all = byStudent.get(studentID)?.map(tie => tie.member) ?? []
    return { students: all.filter(each => each.role.student), parents: all.filter(each => !each.role.student) }
  }
}

/** The classes, groups and routes that run, in the order of their names. */
export const classesOf = (store: Records, school: string) =>
  store.find(Classes, { schoolID: school, status: true }).sort((a, b) => compare(a._id, b._id))

export const accountCalled = (store: Records, userId: string) => store.get(Accounts, userId)?.username ?? userId

/** Parents hear at once who else can see their child's pages. */
export function tellFamilies(store: Records, role: Partial<UsrRole>, way = 'as the school has entered it') {
  const { userId, schoolId, student: isOwn } = role
  for (const id of studentKeysOf(role)) {
    const student = store.get(Students, id)
    const family = student ? familyOf(store, student._id) : []
    if (!student || !schoolId || !userId || family.includes(userId)) continue
    const [username, name] = [accountCalled(store, userId), studentCalled(student)]
    const news = isOwn
      ? `${username} is the user id of ${name} from now on, ${way}. If somebody else uses it,`
      : `${username} can see the pages of ${name} from now on, ${way}. If you don’t know who that is,`
    notify(store, familyOf(store, student._id, 'parent'), {
      schoolId,
      text: `${news} please tell the office.`,
      opens: { page: 'student', student: student._id },
    })
  }
}
