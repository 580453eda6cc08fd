import { Download, FileBarChart } from 'lucide-preact'
import type { ComponentChildren, ComponentProps } from 'preact'
import { readAmount } from '../../../contract/money.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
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

type Props = Pick<ComponentProps<typeof ReportPage<string>>, 'title' | 'of'> & { children: ComponentChildren }

/** What stands in it runs the report. */
export const FeeReportPage = ({ children, ...page }: Props) => (
  <ReportPage {...page} icon={FileBarChart} buttons={children}>
    {markup => <FeeReport of={markup} />}
  </ReportPage>
)

/** A page with one report of the whole school, and nothing to choose. */
export const studentwisePage = (title: string, method: 'dresssumm' | 'measuresumm') =>
  function Studentwise() {
    const report = useReport(() => call(method, { school: state.school! }), patiently)
    return (
      <FeeReportPage title={title} of={report}>
        <Button onClick={() => report.run()}>Studentwise Report</Button>
      </FeeReportPage>
    )
  }
