import dayjs from 'dayjs'
import type { UsrRole } from '../accounts/user.ts'
import type { Choice } from '../fields.ts'
import type { Selector } from '../query.ts'
import type { MessageFilter } from './filter.ts'
import type { Message, NotifySchema } from './message.ts'

/** The newest messages, `limit` of them. */
export interface MessageQuery extends MessageFilter {
  /** The class in context, whose newest messages come too. */
  cls?: string
  role?: string
  limit: number
}

export interface MessageMethods {
  /** Kinds of recognition. */
  sclCommon(list: 'appr'): Choice[]
  /** Publishes a message or comment that waits for approval. */
  addMessages(id: string, now: Date): void
  /** Tells the writer of a refused message why. */
  rMsgNotify(id: string, reason: string): void
}

/** What readers do with published messages. */
export interface FeedMethods {
  /** Sends a comment to those who approve for its message. */
  addComment(comment: Omit<Message, '_id'>): void
  // Who likes, reads or deletes is told by id; services go by the session instead.
  addLikes(like: { id: string; userl: string }): void
  updWhoRead(receipt: { id: string; mid: string }): void
  msgdel1(message: { id: string; userl: string }): void
  /** The school's channels in the chat service: identifier to label. */
  getListOfApi(school: string): Record<string, string>
  sendToTelegramApi(school: string, text: string, channel: string): void
  addNoti(reminder: NotifySchema): void
}

export interface MessagePublications {
  /** Messages and comments that wait for the signed-in user's approval, and the user's own that wait or were refused. */
  messagesApproveNew(): void
  /** Published messages that the signed-in user may read. */
  messages(query: MessageQuery): void
  /** One of them. */
  messagesID(id: string | undefined): void
  /** Those to the whole school. */
  messagesAnnounce(query: { limit: number }): void
  /** The published comments on a message, or on several. */
  getComments(message: string): void
  getCommentsList(messages: string[]): void
}

/** The line that a refused message carries. */
export const refusal = (reason: string, userName = '', at: Date) =>
  `Reason: ${reason} by:${userName} ${dayjs(at).format('MMM D, YYYY h:mm A')}`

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
