import { titleOf } from '../../contract/sheets/columns.ts'
import { type Cell, changesOf, type SheetChanges } from '../../contract/sheets/load.ts'
import type { SheetShape } from '../../contract/sheets/sheets.ts'
import { groupBy } from '../../contract/sums.ts'
import { withId } from '../../contract/words.ts'

type Rows = readonly (readonly Cell[])[]

/** Columns by which people call what a row is about, where it has one. */
const names = ['name', 'bookTitle', 'title', 'subject', 'desc']

/** What the service numbers by itself tells nobody anything, and is another number at each try. */
const numbers = ['_id', 'internalCode', 'studentKey']

/** What the rows of a sheet say after a change, and didn't before it. */
export function changesBetween({ columns, key, apart = [] }: SheetShape, before: Rows, after: Rows): SheetChanges {
  const all = Object.keys(columns)
  const keyPlaces = [...key, ...apart].map(name => all.indexOf(name))
  const namePlace = all.indexOf(names.find(name => name in columns) ?? '')
  const keyOf = (row: readonly Cell[]) => keyPlaces.map(at => row[at]).join('|')
  const about = (row: readonly Cell[]) => {
    const ids = keyPlaces.flatMap(at => (at === namePlace || numbers.includes(all[at]!) ? [] : row[at] || []))
    return withId(String(row[namePlace] || ids.shift() || ''), ids.join(' '))
  }
  const known = groupBy(before, keyOf)
  const added: string[] = []
  const changes = all.map(() => [] as SheetChanges['changes'])
  for (const row of after) {
    const was = known.get(keyOf(row))?.shift()
    if (!was) added.push(about(row))
    else
      for (const [at, cell] of row.entries())
        if (String(cell) !== String(was[at]))
          changes[at]!.push({ column: titleOf(columns[all[at]!]!), about: about(was), before: was[at]!, after: cell })
  }
  const gone = [...known.values()].flat().map(about)
  return changesOf([{ changes: changes.flat(), added, gone }])
}
