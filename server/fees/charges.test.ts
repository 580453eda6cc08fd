/*
 * Plays out the school year of a student, mostly Asha, as a list of steps and checks what her
 * account charges in each quarter. A step is a day to pass to or an action on the office. `after`
 * admits her, takes the steps one after the other and works the fees out at the end, and
 * `byQuarter` sorts the charged items by the quarter in which they begin. The table of cases runs
 * in two modes, which must agree on the same figures. The later tests take their histories from
 * the same steps and look at refusals, previews, reports, payments and days to pay. They share one
 * store, so the order of awaited calls within a test matters.
 */
import { describe, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, dateOf, dayOf, today } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import type { TemplateItem } from '../../contract/fees/records.ts'
import type { Meant } from '../../contract/meant.ts'
import { total } from '../../contract/money.ts'
import { countingBefore, toDecide } from '../../contract/outlook.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'
import { accountsOf } from './reports.ts'
import { feeOffice, item, type Office, quarters, setDay } from './testing.ts'

// The clock is set before the sample school is built, so whatever is dated by today during the
// set-up falls on 26 December 2026, inside the quarter from December to February.
setDay('2026-12-26')
const school = sampleSchool()
const { store, as } = school

/** A day passes, or the office does something. */
type Step = string | ((office: Office) => Promise<unknown>)

/**
 * Like the builders below, this returns a function and does nothing yet. The table of cases is
 * written down before there is an office, and a join without a day of its own depends on the day
 * reached by then, so the call has to wait until `after` comes to the step.
 */
const join =
  (name: string, how?: Parameters<Office['join']>[2]): Step =>
  o =>
    o.join('Asha', name, how)
/**
 * Without `meant` the place ends today and what has begun stays charged: a pupil removed from 5A
 * in December keeps three quarters of 12,000. With 'slip' the student was never there, and the
 * charges of that place go from the start.
 */
const remove =
  (name: string, meant?: Meant): Step =>
  o =>
    o.remove('Asha', name, meant)
/**
 * The same word decides how far back a move reaches. From 6A to 5A in December with 'slip', all
 * four quarters become 12,000. A plain move from 5A to 6A leaves the three quarters that have
 * begun and charges 15,500 for the last alone.
 */
const move =
  (from: string, to: string, meant?: Meant): Step =>
  o =>
    o.move('Asha', from, to, meant)
const change =
  (...what: Parameters<Office['change']>): Step =>
  o =>
    o.change(...what)
/**
 * The list takes the place of the templates that the class had, so one that should stay has to be
 * named again. An empty list leaves the class without a template: in December that takes away the
 * last quarter, 12,000, and keeps the three that have begun.
 */
const templates =
  (...what: Parameters<Office['setTemplates']>): Step =>
  o =>
    o.setTemplates(...what)
/**
 * The callback passes over the items that the template has and returns `list` whole, so an item
 * that is not in it is gone from the template. Accounts keep what has begun: with the first and
 * last quarter dropped in December, only the last one falls to 0.
 */
const items =
  (code: string, list: ReturnType<typeof quarters>, meant?: Meant): Step =>
  o =>
    o.setItems(code, () => list, meant)
/**
 * Works on the list as it is when the step runs, so items that earlier steps have set stay in
 * front of the new one.
 */
const add =
  (code: string, each: TemplateItem): Step =>
  o =>
    o.setItems(code, list => [...list, each])
/**
 * A new price leaves a quarter that has begun as it was charged, paid or not: the kit stays at 900
 * when it rises to 1,000. With 'slip' the old price was never right, and a first quarter that is
 * already paid goes from 12,000 to 11,000.
 */
const amount =
  (...what: Parameters<Office['setAmount']>): Step =>
  o =>
    o.setAmount(...what)
/** The own template; nothing takes it away. */
const own =
  (code: string | undefined, meant?: Meant): Step =>
  o =>
    o.edit('Asha', '5A', { feeId: code && o.own(code) }, undefined, meant)
const template =
  (...what: Parameters<Office['addTemplate']>): Step =>
  o =>
    o.addTemplate(...what)
/** 5B asks for it beside the tuition of 5A. */
const laboratory = (fee: TemplateItem) => [template('LAB', [fee]), templates('5B', ['JUNIOR', 'LAB'])]
/**
 * Rates are text, with or without a comma, and count from the next month on. At 1,000 a month,
 * '1,100' set on 26 December makes the running quarter 1,000 + 1,100 + 1,100 = 3,200. With
 * '1200.5' set on 10 February, the last one costs 3 × 1,200.5 = 3,601.5.
 */
const rate =
  (...what: Parameters<Office['setRate']>): Step =>
  o =>
    o.setRate(...what)
/**
 * Edits the place on R1 that the student has, so a case has to join the route first. The month
 * that runs keeps the old stop: from FAR to NEAR on 10 January gives 1,000 + 1,000 + 700 = 2,700
 * for the quarter.
 */
const to =
  (stop: string, meant?: Meant): Step =>
  o =>
    o.edit('Asha', 'R1', { bstop: o.own(stop) }, undefined, meant)
/**
 * Takes the way of an uploaded list instead of the single edit that `rate` makes, so that both can
 * be held to the same figures: a mistyped 10,000 that is put right with 'slip' must leave no trace
 * in either.
 */
const rateByList =
  (stop: string, rates: string, meant?: Meant): Step =>
  async o => {
    // The row is read by position, not by name, so the order of the cells has to stay as it is;
    // the rate is the fifth.
    const data = [['I', o.own(stop), stop, '18.5, 73.8', rates, '', '']]
    const { refused } = await o.principal().call('load', { schl: 'GRN', dtype: '18', data, meant })
    // Rows that are turned down come back in the answer. Checked here, a refused row fails at its
    // own step and not later as a fare that is hard to explain.
    expect(refused).toEqual([])
  }
const enterAgain =
  (stop: string, rates: string): Step =>
  async o => {
    // The record has to be read before it is removed, as nothing could be copied from it
    // afterwards. Its `_id` is taken out of the copy, so the stop comes back as a new record with
    // the same other fields and the given rate.
    const [{ remove, insert }, { _id, ...known }] = [o.principal(), store.need(BusStops, o.idOf(stop))]
    await remove(BusStops, _id)
    await insert(BusStops, { ...known, rates })
  }
/**
 * Sets the day of joining on the student's own record, while `join` sets the one on the roll of a
 * class. The day is read when the step runs, so a date has to stand before it in the list.
 */
const arrive: Step = o => o.principal().update(Students, o.idOf('Asha'), { set: { doj: dateOf(today()) } })
/**
 * The fees are worked out before the payment, as joining alone doesn't charge a year that the
 * office hasn't opened yet. In the mode that recalculates only at the end, there might otherwise
 * be nothing to pay.
 */
const payAll: Step = o => o.recalculate().then(() => o.pay('Asha'))
/**
 * The new group gets no template here, so a case can decide when it gets its first one. That
 * matters because a first template reaches back: CLUB, given in December, still charges 500 for
 * each of the four quarters since June.
 */
const group: Step = o =>
  store.change(() =>
    changeMembership(store, rolls =>
      rolls.create({ schoolID: 'GRN', year: '2026', class1: o.own('Choir'), typeOfClass: 'Extra' }),
    ),
  )
/** Has the class's template as well. */
const bela: Step = o => o.admit('Bela').then(() => o.join('Bela', '5B'))
/**
 * Has to come before a step that names a class of the new year, such as '5A 2027'.
 */
const nextYear: Step = o => o.openYear('2027')
const recalculate: Step = o => o.recalculate()

/**
 * One is the first day of the first quarter, the other lies within the third. So a change made in
 * December usually leaves three quarters as they were and shows in the last one only, which is why
 * so many cases differ in their fourth figure.
 */
const [june, december] = ['2026-06-01', '2026-12-26']
/**
 * Spread at the front of a case, this leaves the office on 26 December with a student who has been
 * in 5A since the first day. Steps that should hold before she joins, such as another price list,
 * have to stand in front of it.
 */
const pupil = [june, join('5A'), december]
const rider = [june, join('R1', { stop: 'FAR' }), december]
/**
 * These quarters bear the same ids as this year's, Q1 and so on. A case that keeps both years in
 * one template therefore puts an N before the ids of the new ones.
 */
const dearer = quarters(13_000, '2027-06-01')
/**
 * The items are M0 for June up to M11 for May, so M7 is January. A month that has begun is kept:
 * in a move on 7 January from 100 to 200 a month, the quarter comes to 100 + 100 + 200 = 400 and
 * the last one to 600.
 */
const monthly = (payIn: number) => Array.from({ length: 12 }, (_, at) => item(`M${at}`, payIn, addMonths(june, at), 1))

/**
 * `isRecalculating` adds a recalculation after each step, days included. The student is admitted
 * but stands in no class until a step puts her there.
 */
