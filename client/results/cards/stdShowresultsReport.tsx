/*
 * Draws charts and tables that compare one student with the class. The page finds the sheet in
 * context and lists its details; Standing then asks for the analysis of that sheet, and Charts
 * draws the answer. Without a sheet the page offers the way back to the list of results.
 */
import { GraduationCap } from 'lucide-preact'
import type { ClassStanding } from '../../../contract/results/analytics.ts'
import { notRanked, type StudentResultSheet, whyNotRanked } from '../../../contract/results/resultSheets.ts'
import { _ } from '../../core/texts/index.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing, NoData, Shown, WayTo } from '../../kit/states.tsx'
import { MarksTable } from '../MarksTable.tsx'
import { useOpenResult, useStanding } from './openResult.ts'

/** How the student stands in the class by the sheet in context. */
export default function StdShowresultsReport() {
  const { sheet, named, asked } = useOpenResult()
  return (
    <Page title={_('stdShowresultsReport_1', 'Scores, Results - Details')} icon={GraduationCap}>
      {sheet ? (
        <Card>
          <Details
            of={[
              [_('stdShowresultsReport_3', 'Student ID'), named],
              [_('stdShowresultsReport_4', 'Class'), sheet.resCls],
              [_('stdShowresultsReport_5', 'Results for'), sheet.resType],
              [_('stdShowresultsReport_6', 'Year'), sheet.currYear],
            ]}
          />
        </Card>
      ) : (
        <Missing of={asked}>
          {_('noData', 'No Data available')} <WayTo href="/stdResults">Choose a result</WayTo>
        </Missing>
      )}
      {sheet && <Standing of={sheet} />}
    </Page>
  )
}

/**
 * A component of its own because useStanding is a hook that needs a sheet: the page may have none
 * yet, and a hook cannot be called conditionally there.
 */
const Standing = ({ of }: { of: StudentResultSheet }) => (
  <Shown of={useStanding(of)}>{standing => <Charts of={standing} />}</Shown>
)

function Charts({ of: { barp, bar, radar = [] } }: { of: ClassStanding }) {
  // Both lists go into one row of siblings keyed by chartid, so an id may not occur in both.
  const charts = [...barp, ...bar]
  // An absent radar counts as empty, so the message appears only when none of the three lists has
  // anything to draw.
  if (!charts.length && !radar.length) return <NoData>This result has no marks to compare.</NoData>
  // Each table line starts with its label, under 'Type', and its figures follow in the order of
  // labela. The explanation of a missing rank stands under a table only if one of its lines
  // contains that mark.
  return (
    <>
      {charts.map(({ chartid, data }) => (
        <Card key={chartid}>
          <Chart of={data} />
        </Card>
      ))}
      {radar.map(({ label, charts, labela, table }) => (
        <section key={charts.chartid} class="card-box grid grid-cols-1 gap-3 text-sm">
          <h2 class="text-center font-semibold text-base">
            {_('stdShowresultsReport_8', 'Analysis for')} - {label}
          </h2>
          <Chart of={charts.data} />
          <MarksTable
            label={label}
            headings={[_('stdShowresultsReport_9', 'Type'), ...labela]}
            rows={table.map(line => [line.label, ...line.data])}
          />
          {table.some(line => line.data.includes(notRanked)) && <p class="text-base-content/70">{whyNotRanked}</p>}
        </section>
      ))}
    </>
  )
}
