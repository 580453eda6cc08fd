import { formatAmount, readAmount } from '../../../contract/money.ts'
import { place } from '../../core/navigation/router.ts'
import { Details } from '../../kit/Details.tsx'
import { Card } from '../../kit/Page.tsx'
import { Returned } from './Returned.tsx'

export default function StdFeePayBillRetFail() {
  const said = (key: string) => place.value.query[key] ?? ''
  return (
    <Returned title="Fee Payment Failure" link="Click here to go to Student Fee and retry Or Contact School">
      <div class="w-full">
        <Card title="Details">
          <Details
            of={[
              ['Order Ref', said('order')],
              ['Currency', said('curr')],
              ['Amount', formatAmount(readAmount(said('amt')))],
              ['Transaction Ref', said('ref')],
              ['Reason', said('err')],
              ['Date', said('tdt')],
            ]}
          />
        </Card>
      </div>
    </Returned>
  )
}
