/*
 * Runs the fee calls of office, parents and principal against one sample school that serves the
 * whole file. Because tests build on the same accounts, they mostly note owed() first and compare
 * the difference afterwards, not fixed totals. A typical test charges a fresh item with charged,
 * pays it through an online order, a family's report or the desk, and then reads the account, the
 * reports and the messages sent. Settings that later tests rely on are put back at the end of the
 * test that changes them.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import { Accounts, OfficeRequests } from '../../contract/accounts/kinds.ts'
import { standingOf } from '../../contract/accounts/workflow.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, dateOf, dayAt, dayOf, daysBetween, today } from '../../contract/days.ts'
import { isOpen, paymentsOf, sumsOf } from '../../contract/fees/account.ts'
import { FeeDeletions, FeeTemplates, GatewayPayments, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeItem } from '../../contract/fees/records.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { formatAmount, minus, paiseOf, plus, total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { sampleYear } from '../sample/year.ts'
import { sampleSchool } from '../testing.ts'
import { settleAll } from './online/settling.ts'
import { take } from './online/trialGateway.ts'

const { store, data, as, sentTo } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

/**
 * These are functions, not constants, because the calls under test replace the stored account; a
 * value kept from before would show old items and sums.
 */
const year = () => store.need(Schools, 'GRN').currYear
const accountOf = (studentName: string) => store.first(StudentFees, { studentName, year: year() })!
const ishaan = () => accountOf('Ishaan Krishnan')
const owed = () => sumsOf(ishaan()).outstanding
/**
 * The same day field has two meanings at the desk: for addStdFee it is the day by which to pay,
 * for addStdFeePay the day on which the money came.
 */
const atDesk = () => ({ fstudent: ishaan().studentKey, fyear: year(), fschool: 'GRN', fpayEn: dateOf(today()) })

/** A new item of Ishaan's, chosen in full. */
async function charged(fpayIn: number) {
  // The title is numbered by the items already there, so that the new one can be found again: with
  // 12 items it becomes Trip 12.
  const ftitle = `Trip ${ishaan().feePay!.length}`
  // Due 400 days from now, the item can be paid today but is not overdue, so it stays out of the
  // tests about reminders.
  const fee = { ...atDesk(), fpayEn: dateOf(addDays(today(), 400)), filter1: '', filter3: [], ftitle, fpayIn }
  await (await as('finance')).call('addStdFee', { ...fee, filter2: 'Adhoc' })
  // The item is read back from the account because paying needs the code that the office gave it.
  // The amount to pay is added, which makes the result a ready list of one line.
  return [{ ...ishaan().feePay!.find(item => item.title === ftitle)!, amtToPay: fpayIn }]
}
type Chosen = Awaited<ReturnType<typeof charged>>

/** A report that the desk has answered, and how it books what is chosen and deletes a payment. */
interface Answered {
  id: string
  paylist: Chosen
  /**
   * With no report named, the booking must find out by itself which reports it settles; with ids
   * it answers exactly those.
   */
  book: (paylist: Chosen, answered?: string[]) => Promise<unknown>
  remove: (pref: string | undefined) => Promise<unknown>
}

/**
 * The sum in paise is sent beside the lines and taken from the first line only, so 99.5 becomes
 * 9950. A test with several lines, or one that wants a mismatch, passes its own sum.
 */
const order = (payer: Person, paylist: Chosen, paise = paiseOf(paylist[0]!.amtToPay)) =>
  payer.call('addPayRec', 'Online', paylist, ishaan()._id, ishaan().studentKey, '', paise)
/**
 * Only the trial gateway learns of this payment. The account stays as it is until a confirmation
 * comes or settleAll looks for it.
 */
const pay = (ref: string, paise: number, state: 'paid' | 'failed' = 'paid') =>
  store.change(() => take(store, { ref, paise, state })._id)
const confirm = (payer: Person, ref: string, paymentId: string) => payer.call('addPayUpdRec', ref, '', paymentId, 1, '')
const stateOf = (paymentId: string) => store.need(GatewayPayments, paymentId).state

