/*
 * Checks that loadRows cuts a long sheet into portions, adds up their answers and counts refused
 * rows from the top of the whole sheet.
 */
import { expect, test, vi } from 'vitest'
import { loadRows } from './portions.ts'

/**
 * Hoisted because vi.mock runs before the imports, and its factory needs `call` by then.
 */
const call = vi.hoisted(() => vi.fn())
vi.mock('../core/service/connection.ts', () => ({ call }))

test('a long sheet goes in portions, and what is refused is told by its row in the whole', async () => {
  const data = Array.from({ length: 600 }, (_, at) => [at < 250 ? '' : 'I', `S${at + 1}`])
  call.mockImplementation(async (_, { data, was }) => {
    expect(was).toEqual(data)
    return { loaded: data.length - 1, passed: 0, refused: [{ row: 3, text: data[2][1] }] }
  })
  const batch = { type: 'inputdata', schl: 'GRN', data, was: data } as const
  // The 250 rows with an empty first cell count as passed without being sent. The other 350 go as
  // 250 and 100, and the mock loads one less of each: 249 + 99 = 348. The third row of each
  // portion is refused, which is row 253 and row 503 of the whole.
  expect(await loadRows({ ...batch, dtype: '1' })).toEqual({
    loaded: 348,
    passed: 250,
    repeated: 0,
    refused: ['S253', 'S503'].map(text => ({ row: Number(text.slice(1)), text })),
  })
  // What fines say hangs together.
  await loadRows({ ...batch, dtype: '11' })
  expect(call.mock.lastCall![1].data).toHaveLength(600)
})
