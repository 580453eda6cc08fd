/*
 * Sends a sample school what goes beyond its limits and looks at the words of the refusal, or at
 * what the store holds afterwards. Signed-in people go through the server's rules, while the store
 * is written to directly where a test needs a state that those rules would turn down. One school
 * serves the whole run.
 */
import { expect, test } from 'vitest'
import { OfficeRequests } from '../../../contract/accounts/kinds.ts'
import { addDays, dateOf, today } from '../../../contract/days.ts'
import { FeeTemplates } from '../../../contract/fees/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { sampleSchool } from '../../testing.ts'

const { store, as, listsOf } = sampleSchool()

const inDays = (count: number) => dateOf(addDays(today(), count))
const child = 'GRN-S1001'

test.each([
  [{ dob: inDays(2) }, 'can’t lie in the future'],
  [{ dob: '1899-12-31' }, 'must lie in the years 1900 to 2099'],
  [{ contact: Array(20_000).fill({ name: 'Usha' }) }, 'Contact List'],
])('a student is refused, and told why: case %#', async (set, said) => {
  await expect((await as('principal')).update(Students, child, { set } as never)).rejects.toThrow(said)
})

test('a template that was stored with slips takes other changes and its correction, but no new slip', async () => {
  const principal = await as('principal')
  const sound = { title: 'Tuition', uniqueId: 'T', payIn: 100, year: '2026', paySt: inDays(0), payEn: inDays(30) }
  const item = { ...sound, validSt: inDays(0), validEn: inDays(10) }
  // Two slips at once: payment ends in 2626, and validity starts today but ended ten days ago.
  const slips = { ...item, payEn: dateOf('2626-06-01'), validEn: inDays(-10) }
  const _id = 'GRN-OLD'
  // Put straight into the store, because an update by the principal would be refused for such an
  // item.
  await store.change(() =>
    store.put(FeeTemplates, { ...store.first(FeeTemplates, {})!, _id, code: 'OLD', feeObj: [slips] }),
  )
  const set = (...feeObj: (typeof item)[]) => principal.update(FeeTemplates, _id, { set: { feeObj } })
  const other = { ...item, uniqueId: 'U' }

  // The old slip passes although it moves from first to second place, so it isn't known by its
  // position alone.
  await set(other, slips)
  // Breakdown 1 is the new item, counted from one; the old slip beside it isn't what is refused.
  await expect(set({ ...other, payEn: inDays(36 * 365) }, slips)).rejects.toThrow(
    'Fee Details Breakdown 1: Fee validity End Date must lie in the years',
  )
  // Only one field is sent, but it is held against the stored end: day 31 comes after day 30.
  await expect(principal.update(FeeTemplates, _id, { set: { 'feeObj.0.paySt': inDays(31) } })).rejects.toThrow(
    'Fee validity End Date can’t be before Fee validity Start Date',
  )
  await set(other, item)
  expect(store.need(FeeTemplates, _id).feeObj).toMatchObject([other, item])
})

test('a sheet says which date is far off', async () => {
  const row = ['I', 'FAR', '', 'Far Away', '', 'Active', '', '', '', '', '', '', '2626-06-01']
  // A faulty row doesn't reject the call; it comes back in the answer, counted from one.
  const { refused } = await (await as('principal')).call('load', { schl: 'GRN', dtype: '0', data: [row] })
  expect(refused).toEqual([{ row: 1, text: 'dob: “2626-06-01” must lie in the years 1900 to 2099.' }])
})

test('a brother who is named again and again is kept once', async () => {
  const [one, other] = listsOf('parent').stdlistKey!
  await store.change(() => store.update(Students, one!, { unset: ['siblingIds'] }))
  const sibling = Array(50).fill(store.need(Students, other).studentID)
  await (await as('parent')).call('addSibling', { studentId: one!, sibling })
  expect(store.need(Students, one).siblingIds).toHaveLength(1)
})

test('an account that no school knows uploads what an applicant may', async () => {
  const [newcomer, parent] = [await as('newcomer'), await as('parent')]
  const film = (megabytes: number) => ({ name: 'a.mp4', type: 'video/mp4', size: megabytes * 1024 * 1024 })
  await expect(newcomer.call('upload', 'otherLoad', film(50))).rejects.toThrow('at most 10 MB')
  // The sizes are only announced, no bytes follow. 500 uploads pass and one more is refused.
  for (let count = 0; count < 500; count++) await newcomer.call('upload', 'otherLoad', film(1))
  await expect(newcomer.call('upload', 'otherLoad', film(1))).rejects.toThrow('too often')
  await parent.call('upload', 'otherLoad', film(50))
})

test('it has five short requests waiting at most, and the school’s own people as many as they need', async () => {
  const [newcomer, parent] = [await as(), await as('parent')]
  await newcomer.call('signUp', { username: 'just.came', password: 'a password' })
  const head = { schoolID: 'GRN', creationId: '-', creationBy: '-', creationDate: new Date() }
  const request = { ...head, wrkType: 'Others', ref: '1', rst: 'in Progress', oreq: 'Please' } as const
  // These 250,000 characters stay below the 300,000 that a connection takes from a family at once,
  // so a narrower limit has to refuse them; the parent sends the same text six times at the end.
  const oreq = 'long '.repeat(50_000)
  await expect(newcomer.insert(OfficeRequests, { ...request, oreq })).rejects.toThrow('too long')
  for (let count = 0; count < 5; count++) await newcomer.insert(OfficeRequests, { ...request, _id: `asked${count}` })
  await expect(newcomer.update(OfficeRequests, 'asked0', { set: { oreq } })).rejects.toThrow('too long')
  await expect(newcomer.insert(OfficeRequests, request)).rejects.toThrow('5 requests that wait')
  await expect(newcomer.call('accessOne', { ...head, optionType: 'opt3' })).rejects.toThrow('5 requests that wait')
  // A completed request no longer waits: four are left, and the next insert fits again.
  await (await as('principal')).update(OfficeRequests, 'asked0', { set: { rst: 'Completed' } })
  await newcomer.insert(OfficeRequests, request)
  for (let count = 0; count < 6; count++) await parent.insert(OfficeRequests, { ...request, oreq })
})