async function after(steps: Step[], isRecalculating = false) {
  const office = await feeOffice(school)
  await office.open()
  await office.admit('Asha')
  // The steps are awaited one by one, since each acts on the day and the records that the ones
  // before it have left.
  for (const step of steps) {
    if (typeof step === 'string') await office.passTo(step)
    else await step(office)
    if (isRecalculating) await office.recalculate()
  }
  // Runs in both modes, so a caller reads finished accounts. After a step in the recalculating
  // mode it is a second pass over unchanged records, and that has to leave the same figures.
  await office.recalculate()
  return office
}

/** What is charged for the items that begin in each quarter, from June on. */
const byQuarter = (office: Office, year = '2026') =>
  quarters(0, `${year}-06-01`).map(({ paySt, payEn }) =>
    total(office.accountOf('Asha', year)?.feePay ?? [], each =>
      dayOf(paySt) <= dayOf(each.paySt) && dayOf(each.paySt) <= dayOf(payEn) ? each.payIn : 0,
    ),
  )

// biome-ignore format: a case on a line or two reads best
const cases: [string, Step[], number[], number[]?][] = [
  // Classes: 5A and 5B cost 12,000 a quarter, 6A 15,500, the own template STAFF 3,000.
  ['comes to the school in December', [december, arrive, join('5A')], [0, 0, 12_000, 12_000]],
  ['is put on the roll in December', [december, join('5A')], [0, 0, 12_000, 12_000]],
  ['is put on the roll in December, and was there since June', [december, join('5A', { doj: june })], [12_000, 12_000, 12_000, 12_000]],
  ['joins on 5 January a class with monthly tuition and a quarterly fee',
    [items('JUNIOR', [...monthly(100), ...quarters(7)]), '2027-01-05', join('5A')], [0, 0, 207, 307]],
  ['comes after the month in which the books were due', [items('JUNIOR', [...quarters(100), item('X', 7, june, 1)]), december, join('5A')], [0, 0, 100, 100]],
  ['comes in the year for which the books are', [items('JUNIOR', [...quarters(100), item('X', 7, june, 12)]), december, join('5A')], [7, 0, 100, 100]],
  ['is removed', [...pupil, remove('5A')], [12_000, 12_000, 12_000, 0]],
  ['is removed on the day of joining', [december, join('5A'), remove('5A')], [0, 0, 0, 0]],
  ['is moved on the day of joining', [december, join('5A'), move('5A', '6A')], [0, 0, 15_500, 15_500]],
  ['comes back after a quarter away', [june, join('5A'), '2026-07-10', remove('5A'), december, join('5A')], [12_000, 0, 12_000, 12_000]],
  ['moves to a dearer class', [...pupil, move('5A', '6A')], [12_000, 12_000, 12_000, 15_500]],
  ['moves on 7 January between classes that charge by the month',
    [items('JUNIOR', monthly(100)), items('SENIOR', monthly(200)), june, join('5A'), '2027-01-07', move('5A', '6A')], [300, 300, 400, 600]],
  ['moves there and back', [...pupil, move('5A', '6A'), '2027-01-10', move('6A', '5A')], [12_000, 12_000, 12_000, 12_000]],
  ['moves there and back in another quarter', [...pupil, move('5A', '6A'), '2027-03-10', move('6A', '5A')], [12_000, 12_000, 12_000, 15_500]],
  ['has paid the year and moves', [...pupil, payAll, move('5A', '6A')], [12_000, 12_000, 12_000, 15_500]],
  ['has paid the year and leaves', [...pupil, payAll, remove('5A')], [12_000, 12_000, 12_000, 0]],
  ['moves with an own template', [june, join('5A', { feeId: 'STAFF' }), december, payAll, move('5A', '5B')], [3000, 3000, 3000, 3000]],
  ['changes the class in two steps with an own template', [june, join('5A', { feeId: 'STAFF' }), '2026-09-20', remove('5A'), join('5B')], [3000, 3000, 3000, 3000]],
  ['was added with the class’s only template and moves to a dearer class', [june, join('5A', { feeId: 'JUNIOR' }), december, move('5A', '6A')], [12_000, 12_000, 12_000, 15_500]],
  ['stands in two classes', [...pupil, join('6A')], [12_000, 12_000, 12_000, 12_000]],
  ['is added to a second class from the same day', [june, join('6A'), december, join('5A', { doj: june })], [15_500, 15_500, 15_500, 15_500]],
  ['is in a club that was made a main class by mistake', [change('Club', { typeOfClass: 'Main' }), june, join('5A'), '2026-06-10', join('Club'), december, change('Club', { typeOfClass: 'Extra' })], [12_500, 12_500, 12_500, 12_500]],
  ['is taken off the first of two', [...pupil, join('6A'), '2027-01-10', remove('5A')], [12_000, 12_000, 12_000, 15_500]],
  ['moves to a class that charges by the year', [items('SENIOR', [item('Y', 60_000, june, 12)]), ...pupil, move('5A', '6A')], [72_000, 12_000, 12_000, 0]],
  ['moves from a class that charges by the year', [items('JUNIOR', [item('Y', 40_000, june, 12)]), ...pupil, move('5A', '6A')], [40_000, 0, 15_500, 15_500]],
  ['moves between classes with a yearly extra',
    [items('JUNIOR', [...quarters(100), item('X', 7, june, 12)]), items('SENIOR', [...quarters(200), item('Z', 9, june, 12)]), ...pupil, move('5A', '6A')], [116, 100, 100, 200]],
  ['moves to a class of the same tuition that asks for a laboratory for half a year', [...laboratory(item('LAB', 3000, '2026-12-01', 6)), ...pupil, move('5A', '5B')], [12_000, 12_000, 15_000, 12_000]],
  ['moves to a class of another tuition with a laboratory for the year',
    [...laboratory(item('LAB', 3000, june, 12)), templates('5B', ['SENIOR', 'LAB']), june, join('5A'), '2026-07-10', move('5A', '5B')], [15_000, 15_500, 15_500, 15_500]],
  ['comes from a class with a laboratory for the year to another', [...laboratory(item('LAB', 3000, june, 12)), templates('6A', ['SENIOR', 'LAB']), june, join('5B'), december, move('5B', '6A')], [15_000, 12_000, 12_000, 15_500]],
  ['has moved to a class that gets a course for the running quarter',
    [...pupil, '2027-01-04', move('5A', '5B'), '2027-01-12', template('POT', [item('Pottery', 600, '2026-12-01', 3)]), templates('5B', ['JUNIOR', 'POT'])], [12_000, 12_000, 12_600, 12_000]],
  ['has moved to a class of another tuition whose template gets such a course, and the quarter before gets dearer',
    [...pupil, '2027-01-04', move('5A', '6A'), '2027-01-12', add('SENIOR', item('Pottery', 600, '2026-12-01', 3)), '2027-01-20', amount('JUNIOR', 'Q3', 13_000)], [12_000, 12_000, 12_600, 15_500]],
  ['or was wrong all the time',
    [...pupil, '2027-01-04', move('5A', '6A'), '2027-01-12', add('SENIOR', item('Pottery', 600, '2026-12-01', 3)), '2027-01-20', amount('JUNIOR', 'Q3', 13_000, 'slip')], [12_000, 12_000, 13_600, 15_500]],
  ['comes from a class that had a picnic to one that gets something for the year',
    [add('SENIOR', item('Picnic', 300, '2026-11-10', 0)), june, join('6A'), december, move('6A', '5A'), '2027-01-12', add('JUNIOR', item('FUND', 450, june, 12))], [15_950, 15_800, 15_500, 12_000]],
  ['moves on 1 January from a class that charges by the month to one that does by the quarter',
    [items('JUNIOR', monthly(4000)), june, join('5A'), '2027-01-01', move('5A', '6A')], [12_000, 12_000, 19_500, 15_500]],
  ['moves on 1 January the other way round', [items('SENIOR', monthly(5000)), june, join('5A'), '2027-01-01', move('5A', '6A')], [12_000, 12_000, 22_000, 15_000]],
  ['has paid the quarter for the months, which bear its title',
    [...(['JUNIOR', 'SENIOR'] as const).map((code, at) => items(code, [quarters(12_000), monthly(5000)][at]!.map(each => ({ ...each, title: 'Tuition' })))), june, join('5A'), '2027-01-01', move('5A', '6A')], [12_000, 12_000, 12_000, 15_000]],
  ['is in a class that is closed for a quarter', [june, join('5A'), '2026-08-20', change('5A', { status: false }), december, change('5A', { status: true })], [12_000, 0, 12_000, 12_000]],

  // Prices.
  ['has paid the kit, which gets dearer', [add('JUNIOR', item('KIT', 900, june, 1)), ...pupil, payAll, amount('JUNIOR', 'KIT', 1000)], [12_900, 12_000, 12_000, 12_000]],
  ['has paid a year that gets dearer', [...pupil, payAll, items('JUNIOR', quarters(13_000))], [12_000, 12_000, 12_000, 13_000]],
  ['gets a corrected price', [...pupil, payAll, amount('JUNIOR', 'Q1', 11_000, 'slip')], [11_000, 12_000, 12_000, 12_000]],
  ['should have had one, though the class has got dearer', [...pupil, amount('JUNIOR', 'Q1', 13_000), own('STAFF', 'slip')], [3000, 3000, 3000, 3000]],
  ['is in a class that should have had another, and has got dearer', [...pupil, amount('JUNIOR', 'Q1', 13_000), templates('5A', ['SENIOR'], 'slip')], [15_500, 15_500, 15_500, 15_500]],
  ['should have had another stop, and that one has got dearer', [...rider, rate('FAR', '1200'), to('NEAR', 'slip')], [2100, 2100, 2100, 2100]],
  ['is there when something is added for the year', [...pupil, add('JUNIOR', item('FUND', 450, june, 12))], [12_450, 12_000, 12_000, 12_000]],
  ['is there when something is added that has been', [...pupil, add('JUNIOR', item('TRIP', 450, '2026-11-10', 0))], [12_000, 12_450, 12_000, 12_000]],
  ['has moved by then', [...pupil, move('5A', '5B'), '2027-01-20', add('JUNIOR', item('FUND', 450, june, 12))], [12_450, 12_000, 12_000, 12_000]],
  ['has moved to a class that doesn’t ask for it', [...pupil, move('5A', '6A'), '2027-01-20', add('JUNIOR', item('FUND', 450, june, 12))], [12_000, 12_000, 12_000, 15_500]],
  ['has left by then', [june, join('5A'), '2026-11-20', remove('5A'), '2027-01-20', add('JUNIOR', item('FUND', 450, june, 12))], [12_000, 12_000, 0, 0]],
  ['gets an own template', [...pupil, own('STAFF')], [12_000, 12_000, 12_000, 3000]],
  ['gets an own template, and another on the same day', [...pupil, own('STAFF'), own('SENIOR')], [12_000, 12_000, 12_000, 15_500]],
  ['gets one in place of another that was wrong, and had touched nothing', [...pupil, own('STAFF'), own('SENIOR', 'slip')], [12_000, 12_000, 12_000, 15_500]],
  ['is in a class that got a wrong template two days ago', [...pupil, templates('5A', ['SENIOR']), '2026-12-28', templates('5A', ['STAFF'], 'slip')], [12_000, 12_000, 12_000, 3000]],
  ['should always have had one, in a class that has another template since July', [june, join('5A'), '2026-07-10', templates('5A', ['SENIOR']), '2026-10-10', own('STAFF', 'slip')], [12_000, 3000, 3000, 3000]],
  ['gets it, and loses it after the next quarter has begun', [...pupil, own('STAFF'), '2027-03-10', own(undefined)], [12_000, 12_000, 12_000, 3000]],
  ['should have had an own template from the start', [...pupil, own('STAFF', 'slip')], [3000, 3000, 3000, 3000]],
  ['should never have had one', [june, join('5A', { feeId: 'STAFF' }), december, own(undefined, 'slip')], [12_000, 12_000, 12_000, 12_000]],
  ['has the own template’s cell emptied', [june, join('5A', { feeId: 'STAFF' }), december, join('5A', { doj: june, feeId: null })], [3000, 3000, 3000, 12_000]],
  ['is in a class that gets another template', [...pupil, templates('5A', ['SENIOR'])], [12_000, 12_000, 12_000, 15_500]],
  ['is in one that should have had it from the start', [...pupil, templates('5A', ['SENIOR'], 'slip')], [15_500, 15_500, 15_500, 15_500]],
  ['is admitted after that', ['2026-12-20', templates('5A', ['SENIOR']), december, join('5A')], [0, 0, 15_500, 15_500]],
  ['was added with the class’s only template, which is then another', [june, join('5A', { feeId: 'JUNIOR' }), december, templates('5A', ['SENIOR'])], [12_000, 12_000, 12_000, 15_500]],
  ['was added with one of the class’s two templates', [templates('5A', ['JUNIOR', 'SENIOR']), june, join('5A', { feeId: 'SENIOR' }), december, templates('5A', ['STAFF', 'SENIOR'])], [15_500, 15_500, 15_500, 15_500]],
  ['was added with the class’s only template, and the class gets another beside it', [june, join('5A', { feeId: 'JUNIOR' }), december, templates('5A', ['JUNIOR', 'CLUB'])], [12_000, 12_000, 12_500, 12_500]],
  ['was added with the class’s only template, and moves to a class that has another beside it', [templates('5B', ['JUNIOR', 'CLUB']), june, join('5A', { feeId: 'JUNIOR' }), december, move('5A', '5B')], [12_000, 12_000, 12_500, 12_500]],
  ['is in a class that should have had a second template from the start', [...pupil, templates('5A', ['JUNIOR', 'CLUB'], 'slip')], [12_500, 12_500, 12_500, 12_500]],
  ['should have been charged by both templates of the class', [templates('5A', ['JUNIOR', 'CLUB']), june, join('5A', { feeId: 'JUNIOR' }), december, own(undefined, 'slip')], [12_500, 12_500, 12_500, 12_500]],
  ['is in a class that gets a second template', [...pupil, templates('5A', ['JUNIOR', 'CLUB'])], [12_000, 12_000, 12_500, 12_500]],
  ['is in a class that loses its template', [...pupil, templates('5A', [])], [12_000, 12_000, 12_000, 0]],
  ['is in a class that was without a template for a while', [june, join('5A'), '2026-09-02', templates('5A', []), december, templates('5A', ['SENIOR'])], [12_000, 12_000, 15_500, 15_500]],
  ['is in a class that charged by the year', [items('SENIOR', [item('Y', 60_000, june, 12)]), templates('5B', ['SENIOR']), june, join('5B'), december, templates('5B', ['JUNIOR'])], [60_000, 0, 12_000, 12_000]],
  ['is in a group that gets its first template', [group, june, join('Choir'), december, templates('Choir', ['CLUB'])], [500, 500, 500, 500]],
  ['is in a group whose first template is put right at once', [group, june, join('Choir'), december, templates('Choir', ['SENIOR']), templates('Choir', ['CLUB'], 'slip')], [500, 500, 500, 500]],
  ['is charged by a template that loses its first and last item', [...pupil, items('JUNIOR', quarters(12_000).slice(1, 3))], [12_000, 12_000, 12_000, 0]],
  ['is charged by a template whose ids change', [...pupil, payAll, items('JUNIOR', quarters(12_000).map(each => ({ ...each, uniqueId: `T${each.uniqueId}` })))], [12_000, 12_000, 12_000, 12_000]],
  ['is charged by a template that was typed with last year’s dates',
    [template('ART', quarters(50, '2025-06-01', '2026')), group, templates('Choir', ['ART']), june, join('Choir'), december, items('ART', quarters(50), 'slip')], [50, 50, 50, 50]],
  ['is charged by a template that was typed for last year',
    [template('ART', quarters(50, june, '2025')), group, templates('Choir', ['ART']), june, join('Choir'), december, items('ART', quarters(50))], [50, 50, 50, 50]],
  ['is charged by a template whose last item was typed into the wrong year',
    [template('ART', [...quarters(50).slice(0, 3), item('Q4', 50, '2026-03-01', 3)]), group, templates('Choir', ['ART']), june, join('Choir'), december, items('ART', quarters(50))], [50, 50, 50, 50]],

  ['is charged for a time that is moved once it has begun', [...pupil, items('JUNIOR', quarters(12_000).with(2, item('Q3', 13_000, '2027-01-10', 2)))], [12_000, 12_000, 12_000, 12_000]],

  // Corrections of a roll.
  ['was never in the class in which it stood for weeks', [december, join('6A'), '2027-01-15', remove('6A', 'slip'), join('5A', { doj: december })], [0, 0, 12_000, 12_000]],
  ['is moved from a class in which it never belonged', [june, join('6A'), december, move('6A', '5A', 'slip')], [12_000, 12_000, 12_000, 12_000]],
  ['was moved there by mistake', [...pupil, move('5A', '6A'), '2027-03-10', remove('6A', 'slip')], [12_000, 12_000, 12_000, 12_000]],
  ['has paid there by then', [december, join('6A'), payAll, '2027-01-15', remove('6A', 'slip'), join('5A', { doj: december })], [0, 0, 12_000, 12_000]],
  ['turns out to have left in August', [...pupil, o => o.edit('Asha', '5A', { dol: dateOf('2026-08-15') })], [12_000, 0, 0, 0]],
  ['turns out to have stayed until October', [june, join('5A'), '2026-08-15', remove('5A'), december, o => o.edit('Asha', '5A', { dol: dateOf('2026-10-15') })], [12_000, 12_000, 0, 0]],
  ['is entered on the day on which the class’s template is put right', [december, join('6A', { doj: june }), templates('6A', ['JUNIOR'])], [12_000, 12_000, 12_000, 12_000]],
  ['is entered in a class that is given its right year at once', [bela, december, join('5A'), change('5A', { year: '2027' })], [0, 0, 0, 0]],
  ['is entered in a class of the wrong year, as its template is, and both are put right that day',
    [items('JUNIOR', quarters(12_000, june, '2027')), nextYear, o => o.principal().remove(Classes, o.classId('5A')), december, join('5A 2027', { doj: june }), recalculate, change('5A 2027', { year: '2026' }), items('JUNIOR', quarters(12_000))], [12_000, 12_000, 12_000, 12_000]],
  ['is to join next June a class that is given its right year', [december, join('5A', { doj: '2027-06-01' }), '2027-01-05', change('5A', { year: '2027' })], [0, 0, 0, 0]],

  // The next year.
  ['is promoted before the template has next year’s dates', [...pupil, nextYear, join('5A 2027', { doj: '2027-06-01' })], [12_000, 12_000, 12_000, 12_000], [0, 0, 0, 0]],
  ['is promoted without a day', [...pupil, nextYear, join('5A 2027')], [12_000, 12_000, 12_000, 12_000], [0, 0, 0, 0]],
  ['is promoted, and then it gets them', [...pupil, nextYear, join('5A 2027', { doj: '2027-06-01' }), items('JUNIOR', dearer), recalculate], [12_000, 12_000, 12_000, 12_000], [13_000, 13_000, 13_000, 13_000]],
  ['is promoted, and last year’s price is put right after that',
    [...pupil, nextYear, join('5A 2027', { doj: '2027-06-01' }), items('JUNIOR', dearer), recalculate, '2027-06-05', items('JUNIOR', quarters(12_500), 'slip')], [12_500, 12_500, 12_500, 12_500], [13_000, 13_000, 13_000, 13_000]],
  ['joins this year’s class after it got them', [june, items('JUNIOR', dearer), december, join('5A')], [0, 0, 12_000, 12_000]],
  ['is promoted after it got them item by item',
    [...pupil, '2027-06-02', ...[1, 2, 3, 4].map(count => items('JUNIOR', [...dearer.slice(0, count), ...quarters(12_000).slice(count)])), nextYear, join('5A 2027'), recalculate],
    [12_000, 12_000, 12_000, 12_000], [13_000, 13_000, 13_000, 13_000]],
  ['is promoted after they were added to it',
    [...pupil, items('JUNIOR', [...quarters(12_000), ...dearer.map(each => ({ ...each, uniqueId: `N${each.uniqueId}` }))]), '2027-06-02', nextYear, join('5A 2027'), recalculate],
    [12_000, 12_000, 12_000, 12_000], [13_000, 13_000, 13_000, 13_000]],

  // Routes: a month costs 1,000 from FAR and 700 from NEAR; ODD has no amount. The template BUS asks 3,600 a quarter.
  ['rides all year', rider, [3000, 3000, 3000, 3000]],
  ['rides from 20 July to September', [december, join('R1', { stop: 'NEAR', doj: '2026-07-20', dol: '2026-10-01' })], [1400, 700, 0, 0]],
  ['rides from a stop without an amount', [june, join('R1', { stop: 'ODD' })], [3600, 3600, 3600, 3600]],
  ['rides from December, and from a stop without an amount', [december, join('R1', { stop: 'ODD' })], [0, 0, 3600, 3600]],
  ['is given a stop only in the next month', [december, join('R1'), '2027-01-05', o => o.edit('Asha', 'R1', { bstop: o.own('FAR') })], [0, 0, 3000, 3000]],
  ['is added to the route once more', [...rider, o => o.principal().call('insertStudentToClass', { schoolID: 'GRN', class1: o.classId('R1'), studentID: [o.idOf('Asha')], doj: dateOf(december) })], [3000, 3000, 3000, 3000]],
  ['is taken off the route', [...rider, remove('R1')], [3000, 3000, 1000, 0]],
  ['leaves and comes back within a month', [...rider, remove('R1'), '2026-12-29', join('R1', { stop: 'FAR' })], [3000, 3000, 3000, 3000]],
  ['comes back at another stop', [june, join('R1', { stop: 'NEAR' }), '2026-09-02', remove('R1'), '2026-11-05', join('R1', { stop: 'FAR' })], [2100, 1700, 3000, 3000]],
  ['changes the route', [...rider, remove('R1'), join('R2', { stop: 'NEAR' })], [3000, 3000, 2400, 2100]],
  ['changes the route in two steps', [...rider, join('R2', { stop: 'NEAR' }), '2026-12-28', remove('R1')], [3000, 3000, 2400, 2100]],
  ['changes the route in two steps of two months', [...rider, '2027-01-29', join('R2', { stop: 'NEAR' }), '2027-02-01', remove('R1')], [3000, 3000, 2700, 2100]],
  ['rides another bus for a day', [...rider, join('R2', { stop: 'FAR' }), '2026-12-27', remove('R2')], [3000, 3000, 3000, 3000]],
  ['changes the route with an own template', [june, join('R1', { feeId: 'BUS' }), '2026-12-01', move('R1', 'R2')], [3600, 3600, 3600, 3600]],
  ['rides by the route’s own template, from a stop', [june, join('R1', { stop: 'FAR', feeId: 'BUS' })], [3000, 3000, 3000, 3000]],
  ['rides by a template of the student’s own, from a stop', [june, join('R1', { stop: 'FAR', feeId: 'SENIOR' })], [15_500, 15_500, 15_500, 15_500]],
  ['changes to a route without naming a stop', [...rider, remove('R1'), join('R2')], [3000, 3000, 3400, 3600]],
  ['is moved to another route, which has the stop', [...rider, move('R1', 'R2')], [3000, 3000, 3000, 3000]],
  ['is on two routes', [...rider, join('R2', { stop: 'NEAR' })], [3000, 3000, 3000, 3000]],
  ['rides a route that is set inactive, then another', [...rider, change('R1', { status: false }), join('R2', { stop: 'NEAR' })], [3000, 3000, 2400, 2100]],
  ['has another stop from 10 January on', [...rider, '2027-01-10', to('NEAR')], [3000, 3000, 2700, 2100]],
  ['rides from a stop whose copied rate rises twice', [...rider, rate('FAR', '1,100'), '2027-02-10', rate('FAR', '1200.5')], [3000, 3000, 3200, 3601.5]],
  ['rides from a stop whose own rate rises', [june, join('R1', { stop: 'NEAR' }), december, rate('NEAR', '800')], [2100, 2100, 2300, 2400]],
  ['rode from a stop whose rate rises next year', [...rider, '2027-06-05', rate('FAR', '1500')], [3000, 3000, 3000, 3000]],
  ['rides from a stop that is deleted', [june, join('R1', { stop: 'NEAR' }), december, o => o.principal().remove(BusStops, o.idOf('NEAR'))], [2100, 2100, 3100, 3600]],
  ['rides from a stop whose rate was mistyped', [...rider, '2026-12-30', rate('FAR', '10000'), '2027-01-02', rate('FAR', '1100', 'slip')], [3000, 3000, 3200, 3300]],
  ['rides from a stop whose rate was mistyped in a list', [...rider, '2026-12-30', rateByList('FAR', '10000'), '2027-01-02', rateByList('FAR', '1100', 'slip')], [3000, 3000, 3200, 3300]],
  ['has left such a stop before it was put right', [...rider, '2026-12-30', rate('FAR', '10000'), '2027-01-02', to('NEAR'), '2027-01-05', rate('FAR', '1100', 'slip')], [3000, 3000, 2800, 2100]],
  ['rides from a stop whose first rate was wrong', [...rider, rate('FAR', '900', 'slip')], [2700, 2700, 2700, 2700]],
  ['rides from a stop that is deleted and entered again', [...rider, enterAgain('FAR', '1000'), '2027-01-05', rate('FAR', '2000')], [3000, 3000, 4000, 6000]],
  ['rides from a stop that is dearer and has another code', [...rider, o => o.principal().update(BusStops, o.idOf('FAR'), { set: { code: o.own('FARTHER'), rates: '1100' } }), '2027-01-05', o => o.principal().update(BusStops, o.idOf('FAR'), { set: { rates: '1200' } })], [3000, 3000, 3300, 3600]],
  ['stood for a month at a wrong stop', [june, join('R1', { stop: 'NEAR' }), '2026-11-28', to('FAR'), '2027-01-02', to('NEAR', 'slip')], [2100, 2100, 2100, 2100]],
  ['rides a route with a yearly pass', [items('BUS', [item('PASS', 200, june, 12), ...quarters(3600)]), ...rider], [3200, 3000, 3000, 3000]],
  ['changes between routes with a pass', [items('BUS', [item('PASS', 200, june, 0), ...quarters(3600)]), ...rider, remove('R1'), join('R2', { stop: 'FAR' })], [3200, 3000, 3000, 3000]],
  ['rides a route that charges by the year', [items('BUS', [item('Y', 14_400, june, 12)]), ...rider], [12_000, 0, 0, 0]],
  ['leaves a route that charges by the year', [items('BUS', [item('Y', 14_400, june, 12)]), ...rider, remove('R1')], [7000, 0, 0, 0]],
  ['rides a route whose quarters begin on the 15th', [items('BUS', quarters(3600, '2026-06-15')), '2026-08-15', join('R1', { stop: 'FAR' })], [1000, 3000, 3000, 3000]],
  ['rides a route without a template', [templates('R1', []), june, join('5A'), '2026-10-05', join('R1', { stop: 'FAR' })], [12_000, 14_000, 15_000, 15_000]],
  ['rides in a school where no template says which months a year has', [...['5A', '5B', '6A', 'Other', 'R1'].map(name => templates(name, [])), ...rider], [0, 0, 0, 0]],
  ['rides a route that loses its template', [...rider, templates('R1', [])], [3000, 3000, 3000, 3000]],

  // Groups.
  ['changes to a group with the same template', [template('ART', quarters(50)), templates('Club', ['ART']), change('5B', { typeOfClass: 'Extra' }), templates('5B', ['ART']), june, join('Club'), december, move('Club', '5B')], [50, 50, 50, 50]],
]

