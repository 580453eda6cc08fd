import { inPhone } from '../device/index.ts'
import { personal } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { toast } from '../work/notices.ts'
import { print, type Route } from './route.ts'
import { go } from './router.ts'

const key = 'orbilane.print'

interface HandedOver {
  account: string
  content: unknown
}

export const handed = personal<unknown>(undefined)

/** What a page for paper shows, as `openPrintPage` was given it. Its address alone holds nothing. */
export const toPrint = <Content>() => handed.value as Content | undefined

/** A page that shows nothing else. Whoever opens its address by itself is led home. */
export function handedPage(path: string, row: Parameters<typeof print>[1]): Route {
  const route = print(path, row)
  return { ...route, show: at => (handed.value ? route.show(at) : '/') }
}

/** Opens a page for paper in a window of its own, which alone keeps the content until it is closed or the person signs out. */
export function openPrintPage(address: string, content: unknown) {
  if (inPhone) {
    handed.value = content
    return go(address)
  }
  // A window takes the session's storage of the one that opens it along.
  sessionStorage.setItem(key, JSON.stringify({ account: account.peek(), content }))
  const opened = window.open(address, '_blank')
  sessionStorage.removeItem(key)
  if (!opened) toast.error('The browser did not let the page open. Please allow windows of this site.', 'Error!')
}

/** In the window that was opened: gives the content to the person who opened it, and to nobody else. */
export function receivePrintPage() {
  const stored = sessionStorage.getItem(key)
  if (!stored) return
  const { account: whose, content }: HandedOver = JSON.parse(stored)
  account.subscribe(id => {
    if (id === whose) handed.value = content
    else if (id !== undefined) sessionStorage.removeItem(key)
  })
}
