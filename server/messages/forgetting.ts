import { addDays, momentOn, today } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import type { Store } from '../core/records/store.ts'
import { provesPresence } from './past.ts'

const daysKept = 30
/** So many go in one change, and whoever works at night gets a turn after each. */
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