// What a student owes must not depend on how often the office presses the button. The first mode
// still recalculates where a case says so itself, as in `payAll` and `recalculate`; the second
// does it between all steps, which would show a charge that is taken up twice or lost on the way.
describe.each([
  ['only at the end', false],
  ['after every step', true],
])('with the fees worked out %s, a student who', (_, isRecalculating) => {
  // The tuples become objects so that the title can take up `$name`, and so that a case without a
  // fourth entry gets the default: nothing charged for 2027.
  test.each(cases.map(([name, steps, owed, next]) => ({ name, steps, owed, next })))(
    '$name',
    async ({ steps, owed, next = [0, 0, 0, 0] }) => {
      const office = await after(steps, isRecalculating)
      // An item counts in full in the quarter in which it begins, so a fee of 60,000 for the year
      // stands in the first figure alone. Without an account the four figures are 0. Comparing
      // both years at once also shows a charge that has slipped into the wrong one.
      expect([byQuarter(office), byQuarter(office, '2027')]).toEqual([owed, next])
      const { outstanding, paid } = sumsOf(office.accountOf('Asha') ?? {})
      // `byQuarter` passes over an item that begins outside the four quarters. The sum of the
      // whole account has no such gap, so a stray item fails here. Paid and unpaid are added up
      // because the cases state what is charged, whoever has paid it.
      expect(outstanding + paid).toBe(total(owed, each => each))
      expect(office.accountOf('Asha', '2027')?.payNet ?? 0).toBe(total(next, each => each))
    },
  )
})

