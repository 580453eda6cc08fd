import { Wallet } from 'lucide-preact'
import { inPhone } from '../../core/device/index.ts'
import { place } from '../../core/navigation/router.ts'
import { rootAddress } from '../../core/service/config.ts'
import { Button } from '../../kit/Button.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NoData, WayTo } from '../../kit/states.tsx'

/** What the fee screen hands to a payment page. An address that came from elsewhere may hold anything. */
export function readOrder(text: string | undefined): Record<string, unknown> | undefined {
  try {
    const order: unknown = JSON.parse(text ?? '')
    return order && typeof order === 'object' && !Array.isArray(order) ? { ...order } : undefined
  } catch {
    return undefined
  }
}

interface Props {
  /** The service's address that leads on to the gateway. */
  to: string
}

/** The last look before the browser leaves for a gateway. The service goes by its own order, whatever is posted. */
export function HandOff({ to }: Props) {
  const order = readOrder(place.value.query.parm)
  const value = (name: string) => String(order?.[name] ?? '')
  return (
    <div class="mx-auto max-w-sm">
      <Page title="Payment Gateway" icon={Wallet}>
        {order ? (
          <Card>
            <form name="customerData" method="post" action={rootAddress() + to} class="grid gap-3">
              <p>Please check and Proceed</p>
              <input type="hidden" name="order_id" value={value('order_id')} />
              {Object.entries({ currency: 'Currency', amount: 'Amount' }).map(([name, label]) => (
                <label key={name} class="field">
                  {label}
                  <input class="input" name={name} value={value(name)} readOnly />
                </label>
              ))}
              <Button type="submit">PayNow</Button>
              <p class="text-center text-sm">{inPhone ? 'To Cancel close this window or tab' : 'To Cancel go back'}</p>
            </form>
          </Card>
        ) : (
          <NoData>
            This address holds no order. <WayTo href="/">Go to the home page</WayTo>
          </NoData>
        )}
      </Page>
    </div>
  )
}
