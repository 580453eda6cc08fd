import { useHeld } from '../../core/kept.ts'
import type { SheetColumn } from './columns.ts'
import { SheetRows } from './rows.ts'

/**
 * The rows for a Sheet, kept until they are saved: `about` is as with useKept. What somebody typed stays with its
 * columns, however often the screen describes the same ones.
 */
export const useSheet = (about: readonly [name: string, ...of: unknown[]], columns: readonly SheetColumn[]) =>
  useHeld(
    [...about, columns],
    () => new SheetRows(columns),
    sheet => sheet.unsaved,
  )
