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
}

const takenBy = (column: SheetColumn) => (typeof column === 'string' ? 'text' : column[1])

/** Whether a row has to say what is done with it. */
export const needsAction = ({ columns: { action } }: SheetShape) => !!action && !takenBy(action).includes('')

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
  const lines: Line[] = []
  const passed: number[] = []
  for (const [place, cells] of data.entries()) {
    if (!cells.some(cell => String(cell ?? '').trim())) continue
    const { given, problems } = readLine(layout, names, cells)
    // An action that can't be read is a fault like any other.
    const isPassed = needsAction(layout) && 'action' in given && (!given.action || given.action === 'NoAction')
    if (isPassed) passed.push(place + 1)
    else lines.push({ row: place + 1, given, problems })
  }
  namedTwice(layout, lines, keyOf)
  return {
    sound: lines.filter(line => !line.problems.length),
    refused: lines.flatMap(({ row, problems }) => (problems.length ? { row, text: problems.join(' ') } : [])),
    passed,
  }
}

function readLine({ columns, needs }: SheetShape, names: readonly string[], cells: readonly GivenCell[]) {
  const given: Given = {}
  const problems: string[] = []
  for (const [at, name] of names.entries()) {
    const column = columns[name]!
    const { value, unreadable } = readCell(column, cells[at])
    if (unreadable) problems.push(`${titleOf(column)}: ${unreadable}.`)
    else given[name] = value
    if (!unreadable && !value && needs.includes(name)) problems.push(`${titleOf(column)} is missing.`)
  }
  return { given, problems }
}

/** Objects to all rows that are about the same; where they say the same word for word, to the later ones. */
function namedTwice({ key, needs }: SheetShape, lines: readonly Line[], keyOf: (given: Given) => string | undefined) {
  for (const [plain, alike] of groupBy(lines, line => plainId(keyOf(line.given)))) {
    if (!plain || alike.length < 2) continue
    const isRepetition = new Set(alike.map(({ given, problems }) => JSON.stringify([given, problems]))).size === 1
    for (const { given, problems } of isRepetition ? alike.slice(1) : alike) {
      const name = key.flatMap(each => (needs.includes(each) && given[each]) || []).join(' ') || 'the same'
      problems.push(
        isRepetition
          ? 'It repeats another row word for word. What is meant twice needs something to tell it apart.'
          : `Another row is about ${name} too. Only one of them can be right.`,
      )
    }
  }
}
