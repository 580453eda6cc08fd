/** A notification that the phone shows by itself at its time. */
export interface Alert {
  /** A later one with the same number takes its place. */
  id: number
  title: string
  text: string
  at: Date
}

/** Hands notifications to the phone; false when the person doesn't want any. */
export async function schedule(alerts: readonly Alert[]): Promise<boolean> {
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  const { display } = await LocalNotifications.requestPermissions()
  if (display !== 'granted') return false
  await LocalNotifications.schedule({
    notifications: alerts.map(({ text, at, ...rest }) => ({
      ...rest,
      body: text,
      schedule: { at, allowWhileIdle: true },
    })),
  })
  return true
}
