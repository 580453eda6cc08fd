/*
 * Tells a payer that a payment failed, and adds a reason once an answer without an amount has
 * come. Until then only the title and the link show.
 */
import { address } from '../../core/navigation/router.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Returned } from './Returned.tsx'

export default function StdFeePayCCRetFail() {
  const outcome = useAnswer('payOutcome', address.value.query.order)
  return (
    <Returned title="Payment Failure" link="Click here to go to Student Fee and retry">
      {outcome.value && !outcome.value.amount && (
        <p class="text-center">{outcome.value.problem ?? 'Nothing was booked.'}</p>
      )}
    </Returned>
  )
}
