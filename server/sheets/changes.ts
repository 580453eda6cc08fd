import { takenFor, titleOf } from '../../contract/sheets/columns.ts'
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

/** How a sheet speaks of its rows. */
function speakingOf({ columns, key }: SheetShape) {
  const all = Object.keys(columns)
  const heading = (name: string) => titleOf(columns[name]!).replace(hint, '')
  const taken = (row: Given, cells: readonly string[]) =>
    cells.flatMap(name => {
      const cell = row[name] && takenFor(columns[name]!, row[name])
      return cell ? { name, ...cell } : []
    })
  const about = (row: Given, naming = key) => {
    const called = names.find(name => row[name]) ?? ''
    const ids = naming.filter(name => name !== called && !numbers.includes(name))
    const [first = '', ...others] = [called, ...ids].flatMap(name => row[name] || [])
    return withId(first, others.join(' '))
  }
  return {
    heading,
    about: (row: Given) => about(row),
    /** What somebody may have mistyped there. */
    odd(row: Given, cells = all) {
      const doubts = taken(row, cells).flatMap(({ name, odd }) => (odd ? `${heading(name)} ${odd}` : []))
      return doubts.length ? [`${about(row)}: ${doubts.join(', ')}`] : []
    },
    /** A new row, with what people check. */
    whole(row: Given) {
      const cells = taken(row, all)
      const rest = key.filter(name => !cells.some(cell => cell.name === name))
      const said = cells.map(cell => `${heading(cell.name)} ${cell.said}`)
      return [about(row, rest), said.join(', ')].filter(Boolean).join(': ')
    },
  }
}

/** What the rows of a sheet say after a change, and didn't before it. */
export function changesBetween(shape: SheetShape, before: readonly Given[], after: readonly Given[]): SheetChanges {
  const { columns, key, record = key, apart = [], ofWhom = {} } = shape
  const { heading, about, odd, whole } = speakingOf(shape)
  const all = Object.keys(columns)
  const isSame = (one: Given, other: Given | undefined) =>
    one === other || (!!other && all.every(name => one[name] === other[name]))
  let fresh = after.filter((row, at) => !isSame(row, before[at]))
  let former = before.filter((row, at) => !isSame(row, after[at]))
  const changes: SheetChanges['changes'] = []
  const doubts: string[] = []
  const compare = (row: Given, was: Given) => {
    const changed = all.filter(name => (row[name] ?? '') !== (was[name] ?? ''))
    for (const name of changed) {
      const whose = was[ofWhom[name] ?? '']
      const whom = whose ? `${whose} for ${about(was)}` : about(was)
      changes.push({ column: heading(name), about: whom, before: was[name] ?? '', after: row[name] ?? '' })
    }
    doubts.push(...odd(row, changed))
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
  doubts.push(...fresh.flatMap(row => odd(row)))
  return { changes, added: fresh.map(whole), gone: former.map(about), ...(doubts.length && { odd: doubts }) }
}
