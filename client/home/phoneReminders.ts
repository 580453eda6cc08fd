import { effect } from '@preact/signals'
import { keepOnly, schedule } from '../core/device/alerts.ts'
import { personKnown } from '../core/person/session.ts'
import { Notifications } from '../core/service/caches.ts'
import { alertsOf, type Notice } from './reminders.ts'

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
    if (!notice.media?.onsite?.sent) await Notifications.note(notice._id, { set: { 'media.onsite.sent': true } })
  }
}
