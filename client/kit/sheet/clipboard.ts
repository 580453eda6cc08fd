import { formulaSafe } from '../../../contract/words.ts'

/**
 * Cells as programs hand them to each other: tabs between cells, line ends between rows, quotes around what has line ends.
 * A lone quote is a text like any other, as for "ditto" or inches, and never holds the rows together up to the next one.
 */

const cells = /(?:"(?![\r\n])((?:[^"\t]|"")*)"(?=[\t\r\n]|$)|([^\t\r\n]*))(\t|\r\n|\r|\n|$)/g

export function readCells(text: string): string[][] {
  const rows: string[][] = [[]]
  for (const [, quoted, plain, end] of text.replace(/\r?\n$/, '').matchAll(cells)) {
    rows.at(-1)!.push((quoted?.replaceAll('""', '"') ?? plain!).replace(/^'(?=[=+\-@])/, ''))
    if (!end) break
    if (end !== '\t') rows.push([])
  }
  return rows
}

export const writeCells = (rows: readonly (readonly unknown[])[]) =>
  rows
    .map(row =>
      row
        .map(cell => formulaSafe(String(cell).trim().replaceAll('\t', ' ')))
        .map(cell => (/[\r\n]|^"/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell))
        .join('\t'),
    )
    .join('\n')
