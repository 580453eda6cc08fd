import { isDeepStrictEqual } from 'node:util'
import { addDays, dayAt, today } from '../../../contract/days.ts'
import type { RecordId } from '../../../contract/ids.ts'
import { LastTold, Notices } from '../../../contract/messages/kinds.ts'
import type { Told } from '../../../contract/messages/told.ts'
import type { Records } from '../records/records.ts'
import { type Notice, notify, type StudentNotice, worded } from './notify.ts'

/** What people have been told, and whether they have to hear more. */

/** What somebody has said on class work is news of its own, though it opens that work. */
export const newsOn = (store: Records, record: RecordId) =>
  store.find(Notices, {
    courier: 'inAppMsg',
    $or: [
      { 'about.id': record },
      { 'about.id': null, 'data.post.opens.record': record },
      { 'data.post.msgid': record },
    ],
  })

/** Who has exactly this on a record already. */
export const haveRead = (store: Records, record: RecordId, text: string) =>
  newsOn(store, record).flatMap(({ userId, data }) => (data.post?.msg === text ? userId : []))

export const hasHeardLately = (store: Records, userId: string | undefined, words: string) =>
  store
    .find(Notices, { userId })
    .some(({ timestamp, data }) => dayAt(timestamp) > addDays(today(), -30) && data.post?.msg.includes(words))

/** Whoever has this notice of the record has it once, however often it is passed on. */
export function notifyOnce(store: Records, userIds: readonly string[], given: Notice | StudentNotice) {
  const notice = worded(given)
  return notify(store, userIds, { ...notice, but: notice.about && haveRead(store, notice.about.id, notice.text) })
}

/**
 * For news that no longer hold: whoever is told anew has the newest alone. Only those that say `still` stay. Answers who had been told,
 * if anybody.
 */
export function takeBackNews(store: Records, record: RecordId, still?: string) {
  const told = newsOn(store, record)
  for (const { _id, data } of told) if (!still || data.post?.msg !== still) store.remove(Notices, _id)
  return told.length ? told.map(notice => notice.userId) : undefined
}

/** Whoever was told of something hears that it holds no more, unless that one has taken it back. Answers who that is. */
export function tellTakenBack(
  store: Records,
  record: RecordId,
  notice: Notice,
  concerns: (userId: string) => boolean = () => true,
) {
  const told = takeBackNews(store, record) ?? []
  const concerned = told.filter(userId => userId !== store.by?.asker.userId && concerns(userId))
  notify(store, concerned, { ...notice, text: `Taken back: ${notice.text}` })
  return concerned
}

/** What is called otherwise now is so in the news of it, too. */
export function renameNews(store: Records, record: RecordId, was: string, is: string) {
  if (was === is) return
  for (const { _id, data } of newsOn(store, record))
    store.update(Notices, _id, { set: { 'data.post.msg': data.post!.msg.replace(was, () => is) } })
}

/**
 * What a family relies on from day to day hangs on several records: where its child is on leave, roll calls and whoever saw it
 * come. So no change of one of them says what the family has to hear. A function of all of them says what holds now, in a few
 * words for the same thing; this compares it with what the family was told last. Call it after any change, and as often as you like: at
 * the end of it (`store.atEnd`), or a family hears what held for a moment in the middle of a move.
 */

type Matter = Pick<Told, 'schoolId' | 'whose' | 'matter'>

const idOf = ({ whose, matter }: Matter) => `told-${whose}-${matter}`

/** Nothing where it was never told anything. */
export const lastTold = <Holds>(store: Records, of: Matter) => store.get(LastTold, idOf(of))?.holds as Holds | undefined

/** For what somebody knows without having been told. */
export function noteAsTold<Holds>(store: Records, of: Matter, holds: Holds) {
  store.put(LastTold, { ...of, _id: idOf(of), holds })
  return holds
}

/**
 * Where something else holds than what the family knows, the former notice goes and `tell` sends the new one, which has to bear the
 * `about` that it is given.
 */
export function tellWhatHolds<Holds>(
  store: Records,
  of: Matter,
  { holds, told }: { holds: Holds; told: Holds },
  tell: (about: Required<Notice>['about']) => void,
) {
  if (isDeepStrictEqual(holds, told)) return
  noteAsTold(store, of, holds)
  takeBackNews(store, idOf(of))
  tell({ cache: LastTold.cache, id: idOf(of) })
}

/**
 * To which of these numbers and addresses it has to go: to all at first, and later to who hasn't had it where one that had is no longer
 * `known`, as a wrong number that was put right. They count as told now.
 */
export function stillUntold(store: Records, of: Matter, ways: string[], known: string[]) {
  const { _id, to } = store.need(LastTold, idOf(of))
  if (to?.length && to.every(way => known.includes(way))) return []
  const untold = ways.filter(way => !to?.includes(way))
  store.update(LastTold, _id, { set: { to: [...(to ?? []), ...untold] } })
  return untold
}
