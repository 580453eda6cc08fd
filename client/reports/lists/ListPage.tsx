/*
 * Builds list screens from a title, a set of columns and a request. `listPage` runs once per list
 * module and returns the component, so the component keeps its identity between renders. The
 * button calls `report.run()`, which asks for the rows, and `ReportTable` shows them and offers
 * the download.
 */
import { Table2 } from 'lucide-preact'
import type { List } from '../../../contract/reports/lists.ts'
import { state } from '../../core/person/state.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'

/** The screen of a list over the whole school: run it, filter it, download it. */
export const listPage = <Row extends object>(
  title: string,
  columns: Column<Row>[],
  ask: (school: string) => Promise<List<Row>>,
) =>
  function ListPage() {
    // The school is read when the report runs, not when the page is made. An answer without
    // `rlist` becomes an empty list, so the table gets an array either way.
    const report = useReport(async () => (await ask(state.school!)).rlist ?? [])
    return (
      <ReportPage
        title={title}
        icon={Table2}
        of={report}
        buttons={<Button onClick={() => report.run()}>{title}</Button>}
      >
        {rows => <ReportTable columns={columns} rows={rows} download="Download Data" />}
      </ReportPage>
    )
  }
