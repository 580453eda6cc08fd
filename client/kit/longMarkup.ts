/** Markup of this many characters is drawn at once. */
const short = 50_000
const rowsInAPart = 100

/** Long reports table by table, and long tables in parts that each bear the titles. */
export function partsOf(markup = ''): string[] {
  if (markup.length < short) return [markup]
  const tables = markup.match(/<\/?table\b/g) ?? []
  // Tables side by side give opening and closing tags in turn, openings at even places. A table
  // within another puts two openings in a row, which breaks the turn.
  const areNested = tables.some((tag, index) => tag.includes('/') !== index % 2 > 0)
  return areNested ? [markup] : endingWith('</table>', markup).flatMap(rowsApart)
}

/**
 * Joined again, the pieces give the same markup: what follows the last end is a piece of its own,
 * unless empty.
 */
const endingWith = (end: string, markup: string) => {
  const pieces = markup.split(end)
  const rest = pieces.pop()!
  return [...pieces.map(piece => piece + end), ...(rest ? [rest] : [])]
}

/**
 * 250 rows become parts of 100, 100 and 50. Only the first keeps what stands before the table,
 * only the last its foot.
 */
function rowsApart(table: string) {
  const start = table.indexOf('<tbody>') + '<tbody>'.length
  const end = table.lastIndexOf('</tbody>')
  const rows = endingWith('</tr>', table.slice(start, end))
  if (!table.includes('<tbody>') || rows.length <= rowsInAPart) return table
  const titles = table.slice(table.indexOf('<table'), start)
  return Array.from({ length: Math.ceil(rows.length / rowsInAPart) }, (_, part) => {
    const shown = rows.slice(part * rowsInAPart, (part + 1) * rowsInAPart).join('')
    const isLast = (part + 1) * rowsInAPart >= rows.length
    return `${part ? titles : table.slice(0, start)}${shown}${isLast ? table.slice(end) : '</tbody></table>'}`
  })
}
