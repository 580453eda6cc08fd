import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useCallback, useId } from 'preact/hooks'
import { RowScope } from '../core/work/entry.ts'
import { Whose } from './whose.tsx'

/** `under` stands over this head and over those beside it that have the same. */
export type Column<T> = [head: ComponentChildren, cell: (row: T, index: number) => ComponentChildren, under?: string]

const tones = { good: 'bg-success/10!', waiting: 'bg-warning/15!', info: 'bg-info/10!' }

interface Props<T> {
  columns: Column<T>[]
  rows: readonly T[]
  /** The column that says whom or what a row is about. */
  named?: number
  /** The name by itself, where that column holds more. */
  called?: (row: T) => string
  keyOf?: (row: T, index: number) => string | number
  /** Stands in place of the rows when there are none. */
  empty?: ComponentChildren
  /** Whether its rows become cards on a phone, where the number of columns doesn't tell. */
  cards?: boolean
  /** Tints a row. Its words have to say the same. */
  toneOf?: (row: T) => keyof typeof tones | undefined
}

/**
 * A plain table, whose head stays in view. On a phone, rows of many cells become cards that name each cell. For thousands of
 * rows, or rows to filter and download, there is `ReportTable`.
 */
export function Table<T>({
  columns,
  rows,
  named = 0,
  called,
  keyOf = (_, index) => index,
  empty,
  toneOf,
  ...look
}: Props<T>) {
  const id = useId()
  const { tooWide, measured } = useFit()
  if (!rows.length && empty) return <p class="py-3 text-base-content/70">{empty}</p>
  const grouped = columns.some(([, , under]) => under)
  // Figures under common heads are there to be compared.
  const cards = look.cards ?? (columns.length > 4 && !grouped)
  const tint = (row: T) => {
    const tone = toneOf?.(row)
    return tone && tones[tone]
  }
  return (
    <div class={`plain-table ${cards ? 'cards' : ''} ${tooWide ? 'scrolls' : ''}`} tabIndex={tooWide ? 0 : undefined}>
      <table ref={measured}>
        <thead>
          {grouped && <Groups of={columns.map(([, , under]) => under)} />}
          <tr>
            {columns.map(([head], i) => (
              <th key={i} scope="col">
                {head}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, index) => (
            <RowScope key={keyOf(row, index)} of={[keyOf(row, index)]}>
              <tr class={tint(row)} onClick={tickLine}>
                {columns.map(([head, cell], i) => {
                  const Cell = i === named ? 'th' : 'td'
                  const name = `${id}-${index}`
                  return (
                    <Cell key={i} scope={i === named ? 'row' : undefined}>
                      {cards && <span class="cell-name">{head}</span>}
                      {i === named && called && <span id={name} hidden role="img" aria-label={called(row)} />}
                      <Whose.Provider value={i === named ? undefined : name}>
                        <div id={i === named && !called ? name : undefined}>{cell(row, index)}</div>
                      </Whose.Provider>
                    </Cell>
                  )
                })}
              </tr>
            </RowScope>
          ))}
        </tbody>
      </table>
    </div>
  )
}

function Groups({ of }: { of: (string | undefined)[] }) {
  const starts = [...of.keys()].filter(column => !column || of[column] !== of[column - 1])
  return (
    <tr>
      {starts.map((start, i) => {
        const span = (starts[i + 1] ?? of.length) - start
        return of[start] ? (
          <th key={start} scope="colgroup" colSpan={span} class="whitespace-nowrap border-l">
            {of[start]}
          </th>
        ) : (
          <td key={start} colSpan={span} class="border-b bg-base-200" />
        )
      })}
    </tr>
  )
}

/** A head that is too long for its figures. */
export const TwoLines = ({ of: [above, below] }: { of: [string, string] }) => (
  <>
    {above} <br />
    {below}
  </>
)

/** A head sticks to the nearest thing that scrolls, so only a table that is too wide for its box may scroll by itself. */
function useFit() {
  const tooWide = useSignal(false)
  const measured = useCallback((table: HTMLTableElement | null) => {
    if (!table) return
    const box = table.parentElement!
    const observer = new ResizeObserver(() => {
      tooWide.value = table.offsetWidth > box.offsetWidth
    })
    observer.observe(table)
    observer.observe(box)
    return () => observer.disconnect()
  }, [])
  return { tooWide: tooWide.value, measured }
}

/** A press that only just misses a control is not meant for another. */
function tickLine(event: MouseEvent) {
  const cell = (event.target as Element).closest('tbody > tr > *')
  if (!cell || cell.querySelector('a, button, input, select, textarea')) return
  cell.parentElement!.querySelector<HTMLElement>('.tick input')?.click()
}
