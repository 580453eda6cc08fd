import { useLayoutEffect, useRef } from 'preact/hooks'

/** What lies over the page, the latest last. Each closes itself, and asks first where something would be lost. */
const layers = new Set<() => unknown>()

/** Has Back close what lies over the page, until the function that this returns is called. The page stays. */
export function closedByBack(close: () => unknown) {
  layers.add(close)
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
