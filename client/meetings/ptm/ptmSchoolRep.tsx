/*
 * Fetches the report of one meeting from the server and lays it out as charts, key figures and two
 * lists of remarks. PtmSchoolRep makes the call and passes the answer through ReportResult to
 * Result, which only arranges it. Remarks draws one table and serves both lists, by class and by
 * teacher.
 */
import { ChartColumn } from 'lucide-preact'
import { type PtmReport, ptmFigures } from '../../../contract/meetings/ptm.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { useOpeningReport } from '../../core/work/reports.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { NoData } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'

/** How many families came to a meeting, and what the teachers remarked. */
export default function PtmSchoolRep() {
  const meeting = state.record!
  // The meeting's id is both the argument of the call and what the report is about, so the two
  // must stay the same value.
  const report = useOpeningReport(() => call('ptmrep', meeting), {
    about: meeting,
    failed: () => ['Error', 'Error fetching data'],
  })
  return (
    <Page
      title={_('ptmSchoolRep_1', 'PTM Report')}
      icon={ChartColumn}
      actions={
        <a class="btn btn-ghost" href="/ptmschool">
          {_('ptmSchool_3', 'List of PTMs')}
        </a>
      }
    >
      <ReportResult of={report}>{result => <Result of={result} />}</ReportResult>
    </Page>
  )
}

/**
 * The figures in col2 carry no names: each belongs to the entry of ptmFigures at the same
 * position, so the server's order and that list must agree. A col2 that is too short leaves the
 * last figures blank. Inside the two lists of remarks, cls hides the outer cls, which is the data
 * of the second chart. Classes are keyed by name and must be distinct, while teachers are keyed by
 * position, so equal names do no harm.
 */
const Result = ({ of: { desc, skl, cls, col2, cteach, teachc } }: { of: PtmReport }) => (
  <>
    <Card title={`${_('ptmSchoolRep_2', 'Summary for')} ${desc}`}>
      <Chart of={skl} id="myChart2" />
    </Card>
    <Card title={_('ptmSchoolRep_3', 'Classwise Overview')}>
      <Chart of={cls} id="myChart4" />
    </Card>
    <Card title={_('ptmSchoolRep_4', 'Overall Stat')}>
      <dl class="grid grid-cols-2 gap-2 sm:grid-cols-4">
        {ptmFigures.map((name, index) => (
          <div key={name} class="grid content-between rounded-field bg-base-200 p-3">
            <dt class="text-sm">{name}</dt>
            <dd class="font-semibold text-xl">{col2[index]}</dd>
          </div>
        ))}
      </dl>
    </Card>
    <Card title={_('ptmSchoolRep_5', 'ClassWise Remarks')}>
      {!cteach.length && <NoData />}
      {cteach.map(({ cls, teacher }) => (
        <Remarks
          key={cls}
          title={`${_('ptmSchoolRep_6', 'Class')} - ${cls}`}
          by={_('ptmSchoolRep_7', 'Teacher Name')}
          rows={teacher.map(each => [each.teacherName, each.remark])}
        />
      ))}
    </Card>
    <Card title={_('ptmSchoolRep_9', 'Teacher Remarks')}>
      {!teachc.length && <NoData />}
      {teachc.map(({ teacherName, cls }, index) => (
        <Remarks
          key={index}
          title={`${_('ptmSchoolRep_10', 'Teacher')} - ${teacherName}`}
          by={_('ptmSchoolRep_6', 'Class')}
          rows={cls.map(each => [each.cls, each.remark])}
        />
      ))}
    </Card>
  </>
)

/**
 * Each row pairs a name with all its remarks, and each remark gets its own paragraph. The fixed
 * width of the first column lines up the tables that stand below each other.
 */
const Remarks = ({ title, by, rows }: { title: string; by: string; rows: [name: string, remarks: string[]][] }) => (
  <section class="mt-4 [&_th:first-child]:w-1/4">
    <h3 class="mb-2 font-medium">{title}</h3>
    <Table
      rows={rows}
      columns={[
        [by, ([name]) => name],
        [_('ptmSchoolRep_8', 'Remarks'), ([, remarks]) => remarks.map((remark, index) => <p key={index}>{remark}</p>)],
      ]}
    />
  </section>
)
