import type { UsrRole } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { Message } from './message.ts'

/** Messages that a person gets: through the school, a class or group, or by name. */
export function addressedTo({ schoolId, admin, seniorMgmt, employeeId, alist }: UsrRole): Selector<Message> {
  const { stdlistKey = [], classlistKey = [], classtlistKey = [] } = alist?.addInfo ?? {}
  const students = { stdTeachMsg: 'Students' }
  const teachers = { stdTeachMsg: 'Teachers' }
  return {
    $or: [
      ...(stdlistKey.length ? [{ msgSchool: schoolId, ...students }] : []),
      ...(employeeId ? [{ msgSchool: schoolId, ...teachers }, { msgTeacher: employeeId }] : []),
      ...(admin || seniorMgmt ? [{ msgFor: 'Mgmt' }] : []),
      { msgClass: { $in: classlistKey }, ...students },
      { msgClass: { $in: classtlistKey }, ...teachers },
      // Some name the student's record, most the student's id in the school.
      { msgStudent: { $in: stdlistKey.flatMap(id => [id, id.slice(schoolId.length + 1)]) } },
    ],
  }
}

/** What a person gets or wrote. */
export const concerning = (role: UsrRole): Selector<Message> => ({
  $or: [addressedTo(role), { creationId: role.userId }],
})
