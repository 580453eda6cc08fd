import { isRenamed } from './contacts.ts'
import type { Teacher } from './employee.ts'
import { reachOf } from './reach.ts'
import type { ContactSchema, Student } from './student.ts'

/** The user ids that open somebody's record, as the office reads them there: `way` is what let them in. */

type Person = Student | Teacher
type UserId = NonNullable<Student['idWithAccess']>[number]

/** Of whom one is: the employee, the student, a contact, or any of these where nobody knows which. */
function ownersOn(of: Person, { type }: UserId): ContactSchema[] {
  if ('teacherID' in of) return [{ mobileNo: of.mobileNo, mailID: of.mailID }]
  if (type === of._id) return [{ mobileNo: of.studentMobileNo, mailID: of.mailID }]
  return of.contact?.filter(each => !type || each._id === type) ?? []
}

/** Those that came in by a number or an address which a change takes from their owner. */
export const outdated = (before: Person, after: Person): UserId[] =>
  before.idWithAccess?.filter(id => {
    const isOn = (of: Person) => reachOf(ownersOn(of, id)).includes(id.way ?? '')
    return isOn(before) && !isOn(after)
  }) ?? []

/** Those too whose owner is taken off the list, or called otherwise there. */
export function loosened(before: Person, after: Person): UserId[] {
  const ways = outdated(before, after)
  const isOff = (id: UserId) => {
    const [[was], [is = {}]] = [before, after].map(each => ownersOn(each, id)) as [ContactSchema[], ContactSchema[]]
    return !!id.type && !!was && isRenamed(was, is)
  }
  return before.idWithAccess?.filter(id => ways.includes(id) || isOff(id)) ?? []
}
