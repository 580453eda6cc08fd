import { CircleAlert, CircleCheck, Info, TriangleAlert, X } from 'lucide-preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { dismiss, type Toast, toasts } from '../core/work/notices.ts'
import { IconButton } from './Button.tsx'
import { modals } from './useModal.ts'

const marks = {
  success: { Icon: CircleCheck, color: 'text-success' },
  info: { Icon: Info, color: 'text-info' },
  warning: { Icon: TriangleAlert, color: 'text-warning' },
  error: { Icon: CircleAlert, color: 'text-error' },
}

const toastLook =
  'flex items-start gap-3 rounded-box border border-base-300 bg-base-100 py-3 pr-2 pl-4 text-base-content text-sm shadow-lg'

/**
 * What the application tells in passing. An open dialog makes all else deaf and mute, so the page and each dialog have a
 * place for it, and the topmost speaks. The place is there before its words: only so do screen readers read them.
 */
export function Toasts({ within }: { within?: { current: HTMLDialogElement | null } }) {
  const area = useRef<HTMLDivElement>(null)
  const isTop = modals.value.at(-1) === within?.current
  const shown = isTop ? toasts.value : []
  // A popover lies over what was opened before it.
  useLayoutEffect(() => {
    if (isTop && !area.current!.matches(':popover-open')) area.current!.showPopover()
  }, [isTop])
  useLayoutEffect(() => {
    // What they would cover makes room for them.
    const height = shown.length ? area.current!.offsetHeight + 16 : 0
    if (isTop) document.documentElement.style.setProperty('--toasts', `${height}px`)
  })
  return (
    <div popover="manual" ref={area} class={isTop ? 'toast-area' : ''}>
      {/* Each is read once: an error by itself, of the others only the new one. */}
      <div class="contents" role="status" aria-atomic="false">
        {shown.map(toast => toast.kind !== 'error' && <ToastCard key={toast.id} {...toast} />)}
      </div>
      <div class="contents">
        {shown.map(toast => toast.kind === 'error' && <ToastCard key={toast.id} {...toast} />)}
      </div>
    </div>
  )
}

function ToastCard({ id, kind, title, text }: Toast) {
  const { Icon, color } = marks[kind]
  return (
    <div class={toastLook} role={kind === 'error' ? 'alert' : undefined}>
      <Icon size={20} class={`mt-0.5 shrink-0 ${color}`} />
      <div class="min-w-0 grow wrap-anywhere">
        {title && <b class="block">{title}</b>}
        {text.trim()}
      </div>
      <IconButton icon={X} label="Dismiss" class="-my-2.5" onClick={() => dismiss(id)} />
    </div>
  )
}
