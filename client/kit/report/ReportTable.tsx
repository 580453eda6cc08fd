/*
 * Draws the rows of a report as a table that can be filtered, ordered, walked with the keys and
 * saved, with only a window of the rows in the page at a time. The heads write the signals `typed`
 * and `order`; from these `ReportRows` picks a list of row indexes. The count, the window, the
 * check for empty columns and the file all work on that list, so a file has the same rows in the
 * same order as the table. An index is a row's place in `rows`, whatever the order shown.
 */
import { NotRun } from './ReportResult.tsx'
import './report.css'
import { type Signal, useSignal } from '@preact/signals'
import { ArrowDown, ArrowUp, Check, Download, X } from 'lucide-preact'
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { counted } from '../../../contract/words.ts'
import { onPaper } from '../../core/device/paper.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../Button.tsx'
import { ColumnEdge, useWidths } from '../columnWidths.tsx'
import { Html } from '../Html.tsx'
import { type RowWindow, rowStyle, spansInView, useRowWindow } from '../rowWindow.ts'
import { saveRows } from '../save.ts'
import { NoData } from '../states.tsx'
import { type Column, type Order, ReportRows } from './report.ts'

interface Props<R> {
  columns: readonly Column<R>[]
  /** None until its report has run: the titles stand there already. */
  rows: readonly R[] | undefined
  /** In pixels, at most; a small screen gives less. */
  height?: number
  /** What a press on a row does. */
  onRow?: (row: R) => void
  /** Offers the rows that show as a file, under this label. */
  download?: string
  /** The file's name, which also says of what kind it is: .csv or .xlsx. */
  file?: string
}

/**
 * One array for all renders: a new `[]` as the default would be another value each time, and the
 * memos that depend on `rows` would start over at every render.
 */
const noRows: never[] = []

/**
 * A table of any number of rows. What is typed over a column leaves the rows that hold it there; a press on a title puts
 * them in its order.
 */
export function ReportTable<R extends object>(props: Props<R>) {
  const { columns, rows = noRows, height = 600, onRow, download, file = 'data.csv' } = props
  // Compared by identity, so a caller should keep the same `columns` and `rows` between renders;
  // an array built inline makes a new report each time.
  const report = useMemo(() => new ReportRows(columns, rows), [columns, rows])
  const typed = useSignal<string[]>([])
  const order = useSignal<Order | undefined>(undefined)
  const indexes = useMemo(() => report.pick(typed.value, order.value), [report, typed.value, order.value])
  // The table for the file is put together when the task runs, from the rows that are left by
  // then, including those not drawn.
  const save = useTask(() => saveRows(file, report.table(indexes)))

  // `columns` needs no mention among the dependencies, since `report` is made anew whenever they
  // change.
  const natural = useMemo(() => columns.map((_, column) => report.width(column)), [report])
  const { widths, before, chosen } = useWidths(natural)
  // Goes through all picked rows and not just the drawn ones, which is why it is asked only on
  // paper, after `onPaper` in the condition below. With no rows, every column counts as empty.
  const isEmpty = (column: number) => indexes.every(index => !report.text(column, index))
  // The class is more than style: `Rows` also tests whether a column has one when it asks
  // `spansInView` what to draw. A class added here therefore has an effect there.
  const looks = columns.map(([, , look], column) => ({
    class: [
      (look?.wrap || look?.as === 'markup') && 'wrap',
      look?.pinned && 'pinned',
      onPaper.value && isEmpty(column) && 'empty',
    ]
      .filter(Boolean)
      .join(' '),
    style: look?.pinned && { left: `${before(column)}px` },
  }))

  const box = useRef<HTMLDivElement>(null)
  // The last argument turns a place in the list into the row's index, the same number that the row
  // carries as `key` and `data-key`.
  const view = useRowWindow(indexes.length, height, i => indexes[i]!)
  // Another filter or order gives another list, so the old scroll position means nothing in it. As
  // a layout effect, this happens before the browser paints.
  useLayoutEffect(() => box.current!.scrollTo({ top: 0 }), [typed.value, order.value])

  return (
    <div class="grid grid-cols-1 gap-2">
      <div class="flex min-h-10 items-center justify-between gap-2">
        <span role="status" class="text-base-content/70 text-sm">
          {indexes.length < rows.length && `${indexes.length} of `}
          {counted(rows.length, 'row')}
        </span>
        {download && (
          <Button look="soft" busy={save.busy} onClick={save}>
            <Download size={18} /> {download}
          </Button>
        )}
      </div>
      <div
        ref={box}
        class="cells-box @container"
        style={{ maxHeight: `min(${height}px, 75dvh)` }}
        onScroll={view.onScroll}
      >
        <table class="cells report" style={{ minWidth: `${before()}px` }} aria-rowcount={indexes.length}>
          <colgroup>
            {widths.map((width, column) => (
              <col key={column} style={{ width: `${width}px` }} />
            ))}
          </colgroup>
          <Heads columns={columns} looks={looks} typed={typed} order={order} chosen={chosen} />
          <Rows report={report} indexes={indexes} view={view} widths={widths} looks={looks} onRow={onRow} />
        </table>
        {!indexes.length && <div class="sticky left-0">{props.rows ? <NoData /> : <NotRun />}</div>}
      </div>
    </div>
  )
}

/** What all cells of a column have in common. */
type CellLook = { class: string; style: { left: string } | undefined }

interface HeadsProps<R> {
  columns: readonly Column<R>[]
  looks: CellLook[]
  typed: Signal<string[]>
  order: Signal<Order | undefined>
  chosen: Signal<number[]>
}

/**
 * A column whose second entry is missing has no value to compare or search, so it gets a plain
 * title and an empty cell in place of the filter.
 */
