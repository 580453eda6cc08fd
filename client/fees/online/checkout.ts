import { inPhone } from '../../core/device/index.ts'
import { config, rootAddress } from '../../core/service/config.ts'
import { toast } from '../../core/work/notices.ts'

/** The gateway's checkout, which opens over the application: a component of the phone shell, a script on the web. */

interface Options {
  key: string
  /** In paise. */
  amount: number
  name: string
  description: string
  image: string
  /** By these the service finds a payment of which the device never told it. */
  notes: Record<string, string>
}

interface Failure {
  code: number | string
  description: string
}

const host = globalThis as {
  Razorpay?: new (
    options: object,
  ) => { open(): void; on(event: string, listen: (said: { error: Failure }) => void): void }
  RazorpayCheckout?: { open(options: object, paid: (paymentId: string) => void, failed: (why: Failure) => void): void }
}

const isHere = () => !!(inPhone ? host.RazorpayCheckout : host.Razorpay)

export async function bringCheckout() {
  if (isHere()) return
  const src = config.checkoutScript || `${rootAddress()}trialGateway/checkout.js`
  await new Promise(ended => {
    document.head.append(Object.assign(document.createElement('script'), { src, onload: ended, onerror: ended }))
  })
  if (!isHere()) throw new Error('The payment gateway could not be reached. Nothing was paid.')
}

const tellFailure = ({ description, code }: Failure) => toast.error(`${description} (Error ${code})`, 'Error')

/** Resolves to the gateway's id of the payment; to nothing when there is none. */
export const checkout = (given: Options) =>
  new Promise<string | undefined>(resolve => {
    const options = { ...given, theme: { color: '#F37254' } }
    if (inPhone)
      return host.RazorpayCheckout!.open({ ...options, currency: 'INR' }, resolve, failure => {
        tellFailure(failure)
        resolve(undefined)
      })
    const web = new host.Razorpay!({
      ...options,
      prefill: { name: '', email: '' },
      handler: (response: { razorpay_payment_id: string }) => resolve(response.razorpay_payment_id),
      modal: { ondismiss: () => resolve(undefined) },
    })
    web.on('payment.failed', ({ error }) => tellFailure(error))
    web.open()
  })