describe('paying online', () => {
  test('a confirmation sent twice books once, and not again after the desk has deleted it', async () => {
    // An amount with half a rupee shows that rupees and paise agree: 99.5 is ordered and 9950 is
    // paid.
    const [parent, finance, paylist] = [await as('parent'), await as('finance'), await charged(99.5)]
    const before = owed()
    const { ref } = await order(parent, paylist)
    const paymentId = await pay(ref, 9950)
    // Both confirmations must succeed, since Promise.all fails with the first rejection. The
    // repeated one is accepted quietly and books nothing more.
    await Promise.all([confirm(parent, ref, paymentId), confirm(parent, ref, paymentId)])
    expect(owed()).toBe(minus(before, 99.5))
    // One payment of one item makes two lines, the head with the reference and its part pointing
    // to it. A double booking would show four.
    expect(ishaan().feePaid!.filter(line => line.pref === ref || line.cref === ref)).toHaveLength(2)

    const { studentKey } = ishaan()
    await finance.call('feeRcptdel', { schoolId: 'GRN', studentKey, year: year(), data: { pref: ref }, reason: 'Test' })
    // The desk has deleted the payment, so its lines are gone from the account. A late
    // confirmation must still not bring them back.
    await confirm(parent, ref, paymentId)
    expect(owed()).toBe(before)
  })

  test('a changed amount books nothing, and is given back', async () => {
    const [parent, paylist] = [await as('parent'), await charged(500)]
    const before = owed()
    // Three orders are refused before any money moves. The first claims 100 paise for an item of
    // 500 rupees, the second asks for 501 where 500 is open.
    await expect(order(parent, paylist, 100)).rejects.toThrow('Amount does not match')
    await expect(order(parent, [{ ...paylist[0]!, amtToPay: 501 }])).rejects.toThrow('Only 500 is outstanding')
    // The same item is listed twice and the sum of 100,000 paise fits both lines. Each line alone
    // would pass, but together they exceed the 500 that is open.
    await expect(order(parent, [...paylist, ...paylist], 100_000)).rejects.toThrow('Only 500 is outstanding')
    const { ref } = await order(parent, paylist)
    // The order stands at 500, yet the gateway took only 100 paise. That is the 1 rupee which the
    // refusal says has been refunded.
    const paymentId = await pay(ref, 100)
    // The second round signs in anew but repeats the same press, as a browser does after losing
    // the connection. It must hear the same refusal.
    for (const _ of ['at first', 'after a broken line']) {
      const payer = await as('parent', { press: 'a-payment-to-return' })
      await expect(confirm(payer, ref, paymentId)).rejects.toThrow('the 1 paid has been refunded')
    }
    expect([owed(), stateOf(paymentId)]).toEqual([before, 'refunded'])
  })

  test('a payment that the gateway doesn’t know, that failed or is another order’s books nothing', async () => {
    const [parent, paylist] = [await as('parent'), await charged(500)]
    // Two orders for one item are both accepted, because an order alone takes nothing off what is
    // open.
    const [one, other] = [await order(parent, paylist), await order(parent, paylist)]
    const before = owed()
    await expect(confirm(parent, one.ref, 'pay_made_up')).rejects.toThrow('Nothing was booked')
    await expect(confirm(parent, one.ref, await pay(one.ref, 50_000, 'failed'))).rejects.toThrow('failed')
    // The payment is real and of the right amount, but it was made for the other order, so its
    // amount alone must not be enough.
    await expect(confirm(parent, one.ref, await pay(other.ref, 50_000))).rejects.toThrow('Nothing was booked')
    expect(owed()).toBe(before)
    const period = { schoolId: 'GRN', startDate: today(), endDate: today() }
    // Asked with k2 and without k1, the report shows the order whose payment failed. The other
    // order was paid but never confirmed under its own reference, so it is not listed.
    const failures = await (await as('finance')).call('feesummDate', { ...period, k1: false, k2: true })
    expect([failures.includes(one.ref), failures.includes(other.ref)]).toEqual([true, false])
  })

  test('of two who pay the same item at once, one is booked and the other refunded and told', async () => {
    const [payers, paylist] = [[await as('parent'), await as('principal')], await charged(700)] as const
    const before = owed()
    // Both orders are placed while the item is still open, so the clash shows only when the
    // payments are confirmed.
    const orders = await Promise.all(payers.map(payer => order(payer, paylist)))
    const paid = await Promise.all(orders.map(({ ref }) => pay(ref, 70_000)))
    // One of the two is meant to fail, hence allSettled. The expected order of results relies on
    // the first confirmation sent being handled first.
    const ends = await Promise.allSettled(payers.map((payer, at) => confirm(payer, orders[at]!.ref, paid[at]!)))
    expect(ends.map(end => end.status)).toEqual(['fulfilled', 'rejected'])
    expect(paid.map(stateOf)).toEqual(['paid', 'refunded'])
    expect(owed()).toBe(minus(before, 700))
    // The second payer is the principal and must learn from a notice too that the 700 went back,
    // not just from the refused call.
    expect(JSON.stringify(store.find(Notices, { userId: 'user-principal' }))).toContain('700 paid has been refunded')
  })

  test('a payment of which no word comes is found at the gateway; a second one of that order goes back', async () => {
    const [parent, paylist] = [await as('parent'), await charged(800)]
    const before = owed()
    // Only 300 of the 800 is ordered. After one booking 500 is still open, so the second payment
    // goes back because its order is used up, not for want of debt.
    const { ref } = await order(parent, [{ ...paylist[0]!, amtToPay: 300 }])
    const paid = [await pay(ref, 30_000), await pay(ref, 30_000)]
    // Nobody confirms here; settleAll has to find both payments. The second run shows that settled
    // payments are neither booked nor refunded again.
    for (const _ of ['first', 'again']) await store.change(() => settleAll(store))
    expect([owed(), ...paid.map(stateOf)]).toEqual([minus(before, 300), 'paid', 'refunded'])
  })

  test('a school that takes full amounts only takes them in order', async () => {
    const parent = await as('parent')
    // The order of items in the account matters: the first open one has to be paid before the
    // second.
    const [first, second] = ishaan().feePay!.filter(isOpen)
    await store.change(() => store.update(Schools, 'GRN', { set: { optSklFeePartial: false } }))
    // Two rules are tried apart. Paying 1 of the first item breaks the rule of full amounts;
    // paying the second in full breaks the order.
    await expect(order(parent, [{ ...first!, amtToPay: 1 }])).rejects.toThrow('in full')
    await expect(order(parent, [{ ...second!, amtToPay: second!.outstandingToPay! }])).rejects.toThrow(
      'first outstanding',
    )
    // Later tests pay in parts, so the setting is put back.
    await store.change(() => store.update(Schools, 'GRN', { set: { optSklFeePartial: true } }))
  })

  test('a reported payment counts when the office books it, once', async () => {
    const [parent, principal, paylist] = [await as('parent'), await as('principal'), await charged(60)]
    const before = owed()
    // The same 60 is reported twice, which is allowed. Reports by themselves do not lower the
    // debt, as the check after the refused booking shows.
    for (const text of ['At the bank', 'Again'])
      await parent.call('addPayManual', text, paylist, ishaan()._id, ishaan().studentKey, '')
    expect(sentTo('user-principal')[0]?.body).toContain('Fee Payment Update Request')
    const idOf = (rdesc: string) => store.first('WrkFlw', { rdesc })!._id
    // The family that made the report can't book it; that takes someone with the office's rights.
    await expect(parent.call('addPayUpd', idOf('At the bank'), '')).rejects.toThrow('not authorised')
    expect(owed()).toBe(before)
    await principal.call('addPayUpd', idOf('At the bank'), '')
    expect(store.first(OfficeRequests, { rdesc: 'At the bank' })?.rcom).toContain('has been booked')
    await expect(principal.call('addPayUpd', idOf('At the bank'), '')).rejects.toThrow('booked already')
    // There is nothing left that could be paid by the other one.
    expect(store.need(OfficeRequests, idOf('Again'))).toMatchObject({ rst: 'Completed', rby: 'Meenakshi Rao' })
    await expect(principal.call('addPayUpd', idOf('Again'), '')).rejects.toThrow('answered meanwhile')
    expect(owed()).toBe(minus(before, 60))

    // The cheque bounces.
    const { ref } = store.first(OfficeRequests, { rdesc: 'At the bank' })!
    const data = ishaan().feePaid!.find(line => line.pref === ref)!
    const whose = { schoolId: 'GRN', studentKey: ishaan().studentKey, year: year() }
    await principal.call('feeRcptdel', { ...whose, data, reason: 'The cheque bounced' })
    expect(owed()).toBe(before)
    // The report isn't put back among those waiting. It keeps its place as answered, with the
    // answer turned into Not received.
    expect((await principal.call('feesReported')).map(each => each.text)).not.toContain('At the bank')
    expect(standingOf(store.first(OfficeRequests, { rdesc: 'At the bank' })!)).toBe('Not received')
    expect(sentTo('user-parent')[0]!.body).toContain('no longer counts: The cheque bounced')
  })

  test('a reported payment is told to whoever keeps the accounts, and answered by booking it at the desk', async () => {
    const [parent, finance, paylist] = [await as('parent'), await as('finance'), await charged(70)]
    await parent.call('addPayManual', 'By transfer', paylist, ishaan()._id, ishaan().studentKey, '')
    expect(sentTo('user-finance')[0]!.body).toMatch(/payment of 70.* for Ishaan Krishnan: By transfer/)
    const report = () => store.first(OfficeRequests, { rdesc: 'By transfer' })!
    const listed = async () => (await finance.call('feesReported')).some(each => each.text === 'By transfer')
    expect(await listed()).toBe(true)
    // A family reads its own reports through the same call as the office, and those of no other
    // family.
    const reads = async (name: string) => (await (await as(name)).call('feesReported')).map(each => each.text)
    expect(await reads('parent')).toContain('By transfer')
    expect(await reads('parent2')).not.toContain('By transfer')
    const cash = { ...atDesk(), filter1: '', filter2: 'Cash', ftitle: 'Bank statement' } as const
    // Money of 71 for another item must leave the report of 70 open, since nothing it reported was
    // paid.
    await finance.call('addStdFeePay', { ...cash, filter3: await charged(71), fpayIn: 71 })
    expect(report().rst).toBe('in Progress')
    // The principal asks back first, which changes the state of the report. The desk can still
    // answer it afterwards.
    await (await as('principal')).update(OfficeRequests, report()._id, { set: { rst: 'Clarification', rcom: 'When?' } })
    // In two parts: the desk says which of them is the one that was reported.
    const part = (amtToPay: number) => ({
      ...cash,
      ftitle: '',
      filter3: [{ ...paylist[0]!, amtToPay }],
      fpayIn: amtToPay,
    })
    // Only 30 of the 70 is booked, yet the report is done because the desk has named it. The
    // amount need not match.
    await finance.call('addStdFeePay', part(30), [report()._id])
    expect([report().rst, await listed()]).toEqual(['Completed', false])
    // The desk left the description empty, so the family's own words were taken over.
    expect(paymentsOf(ishaan()).at(-1)!.desc).toBe('By transfer')
    await expect(
      finance.call('addStdFeePay', { ...cash, filter3: await charged(5), fpayIn: 5 }, [report()._id]),
    ).rejects.toThrow('answered meanwhile')
    const told = sentTo('user-parent').map(each => each.body)
    // Messages come newest first. The desk tells of the money before it answers the report, so the
    // answer stands above the receipt.
    expect(told[0]).toContain('Your request has been answered')
    expect(told[1]).toContain('Fee of 30 received for Ishaan Krishnan')

    const data = ishaan().feePaid!.find(line => line.pref === report().wrkOj?.pref)!
    const whose = { schoolId: 'GRN', studentKey: ishaan().studentKey, year: year() }
    await finance.call('feeRcptdel', { ...whose, data, reason: 'It was another Ishaan’s' })
    expect(await listed()).toBe(false)
    // The later answer is added to the earlier one, so the report shows both that it was booked
    // and that it stopped counting.
    expect(report().rcom).toMatch(/has been booked.*no longer counts: It was another Ishaan’s/)
  })

  test('the desk says of a reported payment that it never came, and one whose fees are paid otherwise waits no longer', async () => {
    const [parent, finance, lost, late] = [
      await as('parent'),
      await as('finance'),
      await charged(80),
      await charged(90),
    ]
    const report = async (text: string, paylist: Chosen) => {
      await parent.call('addPayManual', text, paylist, ishaan()._id, ishaan().studentKey, '')
      return store.first(OfficeRequests, { rdesc: text })!._id
    }
    // The second report covers both items. It can be settled only when the 90 as well as the 80
    // has been paid.
    const [first, second] = [await report('By cheque', lost), await report('By post', [...late, ...lost])]
    const waiting = async () => (await finance.call('feesReported')).map(each => each._id)
    await expect(parent.call('feesNotReceived', first, 'No')).rejects.toThrow('not authorised')
    // From here on the desk holds a live list. It has to lose the first report when the principal
    // answers it in another session, without being asked for again.
    finance.subscribe('feesReported')
    const listed = () => finance.holds(OfficeRequests).map(each => each._id)
    expect(listed()).toEqual(expect.arrayContaining([first, second]))
    await (await as('principal')).call('feesNotReceived', first, 'No cheque has come.')
    expect(store.need(OfficeRequests, first).rcom).toContain('No cheque has come.')
    expect(standingOf(store.need(OfficeRequests, first))).toBe('Not received')
    expect(sentTo('user-parent')[0]!.body).toBe('Payment not received: By cheque. No cheque has come.')
    expect(listed()).not.toContain(first)
    // A report is answered once. The desk comes after the principal and is turned away.
    await expect(finance.call('feesNotReceived', first, 'No')).rejects.toThrow('answered meanwhile')

    const cash = { ...atDesk(), filter1: '', filter2: 'Cash', ftitle: '' } as const
    await finance.call('addStdFeePay', { ...cash, filter3: lost, fpayIn: 80 })
    // The 80 is paid now, but the 90 of the same report is still open, so the report keeps
    // waiting. The next booking settles that and takes it off the list.
    expect(await waiting()).toContain(second)
    await finance.call('addStdFeePay', { ...cash, filter3: late, fpayIn: 90 })
    expect(await waiting()).not.toContain(second)
  })

  // Each row starts from a report that stands at Not received, does something more, and names the
  // standing expected then. In short, money booked for what was reported turns it to Completed,
  // unless that money belongs to another report.
  test.each<[string, (of: Answered) => Promise<unknown>, string]>([
    [
      'the office has found it, after the family has added a receipt',
      async ({ id }) => {
        // The family's receipt comes first and the office's word after it, so it is the office's
        // that counts as the last answer.
        await (await as('parent')).update(OfficeRequests, id, { set: { oreq: 'Here is the receipt' } })
        await (await as('principal')).update(OfficeRequests, id, { set: { rcom: 'We have found it and booked it' } })
      },
      'Completed',
    ],
    [
      'the desk books the money while the family asks again',
      async ({ id, book, paylist }) => {
        // By asking again the family sets the report back to in Progress; the booking must settle
        // it from that state too.
        await (await as('parent')).update(OfficeRequests, id, { set: { oreq: 'Look again', rst: 'in Progress' } })
        await book(paylist)
      },
      'Completed',
    ],
    ['the desk books the money by itself', ({ book, paylist }) => book(paylist), 'Completed'],
    [
      'the desk books less than was reported',
      ({ book, paylist: [item] }) => book([{ ...item!, amtToPay: 40 }]),
      'Completed',
    ],
    [
      'the desk deletes what it has booked',
      async ({ book, paylist, remove }) => {
        // The booking lifts the standing to Completed and the deletion takes it back. The last
        // payment in the list is the one just booked.
        await book(paylist)
        await remove(paymentsOf(ishaan()).at(-1)!.pref)
      },
      'Not received',
    ],
    ...[true, false].map((isNamed): [string, (of: Answered) => Promise<unknown>, string] => [
      `the desk books a part that was reported later, and says so: ${isNamed}`,
      async ({ book, paylist: [item] }) => {
        // The new report is of 40 out of the 80. The money booked next is for that one, so the
        // earlier report must stay at Not received whether or not the desk names the later.
        const part = [{ ...item!, amtToPay: 40 }]
        const parent = await as('parent')
        await parent.call('addPayManual', 'Half of it', part, ishaan()._id, ishaan().studentKey, '')
        // This title is used in several rounds, so those already completed are passed over to find
        // the one just made.
        const { _id } = store.first(OfficeRequests, { rdesc: 'Half of it', rst: { $ne: 'Completed' } })!
        await book(part, isNamed ? [_id] : [])
        // If the desk named no report, the family closes the new one itself. Even then it must not
        // lift the earlier one.
        if (!isNamed) await parent.update(OfficeRequests, _id, { set: { rst: 'Completed' } })
      },
      'Not received',
    ]),
    ...[false, true].map((bounces): [string, (of: Answered) => Promise<unknown>, string] => [
      `the family pays again and reports that, which is booked${bounces ? ', bounces and comes in cash' : ''}`,
      async ({ book, paylist, remove }) => {
        // The item's title is part of the text, which keeps the reports of the different rounds
        // apart.
        const rdesc = `Paid again for ${paylist[0]!.title}`
        await (await as('parent')).call('addPayManual', rdesc, paylist, ishaan()._id, ishaan().studentKey, '')
        const again = () => store.first(OfficeRequests, { rdesc })!
        await book(paylist, [again()._id])
        // After the bounce the same item is paid in cash and no report is named. That money counts
        // for the earlier report as well, so its standing ends at Completed and not at Not
        // received.
        if (bounces) {
          await remove(again().wrkOj?.pref)
          await book(paylist)
        }
        expect(standingOf(again())).toBe('Completed')
      },
      bounces ? 'Completed' : 'Not received',
    ]),
    ['the desk books another fee', async ({ book }) => book(await charged(5)), 'Not received'],
    [
      'the family closes it',
      async ({ id }) => {
        const parent = await as('parent')
        // Both steps are the family's own. Closing a report says nothing about money, so the
        // office's last answer holds.
        for (const rst of ['in Progress', 'Completed'] as const)
          await parent.update(OfficeRequests, id, { set: { rst } })
      },
      'Not received',
    ],
  ])('of a payment that was not received or was deleted, the last answer holds: %s', async (how, goOn, standing) => {
    const [parent, finance] = [await as('parent'), await as('finance')]
    const whose = { schoolId: 'GRN', studentKey: ishaan().studentKey, year: year() }
    const cash = { ...atDesk(), filter1: '', filter2: 'Cash', ftitle: '' } as const
    // The sum is taken from the first line alone, so this helper suits lists of a single item.
    const book = (filter3: Chosen, answered: string[] = []) =>
      finance.call('addStdFeePay', { ...cash, filter3, fpayIn: filter3[0]!.amtToPay }, answered)
    const remove = (pref: string | undefined) =>
      finance.call('feeRcptdel', {
        ...whose,
        data: ishaan().feePaid!.find(line => line.pref === pref)!,
        reason: 'Wrong',
      })
    // Every row runs twice, because there are two ways to Not received: the office says that
    // nothing came, or it books the payment and then deletes it.
    for (const isDeleted of [false, true]) {
      const [paylist, text] = [await charged(80), `${how} ${isDeleted}`]
      await parent.call('addPayManual', text, paylist, ishaan()._id, ishaan().studentKey, '')
      const report = () => store.first(OfficeRequests, { rdesc: text })!
      const id = report()._id
      if (isDeleted) {
        await book(paylist, [id])
        await remove(report().wrkOj?.pref)
      } else await finance.call('feesNotReceived', id, 'No cheque has come.')
      expect(standingOf(report())).toBe('Not received')

      const told = sentTo('user-parent').length
      await goOn({ id, paylist, book, remove })
      expect(standingOf(report())).toBe(standing)
      // The list is newest first, so cutting the messages known before off its end leaves the new
      // ones: of 12 with 9 known, the first 3. At least one must be known, as a cut of 0 would
      // leave nothing.
      const news = sentTo('user-parent').slice(0, -told)
      // The family has heard once that the money did not come. Whatever follows must not send that
      // message again.
      expect(news.filter(each => each.body.includes('not received'))).toEqual([])
    }
  })

  test('a part payment that is reported twice is booked once', async () => {
    const [parent, principal, [item]] = [await as('parent'), await as('principal'), await charged(900)]
    const before = owed()
    for (const text of ['Mother', 'Father'])
      await parent.call('addPayManual', text, [{ ...item!, amtToPay: 300 }], ishaan()._id, ishaan().studentKey, '')
    const book = (rdesc: string) => principal.call('addPayUpd', store.first('WrkFlw', { rdesc })!._id, '')
    await book('Mother')
    // After the first 300 there is still 600 open, enough for another 300. It is refused because
    // the item has changed since the report, which would otherwise count one payment twice.
    await expect(book('Father')).rejects.toThrow('changed since this was reported')
    expect(owed()).toBe(minus(before, 300))
  })
})