/**
 * The two ways in which an office enters a new year: next year's items take the place of this
 * year's in the template, or they are added below them. The value is put before each id, so an
 * added first quarter is called NQ1 and doesn't meet Q1.
 */
const written = { over: '', below: 'N' }

/** Asha is there from the first day, Bela comes in the last month of the year, and Asha is promoted. */
describe.each(Object.keys(written) as (keyof typeof written)[])('next year’s dates, written %s this year’s', where => {
  // A row gives the name of the school year, its first day and the number of quarters that it has.
  // A year that begins in October has two here and one from January has one, so both end with
  // March.
  test.each([
    ['begin in October', '2026', '2026-10-01', 2],
    ['begin in January', '2026', '2027-01-01', 1],
    ['are named after the year in which they end', '2027', '2026-04-01', 4],
    ['run with the calendar', '2026', '2026-01-01', 4],
  ])('touch no account of a year whose fees %s', async (_, year, first, count) => {
    // The new year begins where the quarters of the old one end: two quarters from 1 October lead
    // to 1 April 2027, and four from 1 January 2026 to 1 January 2027.
    const [next, begins] = [`${Number(year) + 1}`, addMonths(first, 3 * count)]
    const office = await feeOffice(school)
    const thisYears = quarters(100, first, year).slice(0, count)
    const nextYears = quarters(130, begins, next).map(each => ({ ...each, uniqueId: written[where] + each.uniqueId }))
    await office.setItems('JUNIOR', () => thisYears)
    // 2026 is the school's current year already, so only the others are opened. The fees of a year
    // that is named after its end need both 2027 and 2028.
    for (const each of [year, next]) if (each !== '2026') await office.openYear(each)
    await office.passTo(first)
    for (const child of ['Asha', 'Bela']) await office.admit(child)
    await office.join('Asha', `5A ${year}`)
    await office.recalculate()
    // One month before the new year the last quarter has begun and is still running. The template
    // is changed at this point, which is the hard moment: this year's accounts are still in use,
    // and a child can still join.
    await office.passTo(addMonths(begins, -1))
    await office.setItems('JUNIOR', () => (where === 'over' ? nextYears : [...thisYears, ...nextYears]))
    // Bela joins after the dates were changed. Where the new ones were written over the old, the
    // template no longer holds the quarter that she has to pay, and yet it must be charged.
    await office.join('Bela', `5A ${year}`)
    await office.join('Asha', `5A ${next}`, { doj: begins })
    await office.recalculate()
    const owed = [office.accountOf('Asha', year), office.accountOf('Bela', year), office.accountOf('Asha', next)]
    // Asha keeps all quarters of this year at 100, Bela has the last of them at 100, and only the
    // account of the new year has the price of 130. Days and amounts are compared together, so an
    // old item under a new date would fail too.
    expect(owed.map(account => account?.feePay?.map(each => [dayOf(each.paySt), each.payIn]))).toEqual([
      thisYears.map(each => [dayOf(each.paySt), 100]),
      thisYears.slice(-1).map(each => [dayOf(each.paySt), 100]),
      nextYears.map(each => [dayOf(each.paySt), 130]),
    ])
  })
})

