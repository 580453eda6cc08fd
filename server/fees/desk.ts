/*
 * Lets the fee office charge, collect and delete on one student's account of one year. A call
 * first loads that account through accountAtDesk and checks the input against it. It then has the
 * ledger helpers build a changed account and puts that in StudentFees as its last write to the
 * account, so a refusal thrown earlier leaves the account unwritten. Deletions also leave an audit
 * record, and parents are told when a payment is booked or stops counting.
 */
import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import { type AnyDay, dateOf, dayOf, isDay, momentOn, today, todayAnywhere } from '../../contract/days.ts'
import { amountOf, isAdded, others, paidOn, sameItem } from '../../contract/fees/account.ts'
import { FeeDeletions, FeeTemplates, PayOrders, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeDeletion } from '../../contract/fees/payments.ts'
import { type FeeItem, itemsIn, type PaidLine, type StudentFee } from '../../contract/fees/records.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { formatAmount } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { withAnswer } from '../accounts/requests.ts'
import { tellFamily } from '../core/outgoing/finding.ts'
import { familyOf, type StudentNotice } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only, wrong } from '../core/rights/access.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'
import { payable } from './accounts.ts'
import {
  accountOf,
  balanced,
  chosenFrom,
  enteredBy,
  type Item,
  isAmount,
  newReference,
  withItems,
  withPayment,
} from './ledger.ts'
import { recalculate, runningYears, unopened } from './recalculation.ts'
import { answerReport } from './reported.ts'

const office = only(feeOffice)

export function accountAtDesk(store: Records, studentKey: string, year: string) {
  const student = store.get(Students, studentKey)
  if (!student) throw wrong('There is no such student.')
  // The year arrives as text from the caller and must be exactly four digits: 2026 passes, while
  // an empty choice or 26 is refused before any account is looked up.
  if (!/^\d{4}$/.test(year)) throw wrong('Please select Year first')
  return accountOf(store, student, year)
}

