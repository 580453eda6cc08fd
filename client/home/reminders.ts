import dayjs from 'dayjs'
import { useEffect } from 'preact/hooks'
import type { Change } from '../../contract/change.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import type { Alert } from '../core/device/alerts.ts'
import { address } from '../core/navigation/router.ts'
import { personal } from '../core/person/state.ts'
import { tell } from '../core/work/notices.ts'
import { unreadMessages } from './counts.ts'

export type Notice = Pick<InAppNotice, '_id' | 'courier' | 'read' | 'data' | 'media'>

const isReminder = ({ courier, read, data }: Notice) => courier === 'inAppMsgR' && !read && !!data.post

/** How many minutes before its time a reminder is shown. */
const leads = [60, 15, 0]

/** What a phone shows of a reminder: of its start and of its end, each in good time and on time. */
export function alertsOf(notice: Notice, now = new Date()): Alert[] {
  if (!isReminder(notice)) return []
  const { sub = '', msg = '', tdate, endt } = notice.data.post!
  const alert = (date: dayjs.Dayjs, minutes: number): Alert => {
    const when = date.format('YY-MM-DD h:mm')
    return {
      id: numberOf(`${notice._id} ${date.valueOf()} ${minutes}`),
      title: minutes ? `Reminder for ${when} ${sub}` : `${sub} for ${when}`,
      text: msg,
      at: date.subtract(minutes, 'minute').toDate(),
      begins: tdate ?? date.toDate(),
    }
  }
  return [tdate, endt]
    .flatMap(date => (date ? dayjs(date) : []))
    .filter(date => date.isAfter(now, 'minute'))
    .flatMap(date => leads.map(minutes => alert(date, minutes)))
    .filter(({ at }) => at > now)
}

/** The same number for the same text, within what a phone takes as an id. */
function numberOf(text: string) {
  let number = 0
  for (const letter of text) number = (31 * number + letter.codePointAt(0)!) | 0
  return number >>> 1
}

const isOver = (notice: Notice, now: Date) =>
  isReminder(notice) && [notice.data.post!.tdate, notice.data.post!.endt].some(date => date && date < now)

/** What waits for the user, in words; nothing when nothing does. */
export function summaryOf(notices: readonly Notice[], now = new Date()): string {
  const soon = dayjs(now).add(2, 'day').toDate()
  const messages = unreadMessages(notices)
  const events = notices.filter(
    notice => isReminder(notice) && !isOver(notice, now) && (notice.data.post!.tdate ?? soon) < soon,
  ).length
  return [
    messages && `You have ${messages} unread messages`,
    events && `You have ${events} upcoming events in next 2 days`,
  ]
    .filter(Boolean)
    .join('\n\n')
}

/** When the person was last told what waits. */
const told = personal<Date | undefined>(undefined)

/** Says now and then what waits. For the school home; `notices` are undefined until they have arrived. */
export function useReminders(
  notices: readonly Notice[] | undefined,
  update: (id: string, change: Change<InAppNotice>) => Promise<unknown>,
) {
  useEffect(() => {
    // Whoever is filling something in hears of it on the next page.
    if (!notices || document.activeElement?.closest('form, dialog')) return
    const now = new Date()
    if (told.value && dayjs(now).diff(told.value, 'hour') < 3) return
    told.value = now
    for (const notice of notices)
      if (isOver(notice, now)) void update(notice._id, { set: { read: true, 'media.onsite.sent': true } })
    const summary = summaryOf(notices, now)
    if (summary) void tell('Please Note!', summary)
  }, [JSON.stringify(notices), address.value.visit])
}
