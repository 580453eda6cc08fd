/*
 * Takes in the fee payments that families start themselves, through a gateway or as a report to
 * the school's desk. Both ways first check the choice against the account and the school's rules.
 * An online order is stored before anything is paid, and its _id goes along as the reference; when
 * the browser names a payment, settle asks the gateway and books it or gives it back. A reported
 * payment becomes an office request, and the account changes only once an admin accepts it, after
 * the choice has been checked again.
 */
import { OfficeRequests } from '../../../contract/accounts/kinds.ts'
import { today } from '../../../contract/days.ts'
import { amountOf, choiceProblem } from '../../../contract/fees/account.ts'
import { PayOrders, StudentFees } from '../../../contract/fees/kinds.ts'
import type { Gateway, HandOff, PayOrder } from '../../../contract/fees/payments.ts'
import type { MethodArguments } from '../../../contract/index.ts'
import { paiseOf } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { raised } from '../../accounts/requests.ts'
import { anyone, type Context, type Handlers, only, Refused, signedIn, wrong } from '../../core/rights/access.ts'
import { signatureOf, writerOf } from '../../core/rights/writer.ts'
import { changedSince, chosenFrom, newReference, paymentProblem, withPayment } from '../ledger.ts'
import { answerReport, assertWaiting, tellDesk } from '../reported.ts'
import { gatewayOf, opensFees, shownTo } from '../rules.ts'
import { bookedIn, settle } from './settling.ts'
import { merchantKey } from './trialGateway.ts'

/**
 * All three gateway methods pass these arguments on to order, which picks them by position and
 * skips the fifth.
 */
type Ordered = MethodArguments<'addPayRec'>

/** The account and what is chosen of it, by the school's rules for families. */
function chosen(context: Context, entries: Ordered[1], studentFeeKey: string, studentKey: string) {
  const account = context.store.get(StudentFees, studentFeeKey)
  // A missing account has no studentKey, so it is refused in the same way as the account of
  // another student.
  if (account?.studentKey !== studentKey || !opensFees(context, studentKey)) throw new Refused()
  const school = context.store.need(Schools, account.schoolID)
  const paylist = chosenFrom(account, entries)
  const shown = { feePay: shownTo(context, account) }
  for (const [place, item] of paylist.entries()) {
    // An item is judged with only those before it: the third is checked against the first two. The
    // order of the entries therefore counts.
    const problem = choiceProblem(school, shown, paylist.slice(0, place), item)
    if (problem) throw wrong(problem)
    // Without partial payment, 300 towards an outstanding 500 is refused.
    if (!school.optSklFeePartial && item.amtToPay !== item.outstandingToPay)
      throw wrong(`${item.title} has to be paid in full.`)
  }
  return { school, account, paylist }
}

function order(context: Context, gateway: Gateway, [desc, entries, studentFeeKey, studentKey, , paise]: Ordered) {
  const { school, account, paylist } = chosen(context, entries, studentFeeKey, studentKey)
  if (gatewayOf(school) !== gateway) throw wrong('The school does not take payments through this gateway.')
  // The browser's sum has to equal the one worked out here, in paise so that whole numbers are
  // compared: 1250.50 rupees are 125050. The stored figure is later held against what the gateway
  // received.
  if (paiseOf(amountOf(paylist)) !== paise) throw wrong('Amount does not match')
  const { schoolID, studentID, studentName } = account
  const whose = { schoolID, userId: context.asker.userId!, studentFeeKey, studentID, studentName }
  // The order starts without attempts. Settling adds one for each payment it judges, and an
  // attempt without a problem means that the order is booked.
  return context.store.put(PayOrders, { ...whose, _id: newReference(), gateway, desc, paylist, paise, attempts: [] })
}

/**
 * The amount goes out in rupees, as text with two decimals: 125050 paise become "1250.50".
 */
export const handOff = ({ _id, paise }: PayOrder): HandOff => ({
  order_id: _id,
  currency: 'INR',
  amount: (paise / 100).toFixed(2),
})

