/*
 * Fetches a student's medical summary when it opens and lays it out as one sheet. The call's
 * answer passes through ReportResult to Summary, which draws growth charts, observations and
 * events. Three flags in the answer, gshow, oshow and mshow, each switch one part, and if all
 * three are off a single sentence says that there is nothing.
 */
import type { MedicalEvent } from '../../contract/health/events.ts'
import type { MedicalSummary } from '../../contract/health/summary.ts'
import { call } from '../core/service/connection.ts'
import { useOpeningReport } from '../core/work/reports.ts'
import { Chart } from '../kit/charts/Chart.tsx'
import { Details } from '../kit/Details.tsx'
import { StoredFiles } from '../kit/files/StoredFiles.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { ReportResult } from '../kit/report/ReportResult.tsx'
import { NoData } from '../kit/states.tsx'
import { EventLines, findings } from './events/EventLines.tsx'
import { noneOf } from './none.ts'

/** A student's growth, observations and events on one sheet. */
export default function StdMedSumm({ std }: { std: string }) {
  const summary = useOpeningReport(() => call('rep1', std), {
    about: std,
    // The same words are shown whatever made the call fail.
    failed: () => ['Error', 'Error fetching data'],
  })
  return (
    <Page title="Summary of Medical Records">
      <ReportResult of={summary} quiet>
        {answer => <Summary of={answer} student={std} />}
      </ReportResult>
    </Page>
  )
}

function Summary({
  of: { studentName, studentID, gshow, htc, wtc, vtc, oshow, oth, mshow, med },
  student,
}: {
  of: MedicalSummary
  /**
   * The id that the report was asked with. It picks the wording of noneOf, while the heading shows
   * the studentID from the answer.
   */
  student: string
}) {
  // The keys become the ids of the charts. Without gshow the list is empty, even if charts came
  // along. A single missing chart is skipped later: with htc and vtc but no wtc, two cards appear,
  // hTrend and vTrend.
  const charts = gshow ? Object.entries({ hTrend: htc, wTrend: wtc, vTrend: vtc }) : []
  return (
    <>
      <p class="font-semibold">
        {studentName} - {studentID}
      </p>
      {charts.map(
        ([id, chart]) =>
          chart && (
            <Card key={id}>
              <Chart of={chart} id={id} />
            </Card>
          ),
      )}
      {oshow && <h2 class="font-semibold text-lg">Observations</h2>}
      {oshow &&
        oth?.map(({ odt, dental, aler, drnote, attachURL }, index) => (
          <Card key={index}>
            <Details
              of={[
                ['Observation Date:', odt],
                ['Dental:', dental],
                ['Allergy:', aler],
                ["Doctor's note:", drnote],
              ]}
            />
            <StoredFiles files={attachURL} />
          </Card>
        ))}
      {mshow && <h2 class="font-semibold text-lg">Events</h2>}
      {mshow && med?.map(event => <Event key={event._id} of={event} />)}
      {!gshow && !oshow && !mshow && <NoData>{noneOf('records', student)}</NoData>}
    </>
  )
}

/**
 * The first two groups of lines are drawn for every event. The nurse's and the doctor's depend on
 * nurseUId and drUId, so an event that has just a nurse's id gets three groups.
 */
const Event = ({ of }: { of: MedicalEvent }) => (
  <div class="card-box grid gap-3">
    <EventLines of={of} names={['reportedAt', 'class', 'description']} />
    <EventLines of={of} title="First Observations" names={['symptoms', 'specialNeeds']} />
    {of.nurseUId && <EventLines of={of} title="Nurse Observations" names={findings} />}
    {of.drUId && <EventLines of={of} title="Doctor's Observations" names={['doctorName', 'remark']} />}
  </div>
)
