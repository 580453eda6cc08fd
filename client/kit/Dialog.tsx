import { X } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useContext, useId, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { inEnglish } from '../core/texts/index.ts'
import { Scope } from '../core/work/entry.ts'
import { IconButton } from './Button.tsx'
import { Around, mayDiscard } from './discarding.ts'
import { Toasts } from './Toasts.tsx'
import { useModal } from './useModal.ts'
import { Whose } from './whose.tsx'

interface Props {
  title: ComponentChildren
  /** Without it, only what the dialog holds ends it: neither a press beside it nor Back. */
  onClose?: (() => void) | undefined
  children: ComponentChildren
  /** Stands at the bottom, always in view. */
  actions?: ComponentChildren
  wide?: boolean
  /** Whether Escape and a press beside it close it too. */
  light?: boolean
}

const parts = 'input, select, textarea, button, table'

/**
 * A dialog over the page, for as long as it is drawn. Focus goes into it, and back when it goes. It asks before it closes
 * over a form with unsaved entries.
 */
export function Dialog({ title, onClose, children, actions, wide, light = true }: Props) {
  const id = useId()
  const forms = useMemo(() => new Set<() => boolean>(), [])
  // It may go on to say something else, as how many are chosen.
  const scope = useMemo(() => ['dialog', typeof title === 'string' && inEnglish(title)], [])
  const close = async () => {
    if ([...forms].some(unsaved => unsaved()) && !(await mayDiscard())) return false
    onClose?.()
    return true
  }
  const dialog = useModal(close)
  const content = useRef<HTMLDivElement>(null)
  const whose = useContext(Whose)
  // The focus goes to a field below the line that says whom this is about. That is read first, however long it is.
  useLayoutEffect(() => {
    content.current!.scrollTop = 0
    const first = content.current!.querySelector(`.dialog-lead, p, ${parts}`)
    const lead = first?.matches(parts) ? undefined : first
    if (lead) lead.id ||= `${id}-lead`
    dialog.current!.setAttribute('aria-describedby', lead?.id ?? whose ?? '')
  }, [])
  return (
    <dialog
      ref={dialog}
      class="modal modal-bottom sm:modal-middle"
      aria-labelledby={id}
      onCancel={event => {
        event.preventDefault()
        if (light) void close()
      }}
      // At the second Escape browsers close a dialog whatever it holds.
      onClose={() => dialog.current?.showModal()}
      onMouseDown={event => {
        if (light && event.target === dialog.current) void close()
      }}
    >
      <Around.Provider value={{ forms, close }}>
        <Whose.Provider value={undefined}>
          <div class={`modal-box flex max-h-(--dialog) flex-col p-0 ${wide ? 'sm:max-w-3xl' : ''}`}>
            <header class="flex items-center gap-2 px-5 pt-4 pb-1">
              <h2 id={id} class="grow font-semibold text-lg">
                {title}
              </h2>
              {onClose && (
                <IconButton
                  icon={X}
                  label="Close"
                  class="-mr-2"
                  onClick={close}
                  // The focus stays: what a field says when it is left would move the sheet from under the thumb.
                  onMouseDown={event => event.preventDefault()}
                />
              )}
            </header>
            {/* Keys scroll only what has the focus or holds it. Its room above scrolls away: lines showed there over a table's head. */}
            <div
              ref={content}
              class="min-h-0 grow scroll-pb-20 overflow-y-auto px-5 pb-5 -outline-offset-2 before:block before:h-1"
              tabIndex={light ? 0 : undefined}
            >
              <Scope of={scope}>{children}</Scope>
            </div>
            {actions && (
              <footer class="flex flex-wrap justify-end gap-2 border-base-300 border-t px-5 py-3">{actions}</footer>
            )}
          </div>
        </Whose.Provider>
      </Around.Provider>
      <Toasts within={dialog} />
    </dialog>
  )
}
