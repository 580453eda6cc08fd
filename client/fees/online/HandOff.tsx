/*
 * Shows an order once more before the browser posts it to the service's address for a gateway.
 * Only the order id is taken from the page's own address; the student, items and amount come from
 * the service's answer for that id. An order without a paid amount gets the form, and one that has
 * been paid, or isn't known, gets a message. When the order was made by somebody else, submitting
 * asks for confirmation first.
 */
import { Wallet } from 'lucide-preact'
import { useRef } from 'preact/hooks'
import type { PayOutcome } from '../../../contract/fees/payments.ts'
import { inPhone } from '../../core/device/index.ts'
import { address } from '../../core/navigation/router.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { rootAddress } from '../../core/service/config.ts'
import { asking } from '../../core/work/actions.ts'
import { Button } from '../../kit/Button.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing, WayTo } from '../../kit/states.tsx'

/** What the fee screen hands to a payment page. An address that came from elsewhere may hold anything. */
export function readOrder(text: string | undefined): Record<string, unknown> | undefined {
  try {
    // Absent text fails to parse and ends in the catch, the same way as broken JSON.
    const order: unknown = JSON.parse(text ?? '')
    // In JavaScript null and arrays also have the type object, so both are ruled out by name.
    return order && typeof order === 'object' && !Array.isArray(order) ? { ...order } : undefined
  } catch {
    return undefined
  }
}

interface Props {
  /** The service's address that leads on to the gateway. */
  to: string
}

/** The last look before the browser leaves for a gateway. What is paid, and for whom, the service says. */
export function HandOff({ to }: Props) {
  // Whatever stands under order_id is turned into a string, so a number such as 17 is looked up as
  // "17".
  const ref = String(readOrder(address.value.query.parm)?.order_id ?? '')
  const asked = useAnswer('payOutcome', ref)
  // Until the answer arrives both are undefined, and Missing is shown. The paid amount is compared
  // with undefined and not tested for truth, so even a zero would count as paid.
  const { order, amount: paid } = asked.value ?? {}
  return (
    <div class="mx-auto max-w-sm">
      <Page title="Payment Gateway" icon={Wallet}>
        {order && paid === undefined ? (
          <Order of={order} ordered={ref} to={to} />
        ) : (
          <Missing of={[asked]}>
            {order ? 'This order has been paid.' : 'This address holds no order.'}{' '}
            <WayTo href="/">Go to the home page</WayTo>
          </Missing>
        )}
      </Page>
    </div>
  )
}

function Order({ of, ordered, to }: Props & { of: NonNullable<PayOutcome['order']>; ordered: string }) {
  const form = useRef<HTMLFormElement>(null)
  const { student, items, by, isOthers, currency, amount } = of
  // For one's own order this returns at once and the browser submits the form as usual.
  const leave = async (event: Event) => {
    if (!isOthers) return
    // Has to happen before the question is awaited: once the handler has given up control, the
    // browser would already have submitted.
    event.preventDefault()
    const text = `${by} has ordered this, and it pays the fees of ${student}.`
    // Calling submit on the form element doesn't fire a submit event, so this handler isn't
    // entered again and the question is asked once.
    if (await asking.sure(text, 'Yes, pay it!', `Pay for ${student}?`)()) form.current!.submit()
  }
  return (
    <Card>
      <form
        ref={form}
        name="customerData"
        method="post"
        action={rootAddress() + to}
        class="grid gap-3"
        onSubmit={leave}
      >
        <p>Please check and Proceed</p>
        <Details
          of={[
            ['For', student],
            ['Items', items.join(', ')],
            ['Ordered by', by],
          ]}
        />
        <input type="hidden" name="order_id" value={ordered} />
        {Object.entries({ currency, amount }).map(([name, value]) => (
          <label key={name} class="field">
            {name === 'amount' ? 'Amount' : 'Currency'}
            <input class="input" name={name} value={value} readOnly />
          </label>
        ))}
        <Button type="submit">PayNow</Button>
        <p class="text-center text-sm">{inPhone ? 'To Cancel close this window or tab' : 'To Cancel go back'}</p>
      </form>
    </Card>
  )
}
