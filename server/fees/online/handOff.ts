/*
 * Takes the browser to the pay page of an order and receives it when it comes back. On the way
 * out, the form has to agree with the stored order. On the way back, only the order's id is read
 * from the browser, and the settled order in the store decides which page follows.
 */
import { PayOrders } from '../../../contract/fees/kinds.ts'
import type { Offer } from '../../core/wire/service.ts'
import { formOf, sendTo } from './forms.ts'
import { handOff } from './orders.ts'
import { bookedIn, settle } from './settling.ts'
import { merchantKey, payPage } from './trialGateway.ts'

/** The browser's way to a gateway and back. The pages where it arrives ask the service what became of the order. */

type Page = NonNullable<Offer['pages']>[string]

/** Where the browser goes when nothing was paid. */
const failed = { CCAVENUE: '/stdfeechkoutredirectfail', BILLDESK: '/stdfeechkoutredirectfailbill' } as const

const leaving =
  (gateway: keyof typeof failed, back: string): Page =>
  async (request, response, store) => {
    const form = await formOf(request)
    const order = store.get(PayOrders, form.get('order_id') ?? '')
    // An unknown order ends here too, as it has no gateway.
    if (order?.gateway !== gateway) return sendTo(response, failed[gateway], {})
    const { _id: ref, schoolID, paise } = order
    // An order that is booked already skips the pay page, so it isn't paid a second time.
    if (bookedIn(order)) return sendTo(response, back, { order: ref })
    const { currency, amount } = handOff(order)
    // Amounts are compared as numbers, so 100 and 100.00 agree.
    if (form.get('currency') !== currency || Number(form.get('amount')) !== Number(amount))
      return sendTo(response, failed[gateway], { order: ref })
    sendTo(response, payPage, { key: merchantKey(schoolID), ref, paise: `${paise}`, back })
  }

const returning =
  (gateway: keyof typeof failed): Page =>
  async (request, response, store) => {
    const ref = (await formOf(request)).get('order') ?? ''
    // An unknown id is not settled at all and leads to the failure page.
    const isBooked = !!store.get(PayOrders, ref) && bookedIn(await store.change(() => settle(store, ref)))
    if (isBooked) sendTo(response, '/stdfeechkoutredirect', { ref })
    else sendTo(response, failed[gateway], { order: ref })
  }

export const pages = {
  '/ccavRequestHandler': leaving('CCAVENUE', '/ccavResponseHandler'),
  '/ccavResponseHandler': returning('CCAVENUE'),
  '/billRequestHandler': leaving('BILLDESK', '/billResponseHandler'),
  '/billResponseHandler': returning('BILLDESK'),
}
