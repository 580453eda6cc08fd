import { useSignal } from '@preact/signals'
import { ChevronRight, FileText } from 'lucide-preact'
import { useRef } from 'preact/hooks'
import type { TreeNode } from '../../contract/homework/content.ts'

interface Row {
  /** Its way through the tree: "0.2.1". */
  path: string
  name: string
  /** What it opens. */
  id: string | undefined
  level: number
  position: number
  /** How many stand beside it. */
  among: number
  isFolder: boolean
  isOpen: boolean
}

/** The rows in view: all first nodes, and those in open folders. */
function rowsOf(nodes: TreeNode[], open: ReadonlySet<string>, above = '', level = 1): Row[] {
  return nodes.flatMap(({ text, nodes: inner = [] }, i) => {
    const path = `${above}${i}`
    const { body } = new DOMParser().parseFromString(text, 'text/html')
    const row = {
      path,
      name: body.textContent.trim(),
      id: body.querySelector<HTMLElement>('.btntreedet')?.dataset.id,
      level,
      position: i + 1,
      among: nodes.length,
      isFolder: inner.length > 0,
      isOpen: open.has(path),
    }
    return [row, ...(row.isOpen ? rowsOf(inner, open, `${path}.`, level + 1) : [])]
  })
}

/** Folders within folders. Arrows, the first letter, Enter and the space bar work as people know them from such trees. */
export function Tree({ label, nodes, onOpen }: { label: string; nodes: TreeNode[]; onOpen: (id: string) => void }) {
  const open = useSignal<ReadonlySet<string>>(new Set())
  const stop = useSignal('0')
  const list = useRef<HTMLDivElement>(null)
  const rows = rowsOf(nodes, open.value)
  const stopAt = Math.max(
    0,
    rows.findIndex(row => row.path === stop.value),
  )

  const turn = ({ path }: Row) => {
    const next = new Set(open.value)
    if (!next.delete(path)) next.add(path)
    open.value = next
  }
  const press = (row: Row) => {
    if (row.isFolder) turn(row)
    else if (row.id) onOpen(row.id)
  }
  const focus = (row: number) => (list.current!.children[row] as HTMLElement | undefined)?.focus()

  const keys: Record<string, (row: Row, at: number) => void> = {
    ArrowDown: (_, at) => focus(at + 1),
    ArrowUp: (_, at) => focus(at - 1),
    ArrowRight: (row, at) => (row.isFolder && !row.isOpen ? turn(row) : row.isOpen && focus(at + 1)),
    ArrowLeft: (row, at) =>
      row.isOpen ? turn(row) : focus(rows.slice(0, at).findLastIndex(other => other.level < row.level)),
    Home: () => focus(0),
    End: () => focus(rows.length - 1),
    Enter: press,
    ' ': press,
  }
  const onKeyDown = (event: KeyboardEvent, row: Row, at: number) => {
    if (event.ctrlKey || event.metaKey || event.altKey) return
    const letter = event.key.toLowerCase()
    const named = (other: Row) => other.name.toLowerCase().startsWith(letter)
    if (keys[event.key]) keys[event.key]!(row, at)
    else if (letter.length === 1) focus((rows.slice(at + 1).findIndex(named) + 1 || rows.findIndex(named) - at) + at)
    else return
    event.preventDefault()
  }

  return (
    <div ref={list} role="tree" aria-label={label}>
      {rows.map((row, at) => (
        <div
          key={row.path}
          role="treeitem"
          aria-level={row.level}
          aria-posinset={row.position}
          aria-setsize={row.among}
          aria-expanded={row.isFolder ? row.isOpen : undefined}
          tabIndex={at === stopAt ? 0 : -1}
          class="flex min-h-10 cursor-pointer items-center gap-2 rounded-field py-1 pr-2 hover:bg-base-200"
          style={{ paddingLeft: `${row.level - 0.5}rem` }}
          onFocus={() => {
            stop.value = row.path
          }}
          onClick={() => press(row)}
          onKeyDown={event => onKeyDown(event, row, at)}
        >
          {row.isFolder ? (
            <ChevronRight size={18} class={`shrink-0 transition-transform ${row.isOpen ? 'rotate-90' : ''}`} />
          ) : (
            <FileText size={18} class="shrink-0 text-primary" />
          )}
          {row.name}
        </div>
      ))}
    </div>
  )
}