describe('the desk', () => {
  test('records cash once, and deletes it with a reason', async () => {
    const [finance, [item]] = [await as('finance'), await charged(1500)]
    const before = owed()
    const cash = { ...atDesk(), filter1: '', filter2: 'Cash', ftitle: 'Counter', fpayIn: 400 } as const
    // The call is built in one place with 400 as both the sum and the line. A test overrides
    // single fields to break one rule at a time.
    const record = (more = {}) =>
      finance.call('addStdFeePay', { ...cash, filter3: [{ ...item!, amtToPay: 400 }], ...more })
    await expect(record({ fpayIn: 500 })).rejects.toThrow('Amount does not match')
    // Three days ahead is in the future in any time zone, so the allowance for days that have
    // begun elsewhere doesn't let it through.
    await expect(record({ fpayEn: dateOf(addDays(today(), 3)) })).rejects.toThrow('future')
    await record()
    // The same line is sent again as it was before the first payment. 1,100 is still open, so it
    // is the outdated line and not the amount that is refused.
    await expect(record()).rejects.toThrow('changed meanwhile')
    const head = paymentsOf(ishaan()).at(-1)!
    expect([owed(), head.payMode, head.desc]).toEqual([minus(before, 400), 'Cash', 'Counter'])
    expect([head.by, item!.by]).toEqual(['Dinesh Agarwal', 'Dinesh Agarwal'])

    const deletion = { schoolId: 'GRN', studentKey: ishaan().studentKey, year: year() }
    // A space is no reason: the text is trimmed before it is checked, and the payment stays.
    await expect(finance.call('feeRcptdel', { ...deletion, data: head, reason: ' ' })).rejects.toThrow(
      'write something',
    )
    await finance.call('feeRcptdel', { ...deletion, data: head, reason: 'Wrong child' })
    expect(owed()).toBe(before)
    // The record of the deletion keeps the amount and the name, though the payment itself is gone
    // from the account.
    expect(store.first(FeeDeletions, { reason: 'Wrong child' })).toMatchObject({ by: 'Dinesh Agarwal', amount: 400 })
    expect(sentTo('user-parent')[0]!.body).toContain('no longer counts: Wrong child')

    const tuition = ishaan().feePay!.find(each => !each.added)!
    // Tuition comes from a template and not from the desk, so the desk can't delete it. The trip
    // that it added itself can go.
    await expect(finance.call('feeItemdel', { ...deletion, data: tuition, reason: 'x' })).rejects.toThrow('Only items')
    await finance.call('feeItemdel', { ...deletion, data: item!, reason: 'Trip is off' })
    // The first figure was taken with the trip charged and unpaid. With its payment and then the
    // item deleted, exactly 1,500 less is owed.
    expect(owed()).toBe(minus(before, 1500))
  })

  test('keeps as a credit what was paid on a fine that is deleted, for as long as the payment stands', async () => {
    // Taken before the fine is charged, so that the credit shows as 250 less than this and the end
    // of the test returns to it.
    const before = owed()
    const [finance, [fine]] = [await as('finance'), await charged(250)]
    const cash = { ...atDesk(), filter1: '', filter2: 'Cash', ftitle: '', fpayIn: 250 } as const
    await finance.call('addStdFeePay', { ...cash, filter3: [{ ...fine!, amtToPay: 250 }] })
    const deletion = { schoolId: 'GRN', studentKey: ishaan().studentKey, year: year(), reason: 'Not late at all' }
    await finance.call('feeItemdel', { ...deletion, data: fine! })
    // Working the fees out anew must not drop the line of 0 that carries the credit, which is why
    // it runs between the deletion and the check.
    await finance.call('createFeeList', 'GRN', '')
    expect(owed()).toBe(minus(before, 250))
    // What is charged equals what was paid plus what is owed, even while a credit makes part of it
    // negative.
    expect(ishaan().payNet).toBe(plus(ishaan().paidNet!, owed()))
    await finance.call('feeRcptdel', { ...deletion, data: paymentsOf(ishaan()).at(-1)! })
    // With the payment gone, nothing holds the deleted fine any longer: its line disappears and
    // the debt is as it was at the start.
    expect([owed(), ishaan().feePay!.some(item => item.paycd === fine!.paycd)]).toEqual([before, false])
  })

  test('adds items of a template once, with its days to pay from now on; working all fees out anew changes no figure', async () => {
    const finance = await as('finance')
    const fee = { ...atDesk(), fstudent: accountOf('Zoya Sheikh').studentKey, ftitle: '', fpayIn: 0, filter3: ['Q2'] }
    // A template that the student doesn't have yet is needed, as an item already in the account
    // would be refused at the first attempt.
    const other = accountOf('Zoya Sheikh').feePay!.some(item => item.paycd === 'JUNIOR-Q2') ? 'SENIOR' : 'JUNIOR'
    const add = () => finance.call('addStdFee', { ...fee, filter1: `GRN-${other}`, filter2: 'Defined' })
    await add()
    await expect(add()).rejects.toThrow('already')
    const { validSt, validEn } = store.need(FeeTemplates, `GRN-${other}`).feeObj[1]!
    // The template's days have passed. This makes sure that the next check sees days moved to
    // today and not days that happened to fit.
    expect(dayOf(validEn) < today()).toBe(true)
    const added = accountOf('Zoya Sheikh').feePay!.find(item => item.paycd === `${other}-Q2`)!
    // The item keeps the length of its span but begins today: one that spans 30 days in the
    // template ends 30 days from now.
    expect([added.validSt, added.validEn].map(dayOf)).toEqual([
      today(),
      addDays(today(), daysBetween(validSt, validEn)),
    ])
    // The sheet of other fees corrects its amount, and leaves its days.
    const { alist } = await finance.call('returnData', { schl: 'GRN', dtype: '11' })
    const was = alist.filter(row => row.includes('Zoya Sheikh') && row.includes(added.payIn))
    const corrected = was.map(([, ...cells]) => ['I', ...cells.map(cell => (cell === added.payIn ? 999 : cell))])
    expect(await finance.call('load', { schl: 'GRN', dtype: '11', data: corrected, was })).toMatchObject({ loaded: 1 })
    const { paySt, payEn } = added
    expect(accountOf('Zoya Sheikh').feePay).toContainEqual(
      expect.objectContaining({ payIn: 999, paySt, payEn, validSt: added.validSt, validEn: added.validEn }),
    )
    // All accounts are compared, not just the one changed above, and the payments along with the
    // sums.
    const figures = () => store.find(StudentFees).map(each => [each._id, each.payNet, each.feePaid, sumsOf(each)])
    const before = figures()
    await finance.call('createFeeList', 'GRN', '')
    expect(figures()).toEqual(before)
  })
})