function Heads<R>({ columns, looks, typed, order, chosen }: HeadsProps<R>) {
  return (
    <thead>
      <tr>
        {columns.map(([title, holds], column) => (
          <th key={column} scope="col" {...looks[column]} aria-sort={sortedBy(order.value, column)}>
            {holds ? <Title title={title} column={column} order={order} /> : title}
            <ColumnEdge column={column} chosen={chosen} />
          </th>
        ))}
      </tr>
      <tr>
        {columns.map(([title, holds], column) => (
          <th key={column} {...looks[column]}>
            {holds && <Filter title={title} column={column} typed={typed} />}
          </th>
        ))}
      </tr>
    </thead>
  )
}

interface RowsProps<R> {
  report: ReportRows<R>
  indexes: number[]
  view: RowWindow
  widths: number[]
  looks: CellLook[]
  onRow: ((row: R) => void) | undefined
}

/**
 * The first and last rows have no cells, only the height of what isn't drawn above and below, so
 * that the scrollbar fits the whole list. `aria-rowindex` counts in that list too: with
 * `view.first` at 40, the first drawn row is 41.
 */
function Rows<R>({ report, indexes, view, widths, looks, onRow }: RowsProps<R>) {
  // A cell that is out of view can still make its row taller.
  const spans = spansInView(widths, view.left, column => !!looks[column]!.class)
  const drawn = indexes.slice(view.first, view.last)
  // Arrow keys go from row to row, so that Tab stops at one alone.
  const last = useSignal<number | undefined>(undefined)
  // The row focused last keeps the tab stop while it is drawn; otherwise the first drawn one takes
  // it, so that the table stays within reach of Tab. With 7 focused last, [3, 7, 1] gives 7, and
  // [3, 1] gives 3.
  const stop = drawn.find(index => index === last.value) ?? drawn[0]
  return (
    <tbody ref={view.body} onKeyDown={onRow && moveBetweenRows}>
      <tr style={{ height: `${view.before}px` }} />
      {drawn.map((index, i) => (
        <tr
          key={index}
          data-key={index}
          style={rowStyle}
          aria-rowindex={view.first + i + 1}
          tabIndex={onRow && (index === stop ? 0 : -1)}
          onFocus={() => (last.value = index)}
          onClick={event => isPlain(event.target) && onRow?.(report.rows[index]!)}
        >
          {spans.map(({ column, span }, i) =>
            column === undefined ? (
              <td key={`gap ${i}`} colSpan={span} />
            ) : (
              <td key={column} aria-colindex={column + 1} {...looks[column]}>
                {contentOf(report, column, index)}
              </td>
            ),
          )}
        </tr>
      ))}
      <tr style={{ height: `${view.after}px` }} />
    </tbody>
  )
}

/**
 * The order of the cases matters: a column's own `draw` goes before any `as`, and what is neither
 * markup nor a tick shows as text.
 */
function contentOf<R>(report: ReportRows<R>, column: number, index: number) {
  const { draw, as } = report.columns[column]![2] ?? {}
  if (draw) return draw(report.rows[index]!)
  if (as === 'markup') return <Html of={String(report.value(column, index) ?? '')} />
  if (as !== 'tick') return report.text(column, index)
  // Goes by the value and not by its text, because any text that isn't empty, even 'false', would
  // count as true.
  return report.value(column, index) ? (
    <Check size={18} class="text-success" role="img" aria-label="Yes" />
  ) : (
    <X size={18} class="text-error" role="img" aria-label="No" />
  )
}

const sortedBy = (order: Order | undefined, column: number) =>
  order?.column === column ? (order.down ? 'descending' : 'ascending') : undefined

/** Orders the rows upwards, downwards, and as they came. */
function Title({ title, column, order }: { title: string; column: number; order: Signal<Order | undefined> }) {
  const now = order.value?.column === column ? order.value : undefined
  // Three presses on column 2 give `down: false`, `down: true` and then undefined, which is the
  // order in which the rows came. A press on another column starts upwards there, as `now` is
  // undefined for it.
  const next = now ? (now.down ? undefined : { column, down: true }) : { column, down: false }
  const Arrow = now?.down ? ArrowDown : ArrowUp
  return (
    <button type="button" onClick={() => (order.value = next)}>
      {title}
      {now && <Arrow size={14} />}
    </button>
  )
}

const Filter = ({ title, column, typed }: { title: string; column: number; typed: Signal<string[]> }) => (
  <input
    type="search"
    aria-label={`Filter ${title}`}
    placeholder="Filter"
    value={typed.value[column] ?? ''}
    onInput={event => {
      // A copy, since the signal and the memo over it notice only a new array. Typing into column
      // 2 first leaves 0 and 1 without a text, hence the `?? ''` above.
      const next = [...typed.value]
      next[column] = event.currentTarget.value
      typed.value = next
    }}
  />
)

/** Whether a press there is meant for the row, and not for a link or a button in it. */
const isPlain = (target: EventTarget | null) => !(target as Element).closest('a, button, input, select')

function moveBetweenRows(event: KeyboardEvent) {
  const row = event.target as HTMLElement
  // Keys pressed in a link or a button within a row bubble up to here as well, and are left to
  // that element.
  if (!row.matches('tr')) return
  const to = { ArrowDown: row.nextElementSibling, ArrowUp: row.previousElementSibling }[event.key]
  // Enter goes through the row's own click handler, so that keyboard and mouse do the same.
  if (event.key === 'Enter') row.click()
  else if (to) (to as HTMLElement).focus()
  else return
  // Reached only for the keys handled here, so that an arrow doesn't scroll the box as well, while
  // Tab and the rest keep their usual effect.
  event.preventDefault()
}
