/*
 * Follows an amount from the text that somebody types, through reckoning in whole paise, to the
 * text shown, and lastly through the check of a record's field.
 */
import { expect, it } from 'vitest'
import { checkRecord } from './check.ts'
import { amount, record } from './fields.ts'
import { formatAmount, minus, readAmount, times, total } from './money.ts'

it.each([
  ['1,500', 1500],
  [' 99.5 ', 99.5],
  ['1,50,000.25', 150_000.25],
  ['1,500,000', 1_500_000],
  ['-.5', -0.5],
  ['₹ 1,200', 1200],
  ['Rs. 1,250/-', 1250],
  ['-₹99.50', -99.5],
])('reads "%s"', (text, wanted) => expect(readAmount(text)).toBe(wanted))

// Twenty nines are written properly but exceed the safe integers once counted in paise.
it.each(['', '.', '-', '99,5', '1.005', '1e3', '12 rupees', '9'.repeat(20)])('takes "%s" for no amount', text =>
  expect(readAmount(text)).toBeUndefined(),
)

it('writes paise only where there are some', () => {
  // A tenth of a paisa below zero rounds to nothing and must not show a minus sign.
  expect([150_000, 99.5, -0.001, undefined].map(formatAmount)).toEqual(['1,50,000', '99.50', '0', ''])
})

it('reckons without the dust of fractions', () => {
  expect(total([0.1, 0.2, undefined], each => each)).toBe(0.3)
  expect(minus(0.3, 0.1 + 0.2)).toBe(0)
  // Half of 2.01 is 100.5 paise and goes up to 1.01, although 1.005 * 100 falls just short of that
  // in floating point.
  expect([times(32.55, 3), times(2.01, 0.5)]).toEqual([97.65, 1.01])
})

it('is a field of records', () => {
  const check = (fee: unknown) => checkRecord(record({ fee: amount('Fee', { min: 0 }) }), { fee })
  expect(['1,500', 0.1 + 0.2].map(fee => check(fee).value?.fee)).toEqual([1500, 0.3])
  expect(['99,5', Number.NaN, -1].map(fee => check(fee).problems?.[0]?.text)).toEqual([
    'Fee is not an amount',
    'Fee is not an amount',
    'Fee must be at least 0',
  ])
})
