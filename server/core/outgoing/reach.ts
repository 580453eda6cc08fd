import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { personOf } from '../../../contract/people/contacts.ts'
import { addressesIn, familyReach, ownWays } from '../../../contract/people/reach.ts'
import type { Student } from '../../../contract/people/student.ts'
import type { Records } from '../records/records.ts'
import { wasHereLately } from '../signIn/signIns.ts'
import { familyOf } from './notify.ts'
import { inUse } from './presence.ts'
import { sendsShort } from './shortMessages.ts'

/** How a student's family is reached, and who of it is known. */

/** Where a code can go that shows which of a student's contacts somebody is: to what one of them has alone. */
export const codeWays = (store: Records, { schoolID, contact = [] }: Student) =>
  contact.flatMap(each =>
    ownWays(each, contact)
      .filter(way => way.includes('@') || sendsShort(store, schoolID))
      .map(value => ({ value, label: `${value} (${each.name || each.relation})` })),
  )

/**
 * Whether an account speaks for the parents of a student: the school knows who of them it is, or that it is an employee's. Others may
 * be in the hands of the student. Where no code could show who it is, the account is believed.
 */
export function isKnownParent(store: Records, userId: string, student: Student) {
  const role = store.first(RoleRecords, { userId, 'alist.addInfo.stdlistKey': student._id })
  const isKnown = () => !!personOf(store.get(Accounts, userId), student) || !codeWays(store, student).length
  return !!role?.parent && (!!role.employee || isKnown())
}

/** The parents of a student who find in the application what is told there. */
function parentsHere(store: Records, student: Student) {
  const parents = inUse(store, familyOf(store, student._id, 'parent'))
  return parents.filter(id => wasHereLately(store.get(Accounts, id)) && isKnownParent(store, id, student))
}

/**
 * By which ways the parents of a student can be reached: each of them works, today. Short messages cost money: they go to the first
 * contact whom neither the own user id nor the own address reaches. Whoever was told something already was reached as it was then:
 * by these user ids.
 */
export function waysTo(store: Records, student: Student, users = parentsHere(store, student)) {
  const here = new Set<unknown>(users.map(id => personOf(store.get(Accounts, id), student)))
  const { mails } = familyReach(student)
  const { mobiles } = familyReach(
    student,
    each => here.has(each) || addressesIn(each.mailID).some(mail => mails.includes(mail)),
  )
  return { users, mails, mobiles: sendsShort(store, student.schoolID) ? mobiles : [] }
}

/** For whoever has to call a family that nothing else reaches. */
export function numbersOf(student: Partial<Student>) {
  const { contact = [], accessEnded = [] } = student
  const landlines = contact.flatMap(({ _id = '', phoneNo = '' }) =>
    /\d/.test(phoneNo) && !accessEnded.includes(_id) ? phoneNo : [],
  )
  const { mobiles } = familyReach(student)
  return (mobiles.length ? mobiles : landlines).join(', ') || 'its number isn’t known here'
}
