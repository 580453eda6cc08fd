/** Whether the application runs in its phone shell. */
export const inPhone = !!(
  globalThis as { Capacitor?: { isNativePlatform?(): boolean } }
).Capacitor?.isNativePlatform?.()

export const openInSystem = (address: string) => void window.open(address, '_blank', 'noopener,noreferrer')
export const openInApp = openInSystem
/** Asks the phone shell to close the application. */
export const leaveApp = () => {}
