/*
 * Holds the table against a plain Map read from end to end while records are added, replaced and
 * deleted, and then counts with a getter how few records a search reads.
 */
import { expect, test } from 'vitest'
import type { Doc } from '../../../contract/collections.ts'
import { type Selector, select } from '../../../contract/query.ts'
import { Table } from './table.ts'

/**
 * Every sixth `day` is a number and the others are dates: S18 has 3 where S3 has `new Date(3)`. S1
 * has the tag t1 twice, and every fourth record has none.
 */
const student = (number: number, turn = 0) => ({
  _id: `S${number}`,
  house: (number + turn) % 7,
  status: number % 9 > 0,
  day: number % 6 ? new Date((number + turn) % 5) : (number + turn) % 5,
  tags: number % 4 ? [`t${(number + turn) % 5}`, `t${number % 11}`] : undefined,
  classes: [{ id: `C${(number * (turn + 1)) % 12}` }, { id: `G${number % 13}` }],
})

test.each<Selector>([
  { house: 3 },
  { house: '3' },
  { house: 0, status: false },
  { house: { $eq: 2 } },
  { house: { $in: [5, 1] } },
  { house: { $in: [] } },
  { day: new Date(3) },
  { day: 3 },
  { day: { $in: [new Date(1), 2] } },
  { house: { $ne: 2 } },
  { tags: 't10' },
  { tags: { $in: ['t10', 't1'] } },
  { tags: { $in: ['t10', null] } },
  { tags: null },
  { 'classes.id': 'G4' },
  { 'classes.0.id': 'C4' },
  { tags: { $alike: 'T 10' } },
  { _id: { $alike: 's12' } },
  { _id: { $in: ['S9', 'S2', 'S9', 'none'] } },
  { $and: [{ status: true }, { 'classes.id': { $in: ['C1', 'G1'] } }] },
  { $or: [{ house: 1 }, { tags: 't7' }] },
  { $or: [{ house: 1 }, { house: { $gt: 5 } }] },
  { house: { $ne: 1 } },
])('an index finds for %j what a look at every record finds, in the same order', selector => {
  const table = new Table()
  const plain = new Map<string, Doc>()
  for (let turn = 0; turn < 4; turn++) {
    // S48 is deleted in turn 2, as 48 + 2 ends in 0, and set again in turn 3, which must put it at
    // the end of both.
    for (let number = 0; number < 200; number += turn + 1)
      for (const records of [table, plain])
        if ((number + turn) % 10) records.set(`S${number}`, student(number, turn))
        else records.delete(`S${number}`)
    // The first turn builds indexes from the rows there are; later turns test how `set` and
    // `delete` keep them up.
    expect([...table.matching(selector)]).toEqual(select(plain.values(), selector))
  }
})

test('looks only at the smallest bucket, and no further than needed', () => {
  const table = new Table()
  let looks = 0
  for (let number = 0; number < 1000; number++) {
    const record = Object.defineProperty({ ...student(number), pair: number >> 1 }, 'seen', { get: () => ++looks })
    table.set(record._id, record)
  }
  const seen = { $gt: 0 }
  // Pair 7 holds just S14 and S15, far fewer than `status: true`, so `seen` is read twice.
  expect([...table.matching({ seen, $and: [{ status: true }, { pair: 7 }] })]).toHaveLength(2)
  expect(looks).toBe(2)
  // No index serves `$gt`, so the rows are walked, but the limit ends that after one.
  select(table.matching({ seen }), {}, { limit: 1 })
  expect(looks).toBe(3)
})
