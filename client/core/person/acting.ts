import { computed } from '@preact/signals'
import { admin, isOwnStudent, management, staff, type Who } from '../../../contract/access.ts'
import type { UsrRole } from '../../../contract/accounts/user.ts'
import { actingLine, actsAsFamily } from '../../../contract/messages/audiences.ts'
import { allowed, school, usrRole } from './session.ts'
import { type Subject, state } from './state.ts'

/**
 * As whom somebody is on a page. Nobody chooses it: the role record and what the page is about tell. The service works out
 * by itself what the person may do.
 */
export type Acting = 'SchoolAdmin' | 'Teacher' | 'Student' | 'Parent'

type About = Partial<Subject>

/** As whom a person opens the classes and pages of a student. */
export const actingFor = (role: UsrRole | undefined): Acting => (role?.student ? 'Student' : 'Parent')

/** Where the page is about nobody: at home, and in the school's offices. */
export function actingAtHome({ student, parent, teacher, employee }: UsrRole): Acting | undefined {
  if (student) return 'Student'
  if (parent) return 'Parent'
  return teacher || employee ? 'Teacher' : undefined
}

/** The class that a page is about, where the own child or oneself is in it. */
const familyClass = (role: UsrRole, { class: id, student }: About) =>
  role.alist?.addInfo?.classlist?.find(each => each.id === id && (!student || each.studentId === student))
const staffClass = (role: UsrRole, { class: id }: About) =>
  role.alist?.addInfo?.classtlist?.find(each => each.id === id)

export function actingIn(role: UsrRole, about: About, isAny: (of: Who) => boolean): Acting | undefined {
  if (about.class) {
    const family = familyClass(role, about) && actingFor(role)
    if (about.student && family) return family
    if (staffClass(role, about)) return 'Teacher'
    return isAny(management) ? 'SchoolAdmin' : (family ?? actingAtHome(role))
  }
  if (about.student) {
    const asStaff = about.as === 'staff' && isAny(staff)
    if (isOwnStudent(role, about.student) && !asStaff) return actingFor(role)
    return isAny(management) ? 'SchoolAdmin' : 'Teacher'
  }
  // Who approves all that is written for the school writes for it too.
  return isAny([...admin, 'superApprover']) ? 'SchoolAdmin' : actingAtHome(role)
}

export const acting = computed(() => usrRole.value && actingIn(usrRole.value, state, allowed))
export const isStaff = () => acting.value === 'Teacher' || acting.value === 'SchoolAdmin'
export const isFamily = () => actsAsFamily(acting.value)

/** The same in words, as what the person writes is signed: "Teacher of Class 5 A". At home only the administration has any. */
export const signature = computed(() => {
  const [role, as] = [usrRole.value, acting.value]
  if (!role || !as) return undefined
  if (as === 'SchoolAdmin') return 'Admin'
  const own = (as === 'Teacher' ? staffClass : familyClass)(role, state)
  return own && actingLine(as, own, school()?.currYear)
})
