/*
 * Runs a report on the students, teachers or health of a chosen class. The buttons wait for the
 * `classes1` subscription, because a click reads the classes from the local cache to offer the
 * choice. The chosen class then goes to the server with the method of the button, and the markup
 * that returns fills the one result they share.
 */
import { ClipboardList } from 'lucide-preact'
import { runningFirst } from '../../../contract/classes/years.ts'
import { choiceOf } from '../../../contract/reports/classChoice.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Classyear } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { dismiss, toast } from '../../core/work/notices.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { NotRun, ReportResult } from '../../kit/report/ReportResult.tsx'
import { Written } from '../../kit/report/Written.tsx'
import { Arrived } from '../../kit/states.tsx'
import { askClass } from '../askClass.ts'

/**
 * `as const` keeps the method names as literals, so `Kind` and the `call` below accept these three
 * and no other string. `pause` is only the punctuation inside the waiting notice.
 */
const reports = [
  { label: 'Class Student-list Report', method: 'clsStudentlist', pause: ' ..' },
  { label: 'Class Teacher-list Report', method: 'clsTeacherlist', pause: '....' },
  { label: 'Class Health Report', method: 'clsStudentHealth', pause: '....' },
] as const
type Kind = (typeof reports)[number]

/** The students, the teachers or the health of one class or of all. */
export default function ClsReps() {
  // Used just to know when the classes have arrived; the records themselves are read in `start`.
  const classes = useSubscription('classes1')
  // Takes only the `failed` part of `patiently`; the notice about waiting is put up by `start`.
  const report = useReport((method: Kind['method'], cls: string) => call(method, { school: state.school!, cls }), {
    failed: patiently.failed,
  })

  // The order matters: the old result goes first, then the class is chosen, and the notice spans
  // the run. Leaving without a class ends it there, with the old result already cleared.
  async function start({ method, pause }: Kind) {
    report.clear()
    // Active classes of this school, sorted by class and then section, before the current year is
    // taken into account.
    const active = runningFirst(
      Classyear.find({ schoolID: state.school, status: true }, { sort: { class1: 1, section: 1 } }),
      school()?.currYear,
    )
    const cls = await askClass(choiceOf(active))
    if (!cls) return
    // For the teacher list of class X it reads "may take some time....Report for X".
    const notice = toast.info(`Please be patient ..may take some time${pause}Report for ${cls}`, 'info')
    await report.run(method, cls)
    dismiss(notice)
  }

  return (
    <Page title="Class/Group Report" icon={ClipboardList} wide>
      <Arrived of={classes} rows={1}>
        <ReportButtons>
          {reports.map(kind => (
            <Button key={kind.label} onClick={() => start(kind)}>
              {kind.label}
            </Button>
          ))}
          <a class="btn btn-ghost text-primary underline" href="/exceldataclsstd">
            Class Student Tabular List
          </a>
        </ReportButtons>
      </Arrived>
      <NotRun of={[report]} />
      <ReportResult of={report} quiet>
        {markup => <Written of={markup} />}
      </ReportResult>
    </Page>
  )
}
