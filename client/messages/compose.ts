import type { RecordOf } from '../../contract/fields.ts'
import { actsAsFamily, approvalKey, recipientsIn } from '../../contract/messages/audiences.ts'
import type { Message, Schemasmsgform } from '../../contract/messages/message.ts'

/** What a message consists of, by who writes it, to whom and of what kind; and what is added to what people enter. */

type Name = keyof RecordOf<typeof Schemasmsgform>
export type Field = Name | 'badge.badgeId'

interface Audience {
  label: string
  /** What says whom exactly it is for. */
  whom: Name[]
}

export const audiences: Record<string, Audience> = {
  Class: { label: 'For Class', whom: ['stdTeachMsg'] },
  Student: { label: 'Student/s', whom: ['chkStdAll', 'msgStudent'] },
  Teacher: { label: 'Class Teacher/s', whom: ['msgTeacher'] },
  Mgmt: { label: 'School Management', whom: [] },
  Admin: { label: 'School', whom: ['stdTeachMsg'] },
  Admin1: { label: 'Class/es', whom: ['msgClass', 'stdTeachMsg'] },
  Admin2: { label: 'Teacher/s', whom: ['chkStdAll', 'msgTeacher'] },
  Admin3: { label: 'Student/s', whom: ['msgClass2', 'chkStdAll', 'msgStudent'] },
}

const letter: Field[] = ['targetDate', 'msgSubject', 'message', 'attachURL', 'msgComment']
const contents: Record<string, Field[]> = {
  Notification: ['sms', 'msgComment'],
  WebApp: letter,
  HomeWork: letter,
  TodayInClass: letter.filter(name => name !== 'targetDate'),
  Reco: ['targetDate', 'msgSubject', 'apprType', 'message', 'attachURL', 'msgComment'],
  Badge: ['validFrom', 'msgSubject', 'message', 'badge.badgeId', 'msgComment'],
}

export function fieldsFor(acting: string | undefined, audience: string, kind: string): Field[] {
  const chosen = audiences[audience]
  if (!chosen) return ['msgFor']
  const left: Field[] = [
    ...(actsAsFamily(acting) || audience === 'Mgmt' ? (['msgComment'] as const) : []),
    ...(acting === 'Teacher' && audience === 'Mgmt' ? (['msgSubject'] as const) : []),
  ]
  const content = (contents[kind] ?? []).filter(name => !left.includes(name))
  return ['msgFor', ...chosen.whom, 'msgType', ...content]
}

/** Somebody or some class that a message can be for. */
export interface Recipient {
  value: string
  /** Among the choices, and on the message. */
  label: string
  name: string
}

export interface Writer {
  acting: string
  /** The line under which the message goes: "from Teacher of Class 5 A". */
  from: string
  school: string
  classId: string | undefined
}

/** The message that comes of what was entered, as far as that decides whom it reaches and who approves it. */
export function addressed(entered: Partial<Message>, writer: Writer, recipients: readonly Recipient[]) {
  const { msgFor = '', stdTeachMsg } = entered
  const { acting, from, school, classId } = writer
  const field = recipientsIn[msgFor]
  const chosen = msgFor === 'Class' ? [classId!] : field && entered[field]
  const toMembers = audiences[msgFor]?.whom.includes('stdTeachMsg')
  return {
    school,
    msgFrom: from,
    msgRole: acting,
    appr: approvalKey(msgFor, school, classId),
    ...(msgFor === 'Admin' && { msgSchool: school }),
    ...(field && {
      [field]: chosen,
      msgFor1: chosen?.map(id => recipients.find(each => each.value === id)?.name ?? id),
    }),
    ...(toMembers && { stdTeachMsg: stdTeachMsg?.length ? stdTeachMsg : ['Students', 'Teachers'] }),
    ...(actsAsFamily(acting) && { msgComment: true }),
  } satisfies Partial<Message>
}
