/*
 * Shows the outcome of a push as two one-column tables, errors first. Each row is itself the text
 * shown.
 */
import type { PushOutcome } from '../../../contract/people/tags.ts'
import { Page } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'

export default function TrackingJobInfo({ resp, errp }: PushOutcome) {
  return (
    <Page title="Job Output Status">
      <Table rows={errp} columns={[['Errors', line => line]]} />
      <Table rows={resp} columns={[['Success', line => line]]} />
    </Page>
  )
}
