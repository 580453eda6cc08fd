import { useHeld } from '../../core/work/kept.ts'
import type { SheetColumn } from './columns.ts'
import { SheetRows } from './rows.ts'

/**
 * The rows for a Sheet, kept until they are saved: `about` is as with useKept. What somebody typed stays with its
 * columns, however often the screen describes the same ones. `start` gives the rows that it begins with.
 */
export const useSheet = (
  about: readonly [name: string, ...of: unknown[]],
  columns: readonly SheetColumn[],
  start?: () => unknown[][],
) =>
  useHeld(
    [...about, columns],
    () => new SheetRows(columns, start?.()),
    sheet => sheet.unsaved,
  )
