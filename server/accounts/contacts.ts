import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Tie, UsrRole } from '../../contract/accounts/user.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { type Reachable, reachOf } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { holds } from './accounts.ts'
import { accountCalled, studentKeysOf, studentsLost } from './members.ts'

/** The contacts on record, by which somebody is known to be the student, a parent or the employee. */

const peopleIn = {
  student: (of: Student) => [{ mobileNo: of.studentMobileNo, mailID: of.mailID }],
  parent: (of: Student) => of.contact ?? [],
  employee: (of: Teacher) => [of],
}

const confirmed = ({ unconfirmed = [] }: Student, contacts: string[]) =>
  contacts.filter(each => !unconfirmed.includes(each))

export const contactsIn = {
  student: (of: Student) => confirmed(of, reachOf(peopleIn.student(of))),
  parent: (of: Student) => confirmed(of, reachOf(peopleIn.parent(of))),
  employee: (of: Teacher) => reachOf(peopleIn.employee(of)),
}

export const tiesOf = ({ studentId, parentOf = [], employeeId, teacher }: Partial<UsrRole>, contact: string): Tie[] => [
  ...(studentId ? [{ as: 'student' as const, id: studentId, contact }] : []),
  ...parentOf.map(id => ({ as: 'parent' as const, id, contact })),
  ...(employeeId ? [{ as: 'employee' as const, id: employeeId, contact, asListed: teacher === undefined }] : []),
]

type Held = Pick<Tie, 'as' | 'id'>

const placeOf = (schoolId: string, { as, id }: Held) =>
  [as === 'employee' ? Employees : Students, `${schoolId}-${id}`] as const

/** One of whom somebody is by the tie. */
function peopleBy(store: Records, schoolId: string, tie: Held): Reachable[] {
  const record = store.get(...placeOf(schoolId, tie))
  return record ? peopleIn[tie.as](record as Student & Teacher) : []
}

/** By which contacts an account's owner is known: its mail addresses, and those that have given it access. */
function contactsBy(store: Records, userId: string | undefined, ties: Tie[] = []) {
  const mails = store.get(Accounts, userId)?.emails?.map(each => each.address) ?? []
  return [...mails, ...ties.map(each => each.contact)]
}

/** What the school has ended is only the school's to give again. The person's contacts stay on record, so they are barred. */
export function barEnded(store: Records, before: UsrRole, now: Partial<UsrRole> = {}) {
  const { userId, schoolId, ties } = before
  // Of the ids that are made for a whole class, some are deleted before anybody has them.
  if (!isUsed(store.get(Accounts, userId))) return
  const own = contactsBy(store, userId, ties)
  for (const tie of tiesOf(before, '')) {
    if (!holds(before, tie) || holds(now, tie)) continue
    const theirs = peopleBy(store, schoolId, tie).filter(each => reachOf([each]).some(way => own.includes(way)))
    store.update(...placeOf(schoolId, tie), { push: { barred: { userId, contacts: reachOf(theirs) } } })
  }
}

/** Nobody is reached, or gets access, by what an account has entered for a child that was never its own. */
export function barEntered(store: Records, before: UsrRole, now: Partial<UsrRole>) {
  for (const tie of tiesOf(before, '')) {
    if (tie.as === 'employee' || holds(now, tie)) continue
    const { _id, familyEntered = [] } = store.get(Students, `${before.schoolId}-${tie.id}`) ?? {}
    const theirs = familyEntered.filter(each => each.userId === before.userId)
    if (_id && theirs.length) store.update(Students, _id, { push: { barred: theirs[0]! } })
  }
}

/** Whoever had access to a child may have entered contacts for it, which only the office can judge. */
export function askAboutEntered(store: Records, role: UsrRole | undefined, before: UsrRole) {
  const { schoolId, userId } = before
  for (const id of studentsLost(before, role)) {
    const student = store.get(Students, id)
    const contacts = student?.familyEntered?.find(each => each.userId === userId)?.contacts
    if (!student?.status || !contacts) continue
    notify(store, holdersOf(store, schoolId, ['admin']), {
      schoolId,
      text: `${accountCalled(store, userId)} has no access to ${studentCalled(student)} any more, and had entered ${contacts.join(', ')} among the contacts. Please check them on the student’s page.`,
      opens: { page: 'student', student: id },
    })
  }
}

/** New passwords go to the address that a teacher has entered for a family. Once she leaves, it has to be known as theirs. */
export function endGivenAddresses(store: Records, giver: string) {
  for (const { _id, emails = [] } of store.find(Accounts, { 'services.addressBy': giver })) {
    const children = studentKeysOf(store.first(RoleRecords, { userId: _id })).flatMap(
      id => store.get(Students, id) ?? [],
    )
    const known = children.flatMap(child => [...contactsIn.student(child), ...contactsIn.parent(child)])
    const set = { emails: emails.filter(each => each.verified || known.includes(each.address)) }
    store.update(Accounts, _id, { set })
  }
}

/** The school gives the access, perhaps again. */
export function liftBars(store: Records, role: Partial<UsrRole>) {
  const own = contactsBy(store, role.userId)
  for (const tie of tiesOf(role, '')) {
    const place = placeOf(role.schoolId!, tie)
    const { barred } = store.get(...place) ?? {}
    const left = barred?.filter(each => each.userId !== role.userId && !each.contacts.some(way => own.includes(way)))
    if (left && left.length < barred!.length) store.update(...place, { set: { barred: left } })
  }
}

/** Whether the school has ended such access of this account, or of those with this contact. */
export const isBarred = (store: Records, role: Partial<UsrRole>, contact: string) =>
  tiesOf(role, contact).some(tie =>
    store
      .get(...placeOf(role.schoolId!, tie))
      ?.barred?.some(
        ({ userId, contacts }) => userId === role.userId || !contacts.length || contacts.includes(contact),
      ),
  )
