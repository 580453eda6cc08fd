import { type Day, daysBetween, today } from '../../contract/days.ts'
import { FormerRows } from '../../contract/sheets/kinds.ts'
import type { Doubts } from '../../contract/sheets/load.ts'
import type { Given, readSheet } from '../../contract/sheets/reading.ts'
import type { SheetShape } from '../../contract/sheets/sheets.ts'
import type { Records } from '../core/records/records.ts'
import { cellOf, type Held } from './sheets.ts'

/**
 * The office copies the list of its students into a spreadsheet on Monday. On Wednesday a parent enters a new number. When
 * the copy comes back on Friday, with other houses in it, nobody means the old number: so what it was until Wednesday is
 * kept here, and whoever brings that again is asked.
 */

/** The record behind a row, and what it says there. */
export interface Stored {
  id: string
  schoolID: string
  cells: Held<Given>
}

const idOf = ({ id }: Stored) => `${id}-formerCells`

/** No copy is used for longer than a year. */
const isRecent = ({ until }: { until: Day }) => daysBetween(until, today()) <= 366

/** Whoever changes a record behind a row says so here; without `after` it is gone. */
export function keepFormer(store: Records, before: Stored, after: Stored | undefined) {
  const [_id, { schoolID, cells }] = [idOf(before), before]
  const known = store.get(FormerRows, _id)
  if (!after) return known && store.remove(FormerRows, _id)
  const changed = Object.keys(cells).flatMap(column => {
    const [was, is] = [cellOf(cells[column]), cellOf(after.cells[column])].map(String)
    return was && was !== is ? { column, was: was!, until: today() } : []
  })
  if (!changed.length) return
  const isAgain = (one: { column: string; was: string }) =>
    changed.some(({ column, was }) => one.column === column && one.was === was)
  const others = known?.cells.filter(each => isRecent(each) && !isAgain(each)) ?? []
  store.put(FormerRows, { _id, type: 'formerCells', schoolID, cells: [...others, ...changed] })
}

/** `storedOf` finds the record that a row is about. */
export function olderCells(
  store: Records,
  layout: SheetShape,
  lines: ReturnType<typeof readSheet>['sound'],
  storedOf: (given: Given) => Stored | undefined,
): Doubts['older'] {
  const names = Object.keys(layout.columns)
  return lines.flatMap(({ row, given }) => {
    const stored = given.action === 'D' ? undefined : storedOf(given)
    const former = stored && store.get(FormerRows, idOf(stored))
    return (former?.cells ?? []).flatMap(({ column, was, until }) => {
      const now = String(cellOf(stored!.cells[column]))
      return given[column] === was && now !== was ? { row: row - 1, column: names.indexOf(column), now, until } : []
    })
  })
}
