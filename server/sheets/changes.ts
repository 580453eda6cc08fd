import { titleOf } from '../../contract/sheets/columns.ts'
import type { SheetChanges } from '../../contract/sheets/load.ts'
import type { Given } from '../../contract/sheets/reading.ts'
import type { SheetShape } from '../../contract/sheets/sheets.ts'
import { groupBy } from '../../contract/sums.ts'
import { withId } from '../../contract/words.ts'

/** What people call a row by: the first of these that it has. */
const names = ['name', 'bookTitle', 'title', 'subject', 'desc']
/** What the service numbers by itself tells nobody anything. */
const numbers = ['_id', 'internalCode', 'studentKey']

/** What a title says beside the name of its column. */
const hint = / (YYYY-MM-DD|HH:MM|\(?optional\)?|(Keep )?Blank|\(Ignored\)|\([^)]*\/.*\)|For update .*)$/i

/** What the rows of a sheet say after a change, and didn't before it. */
export function changesBetween(
  { columns, key, record = key, apart = [], ofWhom = {} }: SheetShape,
  before: readonly Given[],
  after: readonly Given[],
): SheetChanges {
  const about = (row: Given) => {
    const called = names.find(name => row[name]) ?? ''
    const ids = key.filter(name => name !== called && !numbers.includes(name))
    const [first = '', ...others] = [called, ...ids].flatMap(name => row[name] || [])
    return withId(first, others.join(' '))
  }

  const all = Object.keys(columns)
  const isSame = (one: Given, other: Given | undefined) =>
    one === other || (!!other && all.every(name => one[name] === other[name]))
  let fresh = after.filter((row, at) => !isSame(row, before[at]))
  let former = before.filter((row, at) => !isSame(row, after[at]))
  const changes: SheetChanges['changes'] = []
  const compare = (row: Given, was: Given) => {
    for (const [name, column] of Object.entries(columns)) {
      const [now = '', then = ''] = [row[name] ?? '', was[name] ?? '']
      const whose = was[ofWhom[name] ?? '']
      const whom = whose ? `${whose} for ${about(was)}` : about(was)
      if (now !== then)
        changes.push({ column: titleOf(column).replace(hint, ''), about: whom, before: then, after: now })
    }
  }
  // Several lessons at one time are told apart by what they say, if that is still the same.
  for (const naming of [[...key, ...apart], key, record]) {
    const keyOf = (row: Given) => naming.map(name => row[name] ?? '').join('|')
    const known = groupBy(former, keyOf)
    fresh = fresh.filter(row => {
      const was = known.get(keyOf(row))?.shift()
      if (was) compare(row, was)
      return !was
    })
    former = [...known.values()].flat()
  }
  return { changes, added: fresh.map(about), gone: former.map(about) }
}
