import type { Selector } from './query.ts'
import type { UsrRole } from './records/user.ts'

export interface MessageMethods {
  /** Publishes a message or comment that waits for the asker's approval, and tells those whom it is for. */
  addMessages(id: string, now: Date): void
}

/** Of which class, or of the whole school when that is empty; in which role the asker acts; and how many at most. */
export interface MessageList {
  cls: string
  role: string
  limit: number
}

export interface MessagePublications {
  /** Messages and comments that wait for the signed-in user's approval, and the user's own that wait or were refused. */
  messagesApproveNew(): void
  /** The newest published messages that the signed-in user may read. */
  messages(list: MessageList): void
}

/** Messages that a person gets: through the school, a class or group, or by name. */
export function addressedTo({ schoolId, admin, seniorMgmt, employeeId, alist }: UsrRole): Selector {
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
export const concerning = (role: UsrRole): Selector => ({ $or: [addressedTo(role), { creationId: role.userId }] })
