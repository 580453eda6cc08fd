import { App } from '@capacitor/app'
import { PushNotifications } from '@capacitor/push-notifications'
import { question, renewals } from '../service/connection.ts'
import { tell } from '../work/notices.ts'

/** The service sends its messages through this channel of the phone. */
const channel = {
  id: 'PushPluginChannel',
  name: 'School Message Channel',
  description: 'School Message Channel',
  importance: 3,
  vibration: true,
} as const

/** By which the push service knows this phone. */
let id: string | undefined
/** The school's service keeps it with the sign-in, and forgets it with that. */
const sayId = () => void (id && question('pushId', id).catch(console.warn))

/** Lets the school's messages reach the phone. While the application is in use, they show as a dialog. */
export async function startPush() {
  await PushNotifications.addListener(
    'pushNotificationReceived',
    ({ title = '', body = '' }) => void tell('New Notification', `${title} ${body}`),
  )
  // The push service may give the phone another id at any time.
  await PushNotifications.addListener('registration', ({ value }) => {
    id = value
    sayId()
  })
  renewals.add(sayId)
  // Whoever has just used the application needs no reminder to open it.
  await App.addListener('pause', () => void PushNotifications.removeAllDeliveredNotifications())
  // Only Android has channels.
  await PushNotifications.createChannel(channel).catch(() => {})
  const { receive } = await PushNotifications.requestPermissions()
  if (receive === 'granted') await PushNotifications.register()
}
