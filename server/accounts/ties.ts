/*
 * Reacts to changed contacts of a student or an employee by comparing the lists before and after.
 * Both exported functions hand each role with a matching tie to one common step, which keeps the
 * tie, moves it to the account's own new contact or puts a question to the administrators. That
 * question is a stored request under an id made from the account, the school and the tie, so it
 * can be found again if the contact comes back. A change of contacts takes no access away here:
 * that happens in the handler at the end, when an administrator answers the request.
 */
import { isDeepStrictEqual } from 'node:util'
import { management, rolesOf } from '../../contract/access.ts'
import { Accounts, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Tie, UsrRole } from '../../contract/accounts/user.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { familyReach } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { markupOf } from '../core/outgoing/markup.ts'
import { familyOf, holdersOf, notify } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { type Context, type Handlers, only, wrong } from '../core/rights/access.ts'
import { modified, signatureOf } from '../core/rights/writer.ts'
import { assignRoles, holds } from './accounts.ts'
import { contactsIn } from './contacts.ts'
import { accountCalled } from './members.ts'
import { withdrawRoles } from './roles.ts'

/**
 * What an account has got by a contact on record lasts as long as that contact. When it goes, only the office knows whether
 * the family has a new number or was never this child's: so it is asked.
 */

const requestId = (userId: string, schoolId: string, { as, id }: Tie) => `${schoolId}-tie-${userId}-${as}-${id}`

/**
 * Leaves the role as it is and only raises the question. The request carries the user id and the
 * whole tie in wrkOj, because endTie later works from these two alone.
 */
function askOffice({ everything: store, is, asker }: Context, { userId, schoolId }: UsrRole, tie: Tie, whose: string) {
  const desc = `${tie.contact} is no longer a contact of ${whose}. The account ${accountCalled(store, userId)} got access by it, and still has it. If the person only has a new number or address, set this request to “Completed”. If not, press “End access”.`
  // The id depends on account, school and tie but not on the contact, so a second question about
  // the same tie has the same id, and follow can compute it to remove the request.
  const _id = requestId(userId, schoolId, tie)
  // Nobody's own request: only the office reads it, answers it or takes it away.
  store.withoutRules.put(OfficeRequests, {
    _id,
    schoolID: schoolId,
    wrkType: 'Contact',
    rst: 'in Progress',
    rdesc: `Access of ${accountCalled(store, userId)} by a contact that is gone`,
    creationId: schoolId,
    creationBy: 'The records',
    creationDate: new Date(),
    astr: markupOf(['The records']),
    wrkOj: { desc, userId, tie },
  })
  // An administrator who has changed the contact knows why.
  notify(store, is(['admin']) ? [asker.userId] : holdersOf(store, schoolId, ['admin']), {
    schoolId,
    text: `${tie.contact} is no longer a contact of ${whose}. Does the account ${accountCalled(store, userId)} keep its access?`,
    opens: { page: 'request', record: _id },
  })
}

type Contacts = [now: string[], then: string[]]

/** Follows a change of a student's or an employee's contacts. */
function follow(
  context: Context,
  role: UsrRole,
  concerned: Pick<Tie, 'as' | 'id'>,
  whose: string,
  [now, then]: Contacts,
) {
  const { everything: store, asker } = context
  // With then [a] and now [b], added is [b]. A tie by a is then either moved to b, if the account
  // is the asker's own, or asked about.
  const added = now.filter(each => !then.includes(each))
  const ties = role.ties?.map(tie => {
    // Roles are looked up by the id in their ties alone, so ties to other records, or of another
    // kind, turn up here as well and must pass through untouched.
    if (tie.as !== concerned.as || tie.id !== concerned.id || !holds(role, tie)) return tie
    // The contact is back on the record, which settles an open question about it.
    if (added.includes(tie.contact)) store.remove('WrkFlw', requestId(role.userId, role.schoolId, tie))
    // A contact missing from both lists had gone before this change. Asking again at each later
    // edit would reopen what the office may have answered.
    if (now.includes(tie.contact) || !then.includes(tie.contact)) return tie
    // People enter their own new number themselves.
    if (role.userId === asker.userId && added[0]) return { ...tie, contact: added[0] }
    askOffice(context, role, tie, whose)
    return tie
  })
  // Untouched ties are returned as the same objects and map keeps their places, so comparing by
  // identity shows whether one was replaced. Without a replacement nothing is written.
  if (ties?.some((tie, place) => tie !== role.ties![place])) store.update(RoleRecords, role._id, { set: { ties } })
}

/** The right person may be waiting for a code. */
function askToConfirm({ everything: store, asker }: Context, student: Student, entered: string[]) {
  const { schoolID: schoolId, _id } = student
  const readers = [...familyOf(store, _id, 'parent'), ...holdersOf(store, schoolId, ['admin'])]
  const by = asker.userId ? signatureOf(store, asker.userId) : undefined
  notify(store, readers, {
    schoolId,
    text: `${by} has entered ${entered.join(', ')} among the contacts of ${studentCalled(student)}. Please confirm it on the student’s page: until then it gives nobody access.`,
    opens: { page: 'student', student: _id },
  })
}

