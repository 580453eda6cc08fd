import { Card } from '../../kit/Page.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Missed, MissedForm, useMissed } from './Missed.tsx'
import { Taken, TakenForm, useTaken } from './Taken.tsx'

/** The absence reports on the office's page: each under its form, and both for as long as this is shown. */
export function OfficeReports() {
  const missed = useMissed()
  const taken = useTaken(false)
  const missedTab = () => (
    <>
      <Card>
        <MissedForm run={missed.run} />
      </Card>
      <ReportResult of={missed}>{days => <Missed of={days} />}</ReportResult>
    </>
  )
  const takenTab = () => (
    <>
      <Card>
        <TakenForm run={taken.run} />
      </Card>
      <ReportResult of={taken}>{sections => <Taken of={sections} />}</ReportResult>
    </>
  )
  return (
    <>
      <h2 class="font-semibold">Attendance Report</h2>
      <Tabs
        tabs={[
          ['Missed', missedTab],
          ['Attendance', takenTab],
        ]}
      />
    </>
  )
}
