import { useEffect, useRef } from 'preact/hooks'
import { address } from '../core/navigation/router.ts'
import { closeOnEscape, useClosedByBack } from '../core/navigation/wayBack.ts'
import { state } from '../core/person/state.ts'
import { formatcls } from '../core/school/helpers.ts'
import { classMenuOpen } from '../kit/ClassMenuButton.tsx'
import { late } from '../kit/late.tsx'

/** Everybody has this bar from the start, and few open the menu. */
const ClassEntries = late(() => import('./ClassEntries.tsx'))

const close = () => {
  classMenuOpen.value = false
}

/** The menu that the class-menu button of the class's pages opens. It stays until it is used, the button closes it or the page goes. */
export default function Overlaycls() {
  const open = classMenuOpen.value
  const wasOpen = useRef(false)
  wasOpen.current ||= open
  const heading = useRef<HTMLAnchorElement>(null)
  useEffect(() => close, [address.value.visit])
  useEffect(() => {
    if (!open) return
    const opener = document.activeElement as HTMLElement
    heading.current!.focus()
    return () => opener.focus()
  }, [open])
  useClosedByBack(close, open)
  return (
    <nav
      class="fixed inset-y-0 left-0 z-30 w-40 overflow-y-auto bg-base-100 py-2 text-base-content text-sm shadow-xl transition-[opacity,display] transition-discrete duration-200 starting:opacity-0 [&[hidden]]:opacity-0"
      aria-label="Class Menu"
      hidden={!open}
      onClick={close}
      onKeyDown={closeOnEscape}
    >
      <a ref={heading} class="menu-entry font-bold" href="/clsHome">
        {formatcls(state.class)} Menu
      </a>
      {wasOpen.current && <ClassEntries />}
    </nav>
  )
}
