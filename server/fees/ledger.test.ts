/*
 * Checks how an account spreads payments and discounts over its items, which items a family may
 * choose, and what stock is worth. Small builders supply items of two fixed quarters, so a test
 * names only what matters to it. Accounts are not changed in place: `account`, `paying` and `anew`
 * each answer a new one, and the tests chain them. Expected lists follow the order of the items'
 * last days, not the order in which they were handed in.
 */
import { describe, expect, test } from 'vitest'
import { dateOf } from '../../contract/days.ts'
import { choiceProblem, mixedTypes, sumsOf } from '../../contract/fees/account.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { withCharges } from './accounts.ts'
import { stock } from './inventory.ts'
import { type Item, withItems, withPayment } from './ledger.ts'

/**
 * The second quarter begins the day after the first one ends, which the tests of what is due rely
 * on.
 */
const quarters = { Q1: ['2026-06-01', '2026-08-31'], Q2: ['2026-09-01', '2026-11-30'] } as const
type Quarter = keyof typeof quarters

/**
 * `more` is spread last, so a test can replace any field, such as the class or the code.
 */
function item(uniqueId: Quarter, payIn: number, more: Partial<Item> = {}): Item {
  const [from, to] = [dateOf(quarters[uniqueId][0]), dateOf(quarters[uniqueId][1])]
  const days = { paySt: from, payEn: to, validSt: from, validEn: to }
  const named = { paycd: `FEE-${uniqueId}`, title: `Tuition ${uniqueId}`, uniqueId }
  return { classId: '5-A', ...named, payIn, ...days, ...more }
}

const account = (...items: Item[]) => withItems({ _id: 'A' } as StudentFee, items)
const anew = withCharges
/**
 * `place` counts in the account's own order, by last day. A payment of one item adds two lines,
 * one for the whole and one for the item, so the references run P0, P2 and so on.
 */
const paying = (before: StudentFee, place: number, amtToPay: number) =>
  withPayment(before, [{ ...before.feePay![place]!, amtToPay }], {
    pref: `P${before.feePaid!.length}`,
    payMode: 'Cash',
    desc: '',
    paidDt: new Date(),
  })
const open = ({ feePay = [] }: StudentFee) =>
  feePay.map(each => `${each.classId} ${each.paycd} ${each.outstandingToPay}`)

describe('an account', () => {
  test('is exact to the paisa', () => {
    const paid = paying(paying(account(item('Q1', 100.1), item('Q2', 200.2)), 0, 100.1), 1, 0.1)
    expect(open(paid)).toEqual(['5-A FEE-Q1 0', '5-A FEE-Q2 200.1'])
    // On the last day of the first quarter nothing of the second is due. One day later all that is
    // open of it is.
    expect(sumsOf(paid, '2026-08-31')).toEqual({ outstanding: 200.1, due: 0, paid: 100.2 })
    expect(sumsOf(paid, '2026-09-01').due).toBe(200.1)
  })

  // A discount of 130 clears the 100 of Q1 and takes 30 off Q2, which leaves 170. One of 350 is
  // more than the 300 charged, so both items stop at 0 and the remaining 50 show only in the sums.
  test.each([
    [-30, [70, 200], { outstanding: 270, due: 70 }],
    [-130, [0, 170], { outstanding: 170, due: 0 }],
    [-350, [0, 0], { outstanding: -50, due: -50 }],
  ])('takes a discount of %i off what is paid next, and counts it once', (payIn, left, sums) => {
    const lowered = account(item('Q1', 100), item('Q2', 200), item('Q2', payIn, { paycd: 'LESS' }))
    // The discount's own line stands at 0, as its amount has already come off the others.
    expect(lowered.feePay!.map(each => each.outstandingToPay)).toEqual([...left, 0])
    expect(sumsOf(lowered, '2026-07-01')).toMatchObject(sums)
  })

  // Q1 was paid with 100. At a price of 70, 30 of that are too much and lower Q2 to 170. At −150
  // there are 250 to set off: 200 clear Q2, and 50 stay in the family's favour.
  test.each([
    [70, [0, 170], 170],
    [0, [0, 100], 100],
    [-150, [0, 0], -50],
  ])('whose paid item falls to %i takes the difference off what is paid next', (payIn, left, outstanding) => {
    const paid = paying(account(item('Q1', 100), item('Q2', 200)), 0, 100)
    const lowered = anew(paid, [item('Q1', payIn), item('Q2', 200)])
    expect(lowered.feePay!.map(each => each.outstandingToPay)).toEqual(left)
    expect(sumsOf(lowered).outstanding).toBe(outstanding)
    // Here 30 are too much, but Q2 can take only 20, so Q1 keeps −10.
    expect(open(anew(paid, [item('Q1', 70), item('Q2', 20)]))).toEqual(['5-A FEE-Q1 -10', '5-A FEE-Q2 0'])
  })

  test.each([
    ['settled a quarter with a payment', -30, 70],
    ['settled a quarter by itself', -100, 0],
  ])('leaves a discount that has %s where it is when an earlier fine comes', (_, payIn, paid) => {
    const lowered = account(item('Q2', 100), item('Q2', payIn, { paycd: 'LESS' }))
    const before = paid ? paying(lowered, 0, paid) : lowered
    // The fine ends earlier and so sorts ahead of Q2. If the discount were spread afresh from the
    // top, it would go to the fine and open Q2 again.
    const fined = withItems(before, [...before.feePay!, item('Q1', 20, { paycd: 'FINE' })])
    expect(open(fined)).toEqual(['5-A FINE 20', '5-A FEE-Q2 0', '5-A LESS 0'])
  })

  test('worked out anew keeps every payment and what the office added', () => {
    const fine = item('Q2', 20, { classId: 'Library', paycd: 'FINE', added: true })
    const club = item('Q2', 70, { classId: 'Club', paycd: 'CLUB', title: 'Club' })
    // The last three items end on the same day and keep their order, so place 3 is the club.
    const before = paying(paying(account(item('Q1', 100), item('Q2', 200), fine, club), 0, 100), 3, 30)
    const after = anew(before, [item('Q1', 120, { classId: '5-B' }), item('Q2', 200, { classId: '5-B' })])
    // The 30 that were paid for the club count too.
    expect(open(after)).toEqual(['5-A FEE-Q1 0', '5-B FEE-Q1 0', 'Club CLUB 0', '5-B FEE-Q2 190', 'Library FINE 20'])
    expect(after.feePaid).toEqual(before.feePaid)
    expect(open(anew(after, [item('Q1', 120, { paycd: 'NEW-Q1' })]))).toContain('5-A NEW-Q1 0')
    // The charges are 120 + 200 + 20 = 340. Of the 130 paid, 120 clear the new Q1 and 10 come off
    // Q2, so 190 and the fine of 20 stay open.
    expect([after.payNet, after.paidNet, sumsOf(after).outstanding]).toEqual([340, 130, 210])
  })
})

