import type { Naming } from '../../../contract/sheets/sheets.ts'
import { useEntry } from '../../core/work/entry.ts'
import type { SheetColumn } from './columns.ts'
import { SheetRows } from './rows.ts'

/**
 * The rows for a Sheet, kept until they are saved: `about` is as with useKept. What somebody typed stays with its
 * columns, however often the screen describes the same ones. `start` gives the rows that it begins with; `naming` is
 * as with SheetRows, and `record` the id of the stored record that they are part of. The rows are its content.
 */
export const useSheet = (
  about: readonly [name: string, ...of: unknown[]],
  columns: readonly SheetColumn[],
  start?: () => unknown[][],
  { naming, record }: { naming?: Naming; record?: string } = {},
) =>
  useEntry(
    [...about, columns],
    ([stand] = []) => {
      const sheet = new SheetRows(columns, start?.(), naming)
      if (stand) sheet.stand = stand
      return sheet
    },
    sheet => sheet.unsaved,
    { plain: sheet => [sheet.stand], record },
  )
