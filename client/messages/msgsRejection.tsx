/*
 * Asks for a period and lists the messages refused in it. The form hands the period to
 * `report.run`, which sends it with the school to the service, and `ReportResult` passes the
 * answer on to the table.
 */
import { MessageSquareX } from 'lucide-preact'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { useReport } from '../core/work/reports.ts'
import { Card, Page } from '../kit/Page.tsx'
import { type Period, period, ReportForm } from '../kit/report/ReportForm.tsx'
import { ReportResult } from '../kit/report/ReportResult.tsx'
import { Table } from '../kit/Table.tsx'

/** Who refused which messages in a period, and why. */
export default function MsgsRejection() {
  // The school is read when the report is run, not when the page is drawn, and has to be known by
  // then. The answer carries `rejDetail`, for which an empty array leaves out the whole card.
  const report = useReport(({ from, to }: Period) => call('msgRejRep', state.school!, from, to), { kept: 'refusals' })
  return (
    <Page title="Message Rejection Report" icon={MessageSquareX} wide>
      <Card>
        <ReportForm choices={period()} run={report.run} />
      </Card>
      <ReportResult of={report}>
        {({ rejDetail }) =>
          rejDetail.length > 0 && (
            <Card title="Messages Rejected Report">
              <Table
                rows={rejDetail}
                columns={[
                  ['Date', row => row.RejectedOn],
                  ['Rejected by', row => row.rejectedBy],
                  ['Sent by', row => row.creationBy],
                  ['Subject', row => row.MessageSubject],
                  ['Message', row => row.Message],
                  ['Type', row => row.Messagetype],
                  ['Description', row => row.Description],
                ]}
              />
            </Card>
          )
        }
      </ReportResult>
    </Page>
  )
}
