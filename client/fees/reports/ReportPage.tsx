import { Download, FileBarChart } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { readAmount } from '../../../contract/money.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { patiently, type Report, useReport } from '../../core/work/reports.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { Written } from '../../kit/report/Written.tsx'
import { saveRows } from '../../kit/save.ts'

/** Amounts go as numbers: with their commas, a spreadsheet of another country can't add them up. */
function valueIn(cell: Element) {
  const text = cell.textContent ?? ''
  return (cell.matches('[align=right]') ? readAmount(text) : undefined) ?? text
}

/** The headings and the rows of a report's tables, in a file that bears its title. */
function download(markup: string) {
  const lines = new DOMParser().parseFromString(markup, 'text/html').querySelectorAll('h3, h4, tr')
  const rows = [...lines].map(line => (line.matches('tr') ? [...line.children] : [line]).map(valueIn))
  const title = String(rows[0]?.[0] ?? 'Report').match(/[\p{L}\p{N}]+/gu) ?? []
  return saveRows(`${title.join('-')}.csv`, rows)
}

/** With its download. */
export const FeeReport = ({ of }: { of: string }) => (
  <Written of={of}>
    <FaceButton label="Download" icon={Download} look="soft" class="mt-3" onClick={() => download(of)} />
  </Written>
)

interface Props {
  title: string
  of: Pick<Report<string>, 'value' | 'busy'>
  /** What runs it. */
  children: ComponentChildren
}

export const ReportPage = ({ title, of, children }: Props) => (
  <Page title={title} icon={FileBarChart} wide>
    <ReportButtons>{children}</ReportButtons>
    <ReportResult of={of}>{markup => <FeeReport of={markup} />}</ReportResult>
  </Page>
)

/** A page with one report of the whole school, and nothing to choose. */
export const studentwisePage = (title: string, method: 'dresssumm' | 'measuresumm') =>
  function Studentwise() {
    const report = useReport(() => call(method, { school: state.school! }), patiently)
    return (
      <ReportPage title={title} of={report}>
        <Button onClick={() => report.run()}>Studentwise Report</Button>
      </ReportPage>
    )
  }
