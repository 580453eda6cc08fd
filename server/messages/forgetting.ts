import { isShutOut } from '../../contract/access.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { addDays, momentOn, today } from '../../contract/days.ts'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { openedBy, studentsLost } from '../accounts/owners.ts'
import type { Records } from '../core/records/records.ts'
import type { Store } from '../core/records/store.ts'
import { provesPresence } from './past.ts'

/** Who has lost the access to a child no longer has the news that were for its family alone. */
export function forgetNews(store: Records, role: UsrRole | undefined, before: UsrRole) {
  const [kept, lost] = [openedBy(role), studentsLost(before, role)]
  if (!lost.length) return
  for (const { _id, data } of store.find(Notices, { userId: before.userId })) {
    const { msgid, opens } = data.post ?? {}
    const message = store.get(PublishedMessages, msgid)
    const names = (students: string[]) =>
      !!message?.msgStudent?.some(id => students.includes(id) || students.includes(`${before.schoolId}-${id}`))
    if (lost.includes(opens?.student ?? '') || (message && (!role || isShutOut(role) || (names(lost) && !names(kept)))))
      store.remove(Notices, _id)
  }
}

const daysKept = 30
/** How many are deleted in one change. Whoever works at night gets a turn after each. */
const atOnce = 500

/**
 * Everybody gets a notice of each message, so a school of thousands has a million in a year. The message itself stays in the
 * feed, where it can be found without one.
 */
export async function forgetNotices(store: Store) {
  const until = momentOn(addDays(today(), -daysKept))
  const isOver = ({ timestamp, data }: InAppNotice) =>
    timestamp < until && !(data.post?.tdate && data.post.tdate > until)
  const old = store.find(Notices).filter(isOver)
  const isNeeded = provesPresence(store)
  while (old.length) {
    const next = old.splice(-atOnce)
    await store.change(() => {
      for (const notice of next) if (!isNeeded(notice)) store.withoutRules.remove(Notices, notice._id)
    })
  }
}
