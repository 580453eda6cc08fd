import type { ComponentChildren } from 'preact'

type Column<T> = [head: ComponentChildren, cell: (row: T, place: number) => ComponentChildren]

interface Props<T> {
  columns: Column<T>[]
  rows: readonly T[]
  keyOf?: (row: T, place: number) => string | number
  /** Stands in place of the rows when there are none. */
  empty?: ComponentChildren
}

/** A plain table for a screenful of rows. On a phone, rows of many cells become cards that name each cell. */
export function Table<T>({ columns, rows, keyOf = (_, place) => place, empty }: Props<T>) {
  if (!rows.length && empty) return <p class="py-3 text-base-content/70">{empty}</p>
  const cards = columns.length > 4
  return (
    <div class="-mx-2 overflow-x-auto">
      <table class={`table max-sm:[&_:is(td,th)]:px-2 ${cards ? 'table-cards' : ''}`}>
        <thead>
          <tr>
            {columns.map(([head], i) => (
              <th key={i} scope="col">
                {head}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, place) => (
            <tr key={keyOf(row, place)}>
              {columns.map(([head, cell], i) => (
                <td key={i}>
                  {cards && <span class="cell-head">{head}</span>}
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
