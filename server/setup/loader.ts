/*
 * Loads and returns sheets of any kind that a feature offers. `open` finds the layout and the
 * feature's sheet and checks the asker's right, and both directions start with it. Loading turns
 * cells into named rows, checks them against the layout and hands them one by one to the sheet,
 * noting refusals by row. Cells are matched to columns by position, so the order of columns in a
 * layout matters both ways.
 */
import { dayOf } from '../../contract/days.ts'
import { plainId } from '../../contract/ids.ts'
import { cellProblem, type SheetColumn } from '../../contract/setup/columns.ts'
import type { Cell, HeldRows, LoadOutcome } from '../../contract/setup/load.ts'
import { classSheets, type SheetLayout, sheetOf } from '../../contract/setup/sheets.ts'
import { type Context, Refused, staff, wrong } from '../core/rights/access.ts'
import { byName, type Offer } from '../core/wire/service.ts'
import { changeMembership } from './members/membership.ts'
import { filledIn, type Held, type Sheet } from './sheets.ts'

interface Query {
  dtype: string
  cls?: string | undefined
}
type Cells = readonly (Cell | boolean | undefined)[]
type Row = Record<string, string>

/** Hands each sheet to the feature that answers its kind. Throws when two claim one. */
export function loaderFor(offers: readonly Offer[]): Offer {
  const sheets = byName(offers.map(offer => offer.sheets as Record<string, Sheet> | undefined))

  function open(context: Context, { dtype, cls }: Query) {
    const layout = sheetOf(dtype)
    const sheet = layout && sheets.get(layout.key)
    // The right is checked before the kind. For an unknown kind the right falls back to admin, so
    // others are plainly refused and only an admin learns that it can't be loaded.
    if (!context.is(sheet?.who ?? ['admin'])) throw new Refused()
    if (!layout || !sheet) throw wrong('This kind of sheet can’t be loaded here.')
    const of = classSheets.includes(dtype) ? context.classOf(cls, 'staff') : sheet.classOf?.(context, cls)
    return { layout, sheet, classId: of?._id ?? '' }
  }

  const load = staff((context, batch: Query & { data: Cells[] }) =>
    loadSheet(context, open(context, batch), batch.data),
  )
  const returnData = staff((context, query: Query): HeldRows => ({ alist: heldRows(context, open(context, query)) }))

  return {
    methods: {
      load,
      loadmarks: load,
      loadmedi: load,
      loadevents: load,
      loadBus: load,
      returnData,
      returnDataBus: returnData,
      returnData1: returnData,
    },
  }
}

/** A sheet that the asker may load. */
interface Opened {
  layout: SheetLayout
  sheet: Sheet
  classId: string
}

export function loadSheet(context: Context, opened: Opened, data: Cells[]) {
  const { layout, sheet, classId } = opened
  const keyOf = (row: Row) => plainId(sheet.key?.(row, context))
  const rows = sheet.key ? heldRows(context, opened).map(cells => rowOf(layout, cells)) : []
  // Sheets without a key get an empty map, so their rows are loaded as given.
  const held = new Map(rows.map(row => [keyOf(row), row]))
  // The rows share one `rolls`, so `changeMembership` surrounds the whole sheet and not each row.
  return changeMembership(context.store, rolls =>
    loadRows(context, layout, data, given => {
      assertSound(layout, sheet.needs, given)
      const key = keyOf(given)
      const known = isInsert(given) && held.get(key)
      // An insert that meets a held row is laid over it, so what `filledIn` leaves out keeps its
      // held value. Updates and deletions go on as they were given.
      const row = known ? { ...known, ...filledIn(given), action: given.action! } : given
      sheet.load(context, row, { rolls, classId })
      // Keeps the map in step after the load, so a later row with the same key builds on this one
      // and a refused row leaves no trace in it.
      if (row.action === 'D') held.delete(key)
      else if (key) held.set(key, row)
    }),
  )
}

const isInsert = ({ action = '' }: Row) => ['', 'I', 'Insert'].includes(action)

const rowOf = ({ columns }: SheetLayout, cells: Cells): Row =>
  Object.fromEntries(Object.keys(columns).map((name, column) => [name, String(cells[column] ?? '').trim()]))

export function heldRows(context: Context, { layout, sheet, classId }: Opened) {
  const names = Object.keys(layout.columns)
  return sheet.rows(context, classId).map(row => names.map(name => cellOf(row[name])))
}

function loadRows({ store }: Context, layout: SheetLayout, data: Cells[], load: (row: Row) => void) {
  const outcome: LoadOutcome = { loaded: 0, passed: 0, refused: [] }
  const { columns } = layout
  // An action is demanded only where the column's list lacks the empty choice. For a column that
  // takes a kind of value, such as `text`, `includes('')` is true of the string itself, so none is
  // demanded.
  const needsAction = !!columns.action && !takenBy(columns.action).includes('')
  for (const [place, cells] of data.entries()) {
    const row = rowOf(layout, cells)
    // Blank rows count neither as loaded nor as passed, but still take up a place, so the reported
    // row numbers match the data.
    if (!Object.values(row).some(Boolean)) continue
    if (needsAction && (!row.action || row.action === 'NoAction')) {
      outcome.passed++
      continue
    }
    try {
      store.attempt(() => load(row))
      outcome.loaded++
    } catch (error) {
      // Only refusals are gathered, and the next row follows. Any other error ends the whole load.
      if (!(error instanceof Refused)) throw error
      outcome.refused.push({ row: place + 1, text: error.message })
    }
  }
  // A sheet whose rows were all refused still returns its outcome, so that the reasons reach the
  // asker.
  if (!outcome.loaded && !outcome.refused.length)
    throw wrong(outcome.passed ? 'No row has an action in its "Check" cell.' : 'The sheet is empty.')
  return outcome
}

const takenBy = (column: SheetColumn) => (typeof column === 'string' ? 'text' : column[1])
/**
 * A lenient list merely suggests: other values pass here, and checking them is up to the sheet.
 */
const isOpenList = (column: SheetColumn) => typeof column === 'object' && Array.isArray(column[1]) && column[2]?.lenient
const titleOf = (column: SheetColumn) => (typeof column === 'string' ? column : column[0]).replaceAll('\n', ' ')

function assertSound({ columns }: SheetLayout, needs: readonly string[], row: Row) {
  // Gathers the problems of all columns, so one refusal names them together. An empty cell is a
  // problem only if the sheet needs it.
  const problems = Object.entries(columns).flatMap(([name, column]) => {
    if (!row[name]) return needs.includes(name) ? `${titleOf(column)} is missing.` : []
    const problem = !isOpenList(column) && cellProblem(takenBy(column), row[name])
    return problem ? `${titleOf(column)}: ${problem}.` : []
  })
  if (problems.length) throw wrong(problems.join(' '))
}

function cellOf(value: Held<Row>[string]): Cell {
  if (typeof value === 'object') return dayOf(value)
  // `??` keeps a 0 as 0; only a missing value becomes the empty text.
  return typeof value === 'boolean' ? String(value) : (value ?? '')
}
