import type { Meant } from '../../contract/meant.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { NewsItems } from '../../contract/website/kinds.ts'
import type { NewsItem } from '../../contract/website/news.ts'
import { renameNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only, signedIn, wrong } from '../core/rights/access.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { announce } from '../messages/messages.ts'

/** The message that says a news item to everybody. Nobody else can take an id that begins with the school's code. */
const messageOf = ({ _id, schoolId }: NewsItem) => `${schoolId}-news-${_id}`

/** Who corrects or deletes the news does so with what was said. To notify everybody anew, it is published again. */
export function followNews(store: Records, item: NewsItem | undefined, before: NewsItem, meant?: Meant) {
  const said = store.get(PublishedMessages, messageOf(before))
  if (!said) return
  if (!item) return store.remove(PublishedMessages, said._id, meant)
  store.update(PublishedMessages, said._id, { set: { msgSubject: item.msgSubject, message: item.msg } })
  renameNews(store, said._id, before.msgSubject, item.msgSubject)
}

export const methods: Handlers = {
  // An administrator's word needs nobody's approval.
  publishNewsSchl: only(['admin'])((context, id) => {
    const { store, asker } = context
    const item = store.get(NewsItems, id)
    if (!item) throw wrong('This news item no longer exists.')
    const { _id: school, schoolName } = context.school()
    // Published again after a correction, it takes the place of what was said before.
    const _id = messageOf(item)
    const message = store.put(PublishedMessages, {
      ...created(context),
      ...store.get(PublishedMessages, _id),
      _id,
      school,
      msgType: 'WebApp',
      msgRole: 'SchoolAdmin',
      msgFrom: `from ${schoolName}`,
      msgFor: 'Admin',
      msgSchool: school,
      stdTeachMsg: ['Students', 'Teachers'],
      msgSubject: item.msgSubject,
      message: item.msg,
      appr: school,
      apprId: asker.userId,
      creationDateChg: new Date(),
    })
    announce(store, message)
  }),
}

export const publications: Publishers = {
  schoolA: signedIn(() => [records(Schools)]),
}
