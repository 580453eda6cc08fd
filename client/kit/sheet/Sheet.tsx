/*
 * Draws an editable grid: a scrolling table with the rows and columns near the view, one `Editor`
 * laid over the active cell, and below them the buttons, the current problem and the pasting
 * notes. One `Selection` is shared by the table, the field and the menu. A press on a cell changes
 * that selection and then puts the focus into the field, so that the keys which follow arrive
 * there. Widths are reckoned in pixels but drawn as shares of their total.
 */
import './sheet.css'
import type { Signal } from '@preact/signals'
import { EllipsisVertical, Plus } from 'lucide-preact'
import { useId, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { Button, IconButton } from '../Button.tsx'
import { ColumnEdge, useWidths } from '../columnWidths.tsx'
import { type RowWindow, rowStyle, type Span, spansInView, useRowWindow } from '../rowWindow.ts'
import { ScrollBox } from '../ScrollBox.tsx'
import type { Column } from './columns.ts'
import { Editor } from './Editor.tsx'
import { columnName } from './formula.ts'
import { openMenu, RowMenu } from './RowMenu.tsx'
import type { SheetRows } from './rows.ts'
import { Selection } from './selection.ts'

interface Props {
  of: SheetRows
  /** In pixels, at most; a small screen gives less. */
  height?: number
  /** While its rows are on their way to the service. */
  locked?: boolean
}

/** The width of the row numbers. */
const numbers = 48

/** Rows to type, or to paste from a spreadsheet program. What they hold outlives the drawing: see useSheet. */
export function Sheet({ of: sheet, height = 400, locked }: Props) {
  // Lives as long as the same `sheet` object is passed, so a redraw keeps the active cell and what
  // is being typed. Another sheet starts with a new selection.
  const selection = useMemo(() => new Selection(sheet), [sheet])
  const { active, block, dropped } = selection
  const selected = block.height * block.width
  const field = useRef<HTMLTextAreaElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  const hint = useId()

  const { widths, before, chosen } = useWidths(sheet.columns.map(widthOf))
  const total = numbers + before()
  // The columns and the field use the same shares, so the field stays over its cell when the table
  // is wider than `total`. With a total of 400, the 48 pixels of the row numbers become 12%.
  const share = (pixels: number) => `${(100 * pixels) / total}%`
  const view = useRowWindow(sheet.rows.length, height)

  // On a phone the first cells to fill may lie far to the right. What stands just before them says whose they are.
  const box = useRef<HTMLDivElement>(null)
  // It is -1 where all columns are fixed: then nothing scrolls at the start, and there is no
  // button to add a row.
  const firstOpen = sheet.columns.findIndex(column => !column.rules.fixed)
  // Scrolls just when the right edge of the first open column lies outside the box. With five
  // fixed columns of 110 pixels and an open one as wide, that edge is at 48 + 660 = 708; a box of
  // 360 then scrolls to 440, which leaves the last fixed column 48 pixels from the left, the width
  // of the row numbers. It depends on `sheet` alone, so later redraws don't pull people back.
  useLayoutEffect(() => {
    if (firstOpen > 0 && numbers + before(firstOpen + 1) > box.current!.clientWidth)
      box.current!.scrollLeft = before(firstOpen - 1)
  }, [sheet])

  // Taking the focus must not move the box. `Editor` brings its cell into view itself when the
  // active cell changes.
  const focus = () => field.current!.focus({ preventScroll: true })
  const onContextMenu = (event: MouseEvent) => {
    // While somebody types, the field's own menu serves.
    if (selection.draft.peek() !== undefined) return
    event.preventDefault()
    // Makes Copy in the menu take the selected block; without it, Copy takes the whole list.
    selection.isChosen = true
    openMenu(menu.current!, event)
  }
  const addRow = () => {
    // Inserting at the length appends. The length is read again afterwards to find the new row:
    // with 5 rows it goes in at index 5, and 6 - 1 selects it.
    sheet.insert(sheet.rows.length)
    selection.select({ row: sheet.rows.length - 1, column: 0 })
    focus()
  }

  return (
    <div class="grid grid-cols-1 gap-1" inert={locked} aria-busy={locked}>
      <div
        ref={box}
        class="cells-box sheet-box"
        style={{ maxHeight: `min(${height}px, 75dvh)` }}
        onScroll={view.onScroll}
      >
        <div class="relative" style={{ minWidth: `${total}px` }}>
          <table class="cells sheet" aria-rowcount={sheet.rows.length}>
            <colgroup>
              {[numbers, ...widths].map((width, i) => (
                <col key={i} style={{ width: share(width) }} />
              ))}
            </colgroup>
            <Titles sheet={sheet} chosen={chosen} row={active.row} />
            <Rows
              selection={selection}
              view={view}
              spans={spansInView(widths, view.left)}
              focus={focus}
              onContextMenu={onContextMenu}
            />
          </table>
          <Editor
            field={field}
            selection={selection}
            left={share(numbers + before(active.column))}
            width={share(widths[active.column]!)}
            onContextMenu={onContextMenu}
            hint={hint}
          />
        </div>
      </div>
      <div class="flex items-center gap-1">
        {firstOpen >= 0 && (
          <Button look="ghost" onClick={addRow}>
            <Plus size={18} /> Add row
          </Button>
        )}
        <IconButton
          icon={EllipsisVertical}
          label="Row menu"
          // A press by Enter has no place of its own.
          onClick={({ currentTarget }) => {
            const { left, top } = currentTarget.getBoundingClientRect()
            openMenu(menu.current!, { clientX: left, clientY: top })
          }}
        />
        <p role="status" class="problem min-w-0 grow">
          {dropped.value && `“${dropped.value}” was not entered. Enter takes what you type, Escape doesn’t. `}
          {sheet.problem(active.row, active.column) ?? sheet.rows[active.row]!.refused ?? sheet.firstProblem}
        </p>
        <p role="status" class="sr-only">
          {selected > 1 && `${selected} cells selected`}
        </p>
        <p id={hint} class="text-base-content/70 text-xs max-sm:sr-only print:hidden">
          Enter, then Escape, then Tab leaves the table.
        </p>
      </div>
      {sheet.notes.length > 0 && (
        <div role="alert" class="alert alert-soft alert-warning block">
          <ScrollBox label="What was pasted" class="max-h-48">
            {sheet.notes.map(text => (
              <p key={text}>{text}</p>
            ))}
          </ScrollBox>
        </div>
      )}
      <RowMenu menu={menu} selection={selection} />
    </div>
  )
}

/**
 * A width from the rules goes unbounded. Otherwise the longest line of the title decides, between
 * 90 (110 for text) and 220: 4 letters give 60 and so 90 or 110, 20 give 180, and 30 give 255, cut
 * to 220.
 */
function widthOf({ title, kind, rules }: Column) {
  const longest = Math.max(...title.split('\n').map(line => line.length))
  return rules.width ?? Math.min(220, Math.max(kind === 'text' ? 110 : 90, 30 + 7.5 * longest))
}

/** A press on a title orders the rows by it; another one turns them round. */
function Titles({ sheet, chosen, row }: { sheet: SheetRows; chosen: Signal<number[]>; row: number }) {
  // The column whose next press turns the rows round. Nothing drawn depends on it, so a ref will
  // do.
  const last = useRef<number | undefined>(undefined)
  return (
    <thead>
      <tr>
        <th aria-label="Row" />
        {sheet.columns.map(({ title }, column) => (
          <th key={column} scope="col">
            <button
              type="button"
              class="sheet-title"
              tabIndex={-1}
              onClick={() => {
                // The second press on a column passes true and then forgets it, so a third one
                // starts over: false, true, false. A press on another column begins with false as
                // well.
                sheet.sort(column, last.current === column)
                last.current = last.current === column ? undefined : column
              }}
            >
              <small>{columnName(column)}</small> {title}
            </button>
            <ColumnEdge column={column} chosen={chosen} />
          </th>
        ))}
      </tr>
      {sheet.whose.length > 0 && (
        <tr class="sheet-whose">
          <th colSpan={sheet.columns.length + 1}>
            <span>{sheet.about(row)}</span>
          </th>
        </tr>
      )}
    </thead>
  )
}

interface RowsProps {
  selection: Selection
  view: RowWindow
  spans: Span[]
  focus: () => void
  onContextMenu: (event: MouseEvent) => void
}

/**
 * Draws the rows from `first` up to but not including `last`, between two empty rows that take the
 * height of the others, so that the scrollbar keeps its measure. `useRowWindow` finds the rows to
 * measure by their `data-key`; `press` finds the cell by `data-row` and `data-column`.
 */
function Rows({ selection, view, spans, focus, onContextMenu }: RowsProps) {
  const { sheet } = selection
  const press = (event: MouseEvent) => {
    const cell = (event.target as Element).closest<HTMLElement>('[data-row]')
    const drawn = event.type === 'mousemove'
    // Gaps and the two empty rows have no `data-row`, so presses there do nothing. Moving counts
    // just while the main button alone is held.
    if (!cell || (drawn && event.buttons !== 1)) return
    // Keeps the browser from marking text and from taking the focus off the field, whose blur
    // would finish the typing.
    event.preventDefault()
    // Row numbers have no column of their own and count as column 0.
    const [row, column] = [Number(cell.dataset.row), Number(cell.dataset.column ?? 0)]
    const extend = drawn || event.shiftKey
    // The menu is for all that is selected. A thumb that rests on a cell opens it without a press before.
    const isForMenu = event.button === 2 || event.type === 'contextmenu'
    if (isForMenu && selection.holds(row, column)) return focus()
    // The order of these cases matters. A row number takes whole rows: with the active cell in row
    // 2, a press with Shift on 5 selects 2 to 5. Extending comes before opening, so dragging
    // doesn't open a cell. A double press selects first, with a `detail` of 1, and opens that cell
    // with 2.
    if (cell.matches('th')) selection.selectRows(extend ? selection.active.row : row, row)
    else if (extend) selection.extend({ row, column })
    else if (event.detail > 1) selection.open()
    else selection.select({ row, column })
    focus()
  }
  return (
    <tbody
      ref={view.body}
      onMouseDown={press}
      onMouseMove={press}
      onContextMenu={event => {
        // Selects first, so that the menu opens for the cell under the press.
        press(event)
        onContextMenu(event)
      }}
    >
      <tr style={{ height: `${view.before}px` }} />
      {Array.from({ length: view.last - view.first }, (_, i) => view.first + i).map(row => (
        <tr key={row} data-key={row} style={rowStyle} aria-rowindex={row + 1}>
          <th scope="row" data-row={row} class={sheet.rows[row]!.refused && 'wrong'} title={sheet.rows[row]!.refused}>
            {row + 1}
          </th>
          {spans.map(({ column, span }, i) =>
            column === undefined ? (
              <td key={`gap ${i}`} colSpan={span} />
            ) : (
              <td
                key={column}
                data-row={row}
                data-column={column}
                class={classOf(selection, row, column)}
                title={sheet.problem(row, column)}
              >
                {sheet.columns[column]!.shown(sheet.text(row, column))}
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
 * `holds` is taken off the selection and called without it, so it must not rely on `this`.
 */
function classOf({ sheet, holds }: Selection, row: number, column: number) {
  const { isNumeric, rules } = sheet.columns[column]!
  const classes = {
    selected: holds(row, column),
    wrong: sheet.problem(row, column),
    'read-only': rules.fixed,
    number: isNumeric,
  }
  // Keeps the names whose value is truthy; for "wrong" that is the text of a problem.
  return Object.keys(classes)
    .filter(name => classes[name as keyof typeof classes])
    .join(' ')
}