test('next year’s dates are refused under this year’s name', async () => {
  const office = await after(pupil)
  // The third argument leaves the quarters under 2026 although they begin in June 2027. Together
  // with the Q1 that is stored, the template would then have two beginnings for one item of one
  // school year, and the message names both.
  await expect(office.setItems('JUNIOR', () => quarters(13_000, '2027-06-01', '2026'))).rejects.toThrow(
    'Q1 is valid from 01-Jun-27 and Q1 from 01-Jun-26, both for the school year 2026',
  )
})

async function asTeacher(office: Office) {
  // The teacher is made Class-Teacher of 5A first, so that what follows is tried by someone who
  // has charge of the class and is refused for the sake of the fees.
  await office.principal().call('insertTeachersToClass', {
    schoolID: 'GRN',
    class: office.classId('5A'),
    role: 'Class-Teacher',
    teacherID: school.listsOf('teacher').empIdf!,
  })
  return as('teacher')
}
/**
 * The values come from a function because some of them, such as the full id of a template, need
 * the office, which exists only once the test runs. The teacher's role is set while the arguments
 * are worked out, so it is in place when `edit` begins.
 */
const byTeacher = (said: (o: Office) => Parameters<Office['edit']>[2]) => async (o: Office) =>
  o.edit('Asha', '5A', said(o), await asTeacher(o))

// Each row has an act and a part of the message that refuses it. The 52,000 are what is left if
// the student goes on 26 December: three quarters of 5A (36,000), three of STAFF (9,000) and seven
// months on the bus (7,000). For the whole year it would be 72,000.
test.each<[string, (office: Office) => Promise<unknown>, string]>([
  ['deleting a template', o => o.principal().remove('FeeTemplate', o.idOf('JUNIOR')), 'the fees of 5A'],
  ['deleting an own template', o => o.principal().remove('FeeTemplate', o.idOf('STAFF')), 'the fees of Club'],
  ['deleting a class', o => o.principal().remove(Classes, o.classId('5A')), 'fees of 1 student'],
  ['deleting a route', o => o.principal().remove(Classes, o.classId('R1')), 'fees of 1 student'],
  ['deleting the student', o => o.principal().remove('Student', o.idOf('Asha')), 'still owes 52,000'],
  ['another year for a class', o => o.change('5A', { year: '2027' }), 'year and type stay'],
  ['another type for a route', o => o.change('R1', { typeOfClass: 'Extra' }), 'year and type stay'],
  ['an unknown own template', o => o.edit('Asha', '5A', { feeId: 'staff' }), 'no fee template staff'],
  ['an unknown template of a class', o => o.change('5A', { feeTemplate: ['junior'] }), 'no fee template junior'],
  ['an own template from a teacher', byTeacher(o => ({ feeId: o.own('STAFF') })), 'ask the office'],
  ['a past day of leaving from a teacher', byTeacher(() => ({ dol: dateOf('2026-06-02') })), 'ask the office'],
  [
    'a teacher’s day of leaving that undoes the running quarter',
    byTeacher(() => ({ dol: dateOf('2026-12-01') })),
    'ask the office',
  ],
  [
    'a teacher’s word that a student was never there',
    async o =>
      (await asTeacher(o)).call('removeStd', o.idOf('Asha'), o.own('Asha'), o.classId('5A'), 'remove', 'GRN', 'slip'),
    'ask the office',
  ],
  [
    'an enrolment by an unknown template',
    o => o.principal().call('addEnrollAuto', 'GRN', o.classId('5B'), 'staff', o.own('Asha'), '', '', '', new Date()),
    'no fee template staff',
  ],
])('%s is refused while fees rest on it', async (_, act, refusal) => {
  // One student in a class, on a route and in a club with an own template gives each act something
  // to rest on.
  const office = await after([
    june,
    join('5A'),
    join('R1', { stop: 'FAR' }),
    join('Club', { feeId: 'STAFF' }),
    december,
  ])
  await expect(act(office)).rejects.toThrow(refusal)
  // A refused act must leave nothing behind, not even half of it. Working the fees out again would
  // bring that to light; the quarters have to stay at 12,000 + 3,000 + 3,000 = 18,000.
  await office.recalculate()
  expect(byQuarter(office)).toEqual([18_000, 18_000, 18_000, 18_000])
})

