import { may, rolesOf, staff } from '../access.ts'
import type { UsrRole } from '../accounts/user.ts'
import { studentCalled } from '../people/names.ts'
import type { Selector } from '../query.ts'
import type { Message } from './message.ts'

/** As messages name the students of a family: some by the record, most by the id in the school. */
export const childrenOf = ({ schoolId, alist }: UsrRole) =>
  alist?.addInfo?.stdlistKey?.flatMap(id => [id, id.slice(schoolId.length + 1)]) ?? []

/**
 * Whom of several children something is about that is for these classes or students. Nobody where it is for all of them: that
 * needs no names.
 */
export function childrenMeant({ schoolId, alist }: UsrRole, { classes = [], students = [] }: ClassesOrStudents) {
  const { stdlist = [], classlist = [] } = alist?.addInfo ?? {}
  const meant = stdlist.filter(
    ({ id }) =>
      [id, id.slice(schoolId.length + 1)].some(each => students.includes(each)) ||
      classlist.some(each => each.studentId === id && classes.includes(each.id)),
  )
  return meant.length < stdlist.length ? meant : []
}

export interface ClassesOrStudents {
  classes?: readonly string[]
  students?: readonly string[]
}

/** For whom a message is as a family gets it. */
export const meantBy = ({ stdTeachMsg, msgClass, msgStudent }: Message): ClassesOrStudents => ({
  classes: stdTeachMsg?.includes('Students') ? msgClass : [],
  students: msgStudent,
})

/** "Diya Krishnan: Bring a leaf" */
export const withNames = (children: readonly { studentName: string }[], text: string) =>
  [children.map(studentCalled).join(', '), text].filter(Boolean).join(': ')

export const namingChildren = (role: UsrRole, text: string, meant: ClassesOrStudents) =>
  withNames(childrenMeant(role, meant), text)

/** What the school knows of a family that doesn’t stand in the account's own record. */
export interface Standing {
  hasChildHere: boolean
  /** The running classes that a child is entered to join. What they are told before is about its first day too. */
  joins: readonly string[]
}
const usual: Standing = { hasChildHere: true, joins: [] }

/** Messages that a person gets: through the school, a class or group, or by name. */
export function addressedTo(role: UsrRole, { hasChildHere, joins } = usual): Selector<Message> {
  const { schoolId, admin, seniorMgmt, employeeId, alist } = role
  const { stdlistKey = [], classlistKey = [], classtlistKey = [] } = alist?.addInfo ?? {}
  const students = { stdTeachMsg: 'Students' }
  const teachers = { stdTeachMsg: 'Teachers' }
  return {
    $or: [
      ...(stdlistKey.length && hasChildHere ? [{ msgSchool: schoolId, ...students }] : []),
      ...(employeeId ? [{ msgSchool: schoolId, ...teachers }, { msgTeacher: employeeId }] : []),
      ...(admin || seniorMgmt ? [{ msgFor: 'Mgmt' }] : []),
      { msgClass: { $in: [...classlistKey, ...joins] }, ...students },
      { msgClass: { $in: classtlistKey }, ...teachers },
      { msgStudent: { $in: childrenOf(role) } },
    ],
  }
}

/** What a person gets or wrote. What somebody wrote for the school is the school's once the employment is over. */
export function concerning(role: UsrRole, standing = usual): Selector<Message> {
  const own = {
    creationId: role.userId,
    ...(!may(rolesOf(role), staff) && { msgRole: { $nin: ['Teacher', 'SchoolAdmin'] } }),
  }
  return { $or: [addressedTo(role, standing), own] }
}
