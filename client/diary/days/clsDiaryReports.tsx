/*
 * Asks for a report on the class diary between two dates and shows the answer below the form. The
 * form hands its request to report.run, and ReportResult passes the value that comes back to
 * Result, which draws the terms, a table with a line per day, and the charts. Small helpers choose
 * between a mark, a number and a blank for each cell, and keep Sundays blank apart from date and
 * day.
 */
import { BookOpen } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../../contract/days.ts'
import { ClsDiaryReports, type DayLine, type DiaryReport, entryStates } from '../../../contract/diary/requests.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { sentences } from '../../core/work/notices.ts'
import { useReport } from '../../core/work/reports.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Details } from '../../kit/Details.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { Table } from '../../kit/Table.tsx'
import { Circle } from './DayParts.tsx'

/**
 * Used in two places: joined with the reason when the report fails, and alone as the form's own
 * message.
 */
const failed = 'Some problem with Data entered or System '

/** How well the diary of a class was kept over some days, and what it says. */
export default function ClsDiaryReportsPage() {
  // The texts for success stand here, and the form below gets an empty `done`, so that one request
  // isn't announced twice.
  const report = useReport((request: ClsDiaryReports) => call('dairyClsReport', request), {
    kept: 'diary',
    blank: true,
    done: ['Success!', 'Got Data - processing now'],
    failed: why => ['Error!', sentences(failed, why)],
  })
  // School and class are taken from the state through `stamp`, so the report is about the class
  // that the page's heading names.
  return (
    <Page
      title={_('clsDiaryReports_1', 'Class Diary Reports')}
      icon={BookOpen}
      about={formatcls(state.class)}
      classMenu
      wide
    >
      <Card>
        <RecordForm
          schema={ClsDiaryReports}
          stamp={{ schoolId: state.school, classId: state.class }}
          save={report.run}
          submit="Create Report"
          done=""
          failed={failed}
          passing
        />
      </Card>
      <ReportResult of={report}>{value => <Result of={value} />}</ReportResult>
    </Page>
  )
}

/**
 * Rests on the service sending exactly "Sun". With another spelling a Sunday would lose its tone
 * and be shown like a day on which entries count.
 */
const isSunday = (line: DayLine) => line.day === 'Sun'
/**
 * Wraps the drawing of a cell so that it gives false on a Sunday, which Preact renders as nothing.
 * Date and day aren't wrapped, so the line itself can still be read.
 */
const onWeekdays = (cell: (line: DayLine) => ComponentChildren) => (line: DayLine) => !isSunday(line) && cell(line)
/**
 * Has three outcomes: nothing where no entry was due, a mark for an entry that was made, and
 * otherwise the mark for a missing one. Without the first, a day that needed no entry would look
 * neglected.
 */
const circle = (entry: number) => entry !== entryStates.notDue && <Circle entered={entry === entryStates.made} />

/**
 * The counts are guarded because Preact prints a bare 0. With 12 entered the cell shows 12; with
 * none entered and 20 missing it shows the mark for missing; with none of either it stays blank.
 * Both lists of charts go into one grid with `chartid` as the key, so an id must not occur in
 * both.
 */
const Result = ({ of: { opt, results, chart, chart2 } }: { of: DiaryReport }) => (
  <>
    <Card title={_('clsDiaryReports_1', 'Class Diary Reports')}>
      <Details
        of={[
          ['Class', opt.classId],
          ['From Date', formatDay(opt.fromDate)],
          ['To Date', formatDay(opt.toDate)],
          ['Type', opt.typeOfReport],
        ]}
      />
    </Card>
    <Card>
      <Table
        rows={results}
        cards={false}
        toneOf={line => (isSunday(line) ? 'waiting' : undefined)}
        columns={[
          ['Date', line => <span class="whitespace-nowrap">{formatDay(line.rDate)}</span>],
          ['Day', line => line.day],
          ['Teacher', onWeekdays(line => circle(line.tReview))],
          ['Score', onWeekdays(line => circle(line.tScore))],
          [
            'Student/Parent Entered',
            onWeekdays(line => line.studentY || (line.studentN > 0 && <Circle entered={false} />)),
          ],
          ['Not Entered', onWeekdays(line => line.studentN || '')],
          ['Not Entered Ids', onWeekdays(line => line.slist.length > 0 && <Names of={line.slist} />)],
        ]}
      />
    </Card>
    <div class="grid grid-cols-1 gap-4 lg:grid-cols-2">
      {[...chart, ...chart2].map(({ chartid, chartdata }) => (
        <Card key={chartid} title={chartid}>
          <Chart of={chartdata} />
        </Card>
      ))}
    </div>
  </>
)

/** A whole class of names on each of thirty days would bury the table: a long list opens when it is asked for. */
function Names({ of }: { of: DayLine['slist'] }) {
  // Built once for both ways of showing them. The student's id is the key, so a student may stand
  // in a day's list only once.
  const names = of.map(({ studentID, studentName }) => (
    <div key={studentID} class="whitespace-nowrap">{`${studentID}-${studentCalled({ studentName, studentID })}`}</div>
  ))
  // Five names are still shown openly; with six the cell shows "6 students" and opens on a click.
  if (names.length <= 5) return <>{names}</>
  return (
    <details>
      <summary class="cursor-pointer whitespace-nowrap py-1">{names.length} students</summary>
      {names}
    </details>
  )
}
