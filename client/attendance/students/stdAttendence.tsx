/*
 * Shows a student's absences in two forms, a short list and a full one with a chart, and has a tab
 * for leave between them. Both forms draw on one answer, which the page asks for above the tabs.
 * That answer is paired with a string made from cached notes and notifications, which changes when
 * there may be something new to load.
 */
import { CalendarCheck } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { AbsenceEntry, StudentAbsences } from '../../../contract/attendance/calls.ts'
import { acting } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { type Answered, useAnswer, useNews } from '../../core/service/answers.ts'
import { Notifications, StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card } from '../../kit/Page.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { StdLeaveRequest } from '../studentLeave/StdLeaveRequest.tsx'

/** When the student in context was absent, and leave: what was asked for, and asking for more. */
export default function StdAttendence() {
  const absences = useAbsences()
  // The first tab is named by its label, so the text asked for there must be the same as that of
  // the Apply tab. The short list simply cuts the first ten entries and so relies on the order of
  // the answer. The chart is left out when the answer has none.
  return (
    <StudentPage title={_('stdAttendence_0', 'Attendance, Absence, Apply for Leave')} icon={CalendarCheck}>
      <Tabs
        // News of a leave name it.
        first={state.record && _('stdAttendence_3', 'Apply')}
        tabs={[
          [
            _('stdAttendence_2', 'Absence'),
            () => (
              <Absences of={absences}>
                {({ alist }) => (
                  <Details
                    of={alist.slice(0, 10)}
                    about={_('stdAttendence_12', 'Shows latest 10 records (Click on Analytics for more details)')}
                  />
                )}
              </Absences>
            ),
          ],
          [_('stdAttendence_3', 'Apply'), () => <StdLeaveRequest />],
          [
            _('stdAttendence_7', 'Analytics'),
            () => (
              <Absences of={absences}>
                {({ charts, alist }) => (
                  <>
                    {charts?.[0] && (
                      <Card>
                        <Chart id="AbsenceTrend11" of={charts[0]} />
                      </Card>
                    )}
                    <Details of={alist} about={_('stdAttendence_13', 'Shows last 100 records only')} />
                  </>
                )}
              </Absences>
            ),
          ],
        ]}
      />
    </StudentPage>
  )
}

/**
 * Loads the absences of the student in context and watches two sources for changes: the student's
 * absence notes and the newest notification that opens this student.
 */
function useAbsences() {
  const { ready } = useSubscription('studentother', state.student, 'Absent', acting.value)
  const answer = useAnswer('stdAbs', state.student)
  // Newest first, because the string below takes the time of the first note as that of the latest.
  const notes = StudentOther.find({ msgType: 'Absent', studentID: state.student }, { sort: { creationDate: -1 } })
  // Whoever has seen a late child hasn't changed these notes, but the family is told.
  const told = Notifications.find({ 'data.post.opens.student': state.student }, { sort: { timestamp: -1 }, limit: 1 })
  // Three notes, the newest created at 1000, and a notification n7 give '3 1000 n7'. The count
  // shows a note that was removed, the time one that was replaced, and the id a new notification.
  // With no notes and no notification the string is '0 undefined undefined', which is still a
  // steady value to compare.
  useNews(answer, ready, `${notes.length} ${notes[0]?.creationDate.getTime()} ${told[0]?._id}`)
  return answer
}

/**
 * Passes the answer on only if it has an alist. Both callers can therefore read its fields without
 * checks of their own.
 */
const Absences = ({
  of,
  children,
}: {
  /**
   * The answer may also be a bare empty array, which has no alist, so the test with 'in' tells the
   * two apart and narrows the type.
   */
  of: Answered<StudentAbsences | []>
  children: (absences: StudentAbsences) => ComponentChildren
}) => <Shown of={of}>{answer => ('alist' in answer ? children(answer) : <NoData>No absences</NoData>)}</Shown>

/**
 * The caption is only text: the caller decides how many entries are passed in. An absence without
 * a subject is shown as one for the whole day.
 */
const Details = ({ of, about }: { of: AbsenceEntry[]; about: string }) => (
  <Card title={_('stdAttendence_8', 'Absence Details')}>
    <p class="-mt-2 mb-3 text-base-content/70 text-sm italic">{about}</p>
    <Table
      rows={of}
      columns={[
        [_('stdAttendence_9', 'Date'), absence => <span class="whitespace-nowrap">{absence.cdate}</span>],
        [_('stdAttendence_10', 'Class'), absence => formatcls(absence.classId)],
        [_('stdAttendence_11', 'Subject'), absence => absence.subject || 'All Day'],
        [_('stdAttendence_11_1', 'Class Type'), absence => absence.classType],
      ]}
    />
  </Card>
)
