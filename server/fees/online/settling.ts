import { PayOrders, StudentFees } from '../../../contract/fees/kinds.ts'
import type { GatewayPayment, PayOrder } from '../../../contract/fees/payments.ts'
import { formatAmount } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { eachForItself } from '../../classes/members/membership.ts'
import { notify } from '../../core/outgoing/notify.ts'
import type { Records } from '../../core/records/records.ts'
import type { Store } from '../../core/records/store.ts'
import { paymentProblem, withPayment } from '../ledger.ts'
import { gateway } from './trialGateway.ts'

/**
 * The one way in which money from a gateway comes into an account. Confirmations and return addresses only say where to
 * look: what was paid is asked of the gateway, and each of its payments is judged once, to be booked or given back.
 */

export const bookedIn = ({ attempts }: PayOrder) => attempts.find(attempt => !attempt.problem)

const unpaid = { failed: 'The payment failed at the gateway.', cancelled: 'The payment was cancelled.' }

/** Why money that was paid can't be booked. */
function objection(store: Records, order: PayOrder, { paise }: GatewayPayment) {
  if (paise !== order.paise) return 'The amount paid is not the amount of the order.'
  if (bookedIn(order)) return 'This order has been paid already.'
  return paymentProblem(store.get(StudentFees, order.studentFeeKey) ?? {}, order.paylist)
}

/** Books the payment, or answers why not. */
function judge(store: Records, order: PayOrder, payment: GatewayPayment) {
  if (payment.state === 'failed' || payment.state === 'cancelled') return unpaid[payment.state]
  const amount = formatAmount(payment.paise / 100)
  const tell = (text: string) => {
    const student = store.get(StudentFees, order.studentFeeKey)?.studentKey
    notify(store, [order.userId], { schoolId: order.schoolID, text, opens: { page: 'fees', student } })
  }
  const against = objection(store, order, payment)
  if (against) {
    gateway.refund(store, payment._id)
    const problem = `${against} Nothing was booked, and the ${amount} paid has been refunded.`
    tell(`Fee payment ${order._id} for ${studentCalled(order)}: ${problem}`)
    return problem
  }
  const paid = { pref: order._id, payMode: order.gateway, desc: `${order.desc} (${payment._id})`, paidDt: payment.at }
  store.put(StudentFees, withPayment(store.need(StudentFees, order.studentFeeKey), order.paylist, paid))
  tell(`Fee of ${amount} received for ${studentCalled(order)}. Reference: ${order._id}`)
}

/** Brings an order up to what the gateway knows of it. Doing so again changes nothing. */
export function settle(store: Records, ref: string): PayOrder {
  let order = store.need(PayOrders, ref)
  for (const payment of gateway.paymentsFor(store, ref)) {
    if (order.attempts.some(attempt => attempt.paymentId === payment._id)) continue
    const attempt = { paymentId: payment._id, at: payment.at, paise: payment.paise }
    order = store.update(PayOrders, ref, { push: { attempts: { ...attempt, problem: judge(store, order, payment) } } })
  }
  return order
}

/** For payments of which no word came: the window was closed, the line broke, the server was down. */
export function settleAll(store: Records, since = new Date(0)) {
  eachForItself(store, gateway.paymentsSince(store, since), ({ ref }) => {
    if (store.get(PayOrders, ref)) settle(store, ref)
  })
}

export const daily = (store: Records) => settleAll(store)

export function start(store: Store) {
  const lately = () => settleAll(store, new Date(Date.now() - 3_600_000))
  setInterval(() => store.change(lately).catch(console.error), 30_000).unref()
}
