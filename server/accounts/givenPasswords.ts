import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User } from '../../contract/accounts/user.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { tellKeepersOfIds } from '../core/outgoing/notify.ts'
import { isKnownParent } from '../core/outgoing/reach.ts'
import type { Records } from '../core/records/records.ts'
import { servicesOf } from '../core/signIn/passwords.ts'
import { openStudents } from './owners.ts'

/** Whoever has given passwords knows them, and must not sign in as somebody else once he has no access himself. */

/** Who has given them, and by which accounts. */
interface Giver {
  name: string
  userIds: string[]
}

/** An employee, also by accounts that were deleted. */
export function giverOf(store: Records, schoolId: string, employeeId: string): Giver {
  const { teacherName: name = employeeId, formerIds = [] } = store.get(Employees, `${schoolId}-${employeeId}`) ?? {}
  return {
    name,
    userIds: [...store.find(RoleRecords, { schoolId, employeeId }).map(each => each.userId), ...formerIds],
  }
}

const givenBy = (store: Records, { userIds }: Giver) =>
  store.find(Accounts, { 'services.givenBy': { $in: userIds } }, { sort: { username: 1 } })

const mostNamed = 50
function namesOf(accounts: User[]) {
  const names = accounts.slice(0, mostNamed).map(each => each.username)
  const more = accounts.length - names.length
  return `${names.join(', ')}${more ? ` and ${more} more` : ''}`
}

/** Whether the account may be anybody's: nobody has shown by a code which parent uses it. */
const isAnybodys = (store: Records, user: User) =>
  openStudents(store, user).some(student => !isKnownParent(store, user._id, student))

/**
 * The passwords end, unless they were changed since. Of a teacher's families the office hears whose nobody has shown: he may have
 * changed one himself.
 */
export function endGivenPasswords(store: Records, schoolId: string, giver: Giver) {
  const isOffice = !!store.first(RoleRecords, { userId: { $in: giver.userIds }, admin: true })
  const given = givenBy(store, giver).filter(each => servicesOf(each).password)
  const ended = given.filter(each => each.profile?.resetpwd)
  for (const user of ended)
    store.update(Accounts, user._id, {
      set: { 'services.signIns': [], 'services.ended': servicesOf(user).password },
      unset: ['services.password'],
    })
  const text = `${giver.name} has no access any more, and knows the passwords of these user ids, so they have ended: ${namesOf(ended)}. Please give them new ones under “Manage UserIds”.`
  if (ended.length) tellKeepersOfIds(store, schoolId, text)
  const unproven = isOffice ? [] : given.filter(each => !each.profile?.resetpwd && isAnybodys(store, each))
  const question = `Nobody has shown by a code who uses these ids, which ${giver.name} had given to families: ${namesOf(unproven)}. Please ask the families, and delete what isn’t theirs.`
  if (unproven.length) tellKeepersOfIds(store, schoolId, question)
}

/** For an end that was a slip. */
export function resumeGivenPasswords(store: Records, schoolId: string, giver: Giver) {
  const resumed = givenBy(store, giver).filter(each => servicesOf(each).ended)
  for (const user of resumed)
    store.update(Accounts, user._id, {
      set: { 'services.password': servicesOf(user).ended },
      unset: ['services.ended'],
    })
  const text = `The former passwords of these user ids hold again: ${namesOf(resumed)}.`
  if (resumed.length) tellKeepersOfIds(store, schoolId, text)
}
