/*
 * Plays the payment gateway on the school's own server, with a collection of payments apart from
 * the orders. The payer chooses an ending in the script's dialog or on the page, and both post to
 * the pay address, which checks the form and enters a payment. Nothing is booked at that point:
 * the school's side learns of it when it asks through the gateway object, and may then mark the
 * payment as refunded.
 */
import { readFile } from 'node:fs/promises'
import { GatewayPayments, PayOrders } from '../../../contract/fees/kinds.ts'
import type { GatewayPayment } from '../../../contract/fees/payments.ts'
import { formatAmount } from '../../../contract/money.ts'
import { html } from '../../core/outgoing/markup.ts'
import type { Records } from '../../core/records/records.ts'
import type { Offer } from '../../core/wire/service.ts'
import { newReference } from '../ledger.ts'
import { formOf, sendTo } from './forms.ts'

/**
 * Stands in for all three payment gateways, so that paying can be tried: no money moves, and the payer says how it ends.
 * Like a real one it keeps books of its own and takes whatever amount the browser names.
 */

export const merchantKey = (school: string) => `trial_${school}`
export const payPage = '/trialGateway/page'

/** What the school's server may ask of a gateway. */
export const gateway = {
  // Oldest first, because settling goes through them in this order: of two good payments the
  // earlier is booked and the later refunded.
  paymentsFor: (store: Records, ref: string) => store.find(GatewayPayments, { ref }, { sort: { at: 1 } }),
  paymentsSince: (store: Records, since: Date) => store.find(GatewayPayments, { at: { $gte: since } }),
  // The payment stays in the books with another state, so later searches still find it. Settling
  // passes over it by its id among the order's attempts.
  refund: (store: Records, id: string) => store.update(GatewayPayments, id, { set: { state: 'refunded' } }),
}

/**
 * The keys are sent as the state of the form and have to match those that the pay address accepts.
 */
const endings = { paid: 'Pay', failed: 'Fail', cancelled: 'Cancel' } as const

/** Enters a payment into the gateway's books. The school's server hears nothing of it. */
export function take(store: Records, payment: Pick<GatewayPayment, 'ref' | 'paise' | 'state'>) {
  // The school comes from the order, not from the form, and an order must exist for the reference.
  const { schoolID } = store.need(PayOrders, payment.ref)
  return store.put(GatewayPayments, { ...payment, _id: `pay_${newReference()}`, schoolID, at: new Date() })
}

/**
 * The hidden fields carry key, ref, paise and back on to the pay address, which needs the first
 * three to accept the payment.
 */
const page = (form: URLSearchParams) => html`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Trial gateway</title>
<style>
  body { margin: 0; padding: 1rem; font: 1rem/1.5 system-ui, sans-serif; color: #1c1917; background: #fef3c7 }
  main { max-width: 22rem; margin: 10vh auto; padding: 1.5rem; border-radius: 1rem; background: #fff }
  h1 { margin: 0; font-size: 1.25rem }
  b { font-size: 1.75rem }
  form { display: flex; gap: .5rem }
  button { flex: 1; min-height: 2.75rem; border: 1px solid #78716c; border-radius: .5rem; font: inherit; background: #fff }
  button[value=paid] { color: #fff; background: #1c1917 }
</style>
<main>
  <h1>Trial gateway</h1>
  <p>This is a trial. No money moves: choose how the payment ends.</p>
  <p>Order ${form.get('ref')}<br><b>₹ ${formatAmount(Number(form.get('paise')) / 100)}</b></p>
  <form method="post" action="/trialGateway/pay">
    ${['key', 'ref', 'paise', 'back'].map(name => html`<input type="hidden" name="${name}" value="${form.get(name)}">`)}
    ${Object.entries(endings).map(([state, label]) => html`<button name="state" value="${state}">${label}</button>`)}
  </form>
</main>
</html>`

// The checkout runs in the application, which on a phone has an address of its own.
const headers = (type: string) => ({
  'content-type': `${type}; charset=utf-8`,
  'cache-control': 'no-store',
  'access-control-allow-origin': '*',
})

export const pages: Offer['pages'] = {
  '/trialGateway/checkout.js': async (_, response) => {
    // The path is taken from this module, so it doesn't matter in which directory the server was
    // started.
    const script = await readFile(new URL('trialCheckout.js', import.meta.url))
    response.writeHead(200, headers('text/javascript')).end(script)
  },

  [payPage]: async (request, response) => {
    const form = await formOf(request)
    response.writeHead(200, headers('text/html')).end(String(page(form)))
  },

  '/trialGateway/pay': async (request, response, store) => {
    const form = await formOf(request)
    // Any method but POST leaves the order undefined and ends in the 400 below, just as an unknown
    // reference does.
    const order = request.method === 'POST' ? store.get(PayOrders, form.get('ref') ?? '') : undefined
    // A missing amount becomes 0 and fails as less than 1; "12.5" and "abc" fail as no whole
    // number. Whether the amount fits the order is judged only in settling.
    const paise = Number(form.get('paise'))
    // Only these three can come from a browser. The state refunded is set by refund alone.
    const state = (['paid', 'failed', 'cancelled'] as const).find(each => each === form.get('state'))
    if (
      !order ||
      form.get('key') !== merchantKey(order.schoolID) ||
      !state ||
      !Number.isSafeInteger(paise) ||
      paise < 1
    )
      return void response.writeHead(400, headers('text/plain')).end('The gateway can’t take this payment.')
    const { _id } = await store.change(() => take(store, { ref: order._id, paise, state }))
    const back = form.get('back') ?? ''
    // Only a single slash followed by letters, digits or underscores counts as a way back: "/fees"
    // does, "/a/b" doesn't. Otherwise the answer is the bare payment id, which the script's dialog
    // reads.
    if (/^\/\w+$/.test(back)) sendTo(response, back, { order: order._id })
    else response.writeHead(200, headers('text/plain')).end(_id)
  },
}
