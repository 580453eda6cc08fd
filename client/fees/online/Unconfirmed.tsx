/*
 * Warns that a payment for this account still awaits confirmation, and renders nothing when there
 * is none; the amount is kept in paise, so 120000 is shown as 1200.
 */
import type { StudentFee } from '../../../contract/fees/records.ts'
import { formatAmount } from '../../../contract/money.ts'
import { unconfirmed } from './paying.ts'

export function Unconfirmed({ of }: { of: StudentFee }) {
  const paid = unconfirmed(of)
  if (!paid) return null
  return (
    <p class="alert alert-warning alert-soft wrap-anywhere" role="status">
      Your payment of {formatAmount(paid.paise / 100)} ({paid.paymentId}) is being confirmed with the school. Please
      don’t pay it again.
    </p>
  )
}
