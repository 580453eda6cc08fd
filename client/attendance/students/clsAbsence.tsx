/*
 * Shows the attendance of one class under two tabs, with the class read from the shared state
 * rather than passed down. The first tab draws one answer of useClassDay as two tables, the day's
 * entries and the day's leave, and gives staff a dialog above them in which a roll call is loaded,
 * marked and submitted through useTaking. The second tab asks the server for charts and history
 * only when its button is pressed.
 */
import { ClipboardCheck } from 'lucide-preact'
import type { RollCallLine } from '../../../contract/attendance/calls.ts'
import { subjectNames } from '../../../contract/classes/classyear.ts'
import { formatDay, today } from '../../../contract/days.ts'
import { isFamily, isStaff } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Classyear } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { DateField, TakingDialog } from '../TakingParts.tsx'
import { useTaking } from '../taking.ts'
import { AttendanceEntries } from './AttendanceEntries.tsx'
import { useClassDay } from './news.ts'
import { type Lesson, LessonChoices, ofClass, Roll } from './Roll.tsx'

/** Attendance of the class in context: today's, taking it, and what it comes to over time. */
export default function ClsAbsence() {
  // With the class as key, Preact builds the tabs anew when the class in context changes, so
  // component state held inside them can't carry over from one class to the next.
  return (
    <Page title={_('clsAbsence_1', 'Absence')} icon={ClipboardCheck} about={formatcls(state.class)}>
      <Tabs
        key={state.class}
        tabs={[
          [_('clsAbsence_6', 'Take Attendance'), () => <Today />],
          [_('clsAbsence_7', 'Analytics'), () => <Analytics />],
        ]}
      />
    </Page>
  )
}

/**
 * The dialog stands outside Shown, so staff can take attendance whether or not the day's answer
 * has come. Both tables depend on that answer. An empty leave list means less to a family than to
 * others, hence the two texts: a family is told that other children's leave isn't shown.
 */
function Today() {
  // useClassDay hands the takenAt times of the day's records to useNews as one joined string. A
  // second lesson or a corrected record changes that string, even where the number of records
  // stays the same.
  const answer = useClassDay(today())

  return (
    <>
      {isStaff() && <TakeAttendance />}
      <Shown of={answer}>
        {({ alist, hlist }) => (
          <>
            <Card title={_('clsAbsence_8', "Today's Attendance")}>
              <AttendanceEntries
                entries={alist}
                date={_('clsAbsence_9', 'Date')}
                empty={_('clsAbsence_15', 'No Attendance Taken Today')}
              />
            </Card>
            <Card title={_('clsAbsence_16', 'List of Students applied Today')}>
              <Table
                rows={hlist}
                named={1}
                empty={
                  isFamily()
                    ? 'No leave in your family today. That of others isn’t shown.'
                    : _('clsAbsence_23', 'No Student Applied for Leave Today')
                }
                columns={[
                  [_('clsAbsence_17', 'Id'), leave => leave.sid],
                  [_('clsAbsence_18', 'Name'), leave => leave.sname],
                  [_('clsAbsence_19', 'Note'), leave => leave.leaveNote],
                  [
                    <TwoLines key="start" of={[_('clsAbsence_20', 'Start'), _('clsAbsence_21', 'Date')]} />,
                    leave => formatDay(leave.leaveStartDate),
                  ],
                  [
                    <TwoLines key="end" of={[_('clsAbsence_22', 'End'), _('clsAbsence_21', 'Date')]} />,
                    leave => formatDay(leave.leaveEndDate),
                  ],
                ]}
              />
            </Card>
          </>
        )}
      </Shown>
    </>
  )
}

/**
 * Taking attendance for this class alone: the class is fixed by the context, and only lesson and
 * date are left to choose.
 */
function TakeAttendance() {
  useSubscription('classes1', account.value ?? undefined)
  // The class is part of the name under which entries are kept, so unsubmitted marks of one class
  // don't turn up in another. The start values hold only until something is chosen or loaded: a
  // roll call loaded on one day keeps that date after midnight, though today() has moved on.
  const taking = useTaking<Lesson, RollCallLine>({
    about: ['class attendance', state.class],
    start: { date: today(), classId: state.class },
    ...ofClass,
  })
  // As long as the class isn't in the cache, findOne gives nothing and subjectNames gets undefined
  // instead of a list.
  const subjects = [...subjectNames(Classyear.findOne(state.class)?.subList).values()]
  return (
    <TakingDialog of={taking} label={_('clsHomeTile_15', 'Take Attendance')}>
      <div class="grid gap-4 sm:grid-cols-3">
        <LessonChoices of={taking} subjects={subjects} />
        <DateField of={taking} />
      </div>
      <Roll
        of={taking}
        numbers={`${_('clsAbsence_34', 'ID')} - ${_('clsAbsence_35', 'Roll')} ${_('clsAbsence_36', 'No.')}`}
      />
    </TakingDialog>
  )
}

function Analytics() {
  // The class is read when the report is run, not when the tab is drawn. The exclamation mark only
  // satisfies the type and checks nothing at run time.
  const report = useReport(() => call('clsAbs', state.class!))
  // An answer without stat counts as no data, whatever else it holds. The title of a chart is both
  // its key and its id, so titles must differ within one report.
  return (
    <>
      <Button class="sm:justify-self-start" onClick={report.run}>
        {_('clsAbsence_24', 'Show Analytics')}
      </Button>
      <ReportResult of={report}>
        {({ stat, charts, alist }) =>
          stat ? (
            <>
              {charts.map(({ title, data }) => (
                <Card key={title}>
                  <Chart id={title} of={data} />
                </Card>
              ))}
              <Card title={_('clsAbsence_2', 'Attendance History')}>
                <AttendanceEntries entries={alist} date={_('clsAbsence_21', 'Date')} />
              </Card>
            </>
          ) : (
            <NoData />
          )
        }
      </ReportResult>
    </>
  )
}
