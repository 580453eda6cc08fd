import { inPhone } from './index.ts'

/** The phone shell has push messages in place of these. */
const permission = () => (inPhone ? undefined : globalThis.Notification?.permission)

export const mayAskToNotify = () => permission() === 'default'
export const askToNotify = () => Notification.requestPermission()

/** Shows a notification of the browser, if the person allows it. Several windows show one `tag` once. */
export async function notify(title: string, body: string, tag: string) {
  // Some browsers put the question only after a press: for those the menu offers it.
  if (mayAskToNotify()) await askToNotify()
  if (permission() !== 'granted') return
  const options = { body, tag, icon: '/android-chrome-192x192.png' }
  // Browsers on phones show them through the worker alone.
  const worker = await navigator.serviceWorker?.getRegistration()
  if (worker?.active) await worker.showNotification(title, options)
  else new Notification(title, options).onclick = () => window.focus()
}
