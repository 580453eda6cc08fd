import { Table2 } from 'lucide-preact'
import type { List } from '../../../contract/reports/lists.ts'
import { state } from '../../core/person/state.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'

/** The screen of a list over the whole school: run it, filter it, download it. */
export const listPage = <Row extends object>(
  title: string,
  columns: Column<Row>[],
  ask: (school: string) => Promise<List<Row>>,
) =>
  function ListPage() {
    const report = useReport(async () => (await ask(state.school!)).rlist ?? [])
    return (
      <Page title={title} icon={Table2} wide>
        <ReportButtons>
          <Button onClick={() => report.run()}>{title}</Button>
        </ReportButtons>
        <ReportResult of={report}>
          {rows => <ReportTable columns={columns} rows={rows} download="Download Data" />}
        </ReportResult>
      </Page>
    )
  }