test('all reports agree with the accounts', async () => {
  const finance = await as('finance')
  const asked = { school: 'GRN', year: year() }
  // Takes from the table's foot just the cells made of digits, commas and points. Labels fall out,
  // and the rest can be compared with a plain list of amounts.
  const foot = (report: string) =>
    [...report.match(/<tfoot>.*?<\/tfoot>/)![0].matchAll(/>([\d,.]+)</g)].map(cell => cell[1])
  const accounts = store.find(StudentFees, { schoolID: 'GRN', year: year() })
  const [net, paid] = [total(accounts, each => each.payNet), total(accounts, each => each.paidNet)]
  // The order is that of the columns: charged, paid, the difference still open, and what is due by
  // now.
  const sums = [net, paid, minus(net, paid), total(accounts, each => sumsOf(each).due)].map(formatAmount)
  expect(foot(await finance.call('feesumm', asked))).toEqual(sums)
  const classwise = await finance.call('feesummcls', { ...asked, cls: 'ALL' })
  expect(foot(classwise)).toEqual([`${accounts.length}`, ...sums])
  const payments = await finance.call('feesummDate', {
    schoolId: 'GRN',
    startDate: '',
    endDate: '',
    k1: true,
    k2: false,
  })
  // Empty dates set no limits, so the sum is compared with the payments in all accounts of the
  // store and not only in those of this year.
  expect(foot(payments)).toEqual([formatAmount(total(store.find(StudentFees), each => each.paidNet))])

  const [teacher, cls] = [await as('teacher'), `GRN-${year()}-5-A`]
  const ofClass = await finance.call('feesummcls', { ...asked, cls })
  const row = classwise.match(/<td>5-A<.*?<\/tr>/)![0]
  // The line of one class in the whole list must agree with the foot of that class's own report.
  // Its first number has no counterpart there and is left off.
  expect(foot(ofClass)).toEqual([...row.matchAll(/>([\d,.]+)</g)].map(cell => cell[1]).slice(1))
  // The teacher gets the very same page as the office, but only while the school's setting allows
  // it, as the last two lines show.
  expect(await teacher.call('feesummclsnew', { school: 'GRN', cls })).toBe(ofClass)
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklAllowTeacherCreateId: false } }))
  await expect(teacher.call('feesummclsnew', { school: 'GRN', cls })).rejects.toThrow('not authorised')
})

