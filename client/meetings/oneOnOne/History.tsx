import { patiently, useOpeningReport } from '../../core/work/reports.ts'
import { Html } from '../../kit/Html.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'

/** With whom the meetings were: the id of the record, and the name. */
export interface Person {
  id: string
  name: string
}

/** All meetings with a student or an employee, and their notes. */
export function History({ name, fetch }: { name: string; fetch: () => Promise<string> }) {
  const history = useOpeningReport(fetch, { about: name, failed: patiently.failed })
  return (
    <Page title="Meeting Info History">
      <p>
        Name: <b>{name}</b>
      </p>
      <ReportResult of={history} quiet>
        {markup => <Html of={markup} />}
      </ReportResult>
    </Page>
  )
}