/** One parent could else cut the other off from the school, who would only notice that nothing comes any more. */
function tellDropped({ everything: store, asker }: Context, student: Student, before: Student) {
  const { schoolID: schoolId, _id } = student
  const [now, then] = [student, before].map(each => familyReach(each))
  // Lists what the family was reached by before and is no longer. Moving a number to another place
  // among the contacts drops nothing, as only its presence counts.
  const dropped = (way: 'mails' | 'mobiles') => then![way].filter(each => !now![way].includes(each))
  const gone = [...dropped('mails'), ...dropped('mobiles')]
  if (!gone.length) return
  const by = accountCalled(store, asker.userId!)
  // Whoever made the change needs no message about it; the other parents and the administrators
  // get one.
  const others = familyOf(store, _id, 'parent').filter(id => id !== asker.userId)
  notify(store, [...others, ...holdersOf(store, schoolId, ['admin'])], {
    schoolId,
    text: `${by} has changed the contacts of ${studentCalled(student)}: the school’s messages no longer go to ${gone.join(', ')}.`,
    opens: { page: 'student', student: _id },
  })
  // The address may have been a slip, and a stranger's.
  const body = `The school’s messages about your child no longer go to this address: ${by} has changed the contacts. If that is not right, please tell the school’s office.`
  const subject = store.get(Schools, schoolId)?.schoolName ?? schoolId
  for (const to of dropped('mails')) send(store, { by: 'mail', to, subject, body })
}

export function studentsContactsChanged(context: Context, student: Student, before: Student) {
  // This compares whom the school reaches, not who has access, so it runs apart from the ties and
  // also when no account is concerned.
  if (!context.is(management)) tellDropped(context, student, before)
  const { schoolID: schoolId, studentID: id } = student
  // Only newly unconfirmed entries count, so an entry still waiting from an earlier edit doesn't
  // send the request for confirmation again.
  const entered = student.unconfirmed?.filter(each => !before.unconfirmed?.includes(each)) ?? []
  if (entered.length) askToConfirm(context, student, entered)
  for (const as of ['student', 'parent'] as const) {
    const contacts: Contacts = [contactsIn[as](student), contactsIn[as](before)]
    // The comparison heeds order, so a mere reordering gets past it, but follow then finds each
    // contact in both lists and changes nothing.
    if (isDeepStrictEqual(...contacts)) continue
    for (const role of context.everything.find(RoleRecords, { schoolId, 'ties.id': id }))
      follow(context, role, { as, id }, studentCalled(student), contacts)
  }
}

export function employeesContactsChanged(context: Context, employee: Teacher, before: Teacher) {
  const { schoolID: schoolId, teacherID: id, teacherName } = employee
  const contacts: Contacts = [contactsIn.employee(employee), contactsIn.employee(before)]
  for (const role of context.everything.find(RoleRecords, { schoolId, 'ties.id': id }))
    follow(context, role, { as: 'employee', id }, teacherName, contacts)
}

/** Who the account still is for the school. */
function without({ student: _, studentId: __, ...role }: UsrRole, { as, id }: Tie) {
  const { userId, schoolId, ties, parent, parentOf = [] } = role
  const others = parentOf.filter(each => as !== 'parent' || each !== id)
  const family = { userId, schoolId, ties, parent: parent && others.length > 0, parentOf: others, oDate: new Date() }
  // For parentOf [S1, S2] and a parent tie to S1, S2 remains and parent stays true; with S1 alone,
  // parent turns false. An employee keeps the other fields of the role unless the employee tie
  // itself ends, which leaves only the family part.
  return role.employee && as !== 'employee' ? { ...role, ...family } : family
}

export const methods: Handlers = {
  endTie: only(['admin'])((context, id) => {
    const { store, everything, asker } = context
    const request = store.get(OfficeRequests, id)
    const { userId = '', tie } = request?.wrkOj ?? {}
    if (!request || !tie) throw wrong('This request no longer exists.')
    const [role, user] = [store.first(RoleRecords, { userId }), store.get(Accounts, userId)]
    // If the role has gone or no longer holds the tie, there is nothing to take away, but the
    // request is still completed below.
    if (role && user && holds(role, tie)) {
      // Thrown before anything is written, so the request stays open.
      if (userId === asker.userId || role.admin)
        throw wrong('This is an administrator’s account. Please change its roles under “Manage UserIds”.')
      const left = without(role, tie)
      // An account left without a single role goes through withdrawRoles instead of being assigned
      // an empty set.
      if (rolesOf(left).length) assignRoles(everything, left)
      else withdrawRoles(everything, user)
    }
    const { modiId: rid, modiBy: rby, modiDate: rdt } = modified(context)
    const rcom = markupOf(['The account no longer has this access.'])
    store.withoutRules.update(OfficeRequests, id, { set: { rst: 'Completed', rcom, rid, rby, rdt } })
  }),
}
