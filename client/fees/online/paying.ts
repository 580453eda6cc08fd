/*
 * Carries out an online payment in the way that the school's setting names. Two ways create an
 * order and leave for a page that posts it; the third opens a checkout over the application and
 * gets a payment id back. That id is handed to keepDeed as a deed to be sent to the service, and
 * as long as it is unsent, unconfirmed finds it for the screens that warn against paying again.
 */
import { amountOf } from '../../../contract/fees/account.ts'
import type { FeeItem, StudentFee } from '../../../contract/fees/records.ts'
import { paiseOf } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { inPhone, openInApp } from '../../core/device/index.ts'
import { school } from '../../core/person/session.ts'
import { rootAddress } from '../../core/service/config.ts'
import { call, account as userId } from '../../core/service/connection.ts'
import { groundLData } from '../../core/service/deviceStore.ts'
import { keepDeed, unsentOf } from '../../core/work/deeds.ts'
import { clearPayList } from '../payList.ts'
import { bringCheckout, checkout } from './checkout.ts'

type Way = (account: StudentFee, paylist: FeeItem[]) => Promise<void>

/**
 * The arguments that follow the first in each order call, in the order the service takes them. The
 * amount goes last, in paise.
 */
const ordered = ({ _id, studentKey, studentName }: StudentFee, paylist: FeeItem[]) =>
  [paylist, _id, studentKey, studentName, paiseOf(amountOf(paylist))] as const

/**
 * A function, so that the user is read at the time of use. The same object finds the entry and
 * forms the base of what replaces it.
 */
const leaving = () => ({ type: 'leftToPay', userId: userId.value })

/** Whose fees were being paid when the browser left for a gateway. */
export const studentLeft = (): string | undefined => groundLData.findOne(leaving())?.student

/** The browser leaves for the gateway, by way of a page that posts the order. */
const handingOff =
  (method: 'addPayRecCCA' | 'addPayRecBILL', page: string): Way =>
  async (account, paylist) => {
    // Comes first: if the order can't be made, the chosen items remain and the browser stays where
    // it is.
    const order = await call(method, 'Payment Gateway', ...ordered(account, paylist))
    const address = `${page}?parm=${encodeURIComponent(JSON.stringify(order))}`
    // Only a browser tab loses the application on leaving, so only there the student is noted for
    // the way back.
    if (inPhone) await openInApp(rootAddress() + address)
    else await groundLData.replace(leaving(), { ...leaving(), student: account.studentKey })
    // Must be finished before the address changes below, since that unloads the page.
    await clearPayList()
    if (!inPhone) location.assign(`/${address}`)
  }

const checkingOut: Way = async (account, paylist) => {
  const { _id: studentFeeKey, studentKey, studentName } = account
  // Done before the order is made, so that a checkout that can't be loaded fails without leaving
  // an order behind.
  await bringCheckout()
  const { acc, name, logo, ref, newrec } = await call('addPayRec', 'Payment by Razorpay', ...ordered(account, paylist))
  const paise = paiseOf(amountOf(paylist))
  const paymentId = await checkout({
    key: acc,
    amount: paise,
    name,
    image: logo,
    description: `${studentCalled({ studentName })} Student Fee Payment`,
    notes: { ref, studentName, studentFeeKey, studentKey },
  })
  // Closed or failed without a payment: nothing is recorded and the chosen items stay for another
  // try.
  if (!paymentId) return
  const done = 'Fee has been updated'
  const payment = { about: studentFeeKey, name: studentCalled({ studentName }), what: `Payment ${paymentId}`, done }
  // The order of args matters here as well: unconfirmed reads newrec, the payment id and the paise
  // back by position.
  await keepDeed({ method: 'addPayUpdRec', args: [newrec, userId.value, paymentId, paise, ''], ...payment }, 0)
}

/**
 * A setting that isn't listed, or is absent, gives no way at all, and the payment page then sends
 * the family to the office.
 */
const ways = new Map<string | undefined, Way>([
  ['Razorpay', checkingOut],
  ['CCAVENUE', handingOff('addPayRecCCA', 'stdfeechkout')],
  ['BILLDESK', handingOff('addPayRecBILL', 'stdfeechkoutbill')],
])

/** How the school takes payments online, if it does. */
export const wayToPay = () => ways.get(school()?.pcloudsecret)

/** A payment that the gateway took, and of which the school has yet to say what became. */
export function unconfirmed({ _id }: StudentFee) {
  // Only the first unsent deed of the account is reported, even if there were more.
  const [deed] = unsentOf('addPayUpdRec', _id)
  if (!deed) return undefined
  const [newrec, , paymentId, paise] = deed.args
  return { newrec, paymentId, paise: Number(paise) }
}
