/*
 * Builds screens of reports that come back as markup for the whole school. A page passes its
 * button labels with a request for each; a click runs that request through the one shared report,
 * and `Written` shows the answer.
 */
import { ClipboardList } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { type Manner, useReport, withReason } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { askToRun } from '../../kit/report/ReportForm.tsx'
import { NotRun, ReportResult } from '../../kit/report/ReportResult.tsx'
import { Written } from '../../kit/report/Written.tsx'

/**
 * Takes the school when the report is run, and resolves to the markup.
 */
type Ask = (school: string) => Promise<string>

/**
 * Covers the methods that need nothing but the school. One that takes more, such as `clssumm`,
 * writes its own request.
 */
export const asks =
  (method: 'empstatus' | 'clsstatus' | 'stdstatus' | 'empsumm' | 'stdsumm' | 'splStdsumm' | 'stdParentSameSumm'): Ask =>
  school =>
    call(method, { school })

/** The screen of some reports over the whole school, by the labels of their buttons. They share one result. */
export const summaryPage = (title: string, reports: Record<string, Ask>, manner: Manner = withReason) =>
  function SummaryPage() {
    // The request is an argument of the run, which is how one report serves all buttons.
    const report = useReport((ask: Ask) => ask(state.school!), manner)
    // Clears before asking, so the result of another button doesn't stay under the question.
    // Whoever declines is left with an empty page.
    async function start(ask: Ask) {
      report.clear()
      if (await askToRun()) await report.run(ask)
    }
    return (
      <Page title={title} icon={ClipboardList} wide>
        <ReportButtons>
          {Object.entries(reports).map(([label, ask]) => (
            <Button key={label} onClick={() => start(ask)}>
              {label}
            </Button>
          ))}
        </ReportButtons>
        <NotRun of={[report]} />
        <ReportResult of={report} quiet>
          {markup => <Written of={markup} />}
        </ReportResult>
      </Page>
    )
  }