test('a teacher ends a place today, and what nobody owes for can be deleted', async () => {
  const office = await after(pupil)
  // Leaving today touches only what hasn't begun, so a teacher may do it. The same edit with 1
  // December is refused above, as it would undo the running quarter.
  await byTeacher(() => ({ dol: dateOf(december) }))(office)
  // 6A goes before SENIOR, which is the template that charges it. Asha was never there, so no
  // account stands in the way of either.
  await office.principal().remove(Classes, office.classId('6A'))
  await office.principal().remove('FeeTemplate', office.idOf('SENIOR'))
  await office.pay('Asha', each => each.uniqueId !== 'Q4')
  await office.principal().remove('Student', office.idOf('Asha'))
  await office.recalculate()
  // The account outlives the student. It keeps the three quarters that were paid, 36,000, and the
  // recalculation neither drops them nor asks for more.
  expect(sumsOf(office.accountOf('Asha')!)).toEqual({ outstanding: 0, due: 0, paid: 36_000 })
})

test('an event of the new year is charged to its own class, though the one before was in winter', async () => {
  // No school year is passed for a trip, so it has to be found from the day. One template will
  // hold trips of two years, and classes of both years use it.
  const trip = (id: string, day: string) => item(id, 700, day, 0)
  const office = await after([
    template('TRIP', [trip('Winter', '2027-01-15')]),
    templates('5A', ['TRIP']),
    june,
    join('5A'),
  ])
  await office.passTo('2027-05-20')
  await office.openYear('2027')
  await office.setTemplates('5A 2027', ['TRIP'])
  await office.admit('Bela')
  await office.passTo('2027-06-20')
  await office.join('Bela', '5A 2027')
  // Both classes have the template when the summer trip is added to it. Asha's account of 2026
  // must not get it, and Bela, who came in June 2027, must not be asked for the trip of the
  // January before.
  await office.setItems('TRIP', items => [...items, trip('Summer', '2027-07-05')])
  await office.recalculate()
  const owed = (child: string, year: string) => office.accountOf(child, year)?.feePay?.map(each => each.title)
  expect([owed('Asha', '2026'), owed('Bela', '2027')]).toEqual([['Winter'], ['Summer']])
})

test('a class keeps its year once something is paid for it', async () => {
  // The class is changed on the very day of joining, as in the case above in which a new year is
  // accepted at once. What differs is the payment.
  const office = await after([december, join('5A'), payAll])
  await expect(office.change('5A', { year: '2027' })).rejects.toThrow('year and type stay')
})

test('a student who was entered by mistake can be deleted days later, and leaves the id free', async () => {
  const office = await after([december, join('5A'), '2026-12-28'])
  const remove = () => office.principal().remove('Student', office.idOf('Asha'))
  // Days have passed since she was entered, so there are charges. The refusal points to the way
  // out, which is to say that she never came.
  await expect(remove()).rejects.toThrow('never came')
  // With 'slip' the charges go from the start; a plain removal would leave the running quarter
  // owed and the student could still not be deleted.
  await office.remove('Asha', '5A', 'slip')
  await remove()
  await office.admit('Asha')
  // The new Asha has no account at all, not merely an empty one, so nothing of the deleted student
  // has passed to her.
  expect(office.accountOf('Asha')).toBeUndefined()
})

test('an account that older records keep of a deleted student counts with what was paid, and owes nothing', async () => {
  const office = await after(pupil)
  await office.pay('Asha', each => each.uniqueId === 'Q1')
  // The rules would refuse to delete a student who owes something. Going round them makes the
  // state that older records can be in: an account without its student.
  await store.change(() => store.withoutRules.remove(Students, office.idOf('Asha')))
  // Of the 48,000 only the paid first quarter is left in the sum. The other 36,000 count neither
  // as charged nor as outstanding, because there is nobody to ask for them.
  expect(accountsOf(store, 'GRN', '2026')).toMatchObject([
    { payNet: 12_000, paid: 12_000, outstanding: 0, due: 0 },
    { studentName: 'Other' },
  ])
  const options = { optTypenotify: 'opt2', sendToAll: 'opt1', schoolID: 'GRN', runType: 'run1' } as const
  expect(await office.principal().call('feeNotifyRepRun', options)).not.toContain('Asha')
})

test('a teacher takes back a student whose first place cost nothing', async () => {
  // On 20 December the place is given both of its days, so it has ended before the teacher comes
  // to it on the 26th.
  const ended: Step = o => o.edit('Asha', '5A', { doj: dateOf('2026-12-18'), dol: dateOf('2026-12-20') })
  const office = await after(['2026-12-20', join('5A'), ended, december])
  // `dol` is named with undefined to take the day of leaving away. If it still held, the last
  // quarter could not be charged, and 12,000 is expected there.
  await byTeacher(() => ({ doj: dateOf(december), dol: undefined }))(office)
  expect(byQuarter(office)).toEqual([0, 0, 12_000, 12_000])
})

test('a teacher corrects a day of joining that changes no fee', async () => {
  const office = await after(['2026-06-04', join('Club'), '2026-06-05', join('5A'), december])
  // The place in 5A moves from 5 June to 3 June and so comes to stand before the one in the club.
  // The first quarter is charged from either day, so no amount changes, and a past day is then
  // open to a teacher.
  await byTeacher(() => ({ doj: dateOf('2026-06-03') }))(office)
  await office.recalculate()
  expect(byQuarter(office)).toEqual([12_500, 12_500, 12_500, 12_500])
})

test('an enrolment adds the items of that group', async () => {
  const office = await after([...pupil, change('Club', { enroll: true })])
  const club = office.classId('Club')
  // The group's own id stands where the refused enrolment above names a template, and the items of
  // the group are charged. They begin with the running quarter, so 500 is added to the third and
  // fourth figure only.
  await office.principal().call('addEnrollAuto', 'GRN', club, club, office.own('Asha'), '', '', '', new Date())
  expect(byQuarter(office)).toEqual([12_000, 12_000, 12_500, 12_500])
})

// The last figure is the change for the whole year. A dearer Q4 adds 1,000, and SENIOR for JUNIOR
// adds 3,500 to the one quarter that hasn't begun. The first template of a group reaches back over
// four quarters of 500. A stop that is 100 cheaper a month counts from January to May, so -500.
test.each<[string, (office: Office) => Promise<unknown>, number]>([
  ['an amount of their template', o => o.setAmount('JUNIOR', 'Q4', 13_000), 1000],
  ['the template of their class', o => o.setTemplates('5A', ['SENIOR']), 3500],
  ['the first template of their group', o => o.setTemplates('Club', ['CLUB']), 2000],
  ['the charge of their stop', o => o.setRate('FAR', '900'), -500],
])('the office reads who would owe what before it changes %s', async (_, reprice, more) => {
  // The club loses its templates before she joins it, so that CLUB is the first that it gets while
  // she is there.
  const office = await after([
    june,
    templates('Club', []),
    ...['5A', 'Club'].map(name => join(name)),
    join('R1', { stop: 'FAR' }),
    december,
  ])
  // The same act is run twice, first to be shown and then for good. In between, the quarters must
  // still be at 12,000 + 3,000, which proves that the preview has stored nothing; afterwards the
  // year must differ by just the amount that was shown.
  const shown = await office.shown(() => reprice(office))
  expect(shown.owes).toEqual([{ account: office.accountOf('Asha')!._id, name: 'Asha', year: '2026', more }])
  expect(byQuarter(office)).toEqual([15_000, 15_000, 15_000, 15_000])
  await reprice(office)
  expect(total(byQuarter(office), each => each)).toBe(60_000 + more)
})

test('the office hears how many wait for it to open the fees of the year', async () => {
  const office = await feeOffice(school)
  const { currYear } = store.need(Schools, 'GRN')
  // A function, as the number has to be asked for again after each act.
  const waiting = () => office.principal().call('feesUnopened', 'GRN')
  await office.admit('Asha')
  await office.passTo(june)
  expect([currYear, await waiting()]).toEqual(['2026', 0])
  await office.join('Asha', '5A')
  // An admitted student doesn't wait for anything yet. Only the place in a class, with fees that
  // nobody has worked out, makes her one of those who wait.
  expect(await waiting()).toBe(1)
  // What the office has added by hand opens nothing.
  await office.discount('Asha', 1)
  expect(await waiting()).toBe(1)
  expect(await office.principal().call('leftBehind', 'GRN', '2026')).toContain(
    'Students who owe nothing for 2026 until “Recalc Fee All” is run: 1.',
  )
  await office.recalculate()
  expect(await waiting()).toBe(0)
  // The discount of 1 was entered in June and outlives the recalculation, so the first quarter
  // comes to 12,000 - 1.
  expect(byQuarter(office)).toEqual([11_999, 12_000, 12_000, 12_000])
})