test('a family pays in order, and each pay type by itself', () => {
  const fees = account(item('Q1', 1), item('Q2', 2), item('Q2', 3, { paycd: 'PC', title: 'Computer fee' }))
  const [first, second, computer] = fees.feePay!
  expect(choiceProblem({}, fees, [], second!)).toMatch(/You Should select - FEE-Q1$/)
  expect(choiceProblem({}, fees, [first!], second!)).toBeUndefined()
  // The pay types are written in another case than the titles, and the list ends in a comma. The
  // choice has to cope with both.
  const partial = { optSklFeePartial: true, pcloudadd: 'tuition:1,COMPUTER:2,' }
  expect(choiceProblem(partial, fees, [], computer!)).toBeUndefined()
  expect(choiceProblem(partial, fees, [first!], computer!)).toBe(mixedTypes)
  const whole = { pcloudadd: partial.pcloudadd }
  // The computer fee stands between the two quarters. As a pay type of its own, it mustn't be
  // asked for before the second one.
  const mixed = { feePay: [first!, computer!, second!] }
  expect(choiceProblem(whole, mixed, [first!], second!)).toBeUndefined()
  expect(choiceProblem(whole, mixed, [], second!)).toMatch(/You Should select - FEE-Q1$/)
})

/**
 * There is no serial, so movements of the same day count in the order in which a row lists them.
 */
const moved = (type: 'incoming' | 'outgoing', qty: number, rate?: number, day = '2026-06-01') => ({
  type,
  qty,
  rate,
  dt: dateOf(day),
})

// In the third row the stock runs empty in between, so the new 10 are worth 20 each, with no trace
// of the old price. In the fourth, the July delivery is listed first but counts last: 5 left at 10
// make 50, and 10 at 20 bring it to 250.
test.each([
  [[], { inStock: 0, inValue: 0 }],
  [[moved('incoming', 10, 5), moved('incoming', 30, 9), moved('outgoing', 15)], { inStock: 25, inValue: 200 }],
  [[moved('incoming', 100, 10), moved('outgoing', 100), moved('incoming', 10, 20)], { inStock: 10, inValue: 200 }],
  [
    [moved('incoming', 10, 20, '2026-07-01'), moved('incoming', 10, 10), moved('outgoing', 5)],
    { inStock: 15, inValue: 250 },
  ],
  [[moved('incoming', 10, 20, '2026-07-01'), moved('outgoing', 4)], { inStock: 6, inValue: 120 }],
  [[moved('incoming', 3, 5), moved('outgoing', 4)], { inStock: -1, inValue: 0 }],
  [[moved('incoming', 6, 95), moved('outgoing', 1), moved('incoming', 1)], { inStock: 6, inValue: 570 }],
  [[moved('incoming', 1, 95), moved('outgoing', 1), moved('incoming', 1)], { inStock: 1, inValue: 95 }],
  [[moved('incoming', 2), moved('incoming', 2, 95)], { inStock: 4, inValue: 380 }],
])('%j leave %j', (movements, left) => {
  expect(stock(movements)).toEqual(left)
})
