import {
  answers,
  classId,
  count,
  day,
  form,
  id,
  listOf,
  longText,
  method,
  object,
  oneOf,
  optional,
  publication,
  school,
  text,
  unheeded,
  was,
  wasOn,
} from '../args.ts'
import type { Choice } from '../fields.ts'
import { meant } from '../meant.ts'
import { NotifySchema } from './message.ts'
import type { RefusalRow } from './refusal.ts'

/** The newest messages that a filter lets through, `limit` of them. */
const messageQuery = object({
  mtype: optional(text),
  mstd: optional(listOf(id)),
  mcls: optional(listOf(classId)),
  mstr: optional(text),
  /** The class in context, whose newest messages come too. */
  cls: optional(classId),
  role: optional(unheeded),
  limit: count,
})

export const methods = {
  /** Kinds of recognition. */
  sclCommon: method([oneOf('appr')], answers<Choice[]>()),
  /** Publishes a message or comment that waits for approval, as it was shown to the approver. */
  addMessages: method([id, unheeded, was]),
  /** Tells the writer of a refused message why. */
  rMsgNotify: method([id, longText]),
  /** Who is asked to approve what the asker writes there; nobody where it needs no approval. */
  approversOf: method([text], answers<string[]>()),
  /** The refusals from one day to another, both included, the newest first. */
  msgRejRep: method([school, day, day], answers<{ rejDetail: RefusalRow[] }>()),

  /** Sends a comment to those who approve for its message. */
  addComment: method([object({ parent: id, comment: longText })]),
  // Who likes, reads or deletes is told by id; services go by the session instead.
  addLikes: method([object({ id, userl: unheeded }), wasOn]),
  updWhoRead: method([object({ id: unheeded, mid: id })]),
  msgdel1: method([object({ id, userl: unheeded }), optional(meant)]),
  /** The school's channels in the chat service: identifier to label. */
  getListOfApi: method([school], answers<Record<string, string>>()),
  sendToTelegramApi: method([school, longText, text]),
  addNoti: method([form(NotifySchema)]),
}

export const publications = {
  /** Messages and comments that wait for the signed-in user's approval, and the user's own that wait or were refused. */
  messagesApproveNew: publication([]),
  /** Published messages that the signed-in user may read. */
  messages: publication([messageQuery]),
  /** One of them. */
  messagesID: publication([optional(id)]),
  /** Those to the whole school. */
  messagesAnnounce: publication([object({ limit: count })]),
  /** The published comments on a message, or on several. */
  getComments: publication([id]),
  getCommentsList: publication([listOf(id)]),
}
