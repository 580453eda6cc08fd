/*
 * Checks that cutting long markup loses and repeats no rows, keeps the column titles in every part
 * of a table, and leaves short or nested markup alone.
 */
import { expect, test } from 'vitest'
import { partsOf } from './longMarkup.ts'

const table = (rows: number) =>
  `<h3>Sizes</h3><table><thead><tr><th>Name</th></tr></thead><tbody>${Array.from({ length: rows }, (_, row) => `<tr><td>Child ${row} ${'x'.repeat(100)}</td></tr>`).join('')}</tbody><tfoot><tr><th>Sum</th></tr></tfoot></table>`

test('a long report comes in parts that together have all its rows, each under the titles', () => {
  const markup = `${table(1234)}${table(0)}<p>The end</p>`
  const parts = partsOf(markup)
  // 1234 rows make 13 parts, twelve of 100 and one of 34; the table without rows stays one, and
  // the closing paragraph is the fifteenth.
  expect(parts.length).toBe(15)
  expect(parts.join('').match(/Child \d+/g)).toEqual(markup.match(/Child \d+/g))
  expect(parts.slice(0, -1).every(part => part.includes('<th>Name</th>') && part.endsWith('</table>'))).toBe(true)
  expect(parts.join('').match(/Sum|Sizes|The end/g)).toEqual(['Sizes', 'Sum', 'Sizes', 'Sum', 'The end'])
})

test('what is short, or has tables within tables, stays whole', () => {
  const nested = `<table><tbody><tr><td>${table(900)}</td></tr></tbody></table>`
  for (const markup of [table(3), nested]) expect(partsOf(markup)).toEqual([markup])
})
