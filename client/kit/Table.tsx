import type { ComponentChildren } from 'preact'

type Column<T> = [head: ComponentChildren, cell: (row: T, place: number) => ComponentChildren]

interface Props<T> {
  columns: Column<T>[]
  rows: readonly T[]
  keyOf?: (row: T, place: number) => string | number
  /** Stands in place of the rows when there are none. */
  empty?: ComponentChildren
}

const plainLook = { head: '', row: '', cell: 'max-sm:px-2' }
const cardLook = {
  head: 'max-sm:hidden',
  row: 'max-sm:grid max-sm:py-2',
  cell: 'max-sm:grid max-sm:grid-cols-[8rem_minmax(0,1fr)] max-sm:items-start max-sm:gap-2 max-sm:px-2 max-sm:py-1',
}

/** A plain table for a screenful of rows. On a phone, rows of many cells become cards that name each cell. */
export function Table<T>({ columns, rows, keyOf = (_, place) => place, empty }: Props<T>) {
  if (!rows.length && empty) return <p class="py-3 text-base-content/70">{empty}</p>
  const cards = columns.length > 4
  const look = cards ? cardLook : plainLook
  return (
    <div class="-mx-2 overflow-x-auto">
      <table class="table">
        <thead class={look.head}>
          <tr>
            {columns.map(([head], i) => (
              <th key={i} scope="col" class="max-sm:px-2">
                {head}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, place) => (
            <tr key={keyOf(row, place)} class={look.row}>
              {columns.map(([head, cell], i) => (
                <td key={i} class={look.cell}>
                  {cards && <span class="font-medium text-base-content/70 sm:hidden [&_br]:hidden">{head}</span>}
                  {cell(row, place)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
