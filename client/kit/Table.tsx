import type { ComponentChildren } from 'preact'

type Column<T> = [head: ComponentChildren, cell: (row: T, place: number) => ComponentChildren]

interface Props<T> {
  columns: Column<T>[]
  rows: readonly T[]
  keyOf?: (row: T, place: number) => string | number
  /** Stands in place of the rows when there are none. */
  empty?: ComponentChildren
}

/** A plain table for a screenful of rows. On a narrow screen it scrolls by itself, not the page. */
export function Table<T>({ columns, rows, keyOf = (_, place) => place, empty }: Props<T>) {
  if (!rows.length && empty) return <p class="py-3 text-base-content/70">{empty}</p>
  return (
    <div class="-mx-2 overflow-x-auto">
      <table class="table">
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
              {columns.map(([, cell], i) => (
                <td key={i}>{cell(row, place)}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
