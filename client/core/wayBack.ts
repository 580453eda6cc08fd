/** What lies over the page, the latest last. Each closes itself, and asks first where something would be lost. */
const layers = new Set<() => unknown>()

/** Has Back close what lies over the page, until the function that this returns is called. The page stays. */
export function closedByBack(close: () => unknown) {
  layers.add(close)
  return () => void layers.delete(close)
}

/** Closes what lies on top. Answers whether there was anything. */
export function closeTop() {
  const menu = document.querySelector<HTMLElement>('[popover=auto]:popover-open')
  const close = menu ? () => menu.hidePopover() : [...layers].at(-1)
  close?.()
  return !!close
}
