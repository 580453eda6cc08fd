/*
 * Lists where a tag was on one day, a row for each stay with its times in and out.
 */
import type { Movement } from '../../../contract/people/tags.ts'
import { Page } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'

/**
 * Filled by the history button on the tracking page, which spreads the date and movements in with
 * the description and mac.
 */
type Props = Record<'desc' | 'dt' | 'mac', string> & { info: Movement[] }

export default function Trackinginfo({ desc, dt, mac, info }: Props) {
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