/**
 * The first of a month within the quarter from December to February, so M7 and M8 begin while Q3
 * is already charged for the same days.
 */
const newYear = '2027-01-01'

// Different ways to put a student into the next class have to raise the same question. Only the
// move takes her out of 5A by itself; the others just add, so a step removes her first.
test.each<[string, Step[], (office: Office) => Promise<unknown>]>([
  ['a move', [], o => o.move('Asha', '5A', '6A')],
  [
    'a list',
    [remove('5A')],
    o => sheetFor(o.principal(), '23', o.classId('6A')).load([{ studentID: o.own('Asha'), doj: newYear }]),
  ],
  [
    'a form',
    [remove('5A')],
    o => {
      // The form sends an entry of the roll itself, so key, id and name are taken from the stored
      // student and the day of joining is added.
      const { _id, studentID, studentName } = store.need(Students, o.idOf('Asha'))
      return o.change('6A', { studentList: [{ _id, studentID, studentName, doj: dateOf(newYear) }] })
    },
  ],
  [
    '“Add to a Group”',
    [remove('5A')],
    o => {
      const to = { schoolID: 'GRN', class1: o.classId('6A'), studentID: [o.idOf('Asha')], doj: dateOf(newYear) }
      return o.principal().call('insertStudentToClass', to)
    },
  ],
])('%s shows which months the next class charges beside the quarter of the one before', async (_, steps, act) => {
  const office = await after([items('SENIOR', monthly(5000)), june, join('5A'), newYear, ...steps])
  // Nothing is stored here. The act is only shown, and its question is read from the preview.
  const [said] = toDecide(await office.shown(() => act(office)))
  // Q3 costs 12,000 and runs to 28 February, so it stands beside January and February of the new
  // class. The patterns after the class names leave room for whatever is written with the name.
  expect(said).toMatch(
    /^Asha: For some of the same days there are Q3 of 5A\S* \(01-Dec-26 to 28-Feb-27, 12,000\) and now M7 of 6A\S* \(01-Jan-27 to 31-Jan-27, 5,000\), M8 of 6A\S* \(01-Feb-27 to 28-Feb-27, 5,000\)/,
  )
})

test('what was charged before counts towards a fee for the year where the office says so, and for as long as it is owed', async () => {
  // Q1 is raised to 13,000 once it has begun, so the template and the account differ. The question
  // and the discount must go by the 12,000 that she was charged.
  const office = await after([items('SENIOR', [item('Y', 60_000, june, 12)]), ...pupil, amount('JUNIOR', 'Q1', 13_000)])
  // The inner call shows the act with what was charged before counted, and answers with a mark.
  // The outer one runs the same act with that mark, and this time it is carried out, as the
  // accounts read afterwards show.
  const decide = async (act: () => Promise<unknown>) =>
    office.shown(act, (await office.shown(act, countingBefore)).mark)
  const there = () => office.move('Asha', '5A', '6A')
  expect(toDecide(await office.shown(there))[0]).toMatch(/Q1 of \S+ \(01-Jun-26 to 31-Aug-26, 12,000\).* and now Y of /)
  await decide(there)
  await office.recalculate()
  // Three quarters that have begun make 36,000, which lowers the 60,000 for the year. Both the
  // yearly item and its discount begin in June, so the first figure is 12,000 + 60,000 - 36,000 =
  // 36,000, and the year costs 60,000 in all.
  expect(byQuarter(office)).toEqual([36_000, 12_000, 12_000, 0])
  await office.passTo('2027-01-10')
  const back = () => office.move('Asha', '6A', '5A')
  expect(toDecide(await office.shown(back))[0]).toMatch(/Y of .* and now Q4 of /)
  await decide(back)
  // On the way back the yearly fee counts with its own discount taken off, 60,000 - 36,000 =
  // 24,000. That covers Q4 in full, as the smaller of 24,000 and 12,000 is used, and the last
  // quarter stays at 0.
  expect(byQuarter(office)).toEqual([36_000, 12_000, 12_000, 0])
  await office.remove('Asha', '6A', 'slip')
  // Once 6A was a mistake, the yearly fee goes and its discount with it. The discount on Q4
  // belongs to Q4, which is still charged, so that figure doesn't change.
  expect(byQuarter(office)).toEqual([12_000, 12_000, 12_000, 0])
})

test.each<[string, Step[]]>([
  ['by the same quarters', []],
  ['by the same template', [items('JUNIOR', [item('Y', 9000, june, 12)]), templates('6A', ['JUNIOR'])]],
])('a move to a class that charges %s leaves nothing to decide', async (_, steps) => {
  // The extra steps come before `pupil`, so the yearly template already charges her in 5A when 6A
  // turns out to use the same one.
  const office = await after([...steps, ...pupil])
  const { owes } = await office.shown(() => office.move('Asha', '5A', '6A'))
  // Only an overlap of different charges is a question. The move may well change what is owed, so
  // it is the list of overlaps that has to be empty and not the preview.
  expect(owes.flatMap(each => each.beside ?? [])).toEqual([])
})

test.each([december, june])(
  'who is entered when the days to pay are over, for %s, has as many as the others had',
  async doj => {
    // Two weeks from the first day of a quarter. For December that is the 15th, which is over when
    // she is entered on the 26th.
    const inTwoWeeks = quarters(12_000).map(each => ({ ...each, validEn: dateOf(addDays(each.validSt, 14)) }))
    const office = await after([items('JUNIOR', inTwoWeeks), december, join('5A', { doj }), '2027-01-20'], true)
    const days = office.accountOf('Asha')!.feePay!.map(each => [dayOf(each.validSt), dayOf(each.validEn)])
    // What was over gets a new term of the same length from the day of entry, 26 December to 9
    // January, and Q4 keeps 1 to 15 March. The set makes both rows comparable: entered from June
    // there are four items, from December two, with the same two terms. The recalculation on 20
    // January must not start them again.
    expect(new Set(days.map(String))).toEqual(new Set([`${december},2027-01-09`, '2027-03-01,2027-03-15']))
  },
)

test('who gets longer to pay has it for what has begun too', async () => {
  const until = dateOf('2027-01-31')
  const inTwoWeeks = quarters(12_000).map(each => ({ ...each, validEn: dateOf(addDays(each.validSt, 14)) }))
  const longer = inTwoWeeks.map(each => (each.uniqueId === 'Q3' ? { ...each, validEn: until } : each))
  // The account has Q3 with its first term before the template changes, so this tests the update
  // of a charge that has begun, for which a new price would not count.
  const office = await after([items('JUNIOR', inTwoWeeks), ...pupil, items('JUNIOR', longer)], true)
  expect(office.accountOf('Asha')!.feePay!.find(each => each.uniqueId === 'Q3')!.validEn).toEqual(until)
})

test('what is to be paid before the year begins is asked then', async () => {
  const ahead = quarters(12_000).map(each => ({
    ...each,
    validSt: dateOf(addDays(each.paySt, -30)),
    validEn: dateOf(addDays(each.paySt, -5)),
  }))
  const office = await after([items('JUNIOR', ahead), join('5A', { doj: june })], true)
  // The term ends on 27 May, five days before the quarter begins. It must not be put off to the
  // day of joining.
  expect(dayOf(office.accountOf('Asha')!.feePay![0]!.validEn)).toBe(addDays(june, -5))
})

test('the report of a route has its fares alone', async () => {
  const office = await after([...rider, join('5A')])
  // The payment is chosen by the id of the item, here the quarter from December to February.
  await office.pay('Asha', each => each.uniqueId === 'Q3')
  const report = await office.principal().call('feesummcls', { school: 'GRN', year: '2026', cls: office.classId('R1') })
  // The fare is 12,000 for the year, 3,000 of it paid and 9,000 open. The two quarters of 5A from
  // December on make 24,000, which must not appear in the report of the route.
  expect(report).toMatch(/Asha.*12,000.*3,000.*9,000/s)
  expect(report).not.toContain('24,000')
})