test('a payment stands in the list of the day on which it was entered, and is summed up by its mode', async () => {
  const [finance, yesterday] = [await as('finance'), addDays(today(), -1)]
  const listOf = async (day: string) => {
    const list = await finance.call('feesummDate', {
      schoolId: 'GRN',
      startDate: day,
      endDate: day,
      k1: true,
      k2: false,
    })
    // The part about deletions is cut off, since entries from other tests could differ there.
    return list.split('Audit of deletions')[0]!
  }
  // Yesterday's list is kept as it reads before the late entries, to be compared word for word
  // afterwards.
  const printed = await listOf(yesterday)
  for (const [filter2, amount] of [
    ['Cash', 41],
    ['Bank', 42.5],
    ['Bank', 1],
  ] as const) {
    // The money is dated yesterday but entered today. It has to appear in today's list, so that a
    // list already printed stays true.
    const late = { ...atDesk(), fpayEn: dateOf(yesterday), filter1: '', filter2, filter3: await charged(amount) }
    await finance.call('addStdFeePay', { ...late, ftitle: `Envelope ${amount}`, fpayIn: amount })
  }
  expect(await listOf(yesterday)).toBe(printed)
  // The expected sum goes by the moment of entry, not by the day paid, and includes whatever other
  // tests booked today. Here 42.5 and 1 are added to it.
  const paid = paymentsOf(ishaan()).filter(line => line.at && dayAt(line.at) === today())
  const bank = formatAmount(
    total(
      paid.filter(line => line.payMode === 'Bank'),
      line => line.payIn,
    ),
  )
  const list = await listOf(today())
  expect(list).toContain('Envelope 41')
  expect(list.match(/<tfoot>.*<\/tfoot>/)![0]).toContain(`Bank: ${bank}`)
})

