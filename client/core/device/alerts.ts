/** A notification that the phone shows by itself at its time. */
export interface Alert {
  /** A later one with the same number takes its place. */
  id: number
  title: string
  text: string
  at: Date
  /** When what it is about begins. */
  begins: Date
}

/** Hands notifications to the phone; false when the person doesn't want any. */
export async function schedule(alerts: readonly Alert[]): Promise<boolean> {
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  const { display } = await LocalNotifications.requestPermissions()
  if (display !== 'granted') return false
  await LocalNotifications.schedule({
    notifications: alerts.map(({ text, at, begins, ...rest }) => ({
      ...rest,
      body: text,
      extra: { begins: begins.getTime() },
      schedule: { at, allowWhileIdle: true },
    })),
  })
  return true
}

/**
 * Takes back what the phone has still to show of things to come, but for these numbers: it was moved or called off, or is
 * somebody else's. Answers the numbers that it has.
 */
export async function keepOnly(ids: ReadonlySet<number>) {
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  const { notifications } = await LocalNotifications.getPending()
  const others = notifications.filter(({ id, extra }) => extra?.begins > Date.now() && !ids.has(id))
  if (others.length) await LocalNotifications.cancel({ notifications: others.map(({ id }) => ({ id })) })
  return new Set(notifications.map(({ id }) => id))
}
