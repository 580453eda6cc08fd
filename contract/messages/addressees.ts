import type { UsrRole } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { Message } from './message.ts'

/** As messages name the students of a family: some by the record, most by the id in the school. */
export const childrenOf = ({ schoolId, alist }: UsrRole) =>
  alist?.addInfo?.stdlistKey?.flatMap(id => [id, id.slice(schoolId.length + 1)]) ?? []

/** Messages that a person gets: through the school, a class or group, or by name. */
export function addressedTo(role: UsrRole, hasChildHere = true): Selector<Message> {
  const { schoolId, admin, seniorMgmt, employeeId, alist } = role
  const { stdlistKey = [], classlistKey = [], classtlistKey = [] } = alist?.addInfo ?? {}
  const students = { stdTeachMsg: 'Students' }
  const teachers = { stdTeachMsg: 'Teachers' }
  return {
    $or: [
      ...(stdlistKey.length && hasChildHere ? [{ msgSchool: schoolId, ...students }] : []),
      ...(employeeId ? [{ msgSchool: schoolId, ...teachers }, { msgTeacher: employeeId }] : []),
      ...(admin || seniorMgmt ? [{ msgFor: 'Mgmt' }] : []),
      { msgClass: { $in: classlistKey }, ...students },
      { msgClass: { $in: classtlistKey }, ...teachers },
      { msgStudent: { $in: childrenOf(role) } },
    ],
  }
}

/** What a person gets or wrote. */
export const concerning = (role: UsrRole, hasChildHere = true): Selector<Message> => ({
  $or: [addressedTo(role, hasChildHere), { creationId: role.userId }],
})
