import { describe, expect, test } from 'vitest'
import { dateOf } from '../../contract/days.ts'
import { choiceProblem, mixedTypes, sumsOf } from '../../contract/fees/account.ts'
import type { FeeTemplate, StudentFee } from '../../contract/fees/records.ts'
import type { Classyear, StObj } from '../../contract/setup/classyear.ts'
import { charges, type Place, recalculated } from './charges.ts'
import { stock } from './inventory.ts'
import { type Item, withItems, withPayment } from './ledger.ts'

const quarters = { Q1: ['2026-06-01', '2026-08-31'], Q2: ['2026-09-01', '2026-11-30'] } as const
type Quarter = keyof typeof quarters

function item(uniqueId: Quarter, payIn: number, more: Partial<Item> = {}): Item {
  const [from, to] = [dateOf(quarters[uniqueId][0]), dateOf(quarters[uniqueId][1])]
  const days = { paySt: from, payEn: to, validSt: from, validEn: to }
  return { classId: '5-A', paycd: `FEE-${uniqueId}`, title: `Tuition ${uniqueId}`, uniqueId, payIn, ...days, ...more }
}

const account = (...items: Item[]) => withItems({ _id: 'A' } as StudentFee, items)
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
    expect(sumsOf(paid, '2026-08-31')).toEqual({ outstanding: 200.1, due: 0, paid: 100.2 })
    expect(sumsOf(paid, '2026-09-01').due).toBe(200.1)
  })

  test.each([
    [-30, [70, 200], { outstanding: 270, due: 70 }],
    [-130, [0, 170], { outstanding: 170, due: 0 }],
    [-350, [0, 0], { outstanding: -50, due: -50 }],
  ])('takes a discount of %i off what is paid next, and counts it once', (payIn, left, sums) => {
    const lowered = account(item('Q1', 100), item('Q2', 200), item('Q2', payIn, { paycd: 'LESS' }))
    expect(lowered.feePay!.map(each => each.outstandingToPay)).toEqual([...left, 0])
    expect(sumsOf(lowered, '2026-07-01')).toMatchObject(sums)
  })

  test.each([
    [70, [0, 170], 170],
    [0, [0, 100], 100],
    [-150, [0, 0], -50],
  ])('whose paid item falls to %i takes the difference off what is paid next', (payIn, left, outstanding) => {
    const paid = paying(account(item('Q1', 100), item('Q2', 200)), 0, 100)
    const lowered = recalculated(paid, [item('Q1', payIn), item('Q2', 200)])
    expect(lowered.feePay!.map(each => each.outstandingToPay)).toEqual(left)
    expect(sumsOf(lowered).outstanding).toBe(outstanding)
    expect(open(recalculated(paid, [item('Q1', 70), item('Q2', 20)]))).toEqual(['5-A FEE-Q1 -10', '5-A FEE-Q2 0'])
  })

  test('worked out anew keeps every payment and what the office added', () => {
    const fine = item('Q2', 20, { classId: 'Library', paycd: 'FINE', added: true })
    const club = item('Q2', 70, { classId: 'Club', paycd: 'CLUB', title: 'Club' })
    const before = paying(paying(account(item('Q1', 100), item('Q2', 200), fine, club), 0, 100), 3, 30)
    const after = recalculated(before, [item('Q1', 120, { classId: '5-B' }), item('Q2', 200, { classId: '5-B' })])
    expect(open(after)).toEqual(['5-B FEE-Q1 20', '5-B FEE-Q2 200', 'Library FINE 20', 'Club CLUB 0'])
    expect(open(recalculated(after, [item('Q1', 120, { paycd: 'NEW-1' })]))[0]).toBe('5-A NEW-1 20')
    expect([after.payNet, after.paidNet, sumsOf(after).outstanding]).toEqual([370, 130, 240])
  })
})

