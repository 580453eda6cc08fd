import type { Meant } from '../../contract/meant.ts'
import type { Cell, LoadOutcome } from '../../contract/sheets/load.ts'
import { sheetOf } from '../../contract/sheets/sheets.ts'
import type { sampleSchool } from '../testing.ts'

export type Cells = Record<string, string | number | null>

/** A sheet in somebody's hands, its rows by the names of its columns. They are to be inserted or updated unless they say otherwise. */
export function sheetFor(
  { call }: Awaited<ReturnType<ReturnType<typeof sampleSchool>['as']>>,
  dtype: string,
  cls?: string,
) {
  const { columns } = sheetOf(dtype)!
  const names = Object.keys(columns)
  const actions = (columns.action?.[1] ?? []) as string[]
  const action = actions.find(each => /^I/.test(each)) ?? 'U'
  const cellsOf = (row: Cells) => names.map(name => (name in row ? row[name]! : name === 'action' ? action : ''))
  const load = async (rows: Cells[], was?: Cells[], meant?: Meant): Promise<LoadOutcome> =>
    call('load', { schl: 'GRN', dtype, cls, data: rows.map(cellsOf), was: was?.map(cellsOf) as Cell[][], meant })
  const held = async (): Promise<Cells[]> =>
    (await call('returnData', { schl: 'GRN', dtype, cls })).alist.map(cells =>
      Object.fromEntries(names.map((name, column) => [name, cells[column]!])),
    )
  return {
    load,
    cellsOf,
    held,
    /** Brings a row, and sends it with other cells. Answers what was said against it. */
    async correct(isIt: (row: Cells) => boolean, cells: Cells, meant: Meant = 'slip') {
      const { action: _, ...row } = (await held()).find(isIt)!
      return (await load([{ ...row, ...cells }], [row], meant)).refused.map(each => each.text)
    },
  }
}
