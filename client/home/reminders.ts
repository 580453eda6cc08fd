import { effect } from '@preact/signals'
import dayjs from 'dayjs'
import { useEffect } from 'preact/hooks'
import type { Change } from '../../contract/change.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { type Alert, keepOnly, schedule } from '../core/device/alerts.ts'
import { personKnown } from '../core/person/session.ts'
import { personal } from '../core/person/state.ts'
import { Notifications } from '../core/service/caches.ts'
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
    if (!notices) return
    const now = new Date()
    if (told.value && dayjs(now).diff(told.value, 'hour') < 3) return
    told.value = now
    for (const notice of notices)
      if (isOver(notice, now)) void update(notice._id, { set: { read: true, 'media.onsite.sent': true } })
    const summary = summaryOf(notices, now)
    if (summary) void tell('Please Note!', summary)
  }, [JSON.stringify(notices)])
}

/** Has the phone remind its user, wherever in the application that person is, until the sign-out. */
export function watchReminders() {
  const stop = effect(() => {
    if (personKnown.value) void planAlerts(Notifications.find())
  })
  return () => {
    stop()
    void keepOnly(new Set())
  }
}

const key = 'Reminders planned'

/** One phone plans a reminder, and the others leave it to that one, which plans it again for whoever comes back to it. */
async function planAlerts(notices: readonly Notice[]) {
  const planned = await keepOnly(new Set(notices.flatMap(notice => alertsOf(notice)).map(alert => alert.id)))
  const here = new Set<string>(JSON.parse(localStorage.getItem(key) ?? '[]'))
  for (const notice of notices) {
    const lacking = alertsOf(notice).filter(({ id }) => !planned.has(id))
    if (!lacking.length || (notice.media?.onsite?.sent && !here.has(notice._id)) || !(await schedule(lacking))) continue
    localStorage.setItem(key, JSON.stringify([...here.add(notice._id)].slice(-1000)))
    if (!notice.media?.onsite?.sent) await Notifications.update(notice._id, { set: { 'media.onsite.sent': true } })
  }
}
