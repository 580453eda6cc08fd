import { expect, test } from 'vitest'
import type { FeeTemplate, SchemaPay, StudentFee } from '../../contract/fees/records.ts'
import { dues, stock, withPayment } from './fees.ts'

const item = (uniqueId: string, payIn: number) => ({ title: uniqueId, uniqueId, payIn })
const template = (code: string, ...feeObj: object[]) => ({ code, feeObj }) as unknown as FeeTemplate
const templates = [template('CLASS', item('Q1', 100.1), item('Q2', 200.2)), template('BUS', item('Q1', 50))]

test('fees worked out anew keep what was paid and what the office added', () => {
  const before = {
    feePay: [
      { classId: '5-A', paycd: 'OLD-Q1', payIn: 70 },
      { classId: 'others', paycd: 'FINE', payIn: 20 },
    ],
    feePaid: [
      { pref: 'P1', payIn: 120.1, amtToPay: 120.1 },
      { cref: 'P1', classId: '5-A', paycd: 'CLASS-Q1', payIn: 100.1, amtToPay: 100.1 },
      { cref: 'P1', classId: '5-A', paycd: 'CLASS-Q2', payIn: 200.2, amtToPay: 20 },
    ],
  } as unknown as StudentFee
  const classes = [{ classId: '5-A' }, { classId: 'Route1' }]
  const found = dues(
    classes,
    of => templates.filter(each => (each.code === 'BUS') === (of.classId === 'Route1')),
    before,
  )
  const line = ({ classId, paycd, outstandingToPay, status }: SchemaPay) => [classId, paycd, outstandingToPay, status]
  expect(found.map(line)).toEqual([
    ['5-A', 'CLASS-Q1', 0, true],
    ['5-A', 'CLASS-Q2', 180.2, false],
    ['Route1', 'BUS-Q1', 50, false],
    ['others', 'FINE', 20, false],
  ])
})

test('a payment leaves of each item what it did not cover', () => {
  const due = (paycd: string, payIn: number) => ({ classId: '5-A', paycd, payIn }) as SchemaPay
  const feePay = [due('Q1', 100.1), due('Q2', 200.2), due('Q3', 5)]
  const paylist = [
    { ...feePay[0]!, amtToPay: 100.1 },
    { ...feePay[1]!, amtToPay: 50 },
  ]
  const after = withPayment({ feePay, feePaid: [] }, 'P1', paylist)
  expect(after.paidNet).toBe(150.1)
  expect(after.feePay.map(item => item.outstandingToPay)).toEqual([0, 150.2, 5])
})

const moved = (type: 'incoming' | 'outgoing', qty: number, rate?: number) =>
  ({ type, qty, rate }) as Parameters<typeof stock>[0][number]

test.each([
  [[], { inStock: 0, inValue: 0 }],
  [[moved('incoming', 10, 5), moved('incoming', 30, 9), moved('outgoing', 15)], { inStock: 25, inValue: 200 }],
  [[moved('incoming', 3, 5), moved('outgoing', 4)], { inStock: -1, inValue: 0 }],
])('%j leave %j', (movements, left) => {
  expect(stock(movements)).toEqual(left)
})
