import { useEffect } from 'preact/hooks'
import type { StudentFee } from '../../../contract/fees/records.ts'
import { formatAmount } from '../../../contract/money.ts'
import { connected } from '../../core/service/connection.ts'
import { confirmPayment, unconfirmed } from './paying.ts'

/** Tells the service of a payment at the checkout, again whenever the connection is back, and says so meanwhile. */
export function Unconfirmed({ of }: { of: StudentFee }) {
  const paid = unconfirmed(of)
  useEffect(() => {
    if (connected.value) void confirmPayment(of)
  }, [paid?._id, connected.value])
  if (!paid) return null
  return (
    <p class="alert alert-warning alert-soft wrap-anywhere" role="status">
      Your payment of {formatAmount(paid.paise / 100)} ({paid.paymentId}) is being confirmed with the school. Please
      don’t pay it again.
    </p>
  )
}
