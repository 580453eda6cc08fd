import type { Meant } from '../meant.ts'

export type Cell = string | number

/** A cell for the service: an empty text says nothing, and `null` empties what is stored. */
export type GivenCell = Cell | boolean | null

/** Rows that somebody typed or pasted into a sheet, as the service takes them and the device keeps them. */
export interface LoadBatch {
  type: 'inputdata'
  /** School code. */
  schl: string
  /** What the rows are, such as "2" for classes or "Medical". */
  dtype: string
  /** The rows of the sheet that have something to say, each with one value for each column. */
  data: readonly (readonly GivenCell[])[]
  /** Of rows that the service has given or taken: how the sender saw them, with `null` for what isn't known. Of new ones an empty list. */
  was?: readonly (readonly (Cell | null)[])[]
  /** Where the outcome offers the choice: whether what the rows change was never so, or changes now. */
  meant?: Meant
}

/** What the school's records say otherwise after a batch, in the words of the sheet: of all its rows, not only those that were sent. */
export interface SheetChanges {
  /** Cells that say something else, or nothing any more. */
  changes: { column: string; about: string; before: Cell; after: Cell }[]
  /** New rows: their names, and what the program takes their days, times and amounts for. */
  added: string[]
  /** The names of rows that are no more. */
  gone: string[]
  /** What of all that is oddly far off, or at night: somebody may have mistyped it. */
  odd?: string[]
}

/** What became of the rows of a batch; of one that is only tried, what would become of them. */
export interface LoadOutcome extends SheetChanges {
  loaded: number
  /** Rows with cells, but without an action. */
  passed: number
  /** Of these rows nothing was stored. They count from 1, as the sheet shows them. */
  refused: { row: number; text: string }[]
  /** What goes on beside them, and the sender may not expect. */
  notes?: string[]
  /**
   * Only the sender can say whether something was never so or changes now, and the past depends on it: what the two mean here.
   * The batch is then sent with `meant`. It is asked once, for all rows.
   */
  choice?: Record<Meant, string>
}

export const noChanges: SheetChanges = { changes: [], added: [], gone: [] }

/** The rows that the service holds of a kind of sheet. */
export interface HeldRows {
  alist: Cell[][]
}
