/*
 * Gives administrators the list of their school's accounts and lets them add accounts, set first
 * passwords and demand new ones. Each list line joins an account with its role and the students
 * that role leads to. The school is taken from the context and not from what the caller sends.
 */
import type { UserLine } from '../../contract/accounts/ids.ts'
import { Accounts, ListedUsers } from '../../contract/accounts/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Records } from '../core/records/records.ts'
import { admin, type Handlers, wrong } from '../core/rights/access.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { addAccount, givePassword, hashOfNew } from './credentials.ts'
import { type Member, membersOf } from './members.ts'
import { studentsOf } from './owners.ts'
import { managedAccount } from './roles.ts'

function lineOf(store: Records, { user, role }: Member): UserLine {
  const students = studentsOf(store, role)
  // The employee's id and name come from the role's own alist, so no employee record is read;
  // without one both stay empty.
  const { empId = '', empName = '' } = role.alist?.addInfo ?? {}
  return {
    rid: user._id,
    username: user.username ?? '',
    email: user.emails?.[0]?.address ?? '',
    sid: !!role.student,
    pid: !!role.parent,
    studentId: students.map(each => each.studentID).join(', '),
    student: students.map(studentCalled).join(', '),
    eid: !!role.employee,
    employeeId: empId,
    employee: empName,
    tid: !!role.teacher,
    aid: !!role.admin,
    mid: !!role.seniorMgmt,
  }
}

export const methods: Handlers = {
  getuserlistp: admin(({ store, school }) => membersOf(store, school()._id).map(member => lineOf(store, member))),

  usrInSchool: admin.prepared(async (_, [username = '', email = '', password = '']) => {
    // Hashing is asynchronous, so it is done in the prepared part; the function returned then
    // makes the account and sets its password without waiting.
    const hash = await hashOfNew(password)
    return ({ everything, school, asker }) => {
      const profile = { schoolID: school()._id }
      const { _id } = addAccount(everything, { username: username.trim(), emails: [email.trim()], profile }, true)
      givePassword(everything, _id, hash, asker.userId)
    }
  }),

  usrForceResetPwd: admin((context, typed) => {
    // Names may be parted by commas or line breaks, and blanks drop out: "ann, ,bob" gives ann and
    // bob.
    const names = typed.split(/[,\n]/).flatMap(name => name.trim() || [])
    if (!names.length) throw wrong('Please name at least one user.')
    for (const name of names)
      context.store.update(Accounts, managedAccount(context, name)._id, { set: { 'profile.resetpwd': true } })
  }),
}

export const publications: Publishers = {
  usrlst: admin(({ school }) => [records(ListedUsers, { schoolId: school()._id }, { sort: { oDate: -1 }, limit: 20 })]),
}
