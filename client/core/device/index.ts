/**
 * What the device does for the application: the browser's own means on the web, plugins in the phone shell. The plugins
 * are fetched there only.
 */

/** Whether the application runs in its phone shell. */
export const inPhone = !!(
  globalThis as { Capacitor?: { isNativePlatform?(): boolean } }
).Capacitor?.isNativePlatform?.()

export const openInSystem = (address: string) => void window.open(address, '_blank', 'noopener,noreferrer')

/** Opens a page over the application, with its address in view. Calls and mails are no pages: the phone knows what is. */
export async function openInApp(address: string) {
  if (!inPhone || !/^https?:/i.test(address)) return openInSystem(address)
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url: address })
}

/** Closes the application where the phone allows that. */
export async function leaveApp() {
  if (!inPhone) return
  const { App } = await import('@capacitor/app')
  await App.exitApp().catch(() => {})
}
