/*
 * Decides whether a message may be commented on and builds the comment as a record that borrows
 * its approvers and audience from that message.
 */
import type { UsrRole } from '../accounts/user.ts'
import { isOn } from '../setup/features.ts'
import type { School } from '../setup/school.ts'
import type { Message } from './message.ts'

/** Whether somebody who acts in this role may comment on a message. */
export function mayComment(
  { msgComment }: Pick<Message, 'msgComment'>,
  role: string | undefined,
  school: School | undefined,
): boolean {
  // Only an explicit false closes a message to comments; a missing value leaves it to the school's
  // setting for the role.
  return msgComment !== false && isOn('commenting', { school, acting: role })
}

/** A comment as it waits for those who approve for its message. */
export function commentOn(
  message: Message,
  comment: string,
  writer: Pick<Message, 'creationId' | 'creationBy' | 'creationUrl'>,
  role: UsrRole | undefined,
): Omit<Message, '_id'> {
  const { msgStudent1, msgTeacher, msgSchool, msgClass } = message
  // One moment for both dates, so a new comment starts with them equal.
  const now = new Date()
  // The copied appr sends the comment to the approvers of its message. Empty audience fields are
  // left out rather than stored as undefined.
  return {
    parent: message._id,
    comment,
    school: message.school,
    appr: message.appr,
    message: message.message,
    msgSubject: message.msgSubject || message.sms,
    ...(msgStudent1 && { msgStudent1 }),
    ...(msgTeacher && { msgTeacher }),
    ...(msgSchool && { msgSchool }),
    ...(msgClass && { msgClass }),
    ...writer,
    creationDate: now,
    creationDateChg: now,
    msgFrom: signatureOf(role),
  }
}

/**
 * Employment is tested first, so an employee who is also a parent signs as staff. Two children
 * give: parent of ["Diya","Rohan"].
 */
function signatureOf(role: UsrRole | undefined) {
  const { stdlist, empName, empId } = role?.alist?.addInfo ?? {}
  if (role?.employee && role.alist?.addInfo) return `staff ${empName}(${empId})`
  if (role?.parent && stdlist) return `parent of ${JSON.stringify(stdlist.map(child => child.studentName))}`
  return 'NA'
}
