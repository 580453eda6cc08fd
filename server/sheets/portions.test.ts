import { expect, test, vi } from 'vitest'
import { type LoadBatch, noChanges } from '../../contract/sheets/load.ts'
import { inPortions } from '../../contract/sheets/portions.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

const { as } = sampleSchool()

/** A long sheet as the office has brought it and put in order: those who stood side by side are far apart. */
async function bring(dtype: string) {
  const sheet = sheetFor(await as('principal'), dtype)
  const held = await sheet.held()
  return { sheet, rows: [0, 1].flatMap(odd => held.filter((_, at) => at % 2 === odd)) }
}

/** Answers what was refused. */
async function correct(dtype: string, corrected: (rows: Cells[]) => Cells[]) {
  const { sheet, rows } = await bring(dtype)
  const office = await as('principal')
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
  expect(rows.length).toBeGreaterThan(250)
  expect(rows.map(row => row[column])).toEqual(rows.map((_, at) => `NO${at}`))
})

test('numbers that went round in a circle are put right together', async () => {
  const { rows } = await bring('1')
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
