import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { meanings } from '../../contract/meant.ts'
import { personOf } from '../../contract/people/contacts.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { reachOf } from '../../contract/people/reach.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import { groupBy } from '../../contract/sums.ts'
import { familyOf, notify, usersOfEmployee } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { accountCalled } from './credentials.ts'
import { takeUpRequests } from './formerIds.ts'
import { endGivenPasswords, giverOf } from './givenPasswords.ts'
import { noteOwner } from './openOwners.ts'
import { openedBy, ownerId, rolesFor, studentKeysOf, studentsLost, studentsOf } from './owners.ts'
import { assignRoles, rebuildRoleList } from './roleLists.ts'

/** Who gets access to a student's or an employee's pages, and how an access ends: for good, or because it was a slip. */

type Roles = Omit<UsrRole, '_id' | 'oDate'>

/** Gives an account its roles. Parents hear at once who else can see their child's pages, and employees who else is taken for them. */
export function admit(store: Records, role: Roles, way = 'as the school has entered it') {
  const { userId } = role
  const before = store.first(RoleRecords, { userId })
  giveAgain(store, role, before)
  assignRoles(store, { ...role, oDate: new Date() })
  const username = accountCalled(store, userId)
  tellOfOwner(store, store.first(RoleRecords, { userId }), before, {
    employee: `${username} is a user id of yours from now on, ${way}. If you don’t know it, please tell the office.`,
    parents: name =>
      role.student
        ? `${username} is the user id of ${name} from now on, ${way}. If somebody else uses it, please tell the office.`
        : `${username} can see the pages of ${name} from now on, ${way}. If you don’t know who that is, please tell the office.`,
  })
}

/** Roles give the student and the employee whose they are the access again. A parent's end is taken back on the student's page. */
function giveAgain(store: Records, role: Roles, before: UsrRole | undefined) {
  const { userId, schoolId } = role
  if (role.employee) {
    const employee = `${schoolId}-${role.employeeId}`
    takeUpRequests(store, userId, { creationId: { $in: store.get(Employees, employee)?.formerIds ?? [] } })
    return noteEmployee(store, employee, false)
  }
  const students = studentsOf(store, role)
  if (role.student) {
    for (const { _id, accessEnded } of students) {
      takeUpRequests(store, userId, { persons: _id })
      if (accessEnded?.includes(_id))
        store.update(Students, _id, { set: { accessEnded: accessEnded.filter(id => id !== _id) } })
    }
    return
  }
  const added = students.filter(each => !studentKeysOf(before).includes(each._id))
  // An account that opens nothing any more is to open all of them again.
  const given = added.length || openedBy(before).length ? added : students
  const shut = given.find(({ _id, accessEnded }) => accessEnded?.includes(ownerId(store, role, _id) ?? ''))
  if (shut)
    throw wrong(
      `The access of ${personOf(store.get(Accounts, userId), shut)?.name ?? accountCalled(store, userId)} to ${studentCalled(shut)} has ended. Please press “Give access again” on the student’s page first. Who is no longer listed there needs a new user id.`,
    )
}

/** The students for whom an account no longer stands. */
const studentsNotIn = (store: Records, before: UsrRole, now: Partial<UsrRole> | undefined) =>
  studentsOf(store, before).filter(each => !studentKeysOf(now).includes(each._id))

/** Whoever loses an access with the roles or with the account can't get it back by a code. Only the office gives it again. */
export function endAccess(store: Records, before: UsrRole, now?: Partial<UsrRole>) {
  const user = store.get(Accounts, before.userId)
  // An id that nobody has used belongs to nobody yet.
  if (!isUsed(user)) return
  for (const student of studentsNotIn(store, before, now)) {
    const owner = ownerId(store, before, student._id)
    // Nobody gets a code for a student who has left.
    if (owner === undefined && student.status)
      throw wrong(
        `Nobody knows yet which contact of ${studentCalled(student)} uses ${user!.username}. Please press “End access” on the student’s page at the person whom you mean, or say there who uses it.`,
      )
    if (owner) store.update(Students, student._id, { addToSet: { accessEnded: owner } })
  }
  const employee = employeeEnded(before, now)
  // Who works on under another id has lost nothing.
  if (!employee || otherIds(store, employee, [before.userId]).used.length) return
  const { schoolId, employeeId = '' } = before
  endGivenPasswords(store, schoolId, giverOf(store, schoolId, employeeId))
  noteEmployee(store, employee, true)
}

/** What it does to those who have these roles, for the question before it. */
export function whatEnds(store: Records, all: UsrRole[], now?: Partial<UsrRole>) {
  const end = meanings[now ? 'owner' : 'id'].change
  const going = all.map(role => role.userId)
  const ends = all.map(before => {
    const employee = employeeEnded(before, now)
    const { used, unused } = otherIds(store, employee, going)
    if (!employee || !used.length)
      return unused.length
        ? `${end} But nobody has used ${unused.join(', ')} yet: whoever has the password still gets in with that.`
        : end
    const user = store.get(Accounts, before.userId)
    const children = isUsed(user) ? studentsNotIn(store, before, now) : []
    const rest = children.length
      ? `The access to ${children.map(studentCalled).join(', ')} ends, and only the school can give it again.`
      : `Only ${user!.username} loses the access.`
    return `${store.get(Employees, employee)?.teacherName} works on under ${used.join(', ')}. ${rest}`
  })
  return ends.length ? [...new Set(ends)].join(' ') : end
}

/** The employee for whom an account no longer stands. */
const employeeEnded = ({ schoolId, employee, employeeId }: UsrRole, now?: Partial<UsrRole>) =>
  employee && !(now?.employee && now.employeeId === employeeId) ? `${schoolId}-${employeeId}` : undefined

