import { isRenamed } from './contacts.ts'
import type { Teacher } from './employee.ts'
import { reachOf } from './reach.ts'
import type { ContactSchema, Student } from './student.ts'

/** The user ids that open somebody's record, as the office reads them there: `way` is what let them in. */

export type Person = Student | Teacher
type UserId = NonNullable<Student['idWithAccess']>[number]

const contactOn = (of: Person, { type }: UserId) =>
  'contact' in of ? of.contact?.find(each => each._id === type) : undefined

/** By whose numbers and addresses one came in: the employee's, the student's, a contact's, or any contact's where nobody knows whose it is. */
function ownersOn(of: Person, id: UserId): readonly ContactSchema[] {
  if ('teacherID' in of) return [{ mobileNo: of.mobileNo, mailID: of.mailID }]
  if (id.type === of._id) return [{ mobileNo: of.studentMobileNo, mailID: of.mailID }]
  return id.type ? [contactOn(of, id) ?? {}] : (of.contact ?? [])
}

/** Those that came in by a number or an address which a change takes from their owner. */
export function outdated(before: Person, after: Person): UserId[] {
  const isOn = (of: Person, id: UserId) => reachOf(ownersOn(of, id)).includes(id.way ?? '')
  return before.idWithAccess?.filter(id => isOn(before, id) && !isOn(after, id)) ?? []
}

/** Those too whose owner is taken off the list, or called otherwise there. */
export function loosened(before: Person, after: Person): UserId[] {
  const ways = outdated(before, after)
  const isOff = (id: UserId) => {
    const was = contactOn(before, id)
    return !!was && isRenamed(was, contactOn(after, id) ?? {})
  }
  return before.idWithAccess?.filter(id => ways.includes(id) || isOff(id)) ?? []
}
