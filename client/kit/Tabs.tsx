import type { ComponentChildren } from 'preact'
import { useId, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { inEnglish } from '../core/texts/index.ts'
import { RowScope } from '../core/work/entry.ts'
import { useChosenTab } from './chosenTab.ts'

export type Tab = [label: string, content: () => ComponentChildren, count?: number]

/**
 * One of several contents at a time: at first the one named, or else the first whose count says that it holds something, or
 * else the first. Arrow keys move between the tabs.
 */
export function Tabs({ tabs, first = tabs.find(([, , count]) => count)?.[0] }: { tabs: Tab[]; first?: string }) {
  const labels = tabs.map(([label]) => label)
  const names = useMemo(() => labels.map(inEnglish), [labels.join('\n')])
  const [chosen, choose] = useChosenTab(names)
  const id = useId()
  // Tabs come and go with what they hold.
  const open = Math.max(0, chosen ? names.indexOf(chosen) : labels.indexOf(first!))
  const row = useRef<HTMLDivElement>(null)
  // On a phone the row is longer than the screen. Only the row moves: `scrollIntoView` would move the page too.
  useLayoutEffect(() => {
    const tab = row.current?.children[open]
    if (tab instanceof HTMLElement)
      row.current!.scrollLeft = tab.offsetLeft - (row.current!.clientWidth - tab.offsetWidth) / 2
  }, [open])
  const move = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
    if (!step) return
    const next = (open + step + tabs.length) % tabs.length
    choose(names[next]!)
    document.getElementById(`${id}-${next}`)?.focus()
  }
  return (
    <div class="grid grid-cols-1 gap-4">
      <div
        ref={row}
        role="tablist"
        class="tabs tabs-border scrolls-sideways relative flex-nowrap lg:flex-wrap"
        onKeyDown={move}
      >
        {tabs.map(([label, , count], i) => (
          <button
            key={label}
            id={`${id}-${i}`}
            type="button"
            role="tab"
            class={`tab shrink-0 flex-nowrap whitespace-nowrap ${i === open ? 'tab-active' : ''}`}
            aria-selected={i === open}
            tabIndex={i === open ? 0 : -1}
            onClick={() => choose(names[i]!)}
          >
            <span class="truncate max-sm:max-w-[55vw]">{label}</span>
            {!!count && <span class="badge badge-primary badge-sm ml-1.5 px-1.5"> {count}</span>}
          </button>
        ))}
      </div>
      <div key={names[open]} role="tabpanel" aria-labelledby={`${id}-${open}`} class="grid grid-cols-1 gap-4">
        <RowScope of={[names[open]]}>{tabs[open]?.[1]()}</RowScope>
      </div>
    </div>
  )
}
