import { expect, test } from 'vitest'
import { addDays, type Day, today } from '../../contract/days.ts'
import { isOpen, paymentsOf } from '../../contract/fees/account.ts'
import { sampleSchool } from '../testing.ts'
import { feeOffice } from './testing.ts'

const school = sampleSchool()

test('what is taken back stays in the list of its day, which says so, and is subtracted on the day when it goes', async () => {
  const office = await feeOffice(school)
  await office.passTo('2026-06-10')
  await office.admit('Asha')
  await office.join('Asha', '5A')
  await office.recalculate()
  await office.discount('Asha', 250)
  await office.pay('Asha', item => item.uniqueId === 'Q1')

  const listOf = async (day: Day) => {
    const period = { schoolId: 'GRN', startDate: day, endDate: day, k1: true, k2: false }
    const list = await office.principal().call('feesummDate', period)
    const [payments = '', discounts = ''] = list.split('<h4>').slice(1)
    return [payments, discounts].map(each => ({ each, sums: each.match(/<tfoot>.*<\/tfoot>/)?.[0] }))
  }
  const day = today()
  const [paid, off] = await listOf(day)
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
  expect(office.accountOf('Asha')!.feePay!.filter(isOpen)).toHaveLength(4)

  const [then, now] = [await listOf(day), await listOf(today())]
  expect(then.map(each => each.sums)).toEqual([paid?.sums, off?.sums])
  expect(then[0]!.each).toContain('At the desk. Taken back on 19-Jun-26: It bounced')
  expect(then[1]!.each).toContain('Taken back on 19-Jun-26: No sibling')
  expect(now.map(each => each.sums)).toEqual([
    expect.stringContaining('>Cash: -11,750<'),
    expect.stringContaining('>250<'),
  ])
})
