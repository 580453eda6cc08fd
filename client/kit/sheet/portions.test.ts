import { expect, test, vi } from 'vitest'
import type { LoadBatch } from '../../../contract/sheets/load.ts'
import { inPortions } from './portions.ts'

test('a long sheet goes in portions, and what is refused is told by its row in the whole', async () => {
  const data = Array.from({ length: 600 }, (_, at) => ['', `S${at + 1}`])
  const send = vi.fn(async ({ data, was }: LoadBatch) => {
    // Both lists have to be cut at the same places, or a row would be compared with another's
    // former values.
    expect(was).toEqual(data)
    const ids = data.map(([, id]) => id)
    // One that is wrong, and two that exchange their numbers.
    const isRefused = (id: unknown) =>
      id === 'S503' || (id === 'S3' && !ids.includes('S253')) || (id === 'S253' && !ids.includes('S3'))
    const refused = ids.flatMap((id, at) => (isRefused(id) ? { row: at + 1, text: id } : []))
    return { loaded: data.length - refused.length, passed: 0, refused }
  })
  const batch = { type: 'inputdata', schl: 'GRN', data, was: data } as const
  // S3 and S253 pass once they are sent again together, so only S503 stays refused: 600 - 1 = 599.
  expect(await inPortions({ ...batch, dtype: '63' }, send)).toEqual({
    loaded: 599,
    passed: 0,
    refused: [{ row: 503, text: 'S503' }],
  })
  // What the instalments of a template say hangs together.
  await inPortions({ ...batch, dtype: '5' }, send)
  expect(send.mock.lastCall![0].data).toHaveLength(600)
})
