import type { ComponentChildren } from 'preact'
import { Html } from '../kit/Html.tsx'
import { ScrollBox } from '../kit/ScrollBox.tsx'

interface Props {
  /** What it holds, for those who don't see it. */
  label: string
  /** Stands above the headings, across them all. */
  title?: ComponentChildren
  /** As markup. */
  headings: readonly string[]
  /** Each begins with what it is about. */
  rows: readonly (readonly (string | number | undefined)[])[]
  /** The last row sums up the others. */
  totals?: boolean
}

/** Marks are read across and down, so this stays a table on a phone too. It takes its size from the text around it. */
export const MarksTable = ({ label, title, headings, rows, totals }: Props) => (
  <ScrollBox label={label} class="pr-px print:overflow-visible print:bg-none">
    <table class="w-full border-collapse text-center tabular-nums [&_tr>*]:border [&_tr>*]:border-base-content/25 [&_tr>*]:px-[0.6em] [&_tr>*]:py-[0.35em]">
      <thead class="bg-base-content/8">
        {title && (
          <tr>
            <th colSpan={headings.length}>{title}</th>
          </tr>
        )}
        <tr>
          {headings.map((heading, place) => (
            <th key={place} scope="col" class="font-semibold first:w-2/5 first:text-left">
              <Html of={heading} class="[font:inherit]! [overflow-wrap:normal]! [&_small]:font-normal" />
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(([name, ...cells], row) => (
          <tr key={row} class={totals ? 'last:font-semibold' : ''}>
            <th scope="row" class="text-left [font-weight:inherit]">
              {name}
            </th>
            {cells.map((cell, column) => (
              <td key={column} class={String(cell).length < 12 ? 'whitespace-nowrap' : ''}>
                {cell}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  </ScrollBox>
)
