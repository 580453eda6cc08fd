import { expect, test, vi } from 'vitest'
import type { LoadBatch } from '../../../contract/sheets/load.ts'
import { inPortions } from './portions.ts'

test('a long sheet goes in portions, and what is refused is told by its row in the whole', async () => {
  const data = Array.from({ length: 600 }, (_, at) => ['', `S${at + 1}`])
  const send = vi.fn(async ({ data, was }: LoadBatch) => {
    expect(was).toEqual(data)
    return { loaded: data.length - 1, passed: 0, refused: [{ row: 3, text: data[2]![1] }] }
  })
  const batch = { type: 'inputdata', schl: 'GRN', data, was: data } as const
  expect(await inPortions({ ...batch, dtype: '63' }, send)).toEqual({
    loaded: 597,
    passed: 0,
    refused: ['S3', 'S253', 'S503'].map(text => ({ row: Number(text.slice(1)), text })),
  })
  // What the instalments of a template say hangs together.
  await inPortions({ ...batch, dtype: '5' }, send)
  expect(send.mock.lastCall![0].data).toHaveLength(600)
})