test('a discount is listed with whoever has given it', async () => {
  const finance = await as('finance')
  const given = { ...atDesk(), fstudent: accountOf('Zoya Sheikh').studentKey, filter1: '', filter3: [], fpayIn: -20 }
  await finance.call('addStdFee', { ...given, filter2: 'Adhoc', ftitle: 'Favour' })
  const period = { schoolId: 'GRN', startDate: today(), endDate: today() }
  // What follows the title is taken, where the name of the giver should come next. If the discount
  // isn't listed, the split yields one piece and the result is undefined.
  const said = async (k1: boolean) => (await finance.call('feesummDate', { ...period, k1, k2: !k1 })).split('Favour')[1]
  expect(await said(true)).toMatch(/^\W*(<[^>]*>)*Dinesh Agarwal/)
  expect(await said(false)).toBeUndefined()
})

test('reminders go only in an actual run, and only to those who are behind', async () => {
  const finance = await as('finance')
  const late = {
    ...atDesk(),
    fpayEn: dateOf(addDays(today(), -1)),
    ftitle: 'Late',
    fpayIn: 5000.25,
    filter1: '',
    filter3: [],
  }
  await finance.call('addStdFee', { ...late, filter2: 'Adhoc' })
  const optClass = [store.need(Students, late.fstudent).currClasses![0]!.classId!]
  // The outbox is read afresh at each call, so the count before and after a run shows what that
  // run has sent.
  const letters = () =>
    readdirSync(`${data}/outbox`)
      .map(name => readFileSync(`${data}/outbox/${name}`, 'utf8'))
      .filter(letter => letter.includes('is overdue'))
  const options = { optTypenotify: 'opt2', sendToAll: 'opt2', schoolID: 'GRN' } as const
  await expect(finance.call('feeNotifyRepRun', { ...options, runType: 'run2' })).rejects.toThrow('at least one class')
  // The trial run returns the list of families and must leave the outbox empty. Its list is kept
  // and compared below with the letters that really go out.
  const dummy = await finance.call('feeNotifyRepRun', { ...options, optClass, runType: 'run1' })
  expect(letters()).toEqual([])
  await finance.call('feeNotifyRepRun', { ...options, optClass, runType: 'run2' })
  expect(letters().find(letter => letter.includes('To: user-parent\n'))).toContain('Late: 5,000.25')
  for (const letter of letters()) expect(dummy).toContain(letter.match(/For (.*):/)![1])
  const sent = letters().length
  // Someone else starts the same run on the same day. No family gets a second letter, and the
  // answer says how many were passed over.
  const again = await (await as('principal')).call('feeNotifyRepRun', { ...options, optClass, runType: 'run2' })
  expect(letters()).toHaveLength(sent)
  expect(again).toMatch(/\d+ families have had this note today already/)

  const asked = () => store.find(Notices, { userId: 'user-parent', 'about.cache': StudentFees.cache }).length
  const pay = (paylist: FeeItem[]) =>
    finance.call('addStdFeePay', {
      ...atDesk(),
      filter1: '',
      filter2: 'Cash',
      ftitle: 'Counter',
      fpayIn: total(paylist, item => item.amtToPay),
      filter3: paylist,
    })
  // These are all items whose last day has passed, each to be paid in full. The first is paid
  // alone to see the note change while others remain.
  const [first, ...rest] = ishaan()
    .feePay!.filter(item => isOpen(item) && dayOf(item.validEn) < today())
    .map(item => ({ ...item, amtToPay: item.outstandingToPay! }))
  const demanded = () =>
    store.first(Notices, { userId: 'user-parent', 'about.cache': StudentFees.cache })!.data.post!.msg
  expect(demanded()).toContain(`${first!.title}: `)
  await pay([first!])
  // The note isn't doubled or left as it was: one remains, and it names only what is still
  // overdue.
  expect(asked()).toBe(1)
  expect(demanded()).not.toContain(`${first!.title}: `)
  expect(demanded()).toContain(`${rest[0]!.title}: `)
  await pay(rest)
  // Once nothing is overdue the note itself is gone. The next line adds a new debt so that the
  // coming runs have something to ask for.
  expect(asked()).toBe(0)
  await finance.call('addStdFee', { ...late, filter2: 'Adhoc', ftitle: 'Later' })

  const opens = () => store.find(Notices, { userId: 'user-parent' }, { sort: { timestamp: -1 } })[0]!.data.post?.opens
  expect(opens()).toEqual({ page: 'fees', student: late.fstudent })
  // With the fees page turned off for the school, the note still goes out but must not lead to a
  // page that can't be opened.
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklFee: false } }))
  await finance.call('feeNotifyRepRun', { ...options, optClass, runType: 'run2' })
  expect(opens()).toBeUndefined()
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklFee: true } }))

  // Who says to have paid it isn't asked for it while nobody has looked.
  const later = ishaan().feePay!.find(item => item.title === 'Later')!
  const parent = await as('parent')
  const report = async (amtToPay: number) => {
    await parent.call('addPayManual', 'By bank', [{ ...later, amtToPay }], ishaan()._id, late.fstudent, '')
    return finance.call('feeNotifyRepRun', { ...options, optClass, runType: 'run1' })
  }
  // The family has reported 1,000 of the 5,000.25, so the note asks for the remaining 4,000.25
  // although nothing is booked.
  expect(await report(1000)).toMatch(/Ishaan.*4,000\.25/)
  // Both reports together come to 5,000.25, the whole debt. Nothing is left to ask for, and the
  // student drops out of the list.
  const anew = await report(4000.25)
  expect(anew).toContain('Left out is what 2 families have reported as paid')
  expect(anew).not.toContain('Ishaan')
})

