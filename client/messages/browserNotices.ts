/*
 * Watches the cached notices and passes unread ones newer than `since` to the browser. The effect
 * runs again when the cache changes, and `told` outlives those runs, so a notice is announced
 * once. The caller gets the effect's dispose function and ends the watch with it.
 */
import { effect } from '@preact/signals'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { notify } from '../core/device/notify.ts'
import { ldate } from '../core/school/helpers.ts'
import { Notifications } from '../core/service/caches.ts'

function wordsOf({ courier, timestamp, data }: InAppNotice): [title: string, text: string] {
  const { tdate, sub = '', msg = '', from } = data.post ?? {}
  const said = from ? `${msg} from ${from}` : msg
  return courier === 'inAppMsg'
    ? ['Hello ', `${ldate(timestamp)} : ${said}`]
    : ['Reminder ', `${ldate(tdate)} : ${sub} ${said}`]
}

/** Has the browser tell of each notice that comes after a moment. What waited before is on the dashboard. */
export function watchNotices(since: Date) {
  const told = new Set<string>()
  return effect(() => {
    for (const notice of Notifications.find({ read: false, timestamp: { $gt: since } })) {
      if (told.has(notice._id)) continue
      // Noted before the attempt, so a notification that fails is logged and not tried again.
      told.add(notice._id)
      notify(...wordsOf(notice), notice._id).catch(error => console.warn('No notification:', error))
    }
  })
}
