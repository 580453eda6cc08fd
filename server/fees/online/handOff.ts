import type { ServerResponse } from 'node:http'
import dayjs from 'dayjs'
import { PayOrders } from '../../../contract/fees/kinds.ts'
import type { Gateway, PayOrder } from '../../../contract/fees/payments.ts'
import type { Offer } from '../../core/wire/service.ts'
import { formOf, sendTo } from './forms.ts'
import { handOff } from './orders.ts'
import { bookedIn, settle } from './settling.ts'
import { merchantKey, payPage } from './trialGateway.ts'

/** The browser's way to a gateway and back. */

type Page = NonNullable<Offer['pages']>[string]

function fail(response: ServerResponse, gateway: Gateway, order: PayOrder | undefined, err: string, ref = '') {
  const { order_id = '', currency = '', amount = '' } = order ? handOff(order) : {}
  if (gateway !== 'BILLDESK') return sendTo(response, '/stdfeechkoutredirectfail', { order: order_id })
  const tdt = dayjs().format('DD-MMM-YY h:mm A')
  sendTo(response, '/stdfeechkoutredirectfailbill', { order: order_id, curr: currency, amt: amount, ref, err, tdt })
}

const leaving =
  (gateway: Gateway, back: string): Page =>
  async (request, response, store) => {
    const form = await formOf(request)
    const order = store.get(PayOrders, form.get('order_id') ?? '')
    if (order?.gateway !== gateway) return fail(response, gateway, undefined, 'There is no such order.')
    if (bookedIn(order)) return sendTo(response, back, { order: order._id })
    const { currency, amount } = handOff(order)
    if (form.get('currency') !== currency || Number(form.get('amount')) !== Number(amount))
      return fail(response, gateway, order, 'The amount is not the amount of the order. Nothing was paid.')
    sendTo(response, payPage, { key: merchantKey(order.schoolID), ref: order._id, paise: `${order.paise}`, back })
  }

const returning =
  (gateway: Gateway): Page =>
  async (request, response, store) => {
    const ref = (await formOf(request)).get('order') ?? ''
    if (!store.get(PayOrders, ref)) return fail(response, gateway, undefined, 'There is no such order.')
    const order = await store.change(() => settle(store, ref))
    if (bookedIn(order)) return sendTo(response, '/stdfeechkoutredirect', { amt: handOff(order).amount, ref })
    const { problem = 'The gateway knows of no payment for this order.', paymentId } = order.attempts.at(-1) ?? {}
    fail(response, gateway, order, problem, paymentId)
  }

export const pages = {
  '/ccavRequestHandler': leaving('CCAVENUE', '/ccavResponseHandler'),
  '/ccavResponseHandler': returning('CCAVENUE'),
  '/billRequestHandler': leaving('BILLDESK', '/billResponseHandler'),
  '/billResponseHandler': returning('BILLDESK'),
}
