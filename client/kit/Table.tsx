import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useCallback } from 'preact/hooks'

type Column<T> = [head: ComponentChildren, cell: (row: T, place: number) => ComponentChildren]

interface Props<T> {
  columns: Column<T>[]
  rows: readonly T[]
  keyOf?: (row: T, place: number) => string | number
  /** Stands in place of the rows when there are none. */
  empty?: ComponentChildren
}

/**
 * A plain table, whose head stays in view. On a phone, rows of many cells become cards that name each cell. For thousands of
 * rows, or rows to filter and download, there is `ReportTable`.
 */
export function Table<T>({ columns, rows, keyOf = (_, place) => place, empty }: Props<T>) {
  const { tooWide, measured } = useFit()
  if (!rows.length && empty) return <p class="py-3 text-base-content/70">{empty}</p>
  const cards = columns.length > 4
  return (
    <div class={`plain-table ${cards ? 'cards' : ''} ${tooWide ? 'scrolls' : ''}`} tabIndex={tooWide ? 0 : undefined}>
      <table ref={measured}>
        <thead>
          <tr>
            {columns.map(([head], i) => (
              <th key={i} scope="col">
                {head}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, place) => (
            <tr key={keyOf(row, place)} onClick={tickLine}>
              {columns.map(([head, cell], i) => (
                <td key={i}>
                  {cards && <span class="cell-name">{head}</span>}
                  <div>{cell(row, place)}</div>
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

/** A head sticks to the nearest thing that scrolls, so only a table that is too wide for its place may scroll by itself. */
function useFit() {
  const tooWide = useSignal(false)
  const measured = useCallback((table: HTMLTableElement | null) => {
    if (!table) return
    const place = table.parentElement!
    const observer = new ResizeObserver(() => {
      tooWide.value = table.offsetWidth > place.offsetWidth
    })
    observer.observe(table)
    observer.observe(place)
    return () => observer.disconnect()
  }, [])
  return { tooWide: tooWide.value, measured }
}

/** A press that only just misses a control is not meant for another. */
function tickLine(event: MouseEvent) {
  const cell = (event.target as Element).closest('td')
  if (!cell || cell.querySelector('a, button, input, select, textarea')) return
  cell.parentElement!.querySelector<HTMLElement>('.tick input')?.click()
}
