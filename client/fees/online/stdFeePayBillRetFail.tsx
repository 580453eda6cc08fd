/*
 * Tells of a gateway payment that failed, with the details that the service holds for the order
 * named in the address, and leads back to the fees.
 */
import { address } from '../../core/navigation/router.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Details } from '../../kit/Details.tsx'
import { Card } from '../../kit/Page.tsx'
import { Returned } from './Returned.tsx'

/** Anybody can write what stands in this address, so it only names the order. */
export default function StdFeePayBillRetFail() {
  const ref = address.value.query.order
  // Before the answer arrives, or for an unknown order, only the title and the way back appear.
  // The details need an order without a booked amount, so one that was paid after all isn't listed
  // as failed.
  const { order, problem = 'Nothing was booked.', amount } = useAnswer('payOutcome', ref).value ?? {}
  return (
    <Returned title="Fee Payment Failure" link="Click here to go to Student Fee and retry Or Contact School">
      {order && amount === undefined && (
        <div class="w-full">
          <Card title="Details">
            <Details
              of={[
                ['Order Ref', ref],
                ['For', order.student],
                ['Currency', order.currency],
                ['Amount', order.amount],
                ['Transaction Ref', order.payment?.id],
                ['Reason', problem],
                ['Date', ldatet(order.payment?.at)],
              ]}
            />
          </Card>
        </div>
      )}
    </Returned>
  )
}
