import type { Movement } from '../../../contract/people/tags.ts'
import { Page } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'

export default function Trackinginfo({
  desc,
  dt,
  mac,
  info,
}: {
  desc: string
  dt: string
  mac: string
  info: Movement[]
}) {
  return (
    <Page title={`Tracking Info for ${desc} on ${dt} with ${mac}`}>
      <Table
        rows={info}
        empty="No receiver saw the tag on that day."
        columns={[
          ['In Time', stay => stay.inTimestamp],
          ['Out Time', stay => stay.outTimestamp],
          ['Topic', stay => stay.topic],
        ]}
      />
    </Page>
  )
}
