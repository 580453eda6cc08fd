/*
 * Runs the payment list by day of entry against entries that are later taken back or corrected.
 * Each test makes entries on one day, moves the clock on, changes them, and then reads the lists
 * of both days. The first day's totals must stay as they were, and the difference must stand under
 * the later day.
 */
import { expect, test } from 'vitest'
import { addDays, type Day, today } from '../../contract/days.ts'
import { isOpen, paymentsOf } from '../../contract/fees/account.ts'
import { sampleSchool } from '../testing.ts'
import { feeOffice } from './testing.ts'

const school = sampleSchool()
type Office = Awaited<ReturnType<typeof feeOffice>>

/** The successful payments and the discounts that were entered on a day. */
async function listOf(office: Office, day: Day) {
  // With k1 alone the answer holds payments, discounts and deletions but no failures, so the first
  // two sections have fixed places.
  const period = { schoolId: 'GRN', startDate: day, endDate: day, k1: true, k2: false }
  const list = await office.principal().call('feesummDate', period)
  // What precedes the first subheading is the title of the whole report, and slice(1) drops it.
  // The deletions come third and are left unread.
  const [payments = '', discounts = ''] = list.split('<h4>').slice(1)
  return [payments, discounts].map(each => ({ each, sums: each.match(/<tfoot>.*<\/tfoot>/)?.[0] }))
}

test('what is taken back stays in the list of its day, which says so, and is subtracted on the day when it goes', async () => {
  const office = await feeOffice(school)
  await office.passTo('2026-06-10')
  await office.admit('Asha')
  await office.join('Asha', '5A')
  await office.recalculate()
  await office.discount('Asha', 250)
  await office.pay('Asha', item => item.uniqueId === 'Q1')

  const day = today()
  const [paid, off] = await listOf(office, day)
  expect([paid?.sums, off?.sums]).toEqual([
    expect.stringContaining('>Cash: 11,750<'),
    expect.stringContaining('>-250<'),
  ])

  await office.passTo(addDays(day, 9))
  const account = office.accountOf('Asha')!
  const whose = { schoolId: 'GRN', studentKey: account.studentKey, year: '2026' }
  const data = { pref: paymentsOf(account)[0]!.pref }
  await office.principal().call('feeRcptdel', { ...whose, data, reason: 'It bounced' })
  const discount = account.feePay!.find(item => item.payIn < 0)!
  await office.principal().call('feeItemdel', { ...whose, data: discount, reason: 'No sibling' })
  // With the payment and the discount both gone, four items are open again, so nothing of either
  // is still set off.
  expect(office.accountOf('Asha')!.feePay!.filter(isOpen)).toHaveLength(4)

  const [then, now] = [await listOf(office, day), await listOf(office, today())]
  expect(then.map(each => each.sums)).toEqual([paid?.sums, off?.sums])
  expect(then[0]!.each).toContain('At the desk. Taken back on 19-Jun-26: It bounced')
  expect(then[1]!.each).toContain('Taken back on 19-Jun-26: No sibling')
  expect(now.map(each => each.sums)).toEqual([
    expect.stringContaining('>Cash: -11,750<'),
    expect.stringContaining('>250<'),
  ])
})

test('a discount that a list corrects stays in the list of its day, and one that it repeats with another amount is told', async () => {
  const office = await feeOffice(school)
  await office.passTo('2026-07-10')
  await office.admit('Asha')
  const load = (amount: number, was?: number) => {
    const row = (amount: number) => ['I', '2026', office.own('Asha'), '', '', 'Scholarship', '2026-08-31', amount]
    const data = { data: [row(amount)], ...(was && { was: [row(was)] }) }
    return office.principal().call('load', { schl: 'GRN', dtype: '11', ...data })
  }
  await load(-1500)
  const day = today()
  await office.passTo('2026-07-12')
  // The correction is entered as the difference: -15,000 less the earlier -1,500 gives -13,500
  // today, while the first day keeps its -1,500.
  expect(await load(-15_000, -1500)).toMatchObject({ loaded: 1, refused: [] })
  const sums = async (day: Day) => (await listOf(office, day))[1]!.sums
  expect([await sums(day), await sums(today())]).toEqual([
    expect.stringContaining('>-1,500<'),
    expect.stringContaining('>-13,500<'),
  ])
  expect(office.accountOf('Asha')!.payNet).toBe(-15_000)

  // Without was, the new amount is no correction. The load only answers with a note naming the
  // -15,000 that stands, and a second try does the same.
  expect(await load(-1200)).toMatchObject({ notes: [expect.stringMatching(/already.*Asha -15,000$/)] })
  expect((await load(-1200)).notes).toEqual([expect.stringContaining('not charged again')])
})
