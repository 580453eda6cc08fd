/*
 * Makes report pages on tag swipes for one kind of person. `swipeReport` is called with a title, a
 * loader and the columns that identify a person, and returns a component. Pressing its button asks
 * for two dates, turns them into a range for `make`, and the answer fills a chart and up to four
 * lists. Callers should create the page once, at module level, since each call returns a new
 * component type and Preact would remount it.
 */
import { ChartColumn } from 'lucide-preact'
import type { DatasetChart } from '../../../contract/charts.ts'
import { type CalendarDate, dateOf, dayAt } from '../../../contract/days.ts'
import type { PersonKind } from '../../../contract/people/person.ts'
import type { Swiped, SwipeReport } from '../../../contract/people/tags.ts'
import { state } from '../../core/person/state.ts'
import { ldate, ldatet, ldatetime } from '../../core/school/helpers.ts'
import { asking } from '../../core/work/actions.ts'
import { useReport, withReason } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card } from '../../kit/Page.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { NoData } from '../../kit/states.tsx'

/**
 * An end left blank in the question stays undefined in the range.
 */
type End = CalendarDate | undefined

interface Props<Person> {
  title: string
  of: PersonKind
  /**
   * Receives exactly what `run` below assembles: the school and the two ends, first date first.
   */
  make: (range: { school: string; dt: [End, End] }) => Promise<SwipeReport<Person>>
  /** What tells who it is. */
  person: [title: string, holds: (person: Person) => string][]
}

/**
 * Asks for the dates one after the other; the order matters because `run` reads them by position.
 */
const askRange = asking.inSteps([
  { title: 'From Date', type: 'date' },
  { title: 'To Date', type: 'date' },
])

/**
 * Shared by the error list, which puts the bare ID in front, and the detail list, which puts the
 * person's columns there.
 */
const swipeColumns: Column<Swiped>[] = [
  ['Date', 'date'],
  ['Check In', 'checkIn', { as: 'time' }],
  ['Check Out', 'checkOut', { as: 'time' }],
  ['Swipes', 'mcount'],
]

export const swipeReport = <Person extends object>({ title, of, make, person }: Props<Person>) =>
  function SwipeReportPage() {
    const report = useReport(make, { ...withReason, blank: true })
    async function run() {
      // Read before the questions, so the report stays with the school that was current when the
      // button was pressed.
      const school = state.school!
      // An undefined answer ends the run without a call. A blank day doesn't: two blanks give
      // [undefined, undefined], and the report still runs.
      const days = (await askRange())?.map(day => (day ? dateOf(day) : undefined))
      if (days) await report.run({ school, dt: [days[0], days[1]] })
    }
    return (
      <ReportPage
        title={title}
        icon={ChartColumn}
        of={report}
        buttons={<Button onClick={run}>Run Report for {of}</Button>}
      >
        {({ dtf, dtt, data, summ, err, chk, mlist, good }) => (
          <>
            <Card title={`Reports range from ${ldatet(dtf)} to ${ldatet(dtt)}`}>
              <Chart id="cc1" of={chartOf(of, data, dayAt(dtf) === dayAt(dtt))} />
            </Card>
            <List
              title="Summary List"
              rows={summ}
              columns={[
                ['Date', 'dt'],
                ['Swiped Nos', 'pcnt'],
                ['Total', 'tcnt'],
              ]}
            />
            <List title="Error List" rows={err} columns={[['ID', 'id'], ...swipeColumns]} />
            {chk && <List title="Missing Swipe Details" rows={mlist} columns={person} />}
            <List title="Swipe Details" rows={good} columns={[...person, ...swipeColumns]} />
          </>
        )}
      </ReportPage>
    )
  }

/**
 * `NoInfer` lets `rows` alone settle R, so a column that doesn't fit the rows is a type error
 * instead of changing R.
 */
type ListProps<R> = { title: string; rows: R[]; columns: Column<NoInfer<R>>[] }

const List = <R extends object>({ title, rows, columns }: ListProps<R>) => (
  <Card title={title}>
    {rows.length ? <ReportTable rows={rows} columns={columns} /> : <NoData>No Data .....</NoData>}
  </Card>
)

/** Every bar bears its own day or time. */
function chartOf(label: string, data: SwipeReport<object>['data'], isOneDay: boolean): DatasetChart {
  // A range within one day gets `ldatetime` labels, because its bars would otherwise all carry the
  // same date; a longer range gets `ldate` labels. Labels and values come from the same array in
  // the same order, so bar i keeps its label i.
  const labels = data.map(({ x }) => (isOneDay ? ldatetime(x) : ldate(x)))
  return { type: 'bar', data: { labels, datasets: [{ label, data: data.map(({ y }) => y) }] } }
}
