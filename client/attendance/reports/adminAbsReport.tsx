/*
 * Offers two attendance reports, each with its form in a dialog, and shows the outcome below the
 * buttons. The state of both reports lives in the page and not in the dialogs, so a result stays
 * when its dialog closes. The forms get `runMissed` and `runTaken` instead of the reports' own
 * `run`, because starting one report has to clear the other.
 */
import { ClipboardList } from 'lucide-preact'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import type { Period } from '../../kit/report/ReportForm.tsx'
import { NotRun, ReportResult } from '../../kit/report/ReportResult.tsx'
import { Missed, MissedForm, useMissed } from './Missed.tsx'
import { type Chosen, Taken, TakenForm, useTaken } from './Taken.tsx'

/** The school's absence reports, one at a time. */
export default function AdminAbsReport() {
  const missed = useMissed({ kept: 'missed attendance', blank: true })
  const taken = useTaken(true, { kept: 'attendance taken', blank: true })
  // Clearing comes before the run, so the old result of the other report doesn't stand beside the
  // new one. What `run` returns is handed on to the form.
  const runMissed = (period: Period) => {
    taken.clear()
    return missed.run(period)
  }
  const runTaken = (chosen: Chosen) => {
    missed.clear()
    return taken.run(chosen)
  }
  return (
    <Page title="Absence Report" icon={ClipboardList} wide>
      <ReportButtons>
        <DialogButton label="Missed Attendance" title="Missed Attendance">
          {close => <MissedForm run={runMissed} onDone={close} />}
        </DialogButton>
        <DialogButton label="Classwise Attendance Report" title="Classwise Attendance Report">
          {close => <TakenForm inFull run={runTaken} onDone={close} />}
        </DialogButton>
      </ReportButtons>
      <NotRun of={[missed, taken]} />
      <ReportResult of={missed} quiet>
        {days => <Missed of={days} />}
      </ReportResult>
      <ReportResult of={taken} quiet>
        {sections => <Taken of={sections} inFull />}
      </ReportResult>
    </Page>
  )
}
