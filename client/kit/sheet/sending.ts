import { titleOf } from '../../../contract/sheets/columns.ts'
import { type GivenCell, type LoadOutcome, noChanges } from '../../../contract/sheets/load.ts'
import { readSheet } from '../../../contract/sheets/reading.ts'
import type { SheetShape } from '../../../contract/sheets/sheets.ts'
import { isUnreadable } from './columns.ts'
import { isBlank, type SheetRows } from './rows.ts'

const rows = (count: number) => (count === 1 ? '1 row was' : `${count} rows were`)

export const summaryOf = ({ loaded, refused }: LoadOutcome) =>
  `${rows(loaded)} loaded.${refused.length ? ` ${rows(refused.length)} refused.` : ''}`

export const nothing: LoadOutcome = { loaded: 0, passed: 0, refused: [], ...noChanges }

/** How the service held the rows when they were brought or sent. Others may have changed them meanwhile. */
export const heldIn = (sheet: SheetRows) => sheet.rows.map(({ origin }) => origin.held ?? [])

/** What the rows have to say to the service: `null` empties what it holds. Blank rows say nothing, nor does one that it holds as it is. */
export const newsIn = (sheet: SheetRows): GivenCell[][] =>
  sheet.values().map((values, row) => {
    const { held } = sheet.rows[row]!.origin
    if (isBlank(values)) return []
    if (!held) return values
    const isHeld = (column: number) => String(values[column]) === String(held[column] ?? '')
    if (values.every((_, column) => isHeld(column))) return []
    return values.map((value, column) => {
      if (value === '' && (held[column] ?? '') !== '') return null
      // What the service holds itself needs no reading.
      return isHeld(column) && isUnreadable(sheet.columns[column]!.content(String(value))) ? '' : value
    })
  })

/** What of a sheet goes to the service, and what the answer means for the rows as they stand here. Rows count from 1. */
export function sendingOf(sheet: SheetRows, shape: SheetShape) {
  const [news, held] = [newsIn(sheet), heldIn(sheet)]
  const { sound, refused, passed } = readSheet(shape, news)
  const unsound = new Map([...refused.map(({ row, text }) => [row, text] as const), ...sheet.problems.value])
  const loadable = sound.flatMap(({ row }) => (unsound.has(row) ? [] : row))
  // Where no row says what to do, the service objects to them all.
  const numbers = loadable.length || unsound.size ? loadable : passed
  const action = shape.columns.action && titleOf(shape.columns.action)
  const notes = passed.length ? [`${rows(passed.length)} passed over for an empty "${action}" cell.`] : []
  return {
    isEmpty: news.every(row => !row.length),
    numbers,
    data: numbers.map(row => news[row - 1]!),
    was: numbers.map(row => held[row - 1]!),

    outcome(told: LoadOutcome): LoadOutcome {
      const reasons = new Map([...unsound, ...told.refused.map(({ row, text }) => [numbers[row - 1]!, text] as const)])
      const inOrder = [...reasons].sort(([one], [other]) => one - other)
      return {
        ...told,
        refused: inOrder.map(([row, text]) => ({ row, text })),
        notes: [...(told.notes ?? []), ...notes],
      }
    },

    /** The rows that the service doesn't have after this outcome, each with the reason. */
    left: (told: LoadOutcome) =>
      new Map([
        ...told.refused.map(({ row, text }) => [row, text] as const),
        ...passed.map(row => [row, `The "${action}" cell is empty.`] as const),
      ]),
  }
}