describe('a bus passenger', () => {
  const template = { _id: 'GRN-BUS', code: 'BUS', feeObj: [item('Q1', 500), item('Q2', 500)] } as unknown as FeeTemplate
  const prices = { templates: [template], rates: new Map([['FAR', '1,200']]) }
  const busStop = [{ code: 'NEAR', chrg: '100.5' }, { code: 'FAR' }, { code: 'ODD', chrg: 'ask' }]
  const route = { _id: 'R', typeOfClass: 'BusRoute', feeTemplate: ['BUS'], busStop } as Classyear

  test.each<[string, StObj, number[]]>([
    ['by the route’s charge for the stop', { bstop: 'NEAR' }, [301.5, 301.5]],
    ['by the rate of the stop', { bstop: 'FAR' }, [3600, 3600]],
    ['for the months ridden', { bstop: 'FAR', doj: dateOf('2026-07-20'), dol: dateOf('2026-10-01') }, [2400, 1200]],
    [
      'for a stay before this one, by its own stop',
      { bstop: 'FAR', doj: dateOf('2026-11-05'), earlier: [{ bstop: 'NEAR', dol: dateOf('2026-09-02') }] },
      [301.5, 1300.5],
    ],
    [
      'once for the month of leaving and coming back',
      { bstop: 'FAR', doj: dateOf('2026-07-20'), earlier: [{ bstop: 'FAR', dol: dateOf('2026-07-10') }] },
      [3600, 3600],
    ],
    [
      'by the template once, however many stays there are',
      { bstop: 'ODD', doj: dateOf('2026-07-20'), earlier: [{ bstop: 'ODD', dol: dateOf('2026-07-10') }] },
      [500, 500],
    ],
    ['by the template where the stop has no amount', { bstop: 'ODD' }, [500, 500]],
    ['by an own template, until leaving', { bstop: 'FAR', feeId: 'BUS', dol: dateOf('2026-09-01') }, [500]],
  ])('is charged %s', (_, entry, amounts) => {
    expect(charges([{ of: route, entry }], prices).map(each => each.payIn)).toEqual(amounts)
  })

  test.each([
    ['who changes the route pays the month of the change once', dateOf('2026-07-20'), [2400, 1200, 3600]],
    ['who rides two routes at a time pays both', undefined, [3600, 3600, 2400, 3600]],
  ])('%s', (_, dol, amounts) => {
    const next = { of: { ...route, _id: 'S' }, entry: { bstop: 'FAR', doj: dateOf('2026-07-20') } }
    expect(charges([{ of: route, entry: { bstop: 'FAR', dol } }, next], prices).map(each => each.payIn)).toEqual(
      amounts,
    )
  })

  test('pays no month twice where the periods begin in mid-month', () => {
    const periods = [
      ['2026-06-15', '2026-09-14'],
      ['2026-09-15', '2026-12-14'],
    ] as const
    const feeObj = periods.map(([from, to], at) =>
      item(at ? 'Q2' : 'Q1', 0, { paySt: dateOf(from), payEn: dateOf(to) }),
    )
    const amounts = (...places: Place[]) =>
      charges(places, { ...prices, templates: [{ ...template, feeObj }] }).flatMap(each => each.payIn || [])
    expect(amounts({ of: route, entry: { bstop: 'FAR' } })).toEqual([3600, 3600])
    expect(amounts({ of: route, entry: { bstop: 'FAR', doj: dateOf('2026-08-15') } })).toEqual([1200, 3600])
    const main = { of: { _id: '5-A', feeTemplate: ['BUS'] } as Classyear, entry: {} }
    expect(amounts(main, { of: { ...route, feeTemplate: [] }, entry: { bstop: 'FAR' } })).toHaveLength(6)
  })

  test('is charged month by month on a route without a template', () => {
    const main = { of: { _id: '5-A', feeTemplate: ['BUS'] } as Classyear, entry: {} }
    const riding = { of: { ...route, feeTemplate: [] }, entry: { bstop: 'FAR', doj: dateOf('2026-10-05') } }
    expect(charges([main, riding], prices).slice(2)).toMatchObject([
      { paycd: 'BUS-2026-10', payIn: 1200 },
      { paycd: 'BUS-2026-11', payIn: 1200 },
    ])
  })
})

test('a family pays in order, and each pay type by itself', () => {
  const fees = account(item('Q1', 1), item('Q2', 2), item('Q2', 3, { paycd: 'PC', title: 'Computer fee' }))
  const [first, second, computer] = fees.feePay!
  expect(choiceProblem({}, fees, [], second!)).toMatch(/You Should select - FEE-Q1$/)
  expect(choiceProblem({}, fees, [first!], second!)).toBeUndefined()
  const partial = { optSklFeePartial: true, pcloudadd: 'tuition:1,COMPUTER:2,' }
  expect(choiceProblem(partial, fees, [], computer!)).toBeUndefined()
  expect(choiceProblem(partial, fees, [first!], computer!)).toBe(mixedTypes)
})

const moved = (type: 'incoming' | 'outgoing', qty: number, rate?: number) => ({ type, qty, rate })

test.each([
  [[], { inStock: 0, inValue: 0 }],
  [[moved('incoming', 10, 5), moved('incoming', 30, 9), moved('outgoing', 15)], { inStock: 25, inValue: 200 }],
  [[moved('incoming', 3, 5), moved('outgoing', 4)], { inStock: -1, inValue: 0 }],
])('%j leave %j', (movements, left) => {
  expect(stock(movements)).toEqual(left)
})