export const methods: Handlers = {
  createFeeList: office(({ store, school }) => {
    const { _id: schoolID, currYear } = school()
    const [years, templates] = [runningYears(store, schoolID), store.find(FeeTemplates, { schoolID })]
    // One template with items for one running year is enough to go on. Only if no template has any
    // for any of these years is the work refused, before recalculation starts.
    if (!years.some(year => templates.some(template => itemsIn(template, year).length)))
      throw wrong(`No fee template says yet what ${currYear} costs, and for which months. Buses need one too.`)
    recalculate(store, schoolID)
  }),
  feesUnopened: only([...feeOffice, ...transportOffice])(({ store, school }) =>
    unopened(store, school()._id, school().currYear),
  ),

  recreateFee: office(({ store }, studentKey, _user, year) => {
    const { schoolID } = accountAtDesk(store, studentKey, year)
    recalculate(store, schoolID, store.need(Students, studentKey), year)
    // The account is read a second time because the first reading predates the recalculation and
    // would not show the items it has written.
    if (!accountAtDesk(store, studentKey, year).feePay)
      throw wrong(`No class of this student has a fee template for ${year}.`)
  }),

  addStdFee: office((context, { fstudent, fyear, filter1, filter2, filter3, ftitle, fpayEn, fpayIn }) => {
    const { store } = context
    const account = accountAtDesk(store, fstudent, fyear)
    const items =
      filter2 === 'Defined' ? defined(store, account, filter1, filter3) : [adhoc(account, ftitle, fpayEn, fpayIn)]
    // An item that is charged again takes the place of its earlier line, so the list holds it
    // once. This is how a line left at 0 gets its amount back.
    const rest = account.feePay?.filter(each => !items.some(item => sameItem(item, each))) ?? []
    const signed = items.map(item => ({ ...item, ...enteredBy(context) }))
    store.put(StudentFees, withItems(account, [...rest, ...signed]))
  }),

  addStdFeePay: office((context, { fstudent, fyear, filter2, filter3, ftitle, fpayEn, fpayIn }, answered = []) => {
    const account = accountAtDesk(context.store, fstudent, fyear)
    const paylist = chosenFrom(account, filter3)
    // The typed total must equal the chosen lines: lines of 30 and 40 need 70, otherwise nothing
    // is booked.
    if (amountOf(paylist) !== fpayIn) throw wrong('Amount does not match')
    const day = dayOf(fpayEn)
    if (!isDay(day)) throw wrong('Date is incorrect')
    if (day > todayAnywhere().latest) throw wrong('Date is in future')
    // A payment dated today keeps the present time, an older one gets noon of its day. If today is
    // the 10th, the 10th and an 11th that has begun elsewhere store now, and the 9th stores 12:00.
    const paidDt = day >= today() ? new Date() : momentOn(day, '12:00')
    // One reference ties together the payment, the message to the parents and the answer to each
    // report, so it is drawn before any of them.
    const pref = newReference()
    const reports = answered.map(id => context.store.need(OfficeRequests, id))
    // By the family’s words it is found in the bank’s statement.
    const desc = ftitle.trim() || reports.map(report => report.rdesc).join(', ')
    const payment = { pref, payMode: filter2, desc, paidDt, ...enteredBy(context) }
    const text = (child: string) => `Fee of ${formatAmount(fpayIn)} received for ${child}. Reference: ${pref}`
    tellParents(context.store, account, text)
    for (const report of reports) {
      // A report names the account it was made for. One of another account stops the call here,
      // before the payment is put on this account.
      if (report.wrkOj?.studentFeeKey !== account._id) throw wrong('This report is of another account.')
      answerReport(context, report, pref)
    }
    context.store.put(StudentFees, withPayment(account, paylist, payment))
  }),

  feeItemdel: office((context, { studentKey, year, data, reason }) => {
    const account = accountAtDesk(context.store, studentKey, year)
    const item = account.feePay?.find(each => sameItem(each, data))
    if (!item) throw wrong('This fee item no longer exists.')
    if (!isAdded(item)) throw wrong('Only items that the office has added can be deleted.')
    // What has been paid decides how the item goes. An unpaid one is taken out; a fine of 250 with
    // 250 paid stays as a line of 0, so that the 250 turns into a credit.
    const isPaid = paidOn(item, account.feePaid ?? []) > 0
    if (isPaid && !item.payIn)
      throw wrong(`What was paid for ${item.title} is a credit now. It goes with the payment, if you delete that.`)
    // The audit comes before the amount is set to 0, so it records the original charge. It also
    // refuses a blank reason while the account is still untouched.
    auditItem(context, account, item, reason)
    const left = isPaid
      ? account.feePay!.map(each => (each === item ? { ...each, payIn: 0 } : each))
      : account.feePay!.filter(each => each !== item)
    context.store.put(StudentFees, withItems(account, left))
  }),

  feeRcptdel: office((context, { studentKey, year, data, reason }) => {
    deletePayment(context, accountAtDesk(context.store, studentKey, year), data.pref, reason)
  }),
}

function defined(store: Records, { year, feePay = [] }: StudentFee, templateId: string, ids: string[]): Item[] {
  const template = store.get(FeeTemplates, templateId)
  if (!template) throw wrong('Please select a fee template.')
  const items = itemsIn(template, year).filter(item => ids.includes(item.uniqueId))
  // The ids are counted without repeats: Q2 sent twice needs one match, but Q2 with an unknown id
  // finds one of two and is refused as a whole.
  if (!items.length || items.length < new Set(ids).size) throw wrong('Please select items of this fee template.')
  // One that was paid and then deleted comes back.
  const twice = items.find(item => feePay.some(each => each.payIn && each.paycd === item.paycd))
  if (twice) throw wrong(`${twice.title} is among the fees of this student already.`)
  // The days to pay are worked out from today, not taken from the template, whose own days may
  // have passed.
  return items.map(({ year: _, ...item }) => ({ ...item, ...payable(item, [today()]), classId: others, added: true }))
}