test.each([
  ['parent', true],
  ['finance', true],
  ['parent2', false],
  ['teacher', false],
  ['tailor', false],
])('whether %s reaches Ishaan’s account: %s', async (name, reaches) => {
  const person = await as(name)
  // Three ways to the account are tried for each person: the subscription, the records delivered
  // by it, and placing an order. All have to give the same answer.
  expect(person.subscribe('feedetails', ishaan().studentKey)).toBe(reaches)
  expect(person.holds(StudentFees).length > 0).toBe(reaches)
  if (!reaches) await expect(order(person, await charged(5))).rejects.toThrow('not authorised')
})

test('a family learns the gateway and the pay types, and none of their secrets', async () => {
  const parent = await as('parent')
  parent.subscribe('sklweb', 'GRN')
  expect(parent.holds('School')).toMatchObject([{ pcloudsecret: 'Razorpay', pcloudadd: 'TUITION,TRANSPORT' }])
  // The key is searched for in all that was delivered to the parent and in the answer to an order,
  // since either could carry it along.
  expect(JSON.stringify([parent.deliveries, await order(parent, await charged(5))])).not.toContain('sample-gateway-key')
  // Nobody pays by a gateway whose key has been taken away.
  const principal = await as('principal')
  // Without its key the gateway can't be used, so families no longer see it and orders are
  // refused. The key is put back for later tests.
  await principal.update('School', 'GRN', { unset: ['pcloudkey'] })
  expect(parent.holds('School')[0]).not.toHaveProperty('pcloudsecret', 'Razorpay')
  await expect(order(parent, await charged(5))).rejects.toThrow('does not take payments')
  await principal.update('School', 'GRN', { set: { pcloudkey: 'sample-gateway-key' } })
})

test('sheets of templates and of other fees can be loaded again', async () => {
  const principal = await as('principal')
  const days = ['2026-06-01', '2026-08-31', '2026-06-01', '2026-06-30', '2026']
  // The amount is written with a comma as a sheet may show it, and is read as 1000.5. Two such
  // parts make the 2001 expected below.
  const instalments = ['A', 'B'].map(id => ['I', 'ART', 'Art club', '', `Part ${id}`, id, '1,000.5', ...days])
  // The second amount has its comma in the wrong place for a number. That row is refused, while
  // the first is still loaded.
  const fines = ['250', '2,5'].map(amount => [
    'I',
    year(),
    ishaan().studentID,
    '',
    'Lab',
    'Breakage',
    '2030-01-01',
    amount,
  ])
  const before = owed()
  // The second round loads the same sheets again. The template must stay at two parts and the fine
  // must be charged once, so 250 more is owed and not 500.
  for (const _ of ['first', 'again']) {
    expect(await principal.call('load', { schl: 'GRN', dtype: '5', data: instalments })).toMatchObject({ loaded: 2 })
    expect(await principal.call('load', { schl: 'GRN', dtype: '11', data: fines })).toMatchObject({
      refused: [{ row: 2 }],
    })
    await principal.call('recreateFee', ishaan().studentKey, '', year())
  }
  expect(store.get(FeeTemplates, 'GRN-ART')).toMatchObject({ payNet: 2001, feeObj: [{}, {}] })
  expect(minus(owed(), before)).toBe(250)
})

test('fines of one name and day come back from the sheet as they were, and another is one more', async () => {
  const finance = await as('finance')
  const fine = { ...atDesk(), filter1: '', filter2: 'Adhoc', filter3: [], ftitle: 'Lost book' } as const
  // Two fines share title and day and differ only in amount, so the sheet has to be matched by the
  // amount too.
  for (const fpayIn of [50, 100]) await finance.call('addStdFee', { ...fine, filter3: [], fpayIn })
  const before = owed()
  const load = (...amounts: string[]) => {
    const data = amounts.map(amount => ['I', year(), ishaan().studentID, '', '', 'Lost book', today(), amount])
    return finance.call('load', { schl: 'GRN', dtype: '11', data })
  }
  expect(await load('50', '100')).toMatchObject({ loaded: 2 })
  expect(owed()).toBe(before)
  // 50 and 100 are found again and change nothing; 70 matches neither and becomes a third fine.
  expect(await load('50', '100', '70')).toMatchObject({ loaded: 3 })
  expect(owed()).toBe(before + 70)
  // A sheet with one row removes nothing. 80 is added to the 70 from before, which makes 150 more
  // than at the start.
  expect(await load('80')).toMatchObject({ loaded: 1 })
  expect(owed()).toBe(before + 150)

  const data = ishaan().feePay!.find(item => item.title === 'Lost book' && item.payIn === 50)!
  const { studentKey } = ishaan()
  await finance.call('feeItemdel', { schoolId: 'GRN', studentKey, year: year(), data, reason: 'Book was found' })
  // The deleted fine of 50 is still in the sheet and is charged anew, while 100 is found. The
  // answer names what was added, and the debt is back at 150 above the start.
  expect(await load('50', '100')).toMatchObject({ loaded: 2, added: [expect.stringContaining('Lost book')] })
  expect(owed()).toBe(before + 150)
})

test('working all fees out anew lets a student who has left off what begins afterwards', async () => {
  const zoya = () => accountOf('Zoya Sheikh')
  // Finds the latest day on which an item not added by the desk begins, by sorting the days as
  // text. Leaving on that day must make the total fall.
  const lastBegins = zoya()
    .feePay!.filter(item => !item.added)
    .map(item => dayOf(item.paySt))
    .sort()
    .at(-1)!
  const before = zoya().payNet!
  // The status and the membership are changed in one step, so the recalculation sees a student who
  // has left in both places.
  await store.change(() => {
    const student = store.update(Students, zoya().studentKey, { set: { status: false } })
    changeMembership(store, rolls => rolls.leaveAll(student, lastBegins))
  })
  await (await as('finance')).call('createFeeList', 'GRN', '')
  expect(zoya().payNet).toBeLessThan(before)
})

