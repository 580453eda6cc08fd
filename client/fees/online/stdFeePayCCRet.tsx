/*
 * Tells a payer who comes back from a payment how it stands. The reference in the address is put
 * to the service, and the page waits, gives a reason or shows the booked amount, depending on the
 * answer.
 */
import { formatAmount } from '../../../contract/money.ts'
import { address } from '../../core/navigation/router.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Loading } from '../../kit/states.tsx'
import { Returned } from './Returned.tsx'

/** Anybody can type this address, so it says that a payment was made only when the service does. */
export default function StdFeePayCCRet() {
  const ref = address.value.query.ref ?? ''
  const outcome = useAnswer('payOutcome', ref)
  const { amount, problem, order } = outcome.value ?? {}
  if (outcome.busy) return <Loading />
  // Compared with undefined, so an amount of 0 would still count as booked. Otherwise the first of
  // the error, the problem and the fixed sentence is shown.
  if (amount === undefined)
    return (
      <Returned title="This payment could not be confirmed" link="Click here to go to Student Fee">
        <p class="text-center">
          {outcome.error ?? problem ?? 'Nothing is booked under this reference.'} The fee account shows what has been
          paid.
        </p>
      </Returned>
    )
  return (
    <Returned
      paid
      title={`Payment successfully done for Amount ${formatAmount(amount)} Reference: ${ref}`}
      link="Click here to go to Student Fee to see Receipt"
    >
      <p class="text-center">For {order?.student}</p>
    </Returned>
  )
}