/** A fine, or with a negative amount a discount. It can be paid from the day on which it is added. */
export function adhoc(account: StudentFee, title: string, payBy: AnyDay, payIn: number, on = today()): Item {
  if (!title.trim()) throw wrong('Description is missing')
  // Zero and a missing amount are both falsy and end here; a negative amount goes on to isAmount
  // as a discount.
  if (!payIn || !isAmount(payIn)) throw wrong('Amount is not an amount')
  if (!isDay(dayOf(payBy))) throw wrong('Date is incorrect')
  // Payments of a deleted item keep its number: no other item may come by them.
  const taken = [...(account.feePay ?? []), ...(account.feePaid ?? [])].map(each =>
    /^ADHOC-(\d+)$/.exec(each.paycd ?? ''),
  )
  // The next number is one above the highest in use among items and payments. ADHOC-1 and ADHOC-3
  // give 4, other codes count as 0, and the first item gets 1.
  const uniqueId = String(1 + Math.max(0, ...taken.map(found => Number(found?.[1] ?? 0))))
  // The start is the earlier of the two days, so the span cannot end before it begins. Added on
  // the 10th and due on the 20th, it runs from 10 to 20; due on the 5th, it is the 5th alone.
  const [from, to] = [dateOf(dayOf(payBy) < on ? payBy : on), dateOf(payBy)]
  const days = { paySt: from, payEn: to, validSt: from, validEn: to }
  return { ...days, classId: others, title: title.trim(), uniqueId, paycd: `ADHOC-${uniqueId}`, payIn, added: true }
}

export function deletePayment(acting: Acting, account: StudentFee, pref: string | undefined, reason: string) {
  const { feePay = [], feePaid = [] } = account
  // Without the check for an empty reference, a missing one would match the first line that has
  // none either.
  const head = feePaid.find(line => pref && line.pref === pref)
  if (!head) throw wrong('This payment no longer exists.')
  // A payment is one head line with the reference as pref, plus the lines that point to it by
  // cref. They are audited and removed together.
  const lines = feePaid.filter(line => line === head || line.cref === pref)
  audit(acting, account, { reason, what: `Payment ${pref} (${head.payMode})`, amount: head.payIn, lines })
  // Whether an item stays depends on both halves. A line of 0 goes if this payment was all that
  // was paid on it, and stays if another 100 remains here.
  const left = feePaid.filter(line => !lines.includes(line))
  // An item that is no longer charged stayed only for what had been paid on it.
  const items = feePay.filter(item => item.payIn || !paidOn(item, lines) || paidOn(item, left))
  acting.store.put(StudentFees, balanced(account, items, left))
  tellPayers(acting.store, account, head, reason)
}

/** The parents owe it again, and have a receipt or were told that it counts. To what was reported, that is the answer now. */
function tellPayers(store: Records, account: StudentFee, { pref = '', payIn }: PaidLine, reason: string) {
  const { schoolID } = account
  // Those that were booked earlier have the payment's reference themselves.
  const answered = { $or: [{ 'wrkOj.pref': pref }, { ref: pref }, { _id: pref }] }
  const reports = store.find(OfficeRequests, { schoolID, wrkType: 'Fee', ...answered })
  const news = `no longer counts: ${reason.trim()}`
  for (const report of reports)
    store.update(OfficeRequests, report._id, {
      set: { rcom: withAnswer(report, `The payment ${news}`), 'wrkOj.notReceived': reason.trim() },
    })
  // For an online payment the reference is the key of its order, which knows the payer. Otherwise
  // it is whoever made the first report found, and for plain cash there may be nobody.
  const payer = store.get(PayOrders, pref)?.userId ?? reports[0]?.creationId
  tellParents(store, account, child => `The payment of ${formatAmount(payIn)} for ${child} (${pref}) ${news}`, payer)
}

function tellParents(store: Records, account: StudentFee, text: StudentNotice['text'], payer?: string) {
  // The message needs the student's key as _id, whereas the account's own _id is that of the
  // account.
  const student = { ...account, _id: account.studentKey }
  const told = [payer, ...familyOf(store, student._id, 'parent')]
  tellFamily(store, 'fees', { student, text, opens: { page: 'fees' } }, id => told.includes(id))
}

/** The reports of its days go by it, whether it is deleted or corrected. */
export const auditItem = (acting: Acting, account: StudentFee, item: FeeItem, reason: string) =>
  audit(acting, account, { reason, what: `Fee item ${item.title}`, amount: item.payIn, lines: [item] })

function audit(
  acting: Acting,
  account: StudentFee,
  deleted: Pick<FeeDeletion, 'reason' | 'what' | 'amount' | 'lines'>,
) {
  // Both kinds of deletion pass here before they change the account, so neither can be done with a
  // reason of spaces only.
  if (!deleted.reason.trim()) throw wrong('You need to write something!')
  const { schoolID: schoolId, studentID, studentName, year } = account
  const { user, name: by } = writerOf(acting)
  const whose = { schoolId, studentID, studentName, year }
  acting.store.put(FeeDeletions, { ...deleted, ...whose, at: new Date(), userId: user._id, by })
}