export const methods: Handlers = {
  addPayRec: signedIn((context, ...ordered) => {
    const { _id: ref, schoolID } = order(context, 'Razorpay', ordered)
    const { schoolName = schoolID, pcloudlogo = '' } = context.store.need(Schools, schoolID)
    // The reference goes out twice, as ref and as newrec, and both are the order's _id.
    return { acc: merchantKey(schoolID), name: schoolName, logo: pcloudlogo, ref, newrec: ref }
  }),
  addPayRecCCA: signedIn((context, ...ordered) => handOff(order(context, 'CCAVENUE', ordered))),
  addPayRecBILL: signedIn((context, ...ordered) => handOff(order(context, 'BILLDESK', ordered))),

  addPayUpdRec: signedIn(({ store, asker }, ref, _user, paymentId) => {
    const ordered = store.get(PayOrders, ref)
    // This comes before settling, so that only the one who placed the order can set it off from
    // here.
    if (!ordered || ordered.userId !== asker.userId) throw new Refused()
    // Settling judges whatever payments the gateway has for the order, not just the one named. The
    // named one is then looked up among the attempts.
    const attempt = settle(store, ref).attempts.find(each => each.paymentId === paymentId)
    // An attempt without a problem was booked, and the method ends quietly. No attempt at all
    // means that the gateway has no payment with this id for the order.
    const problem = attempt ? attempt.problem : 'The gateway knows of no such payment. Nothing was booked.'
    // Refused only afterwards: the refund and the line for the report have to stay.
    if (problem)
      store.afterwards(() => {
        throw wrong(problem)
      })
  }),

  // The return pages open where nobody is signed in. Only the payer knows the reference.
  payOutcome: anyone(({ everything, asker }, ref) => {
    const ordered = everything.get(PayOrders, ref)
    if (!ordered) return {}
    const { userId, paylist, paise, attempts, studentFeeKey } = ordered
    const last = attempts.at(-1)
    // A booked attempt isn't enough to report success: the account must still hold a payment line
    // with this reference. If that line is gone, the answer has no amount at its top level.
    const isKept = everything.get(StudentFees, studentFeeKey)?.feePaid?.some(line => line.pref === ref)
    const { amount, currency } = handOff(ordered)
    return {
      ...(bookedIn(ordered) && isKept ? { amount: paise / 100 } : { problem: last?.problem }),
      order: {
        amount,
        currency,
        student: studentCalled(ordered),
        items: paylist.map(each => each.title),
        by: signatureOf(everything, userId) ?? '',
        isOthers: !!asker.userId && asker.userId !== userId,
        ...(last && { payment: { id: last.paymentId, at: last.at } }),
      },
    }
  }),

  addPayManual: signedIn((context, text, entries, studentFeeKey, studentKey) => {
    // The same checks as for an online order, except that no total from the browser is compared.
    const { account, paylist } = chosen(context, entries, studentFeeKey, studentKey)
    // The keys and the paylist in wrkOj are what addPayUpd later reads to book the payment, so the
    // two have to agree on their names.
    const request = context.store.put(OfficeRequests, {
      ...raised(context),
      schoolID: account.schoolID,
      wrkType: 'Fee',
      ref: `${today()}-${newReference().slice(0, 5)}`,
      rdesc: text.trim() || `Fee paid for ${studentCalled(account)}`,
      wrkOj: { studentName: account.studentName, studentKey, studentFeeKey, paylist },
    })
    tellDesk(context.everything, account, request, paylist)
  }),

  addPayUpd: only(['admin'])((context, id) => {
    const { store } = context
    const request = store.need(OfficeRequests, id)
    const { studentFeeKey, paylist = [] } = request.wrkOj ?? {}
    const account = store.get(StudentFees, studentFeeKey)
    if (!account) throw wrong('The fee account of this request no longer exists.')
    // This reference is written into the payment line below, which is how a second acceptance is
    // recognised.
    const pref = request.ref ?? id
    if (account.feePaid?.some(line => line.pref === pref)) throw wrong('This payment has been booked already.')
    assertWaiting(request)
    // Both parents may have reported it, the desk has entered it already, or the child has changed the class.
    const changed = changedSince(account, paylist)
    // A problem with the payment itself goes first; the changed amount is named only where there
    // is none.
    const problem =
      paymentProblem(account, paylist) ??
      (changed && `What is outstanding of ${changed.title} has changed since this was reported.`)
    if (problem) throw wrong(`${problem} If it isn't booked yet, enter it under Manage Fee.`)
    // The payment is dated to the day of the report, however late the desk accepts it. The time of
    // acceptance is kept apart, in at.
    const payment = { pref, payMode: 'Other', desc: request.rdesc ?? '', paidDt: request.creationDate }
    const at = new Date()
    // The answer to the request and the line in the account share pref and at, so that one can be
    // matched with the other.
    answerReport(context, request, pref, at)
    store.put(StudentFees, withPayment(account, paylist, { ...payment, by: writerOf(context).name, at }))
  }),
}
