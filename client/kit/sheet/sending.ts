import { isOutcome, type LoadOutcome, noChanges } from '../../../contract/sheets/load.ts'
import { readSheet } from '../../../contract/sheets/reading.ts'
import type { SheetShape } from '../../../contract/sheets/sheets.ts'
import { counted } from '../../../contract/words.ts'
import type { SheetRows } from './rows.ts'

const rows = (count: number) => (count === 1 ? '1 row was' : `${count} rows were`)

export const stays = (takenOut: number) =>
  takenOut
    ? [`No longer in this sheet: ${counted(takenOut, 'loaded row')}. What the school has stored there stays.`]
    : []

export const summaryOf = ({ loaded, refused }: LoadOutcome) =>
  `${rows(loaded)} loaded.${refused.length ? ` ${rows(refused.length)} refused.` : ''}`

export const nothing: LoadOutcome = { loaded: 0, passed: 0, refused: [], ...noChanges }

/** What of a sheet goes to the service, and what the answer means for the rows as they stand here. Rows count from 1. */
export function sendingOf(sheet: SheetRows, shape: SheetShape) {
  const [said, was] = [sheet.said(), sheet.was]
  const { sound, refused, passed, repeated } = readSheet(shape, said)
  const unsound = new Map([...refused.map(({ row, text }) => [row, text] as const), ...sheet.problems.value])
  const loadable = sound.flatMap(({ row }) => (unsound.has(row) ? [] : row))
  // Where no row says what to do, the service objects to them all.
  const numbers = loadable.length || unsound.size ? loadable : passed
  const notes = [
    ...(repeated.length ? [`${rows(repeated.length)} passed over for repeating another.`] : []),
    ...(passed.length ? [`${rows(passed.length)} passed over for an empty "Check" cell.`] : []),
    ...stays(sheet.takenOut),
  ]
  return {
    isEmpty: said.every(row => !row.length),
    numbers,
    data: numbers.map(row => said[row - 1]!),
    was: numbers.map(row => was[row - 1]!),

    outcome(answer: unknown): LoadOutcome {
      const told = isOutcome(answer) ? answer : { ...nothing, loaded: loadable.length }
      const reasons = new Map([...unsound, ...told.refused.map(({ row, text }) => [numbers[row - 1]!, text] as const)])
      const inOrder = [...reasons].sort(([one], [other]) => one - other)
      return {
        ...told,
        refused: inOrder.map(([row, text]) => ({ row, text })),
        notes: [...(told.notes ?? []), ...notes],
      }
    },

    /** The rows that the service doesn't have after this outcome, each with the reason. */
    left: (told: LoadOutcome) =>
      new Map([
        ...told.refused.map(({ row, text }) => [row, text] as const),
        ...passed.map(row => [row, 'The "Check" cell is empty.'] as const),
        ...repeated.map(
          row =>
            [
              row,
              'It repeats another row word for word. What is meant twice needs something to tell it apart.',
            ] as const,
        ),
      ]),
  }
}
