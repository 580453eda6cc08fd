import type { Classyear } from '../../../contract/classes/classyear.ts'
import { type FeatureName, hiddenFromFamilies, isOn } from '../../../contract/setup/features.ts'
import type { Records } from '../records/records.ts'
import { ownClassOf, switchesOf } from '../rights/features.ts'
import { familyOf, notify, type StudentNotice } from './notify.ts'

/** Families are told of what they find: the school and its classes can switch a page off. */

/** Those of the family who find it there, to tell them of it. */
export function familyFinding(store: Records, name: FeatureName, schoolId: string, studentId: string) {
  const around = { ...switchesOf(store, schoolId), ownClass: ownClassOf(store, studentId) }
  const told = (acting: 'Student' | 'Parent', member: 'student' | 'parent') =>
    isOn(name, { ...around, acting }) ? familyOf(store, studentId, member) : []
  return [...told('Student', 'student'), ...told('Parent', 'parent')]
}

/**
 * Tells a family what happens to its child or is decided about it. Parents hear that also where the page of it is hidden from
 * them, which the notice doesn't open then.
 */
export function tellFamily(
  store: Records,
  name: FeatureName,
  notice: StudentNotice,
  whom: (userId: string) => boolean = () => true,
) {
  const { _id, schoolID } = notice.student
  const finding = familyFinding(store, name, schoolID, _id)
  const others = familyOf(store, _id, 'parent').filter(id => !finding.includes(id))
  notify(store, finding.filter(whom), notice)
  notify(store, others.filter(whom), { ...notice, opens: undefined, about: undefined })
}

/** Says why the families of a class aren't told of something there: they don't find it. Nothing where they do. */
export function whyUntold(store: Records, aClass: Classyear | undefined, name?: FeatureName) {
  const hidden = aClass && hiddenFromFamilies(aClass, name, switchesOf(store, aClass.schoolID!))
  return hidden && `${hidden} Nobody was notified.`
}
