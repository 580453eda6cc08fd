import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'

type Tab = [label: string, content: () => ComponentChildren]

/** One of several contents at a time. Arrow keys move between the tabs. */
export function Tabs({ tabs }: { tabs: Tab[] }) {
  const open = useSignal(0)
  const id = useId()
  const move = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
    if (!step) return
    open.value = (open.value + step + tabs.length) % tabs.length
    document.getElementById(`${id}-${open.value}`)?.focus()
  }
  return (
    <>
      <div
        role="tablist"
        class="tabs tabs-border flex-nowrap overflow-x-auto *:not-aria-selected:text-base-content/70"
        onKeyDown={move}
      >
        {tabs.map(([label], i) => (
          <button
            key={label}
            id={`${id}-${i}`}
            type="button"
            role="tab"
            class={`tab whitespace-nowrap ${i === open.value ? 'tab-active' : ''}`}
            aria-selected={i === open.value}
            tabIndex={i === open.value ? 0 : -1}
            onClick={() => {
              open.value = i
            }}
          >
            {label}
          </button>
        ))}
      </div>
      <div key={open.value} role="tabpanel" aria-labelledby={`${id}-${open.value}`} class="grid grid-cols-1 gap-4">
        {tabs[open.value]?.[1]()}
      </div>
    </>
  )
}
