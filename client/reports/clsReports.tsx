/*
 * Runs the lists and attendance reports of the class in context and shows the results below the
 * buttons. Reports is mounted only once a class is chosen, and it keeps four separate results.
 * Before a run, the results that must give way are cleared: a list or the report by date clears
 * everything, while the two student wise reports clear only the list. These two can therefore
 * stand below the report by date and below each other, and are scrolled into view when they come.
 */
import { ClipboardList, List } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { AttendanceDetails, AttendanceTotals, ReportPeriod } from '../../contract/attendance/reports.ts'
import { AbsencesByDate, Grids } from '../attendance/index.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { formatcls } from '../core/school/helpers.ts'
import { call } from '../core/service/connection.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { patiently, useReport } from '../core/work/reports.ts'
import { FaceButton } from '../kit/ActionButton.tsx'
import { DialogButton } from '../kit/DialogButton.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { ReportButtons } from '../kit/report/ReportButtons.tsx'
import { type Period, period, ReportForm } from '../kit/report/ReportForm.tsx'
import { NotRun, ReportResult } from '../kit/report/ReportResult.tsx'
import { Written } from '../kit/report/Written.tsx'
import { NoData } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'

const face = { icon: List, look: 'soft' } as const

/** The lists and the attendance of the class in context. */
export default function ClsReports() {
  return (
    <Page title={_('clsReports_1', 'Reports')} icon={ClipboardList} about={formatcls(state.class)} classMenu wide>
      {state.class ? <Reports code={state.school!} cls={state.class} /> : <NoData>Choose a class first</NoData>}
    </Page>
  )
}

function Reports({ code, cls }: { code: string; cls: string }) {
  const blank = { blank: true }
  // Both lists share one result, with the method as the argument of the run, so the teachers take
  // the place of the students and the other way round.
  const list = useReport(
    (method: 'clsStudentlist' | 'clsTeacherlist') => call(method, { school: code, cls }),
    patiently,
  )
  // The arguments go by position: here the class comes after three flags, while the two calls
  // below take it right after the period.
  const days = useReport(({ from, to }: Period) => call('schlAbs4', code, from, to, true, false, false, cls))
  const students = useReport(({ from, to }: Period) => call('schlAbs5', code, from, to, cls), blank)
  const grids = useReport(({ from, to }: Period) => call('schlAbs6', code, from, to, cls), blank)

  /** A report takes the place of these. */
  const instead =
    <A,>(others: { clear(): void }[], run: (chosen: A) => Promise<boolean>) =>
    (chosen: A) => {
      // Clearing comes before the run, so old results vanish at once and do not stand under a new
      // request while it is under way.
      for (const other of others) other.clear()
      // The promise is handed back, as the form that started the run receives it.
      return run(chosen)
    }
  // Contains the report that is about to run as well, so repeating it also removes its own earlier
  // result.
  const all = [list, days, students, grids]
  const runList = instead(all, list.run)
  // The feature is checked at the press. If it is off, a message appears and nothing is cleared,
  // so reports already on display stay.
  const listStudents = () =>
    shows('studentContacts')
      ? runList('clsStudentlist')
      : toast.error('You are not allowed to run this report', 'error')

  // Both student wise dialogs have this heading; only their buttons differ, the second ending in
  // "- Visual".
  const studentWise = 'Attendance Report (Student wise)'
  // Each row holds the button's label, the heading in the dialog and the run. The label is also
  // the key, so it must be unique. For example, running the student wise report after the one by
  // date leaves both on display, but running the one by date again removes both first.
  const overPeriods = [
    ['Run Attendance Report', 'Attendance Report Class', instead(all, days.run)],
    [`Run ${studentWise}`, studentWise, instead([list], students.run)],
    [`Run ${studentWise} - Visual`, studentWise, instead([list], grids.run)],
  ] as const

  return (
    <>
      <ReportButtons>
        <FaceButton {...face} label="Run Student Report" onClick={listStudents} />
        <FaceButton {...face} label="Run Teacher Report" onClick={() => runList('clsTeacherlist')} />
        {overPeriods.map(([label, heading, run]) => (
          <DialogButton key={label} {...face} label={label} title="Attendance Report" light>
            {() => (
              <>
                <h3 class="mb-3 font-semibold">{heading}</h3>
                <ReportForm choices={period()} run={run} />
              </>
            )}
          </DialogButton>
        ))}
      </ReportButtons>
      <NotRun of={all} />
      <ReportResult of={list} quiet>
        {markup => <Written of={markup} />}
      </ReportResult>
      <ReportResult of={days} quiet>
        {report => <Days of={report} />}
      </ReportResult>
      <ReportResult of={students} quiet>
        {report => (
          <BroughtIntoView>
            <DaysOfLeave of={report} />
          </BroughtIntoView>
        )}
      </ReportResult>
      <ReportResult of={grids} quiet>
        {report => (
          <BroughtIntoView>
            <Grids of={report} />
          </BroughtIntoView>
        )}
      </ReportResult>
    </>
  )
}

/**
 * As a ref it gets the element on mounting and null on unmounting, hence the optional call. It has
 * to stay outside the component: a function created in each render would be a new ref every time
 * and scroll again. With "nearest" the page moves no further than needed, and not at all if the
 * block is already in view.
 */
const reveal = (element: Element | null) => element?.scrollIntoView({ block: 'nearest' })

/** For a report that joins others: below them, nobody would see that it has come. */
const BroughtIntoView = ({ children }: { children: ComponentChildren }) => (
  <div ref={reveal} class="grid scroll-my-20 grid-cols-1 gap-4">
    {children}
  </div>
)

/**
 * Stands for a report that has come but whose absDetail2 is missing or empty, which differs from
 * one not run yet.
 */
const notTaken = <NoData>No attendance was taken in this period</NoData>

/**
 * Takes the period from the report itself and not from the form, so the dates belong to the
 * figures below them.
 */
const Between = ({ of: { sDate, eDate } }: { of: ReportPeriod }) => (
  <p class="mb-3 text-base-content/70 text-sm">
    From {sDate} To {eDate}
  </p>
)

/**
 * The absences come grouped by class, so there is a section for each group, even though the page
 * asks for a single class.
 */
const Days = ({ of }: { of: AttendanceDetails }) =>
  of.absDetail2?.length ? (
    <Card title="Attendance Report">
      <Between of={of} />
      {of.absDetail2.map(each => (
        <section key={each.class}>
          <h3 class="mb-2 font-medium">Class: {each.class}</h3>
          <AbsencesByDate of={each.details} classTypes={false} />
        </section>
      ))}
    </Card>
  ) : (
    notTaken
  )

/**
 * One row for each student with the number of days. The index counts from 0, so the first row gets
 * number 1.
 */
const DaysOfLeave = ({ of }: { of: AttendanceTotals }) =>
  of.absDetail2?.length ? (
    <Card title="Student Wise Attendance Report">
      <Between of={of} />
      <Table
        rows={of.absDetail2}
        named={2}
        columns={[
          ['S.No', (_student, index) => index + 1],
          ['Student ID', each => each.studentID],
          ['Student Name', each => each.studentName],
          ['Number of days leave taken', each => each.count],
        ]}
      />
    </Card>
  ) : (
    notTaken
  )
