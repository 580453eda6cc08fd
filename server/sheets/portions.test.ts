/*
 * Checks that a sheet too long for one call comes out the same when `inPortions` sends it in
 * several. `bring` reads a held sheet and tears neighbours apart, and `correct` sends it back with
 * changed cells beside the ones that were seen. `storeSeen` runs a list twice, first to learn what
 * would happen and then to store it. The tests share one school, and the renumbered sheets stay as
 * they are left.
 */
import { expect, test, vi } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { type LoadBatch, type LoadOutcome, noChanges } from '../../contract/sheets/load.ts'
import { inPortions } from '../../contract/sheets/portions.ts'
import { newId } from '../core/records/records.ts'
import type { Unseen } from '../core/wire/outlook.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

const { store, as } = sampleSchool()

/** A long sheet as the office has brought it and put in order: those who stood side by side are far apart. */
async function bring(dtype: string) {
  const sheet = sheetFor(await as('principal'), dtype)
  const held = await sheet.held()
  // The rows at even places come first, then those at odd ones: of six rows the order is 0, 2, 4,
  // 1, 3, 5. Rows that depend on their neighbours so fall into different portions.
  return { sheet, rows: [0, 1].flatMap(odd => held.filter((_, at) => at % 2 === odd)) }
}

/** Answers what was refused. */
async function correct(dtype: string, corrected: (rows: Cells[]) => Cells[]) {
  const { sheet, rows } = await bring(dtype)
  const office = await as('principal')
  // Both lists keep the same order, since a row is compared with the one that was brought at the
  // same place.
  const [data, was] = [corrected(rows), rows].map(all => all.map(sheet.cellsOf))
  const sent = {
    type: 'inputdata',
    schl: 'GRN',
    dtype,
    data: data!,
    was: was as LoadBatch['was'],
    meant: 'slip',
  } as const
  return (await inPortions(sent, batch => office.call('load', batch))).refused
}

// Each row needs a number that its neighbour still has, so they can only move one after the other.
// With 1 the chain runs one way through the sheet and with -1 the other way, and no single fixed
// order would do for both.
test.each([
  { dtype: '63', column: 'tagId', by: 1 },
  { dtype: '63', column: 'tagId', by: -1 },
  { dtype: '1', column: 'admissionNo', by: 1 },
  { dtype: '1', column: 'admissionNo', by: -1 },
])('a $column that stood $by row off is put right for everybody', async ({ dtype, column, by }) => {
  const action = dtype === '1' ? 'I' : 'U'
  const give = (numberOf: (at: number) => number) =>
    correct(dtype, rows => rows.map((row, at) => ({ ...row, action, [column]: `NO${numberOf(at)}` })))
  await give(at => at + by)
  expect(await give(at => at)).toEqual([])
  const { rows } = await bring(dtype)
  // Fewer rows could fit into one portion and would prove nothing.
  expect(rows.length).toBeGreaterThan(250)
  expect(rows.map(row => row[column])).toEqual(rows.map((_, at) => `NO${at}`))
})

test('numbers that went round in a circle are put right together', async () => {
  const { rows } = await bring('1')
  // The first row takes the number of the last, as `at(-1)` counts from the end: a, b, c become c,
  // a, b. No row can go first here, because every number is still taken.
  const refused = await correct('1', () =>
    rows.map((row, at) => ({ ...row, action: 'I', admissionNo: rows.at(at - 1)!.admissionNo! })),
  )
  expect(refused).toEqual([])
})

test('what is refused is told by its row in the whole sheet', async () => {
  const data = Array.from({ length: 600 }, (_, at) => ['', `S${at + 1}`])
  const batch = { type: 'inputdata', schl: 'GRN', data, was: data } as const
  const send = vi.fn(async ({ data, was }: LoadBatch) => {
    expect(was).toEqual(data)
    // Rows count from 1, and 0 means that S503 isn't in this portion. It is row 103 of the third
    // one, and has to be told as 400 + 103 = 503.
    const row = data.findIndex(([, id]) => id === 'S503') + 1
    const refused = row ? [{ row, text: 'S503' }] : []
    return { loaded: data.length - refused.length, passed: 0, refused, ...noChanges }
  })
  const outcome = { loaded: 599, passed: 0, refused: [{ row: 503, text: 'S503' }], ...noChanges }
  expect(await inPortions({ ...batch, dtype: '63' }, send)).toEqual(outcome)
  expect(send.mock.calls.map(([{ data }]) => data.length)).toEqual([200, 200, 200])
  // What the instalments of a template say hangs together.
  await inPortions({ ...batch, dtype: '5' }, send)
  expect(send.mock.lastCall![0].data).toHaveLength(600)
})

/** Stores a long list as its sender has seen it, and answers what became of its portions. */
async function storeSeen(dtype: string, rows: Cells[]) {
  const { sheet } = await bring(dtype)
  const batch = { type: 'inputdata', schl: 'GRN', dtype, data: rows.map(sheet.cellsOf) } as const
  const marks: string[] = []
  // This run has no mark to show yet, so every call has to fail with an outlook. All marks are
  // gathered before anything is sent to be stored, and each must still hold while the other
  // portions are being stored.
  const seen = await inPortions(batch, async (portion, number) => {
    const office = await as('principal', { press: { number: newId(), seen: '' } })
    const { outlook } = await office.call('load', portion).then(
      () => expect.unreachable(),
      (error: Unseen) => error,
    )
    marks[number] = outlook.mark
    return outlook.result as LoadOutcome
  })
  const stored = await inPortions(batch, async (portion, number) =>
    (await as('principal', { press: { number: newId(), seen: marks[number]! } })).call('load', portion),
  )
  // What was foretold for the portions has to be what happened.
  expect(stored).toEqual(seen)
  return stored
}

const children = () =>
  store.find(Students, { schoolID: 'GRN', status: true }).flatMap(({ studentID, currClasses }) => {
    // Children without a main class are left out, as their rows would have no class or year to
    // name.
    const aClass = store.get(Classes, mainAmong(currClasses)?.classId)
    return aClass ? [{ studentID, class1: aClass.class1, section: aClass.section ?? '', year: aClass.year! }] : []
  })

test.each<[what: string, dtype: string, rows: () => Cells[]]>([
  [
    'a second fine far from the first',
    '11',
    () => {
      const fines = children().map(({ studentID, year }) => ({
        studentID,
        year,
        desc: 'Lost book',
        payBy: today(),
        amount: '150',
      }))
      // The same child, day and words as the fourth row, with another amount. It has to count as
      // one more fine although the two are sent apart.
      return [...fines, { ...fines[3]!, amount: '220' }]
    },
  ],
  [
    'marks in the order of their subjects',
    'Results',
    () =>
      ['English', 'Hindi'].flatMap(subject =>
        children().map(child => ({
          ...child,
          reference: 'P1',
          resultType: 'FA1',
          category: 'Main',
          subject,
          marks: '9',
          status: 'Show',
        })),
      ),
  ],
])('%s: what was seen is stored', async (_, dtype, rows) => {
  // With more than 200 rows the list takes more than one portion of the size seen above.
  const all = rows()
  expect(all.length).toBeGreaterThan(200)
  expect(await storeSeen(dtype, all)).toMatchObject({ loaded: all.length, refused: [], changes: [] })
})
