import { useLayoutEffect, useRef } from 'preact/hooks'
import { inPhone } from '../device/index.ts'

/** What lies over the page, the latest last. Each closes itself, and asks first where something would be lost. */
const layers = new Set<() => unknown>()

/** What the browser remembers of a step to a page. */
export interface Step {
  /** Tells one visit of an address from the next. */
  visit?: number
  /** Opened from within the application: there is a way back. */
  inside?: boolean
  /** The page with which the tab began. Back from it would leave the application, so the same page is added once more. */
  first?: boolean
  added?: boolean
}
export const step = () => (history.state ?? {}) as Step

/** Back from the first page of a tab leaves the application, unless there is another step to take. The phone has its own way. */
function addStep() {
  const { inside, added, ...here } = step()
  if (inPhone || inside || added) return
  history.replaceState({ ...here, first: true }, '')
  history.pushState({ ...here, first: false, added: true }, '')
}

/** Has Back close what lies over the page, until the function that this returns is called. The page stays. */
export function closedByBack(close: () => unknown) {
  layers.add(close)
  addStep()
  return () => void layers.delete(close)
}

/**
 * The same for a component, for as long as it is drawn and `open`. It lets go with the drawing itself: an effect would end
 * only after it, and a Back that follows at once would close what has gone already and leave the person on the page.
 */
export function useClosedByBack(close: () => unknown, open: boolean) {
  const newest = useRef(close)
  newest.current = close
  useLayoutEffect(() => (open ? closedByBack(() => newest.current()) : undefined), [open])
}

/** Closes what lies on top. Answers whether there was anything. */
export function closeTop() {
  const menu = document.querySelector<HTMLElement>('[popover=auto]:popover-open')
  const close = menu ? () => menu.hidePopover() : [...layers].at(-1)
  close?.()
  return !!close
}

/** For what lies over the page: Escape closes what lies on top, unless that has used the key. Dialogs have ways of their own. */
export function closeOnEscape(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.defaultPrevented || (event.target as Element).closest('dialog')) return
  event.preventDefault()
  closeTop()
}
