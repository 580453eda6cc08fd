import { isOwnStudent, may, rolesOf, staff, superAdmin } from '../../../contract/access.ts'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { type FeatureName, hiddenFromFamilies, isOn } from '../../../contract/setup/features.ts'
import { SchoolOptions, Schools } from '../../../contract/setup/kinds.ts'
import { familyOf, type Notice, notify } from '../outgoing/notify.ts'
import type { Records } from '../records/records.ts'
import { type Context, once } from './access.ts'
import { Refused } from './refusals.ts'

/** What the operator, the school and its classes have switched off is closed here as it is hidden there. */

const switchesOf = (store: Records, schoolId: string) => ({
  options: store.first(SchoolOptions, { schoolId }),
  school: store.get(Schools, schoolId),
})
const switchesFor = once(({ store, school, schoolId, is, asker: { roles } }) =>
  // An operator who names no school, and the server by itself, are hindered by no school's switches.
  !schoolId && is(superAdmin) ? { roles } : { ...switchesOf(store, school()._id), roles },
)

const ownClassOf = (store: Records, studentId: string | undefined) =>
  store.get(Classes, mainAmong(store.get(Students, studentId)?.currClasses)?.classId)

/** Whether a feature is there for the asker: in the school, or in this class. */
export const finds = (context: Context, name: FeatureName, classId?: string) =>
  isOn(name, { ...switchesFor(context), class: context.store.get(Classes, classId) })

export function assertOn(context: Context, name: FeatureName, classId?: string) {
  if (!finds(context, name, classId)) throw new Refused()
}

/** Whether the asker is this student or a parent, and finds the feature there. */
export const familyFinds = (context: Context, name: FeatureName, studentId: string | undefined) =>
  isOwnStudent(context.asker.role, studentId) &&
  isOn(name, {
    ...switchesFor(context),
    ownClass: ownClassOf(context.store, studentId),
    acting: context.asker.role?.student ? 'Student' : 'Parent',
  })

/** Those of the family who find it there, to tell them of it. */
export function familyFinding(store: Records, name: FeatureName, schoolId: string, studentId: string) {
  const around = { ...switchesOf(store, schoolId), ownClass: ownClassOf(store, studentId) }
  const told = (acting: 'Student' | 'Parent', member: 'student' | 'parent') =>
    isOn(name, { ...around, acting }) ? familyOf(store, studentId, member) : []
  return [...told('Student', 'student'), ...told('Parent', 'parent')]
}

/** Those of some accounts that are at work in the school and find it there. */
export const staffFinding = (
  store: Records,
  name: FeatureName,
  schoolId: string,
  userIds: readonly (string | undefined)[],
) =>
  userIds.flatMap(userId => {
    const roles = rolesOf(store.first(RoleRecords, { userId, schoolId }) ?? {})
    return userId && may(roles, staff) && isOn(name, { ...switchesOf(store, schoolId), roles }) ? userId : []
  })

/**
 * Tells a family what happens to its child or is decided about it. Parents hear that also where the page of it is hidden from
 * them, which the notice doesn't open then.
 */
export function tellFamily(
  store: Records,
  name: FeatureName,
  studentId: string,
  notice: Notice,
  whom: (userId: string) => boolean = () => true,
) {
  const finding = familyFinding(store, name, notice.schoolId, studentId)
  const others = familyOf(store, studentId, 'parent').filter(id => !finding.includes(id))
  notify(store, finding.filter(whom), notice)
  notify(store, others.filter(whom), { ...notice, opens: undefined, about: undefined })
}

/** Says why the families of a class aren't told of something there: they don't find it. Nothing where they do. */
export function whyUntold(store: Records, aClass: Classyear, name?: FeatureName) {
  const hidden = hiddenFromFamilies(aClass, name, switchesOf(store, aClass.schoolID!))
  return hidden && `${hidden} Nobody was notified.`
}

/** The same of something that a student's family finds with the child. */
export function whyFamilyUntold(store: Records, studentId: string, name: FeatureName) {
  const own = ownClassOf(store, studentId)
  return own && whyUntold(store, own, name)
}