test('what was paid ahead for a route counts in the report of the one that charges it after a move', async () => {
  // The whole year is paid while R1 still charges it. The move on 1 January then gives five of the
  // paid months to R2.
  const office = await after([...rider, o => o.discount('Asha', 500), payAll, '2027-01-01', move('R1', 'R2')])
  const figures = async (name: string) => {
    const cls = office.classId(name)
    const report = await office.principal().call('feesummcls', { school: 'GRN', year: '2026', cls })
    // Takes her row up to its end and from it the texts between tags that are made of digits,
    // commas and points, so the names of classes and the markup drop out.
    return report.match(/Asha.*?<\/tr>/)![0].match(/(?<=>)[\d,.]+(?=<)/g)
  }
  // R1 charges seven months less the discount, 7,000 - 500 = 6,500, and R2 the five from January,
  // 5,000. Together that is the 11,500 that was paid, so neither report shows a debt or a surplus.
  expect(await figures('R1')).toEqual(['6,500', '6,500', '0', '0'])
  expect(await figures('R2')).toEqual(['5,000', '5,000', '0', '0'])
})

test('the report of a class counts a discount of its template once', async () => {
  // The discount is an item of the template itself with a negative amount. The year comes to
  // 48,000 - 1,000 = 47,000; counted twice it would be 46,000.
  const concession = [...quarters(12_000), item('SIB', -1000, june, 12)]
  const office = await after([template('SIB', concession), june, join('5A', { feeId: 'SIB' })])
  const report = await office.principal().call('feesummcls', { school: 'GRN', year: '2026', cls: office.classId('5A') })
  expect(report).toMatch(/Asha.*47,000.*>0<.*47,000/s)
})

test('nothing stays of a former class once the payment for it is deleted', async () => {
  const office = await after([...pupil, payAll, move('5A', '5B')])
  const [studentKey, { feePaid }] = [office.idOf('Asha'), office.accountOf('Asha')!]
  // Not every line of the payments needs to have a reference, so the first one that has it is
  // taken; the receipt is deleted by it.
  const data = { pref: feePaid!.find(line => line.pref)!.pref! }
  await office.principal().call('feeRcptdel', { schoolId: 'GRN', studentKey, year: '2026', data, reason: 'Bounced' })
  // The number of items matters as much as the amounts: a fifth one, or one that is left at 0,
  // would be a remainder of 5A.
  expect(office.accountOf('Asha')!.feePay!.map(each => each.payIn)).toEqual([12_000, 12_000, 12_000, 12_000])
})

test('who has paid in time has days to pay what a dearer stop costs more', async () => {
  const inTwoWeeks = quarters(3600).map(each => ({ ...each, validEn: dateOf(addDays(each.validSt, 14)) }))
  // The payment comes first and on time, so the only thing open later is what the dearer stop
  // adds.
  const raised = [payAll, '2027-01-20', rate('FAR', '1,100.5')]
  const office = await after([items('BUS', inTwoWeeks), ...rider, ...raised], true)
  const winter = office.accountOf('Asha')!.feePay!.find(each => each.uniqueId === 'Q3')!
  // The new rate counts from February: 1,000 + 1,000 + 1,100.5 = 3,100.5, of which 3,000 are paid.
  // The rest gets a term of its own, two weeks from the day of the change, as the one of December
  // is long over.
  expect(winter.outstandingToPay).toBe(100.5)
  expect([dayOf(winter.validSt), dayOf(winter.validEn)]).toEqual(['2027-01-20', '2027-02-03'])
})

test('who changes the class next week stands under the one of today', async () => {
  const office = await after(pupil)
  const move = { schoolID: 'GRN', idSelected: office.classId('5A'), toClass: office.classId('5B') }
  // Seven days from 26 December is 2 January, so for a week the student has a place in both
  // classes, one that still runs and one to come.
  const joinDate = dateOf(addDays(today(), 7))
  const placeOf = () => accountsOf(store, 'GRN', '2026').find(each => each.studentName === 'Asha')!.cls
  await office.principal().call('stdMoveGroup', { ...move, joinDate, studentName: [office.own('Asha')] }, 'change')
  expect(placeOf()).toContain('5A')
  // Nothing but the day changes between the two checks, with no recalculation, so the class shown
  // must be found from today each time.
  await office.passTo(dayOf(joinDate))
  expect(placeOf()).toContain('5B')
})

test('a promotion names those who had a price of their own', async () => {
  // Bela is in the same class without an own template. The message must name Asha alone, and the
  // full stop after her name sees to that.
  const office = await after([
    june,
    join('5A', { feeId: 'STAFF' }),
    december,
    o => o.admit('Bela'),
    o => o.join('Bela', '5A'),
    nextYear,
  ])
  const move = { schoolID: 'GRN', idSelected: office.classId('5A'), toClass: office.classId('6A 2027'), allStd: true }
  const said = await office.principal().call('stdPromoGroup', { ...move, joinDate: dateOf('2027-06-01') })
  expect(said).toContain('Without the own fee group of before: Asha.')
})

test('a promotion opens no accounts for a year whose fees the office hasn’t worked out yet', async () => {
  const office = await after([
    ...pupil,
    nextYear,
    template('NEXT', dearer),
    templates('5A 2027', ['NEXT']),
    '2027-06-01',
  ])
  // Moving her into a class that has a template of the right year isn't enough to charge her: no
  // account is there until the office has worked out the fees of 2027 for the first time.
  await office.move('Asha', '5A', '5A 2027')
  expect(office.accountOf('Asha', '2027')).toBeUndefined()
  await office.recalculate()
  expect(byQuarter(office, '2027')).toEqual([13_000, 13_000, 13_000, 13_000])
})

// Which months a fare covers is told by the route's own template or, if it has none, by other fees
// of the school. In the last row the only item left covers June, so a passenger from October on
// would ride without a charge, and the loader has to say so.
test.each<[string, Step[], RegExp | undefined]>([
  ['whose template has quarters', [], undefined],
  ['beside a tuition for the year', [templates('R1', [])], undefined],
  [
    'beside a fee for the first month alone',
    [...['R1', '5B', '6A', 'Other'].map(name => templates(name, [])), items('JUNIOR', [item('Y', 9000, june, 1)])],
    /R1\S* charges no fare from 01-Oct-26 on/,
  ],
])('who loads a passenger onto a route %s hears whether months are charged', async (_, steps, said) => {
  const office = await after([...steps, '2026-10-01'])
  const row = { route: office.own('R1'), year: '2026', studentID: office.own('Asha'), stop: office.own('FAR') }
  const { loaded, notes = [] } = await sheetFor(office.principal(), '19').load([row])
  // One row is loaded in each case. The note is a warning to the office and doesn't hold the
  // passenger back.
  expect([loaded, notes]).toEqual([1, said ? [expect.stringMatching(said)] : []])
})

test('a route’s sheet takes an own template away with its cell', async () => {
  const office = await after([june, join('R1', { stop: 'FAR', feeId: 'BUS' })])
  // The last cell is the own template, and null empties it.
  const data = [['U', office.own('Asha'), '', june, '', office.own('FAR'), null]]
  await office.principal().call('loadBus', { schl: 'GRN', dtype: '191', cls: office.classId('R1'), data })
  // The field has to be gone from the entry, and not just hold nothing.
  expect(office.classOf('R1').studentList![0]).not.toHaveProperty('feeId')
})

test('a template’s total holds though the sheet states it in the first row only', async () => {
  const days = ['2026-06-01', '2026-08-31', '2026-06-01', '2026-06-30', '2026']
  // The sum stands in the first of three rows of the same template. Each row also brings an item
  // of 1,000.
  const data = ['2000', '', ''].map((sum, at) => ['I', 'KIT', 'Kit', sum, `Part ${at}`, `P${at}`, '1000', ...days])
  await (await as('principal')).call('load', { schl: 'GRN', dtype: '5', data })
  // The items add up to 3,000, so a total of 2,000 shows that the stated sum is kept and neither
  // worked out from the items nor overwritten by the rows that leave it open. The three empty
  // objects ask for three items.
  expect(store.need(FeeTemplates, 'GRN-KIT')).toMatchObject({ payNet: 2000, feeObj: [{}, {}, {}] })
})

test('an instalment of the year that was added at the desk, paid and deleted leaves its class to charge it', async () => {
  const office = await after([june])
  const studentKey = office.idOf('Asha')
  const desk = { fstudent: studentKey, fyear: '2026', fschool: 'GRN', ftitle: '', fpayEn: dateOf(june), fpayIn: 0 }
  const { call } = office.principal()
  // Only Q2 of the template is added, while she is in no class, so the charge comes from the desk
  // and not from a roll.
  await call('addStdFee', { ...desk, filter1: office.idOf('JUNIOR'), filter2: 'Defined', filter3: ['Q2'] })
  await office.pay('Asha')
  // The item is read after the payment, so what is handed over for deletion is the paid one.
  const [data] = office.accountOf('Asha')!.feePay!
  await call('feeItemdel', { schoolId: 'GRN', studentKey, year: '2026', data: data!, reason: 'Comes with the class' })
  await office.join('Asha', '5A')
  await office.recalculate()
  // The deletion doesn't count as a wish to be spared this quarter: 5A charges all four, 48,000.
  // The 12,000 that were paid stay in the account and count towards them, which leaves 36,000.
  expect(sumsOf(office.accountOf('Asha')!)).toMatchObject({ outstanding: 36_000, paid: 12_000 })
})
