/*
 * Lets signed-in people comment on, like, mark as read and take down published messages or set
 * themselves a reminder, and lets managers write to the school's Telegram channel. What a reader
 * does to a message goes through `messageFor`, which throws before anything is stored; taking down
 * looks the message up itself, since owning it or `mayTakeDown` decides there. Likes and readers
 * are written onto the published message, while a comment is put among the waiting ones.
 */
import { may, staff } from '../../contract/access.ts'
import { mayTakeDown } from '../../contract/messages/approval.ts'
import { commentOn, mayComment } from '../../contract/messages/comments.ts'
import { Notices, PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import { reminderProblem } from '../../contract/messages/message.ts'
import { titleOf } from '../../contract/messages/wording.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { notify } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { newId } from '../core/records/records.ts'
import { type Context, type Handlers, managers, Refused, refuseFor, signedIn, wrong } from '../core/rights/access.ts'
import { writerOf } from '../core/rights/writer.ts'
import { mayAnswer, mayReadMessage, owns } from './readers.ts'

/** A published message that the asker may read. */
function messageFor(context: Context, id: string | undefined) {
  const message = context.store.get(PublishedMessages, id)
  // A message that the asker may not read gets the same answer as a missing one, so the reply
  // doesn't tell that it exists.
  if (!message || !mayReadMessage(context, message)) throw wrong('This message no longer exists.')
  return message
}

export const methods: Handlers = {
  addComment: signedIn((context, { parent, comment }) => {
    const { store, asker } = context
    const message = messageFor(context, parent)
    const text = comment.trim()
    if (!text) throw wrong('You need to write something!')
    if (!mayAnswer(context, message)) throw wrong('Who has left the school can no longer comment on its messages.')
    // Staff rights come first: somebody with these comments as a teacher, whatever else the role
    // holds. Who is neither staff nor student counts as a parent.
    const acting = may(asker.roles, staff) ? 'Teacher' : asker.role?.student ? 'Student' : 'Parent'
    if (!mayComment(message, acting, store.get(Schools, message.school))) throw new Refused()
    const { user, name, picture } = writerOf(context)
    const writer = { creationId: user._id, creationBy: name, creationUrl: picture }
    store.put(WaitingMessages, commentOn(message, text, writer, asker.role))
  }),

  addLikes: signedIn((context, { id }, wasLiked) => {
    const { likes: before = [] } = messageFor(context, id)
    const userId = context.asker.userId!
    const liked = before.includes(userId)
    // A caller who saw the like in another state than the stored one changes nothing: `wasLiked`
    // false with the like already there returns here, so a repeated call doesn't take it back.
    // Without `wasLiked` it toggles.
    if (wasLiked === !liked) return
    const likes = liked ? before.filter(other => other !== userId) : [...before, userId]
    // The count is taken from the list written with it, so the two agree.
    context.store.update(PublishedMessages, id, { set: { likes, cnt: likes.length } })
  }),

  updWhoRead: signedIn((context, { mid }) => {
    const { user, name } = writerOf(context)
    if (messageFor(context, mid).creationId === user._id) return
    // As a set, the list keeps one entry however often the same name and username are added.
    context.store.update(PublishedMessages, mid, { addToSet: { readl: `${name} (${user.username})` } })
  }),

  msgdel1: signedIn((context, { id }, meant) => {
    const { store } = context
    const message = store.get(PublishedMessages, id)
    if (!message) throw wrong('This message no longer exists.')
    const isOwn = owns(context, message)
    if (!isOwn && !mayTakeDown(context.asker.role, message)) throw new Refused()
    if (!isOwn)
      notify(store, [message.creationId], {
        schoolId: message.school!,
        text: `Taken down by the school: ${titleOf(message)}`,
      })
    store.remove(PublishedMessages, id, meant)
  }),

  getListOfApi: managers(({ school }) => {
    const { telegramkey, telegramchannel, schoolName } = school()
    return telegramkey && telegramchannel ? { [telegramchannel]: `${schoolName} (${telegramchannel})` } : {}
  }),

  sendToTelegramApi: managers(({ store, school }, _school, text, channel) => {
    const { telegramkey, telegramchannel } = school()
    // The channel must be the one stored for this school, so a caller can't choose another.
    if (!telegramkey || telegramchannel !== channel) throw wrong('The school has no such channel.')
    send(store, { by: 'chat', to: channel, body: text })
  }),

  addNoti: signedIn((context, reminder) => {
    refuseFor(reminderProblem(reminder))
    const { store, asker, school } = context
    const { title, message, dt, msgid } = reminder
    // The notice is for the asker alone. A `msgid` passes `messageFor`, so a reminder can't be
    // tied to a message that the asker may not read. `tdate` matters later: `forgetNotices` keeps
    // an old notice while that date is still ahead.
    store.put(Notices, {
      _id: newId(),
      userId: asker.userId!,
      schoolId: school()._id,
      courier: 'inAppMsgR',
      read: false,
      timestamp: new Date(),
      data: {
        post: {
          msgid: msgid && messageFor(context, msgid)._id,
          sub: title,
          msg: message,
          from: 'You',
          cdate: new Date(),
          tdate: dt,
        },
      },
    })
  }),
}