/** The ids of an employee beside those that go. Those that nobody has used yet keep nobody in. */
function otherIds(store: Records, employee: string | undefined, going: string[]) {
  const [used, unused]: [string[], string[]] = [[], []]
  for (const id of usersOfEmployee(store, employee))
    if (!going.includes(id)) (isUsed(store.get(Accounts, id)) ? used : unused).push(accountCalled(store, id))
  return { used, unused }
}

function noteEmployee(store: Records, id: string, accessEnded: boolean) {
  if (store.get(Employees, id)) store.update(Employees, id, { set: { accessEnded } })
}

/** What came of a wrong access goes with it. Whoever had read of that one hears that it is gone. */
export function undoSlip(store: Records, before: UsrRole) {
  const { userId, schoolId } = before
  const [username, now] = [accountCalled(store, userId), store.first(RoleRecords, { userId })]
  for (const student of studentsNotIn(store, before, now)) {
    noteOwner(store, userId, student, undefined)
    // The office may be writing the student's record just now.
    store.atEnd(takeBackAsked, { userId, student: student._id })
  }
  if (employeeLost(before, now)) endGivenPasswords(store, schoolId, { name: username, userIds: [userId] })
  tellOfOwner(store, before, now, {
    employee: `${username} is no longer a user id of yours: the school has corrected that.`,
    parents: name =>
      `${username} doesn’t see the pages of ${name} any more, and what it asked for there doesn’t count: the school has corrected that.`,
  })
}

/** What an account has asked for a student, and nobody has granted yet. */
function takeBackAsked(store: Records, all: { userId: string; student: string }[]) {
  for (const { userId, student } of all) {
    const proposals = store.need(Students, student).proposals?.filter(each => each.userId !== userId)
    store.withoutRules.update(Students, student, proposals?.length ? { set: { proposals } } : { unset: ['proposals'] })
    const leave = { type: 'studentLeave', studentID: student, leaveStatus: 'applied' } as const
    const place = { wrkType: 'Enroll', 'wrkOj.studentKey': student, rst: { $ne: 'Completed' } } as const
    for (const { _id } of store.find('WrkFlw', { creationId: userId, $or: [leave, place] })) {
      store.remove('WrkFlw', _id)
      takeBackNews(store, _id)
    }
  }
}

/** The employee for whom an account stood by one role record, and doesn't by another. */
function employeeLost(was: UsrRole | undefined, is: UsrRole | undefined) {
  const employee = was?.alist?.addInfo?.empIdf
  return employee === is?.alist?.addInfo?.empIdf ? undefined : employee
}

/** Whom an account stands for by one role record and not by another, that one's other accounts and the other parents hear of. */
function tellOfOwner(
  store: Records,
  role: UsrRole | undefined,
  other: UsrRole | undefined,
  texts: { employee: string; parents: (children: string) => string },
) {
  if (!role) return
  const but = (users: string[]) => users.filter(each => each !== role.userId)
  const { schoolId } = role
  notify(store, but(usersOfEmployee(store, employeeLost(role, other))), { schoolId, text: texts.employee })
  const lost = studentsLost(role, other)
  const families = lost.flatMap(child => but(familyOf(store, child, 'parent')).map(parent => ({ parent, child })))
  for (const [parent, theirs] of groupBy(families, each => each.parent)) {
    const text = texts.parents(theirs.map(each => studentCalled(store.need(Students, each.child))).join(', '))
    notify(store, [parent], { schoolId, text, opens: { page: 'student', student: theirs[0]!.child } })
  }
}

/**
 * An end closes the accounts of that person, and for the time being those of which nobody knows whose they are. The other parents may
 * share an address with that person, or have told a password.
 */
export function followEnds(store: Records, student: Student, before: Student) {
  const { accessEnded = [], contact = [] } = student
  const gone = contact.filter(each => accessEnded.includes(each._id!) && !before.accessEnded?.includes(each._id!))
  if (gone.length) tellOfEnd(store, student, gone)
  for (const role of rolesFor(store, student)) rebuildRoleList(store, role)
}

/** Tells those whose accounts open the child's pages until now. */
function tellOfEnd(store: Records, student: Student, gone: readonly ContactSchema[]) {
  const { _id, accessEnded = [] } = student
  const roles = rolesFor(store, student)
  const childs = roles.flatMap(role => (role.student ? accountCalled(store, role.userId) : []))
  const andChilds = childs.length ? ` The same goes for that of ${childs.join(', ')}, the child’s own user id.` : ''
  for (const { userId } of roles.filter(role => role.parent && openedBy(role).includes(_id))) {
    const owner = personOf(store.get(Accounts, userId), student)
    if (!owner) {
      const text = (child: string) =>
        `The access of somebody of the family to ${child} has ended. Until the school knows that it isn’t yours, your user id opens nothing there: please choose the school again and press “Use an access code”, or ask the office.`
      notify(store, [userId], { student, text })
    } else if (!accessEnded.includes(owner._id!)) {
      const shared = reachOf([owner]).filter(way => reachOf(gone).includes(way))
      const andShared = shared.length
        ? ` The school sends nothing more to ${shared.join(', ')}: please tell the office another one of yours.`
        : ''
      const text = (child: string) =>
        `The access of ${gone.map(each => each.name).join(', ')} to ${child} has ended. Whoever knows your password still gets in with it, so please change it.${andChilds}${andShared}`
      notify(store, [userId], { student, text, opens: { page: 'student' } })
    }
  }
}
