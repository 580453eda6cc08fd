import { Accounts } from '../../contract/accounts/kinds.ts'
import type { Tie, UsrRole } from '../../contract/accounts/user.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { type Reachable, reachOf } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { holds } from './accounts.ts'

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

/**
 * What the school has ended is only the school's to give again. The person's contacts stay on record, so they are barred.
 * Where nobody knows which of the family it was, it may be any of them.
 */
export function barEnded(store: Records, before: UsrRole, now: Partial<UsrRole> = {}) {
  const { userId, schoolId, ties = [] } = before
  const user = store.get(Accounts, userId)
  // Of the ids that are made for a whole class, some are deleted before anybody has them.
  if (!isUsed(user)) return
  const mails = user?.emails?.map(each => each.address) ?? []
  const own = [...mails, ...ties.map(each => each.contact)]
  for (const tie of tiesOf(before, '')) {
    if (!holds(before, tie) || holds(now, tie)) continue
    const people = peopleBy(store, schoolId, tie)
    const theirs = people.filter(each => reachOf([each]).some(contact => own.includes(contact)))
    for (const barred of reachOf(theirs.length ? theirs : people))
      store.update(...placeOf(schoolId, tie), { addToSet: { barred } })
  }
}

/** Whether the school has ended such access of those with this contact. */
export const isBarred = (store: Records, schoolId: string, role: Partial<UsrRole>, contact: string) =>
  tiesOf(role, contact).some(tie => store.get(...placeOf(schoolId, tie))?.barred?.includes(contact))
