import { readDay, readMonthFirst } from '../days.ts'
import { plainId } from '../ids.ts'
import { groupBy } from '../sums.ts'
import { readCell, type SheetColumn, titleOf } from './columns.ts'
import type { GivenCell, LoadOutcome } from './load.ts'
import type { SheetShape } from './sheets.ts'

/** By the names of the columns, what the cells of a row say: `null` where one was emptied, nothing where it says nothing. */
export type Given = Record<string, string | null | undefined>

interface Line {
  /** Rows count from 1. */
  row: number
  given: Given
  problems: string[]
}

/** What a sheet says before anybody looks at the records. The client sends only `sound` rows, and the server loads no other. */
interface ReadSheet extends Pick<LoadOutcome, 'refused'> {
  sound: Pick<Line, 'row' | 'given'>[]
  /** Rows with cells, but without an action. */
  passed: number[]
  /** Rows that repeat another one word for word. */
  repeated: number[]
}

const takenBy = (column: SheetColumn) => (typeof column === 'string' ? 'text' : column[1])

/** What a row is about, as far as its cells tell. */
export function keyIn({ key, apart = [] }: SheetShape, given: Given) {
  const parts = [...key, ...apart].map(name => given[name] ?? '')
  return parts.some(Boolean) ? parts.join('|') : undefined
}

/** Reads all rows. `keyOf` is for whoever knows better what they are about. */
export function readSheet(
  layout: SheetShape,
  data: readonly (readonly GivenCell[])[],
  keyOf = (given: Given) => keyIn(layout, given),
): ReadSheet {
  const { columns } = layout
  const names = Object.keys(columns)
  const needsAction = !!columns.action && !takenBy(columns.action).includes('')
  const doubtful = monthFirstIn(Object.values(columns), data)
  const lines: Line[] = []
  const passed: number[] = []
  for (const [place, cells] of data.entries()) {
    if (!cells.some(cell => String(cell ?? '').trim())) continue
    const { given, problems } = readLine(layout, names, cells, doubtful)
    // An action that can't be read is a fault like any other.
    const isPassed = needsAction && 'action' in given && (!given.action || given.action === 'NoAction')
    if (isPassed) passed.push(place + 1)
    else lines.push({ row: place + 1, given, problems })
  }
  const repeated = namedTwice(layout, lines, keyOf)
  return {
    sound: lines.filter(line => !line.problems.length && !repeated.has(line.row)),
    refused: lines.flatMap(({ row, problems }) => (problems.length ? { row, text: problems.join(' ') } : [])),
    passed,
    repeated: [...repeated],
  }
}

function readLine(
  { columns, needs }: SheetShape,
  names: readonly string[],
  cells: readonly GivenCell[],
  doubtful: readonly boolean[],
) {
  const given: Given = {}
  const problems: string[] = []
  for (const [at, name] of names.entries()) {
    const column = columns[name]!
    const reading = readCell(column, cells[at])
    const problem = reading.unreadable ?? (doubtful[at] ? monthDoubt(cells[at]) : undefined)
    if (problem) problems.push(`${titleOf(column)}: ${problem}.`)
    else given[name] = reading.value
    if (!problem && !given[name] && needs.includes(name)) problems.push(`${titleOf(column)} is missing.`)
  }
  return { given, problems }
}

/** Objects to all rows that are about the same. Answers those that are let off, since they only repeat one word for word. */
function namedTwice({ key, needs }: SheetShape, lines: readonly Line[], keyOf: (given: Given) => string | undefined) {
  const repeated = new Set<number>()
  for (const [plain, alike] of groupBy(lines, line => plainId(keyOf(line.given)))) {
    if (!plain || alike.length < 2) continue
    const rows = alike.map(line => line.row)
    if (new Set(alike.map(({ given, problems }) => JSON.stringify([given, problems]))).size === 1) {
      for (const row of rows.slice(1)) repeated.add(row)
      continue
    }
    for (const { given, problems } of alike) {
      const name = key.flatMap(each => (needs.includes(each) && given[each]) || []).join(' ') || 'the same'
      problems.push(`Another row is about ${name} too. Only one of them can be right.`)
    }
  }
  return repeated
}

/** A date by its day first, and by its month first, as far as it can be either. */
const readingsOf = (cell: GivenCell | undefined) => {
  const text = String(cell ?? '')
  return [readDay(text), readMonthFirst(text)] as const
}

/**
 * The columns whose dates may have the month first, as some spreadsheets write them all. One like 03/15/2026 tells, in whatever
 * column it stands; but another column is certain where it has one like 15/03/2026.
 */
function monthFirstIn(columns: readonly SheetColumn[], data: readonly (readonly GivenCell[])[]) {
  const dates = columns.map((column, at) => (takenBy(column) === 'day' ? data.map(cells => readingsOf(cells[at])) : []))
  const tell = dates.map(each => each.some(([day, other]) => other && !day))
  const isCertain = (each: (typeof dates)[number]) => each.some(([day, other]) => day && !other)
  return dates.map((each, at) => tell[at]! || (tell.includes(true) && !isCertain(each)))
}

/** Why one of their other dates isn't certain. */
function monthDoubt(cell: GivenCell | undefined) {
  const [day, other] = readingsOf(cell)
  return day && other && day !== other
    ? `“${cell}” may be ${day} or ${other}, since other dates here have the month first`
    : undefined
}
