// @vitest-environment jsdom
import { expect, test } from 'vitest'
import type { Doc } from '../../../contract/collections.ts'
import { forgetChoices } from '../person/state.ts'
import { Documents } from '../service/documents.ts'
import { further, Paginator } from './pager.ts'

class Numbers extends Documents<Doc & { even: boolean }> {
  constructor(count: number) {
    super()
    for (let i = 0; i < count; i++) this.records.set(`${i}`, { _id: `${i}`, even: i % 2 === 0 })
  }
}

test('a page that a filter has taken away becomes the last one that there is', () => {
  const pager = new Paginator(new Numbers(50))
  // 50 records make pages 0 to 4. `moveTo` changes only the pager, so the rows come from a new
  // `find`.
  pager.find({}, { itemsPerPage: 10 }).moveTo(4)
  expect(pager.find({}, { itemsPerPage: 10 }).rows.map(row => row._id)).toEqual([
    '40',
    '41',
    '42',
    '43',
    '44',
    '45',
    '46',
    '47',
    '48',
    '49',
  ])
  // 25 even records make 3 pages: the held page 4 is cut to 2, where 5 records are left.
  const filtered = pager.find({ even: true }, { itemsPerPage: 10 })
  expect(filtered).toMatchObject({ page: 2, pages: 3 })
  expect(filtered.rows).toHaveLength(5)
  // With no pages the last one would be -1, which is raised to 0.
  expect(pager.find({ _id: 'none' }, { itemsPerPage: 10 })).toMatchObject({ page: 0, pages: 0, rows: [], more: false })
})

test('the next person on the device starts on the first page', () => {
  const pager = new Paginator(new Numbers(50))
  // At 30 a page there is a page 1; `moveTo` would ignore one that doesn't exist.
  pager.find().moveTo(1)
  forgetChoices()
  expect(pager.find().page).toBe(0)
})

// There may be more once the count reaches `first` plus `further`: 20 of 20 does, 20 of 50
// doesn't, and without `first` the limit is infinite.
test.each([
  [19, 20, 0, false],
  [20, 20, 0, true],
  [20, 20, 30, false],
  [30, undefined, 0, false],
])('with %i records of %s and %i more asked for, there may be more: %s', (count, first, asked, more) => {
  further.value = asked
  expect(new Paginator(new Numbers(count)).find({}, { first }).more).toBe(more)
})

test('a list is as long as asked for, whatever other pages have brought', () => {
  further.value = 0
  const pager = new Paginator(new Numbers(50))
  const shown = { itemsPerPage: 20, first: 30 }
  // Only 30 of the 50 count, which makes 2 pages and not 3.
  expect(pager.find({}, shown).pages).toBe(2)
  pager.find({}, shown).moveTo(1)
  // The second page stops at 30 records, not at 40.
  expect(pager.find({}, shown).rows).toHaveLength(10)
})
