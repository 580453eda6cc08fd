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
  return msgComment !== false && isOn('commenting', { school, acting: role })
}

/** Comments go where their message goes; but of one to chosen students, no family reads what another says. */
export function readersOfComment(
  { msgSchool, msgClass, msgStudent, msgTeacher = [], msgFor1 = [], stdTeachMsg = [], creationBy }: Message,
  isOfFamily: boolean,
) {
  if (msgSchool || msgClass?.length) {
    const who = [
      stdTeachMsg.includes('Students') && 'families',
      (msgClass || stdTeachMsg.includes('Teachers')) && 'teachers',
    ]
    return `all ${who.filter(Boolean).join(' and ')} of ${msgSchool ? 'the school' : msgFor1.join(', ')}`
  }
  if (!msgStudent?.length) {
    const named = [creationBy, ...(msgTeacher.length ? msgFor1 : [])]
    return `${named.join(', ')} and the school’s management`
  }
  if (isOfFamily || msgStudent.length === 1) return 'the school and this child’s family'
  return `the school and the families of all ${msgStudent.length} students`
}

/** A comment as it waits for those who approve for its message. */
export function commentOn(
  message: Message,
  comment: string,
  writer: Pick<Message, 'creationId' | 'creationBy' | 'creationUrl'>,
  role: UsrRole | undefined,
): Omit<Message, '_id'> {
  const { msgStudent1, msgTeacher, msgSchool, msgClass } = message
  const now = new Date()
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

function signatureOf(role: UsrRole | undefined) {
  const { stdlist, empName, empId } = role?.alist?.addInfo ?? {}
  if (role?.employee && role.alist?.addInfo) return `staff ${empName}(${empId}) `
  if (role?.parent && stdlist) return `parent of ${JSON.stringify(stdlist.map(child => child.studentName))} `
  return 'NA'
}
