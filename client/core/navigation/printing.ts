import { inPhone } from '../device/index.ts'
import { type State, setState } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { toast } from '../work/notices.ts'
import { go } from './router.ts'

const key = 'orbilane.print'

interface HandedOver {
  account: string
  about: Partial<State>
}

/**
 * Opens a page for paper in a window of its own, with the state keys that it is about. That window alone keeps them,
 * until it is closed or the person signs out.
 */
export function openPrintPage(address: string, about: Partial<State>) {
  if (inPhone) {
    setState(about)
    return go(address)
  }
  // A window takes the session's storage of the one that opens it along.
  sessionStorage.setItem(key, JSON.stringify({ account: account.peek(), about }))
  const opened = window.open(address, '_blank')
  sessionStorage.removeItem(key)
  if (!opened) toast.error('The browser did not let the page open. Please allow windows of this site.', 'Error!')
}

/** In the window that was opened: gives the keys to the person who opened it, and to nobody else. */
export function receivePrintPage() {
  const stored = sessionStorage.getItem(key)
  if (!stored) return
  const handed: HandedOver = JSON.parse(stored)
  account.subscribe(id => {
    if (id === handed.account) setState(handed.about)
    else if (id !== undefined) sessionStorage.removeItem(key)
  })
}