test('a passenger who leaves the bus and comes back still owes the first stay', async () => {
  const [transport, finance, principal] = [await as('transport'), await as('finance'), await as('principal')]
  const cls = `GRN-${year()}-Route2`
  // Months count from 1, the month in which the sample year begins, so the dates fit whatever year
  // the test runs in.
  const inMonth = (count: number) => addMonths(sampleYear().yearStart, count - 1)
  const ride = async (doj: string, dol = '') => {
    const data = [['U', ishaan().studentID, '', doj, dol, 'R21']]
    expect(await transport.call('loadBus', { schl: 'GRN', dtype: '191', cls, data })).toMatchObject({ loaded: 1 })
  }
  // The fees are worked out anew and the open amount for this route is divided by the monthly
  // charge of the stop, so the result reads as months.
  const monthsOwed = async () => {
    await finance.call('recreateFee', ishaan().studentKey, '', year())
    const rate = Number(store.need(Classes, cls).busStop![0]!.chrg)
    return total(ishaan().feePay!, item => (item.classId === cls ? item.outstandingToPay : 0)) / rate
  }
  // The first stay runs from the start of month 1 to the start of month 3 and costs two months.
  // The second, from 4 to 5, costs one, which makes three; loading it twice adds nothing.
  await ride(inMonth(1), inMonth(3))
  for (const _ of ['first', 'again']) await ride(inMonth(4), inMonth(5))
  expect(await monthsOwed()).toBe(3)

  // The stop is given another code between two stays. The earlier stays were entered under the old
  // one and must still be charged.
  await transport.update(BusStops, 'GRN-map-R21', { set: { code: 'R21-NEW' } })
  const studentList = store
    .need(Classes, cls)
    .studentList!.map(each =>
      each._id === ishaan().studentKey
        ? { ...each, doj: dateOf(inMonth(6)), dol: dateOf(addDays(inMonth(6), 20)) }
        : each,
    )
  // The third stay is written straight into the class and covers 20 days of month 6. It counts as
  // one more month, so four are owed.
  await principal.update(Classes, cls, { set: { studentList } })
  expect(await monthsOwed()).toBe(4)

  await transport.update(BusStops, 'GRN-map-R21', { set: { code: 'R21' } })
  // An entry that begins in month 1 again stands for the whole riding so far, and just that one
  // month is owed.
  await ride(inMonth(1), inMonth(2))
  expect(await monthsOwed()).toBe(1)
})

test('a class that is hidden from families is in their fees only once it has begun, and can then be paid', async () => {
  const { _id, studentKey, payNet, feePay = [] } = accountOf('Zoya Sheikh')
  const classId = feePay.find(item => item.classId !== 'others')!.classId
  const [parent, finance] = [await as('parent2'), await as('finance')]
  const seenBy = (person: Person) => {
    person.subscribe('feedetails', studentKey)
    return person.holds(StudentFees).find(each => each._id === _id)
  }
  // The same items are moved a year ahead for one class, which makes it a class that hasn't begun.
  // Everything else in the account stays the same.
  const next = feePay.map(item =>
    item.classId === classId ? { ...item, paySt: dateOf(addMonths(item.paySt, 12)) } : item,
  )
  const others = feePay.filter(item => item.classId !== classId)
  await store.change(() => {
    store.update(Classes, classId, { set: { hideClass: true } })
    store.update(Schools, 'GRN', { set: { optSklFeePartial: false } })
  })
  // The class is hidden already, but its items have begun, so the family still sees the full
  // account.
  expect(seenBy(parent)).toMatchObject({ payNet, feePay })

  await store.change(() => store.update(StudentFees, _id, { set: { feePay: next } }))
  const seen = seenBy(parent)
  // Now the items of the hidden class are left out and the total goes down with them. The defaults
  // cover a student who has no other items, for whom no account may be delivered.
  expect([seen?.feePay ?? [], seen?.payNet ?? 0]).toEqual([others, total(others, item => item.payIn)])
  expect(seenBy(finance)).toMatchObject({ payNet, feePay: next })
  // Only full amounts in their order are taken at this point. The first item that the family can
  // see must be payable, though hidden ones may stand before it.
  const first = others.find(isOpen)!
  const amount = first.outstandingToPay!
  await parent.call('addPayRec', 'Online', [{ ...first, amtToPay: amount }], _id, studentKey, '', paiseOf(amount))
  // Account, class and school are put back together, since later tests use all three.
  await store.change(() => {
    store.update(StudentFees, _id, { set: { feePay } })
    store.update(Classes, classId, { set: { hideClass: false } })
    store.update(Schools, 'GRN', { set: { optSklFeePartial: true } })
  })
})

test.each([
  ['can be reached in no other way', {}, 'No contact'],
  ['can be texted', { mobileNo: '9848022999' }, 'SMS'],
])(
  'a note about fees waits in the application for parents who haven’t come lately and %s',
  async (ftitle, way, reached) => {
    const [finance, { studentKey }] = [await as('finance'), ishaan()]
    // Signing in counts as coming to the application, so it happens first; the next step then sets
    // the last visit to 30 days ago.
    await as('parent')
    await store.change(() => {
      store.update(Accounts, 'user-parent', { set: { 'services.history.days': [addDays(today(), -30)] } })
      // The only contact left is an aunt, with or without a mobile number. This decides between
      // the two rows of the table.
      store.update(Students, studentKey, { set: { contact: [{ _id: 'aunt', name: 'Aunt', ...way }] } })
    })
    const overdue = {
      ...atDesk(),
      filter1: '',
      filter2: 'Adhoc' as const,
      filter3: [],
      fpayEn: dateOf(addDays(today(), -1)),
    }
    await finance.call('addStdFee', { ...overdue, ftitle, fpayIn: 77 })
    const optClass = [store.need(Students, studentKey).currClasses![0]!.classId!]
    const options = { optTypenotify: 'opt2', sendToAll: 'opt2', schoolID: 'GRN', runType: 'run2' } as const
    const sent = await finance.call('feeNotifyRepRun', { ...options, optClass })
    // In both cases the note waits in the application for the parent, whether or not a text goes
    // out as well.
    expect(sentTo('user-parent')[0]?.body).toContain(`${ftitle}: 77`)
    // The pattern doesn't cross the end of a table row, so the way of reaching the family is read
    // from this student's row and not from the next.
    expect(sent).toMatch(new RegExp(`Ishaan((?!</tr>).)*>${reached}<`))
    expect(sentTo('9848022999')).toHaveLength(reached === 'SMS' ? 1 : 0)
  },
)
