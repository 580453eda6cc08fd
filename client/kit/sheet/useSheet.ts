import { useEntry } from '../../core/work/entry.ts'
import type { SheetColumn } from './columns.ts'
import { SheetRows } from './rows.ts'

/**
 * The rows for a Sheet, kept until they are saved: `about` is as with useKept. What somebody typed stays with its
 * columns, however often the screen describes the same ones. `start` gives the rows that it begins with; `key` and `apart` are
 * as with SheetRows.
 */
export const useSheet = (
  about: readonly [name: string, ...of: unknown[]],
  columns: readonly SheetColumn[],
  start?: () => unknown[][],
  key?: readonly number[],
  apart?: readonly number[],
) =>
  useEntry(
    [...about, columns],
    () => new SheetRows(columns, start?.(), key, apart),
    sheet => sheet.unsaved,
  ).held
