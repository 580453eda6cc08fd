/*
 * Loads records at the press of a button and shows them in an editable grid that can be saved as a
 * workbook. Export runs the chosen loader as a report and passes its value to Grid, which keeps
 * the corrections beside it. Corrections stay in the browser and reach only the saved file.
 */
import { useSignal } from '@preact/signals'
import { FileSpreadsheet } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { sentences } from '../../core/work/notices.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { loaded } from '../../kit/sheet/words.ts'

/**
 * One record as heading and text; the keys become the columns.
 */
type Flat = Record<string, string>

interface Props {
  title: string
  file: string
  /** What each button brings. */
  loads: Record<string, () => Promise<Flat[]>>
}

/** Records of the service in a grid, to order, filter and correct before they are saved as a workbook. */
export function Export({ title, file, loads }: Props) {
  // The loader is the argument of the run, so one report serves all buttons: they are busy
  // together, and a new load takes the place of the last.
  const report = useReport((load: () => Promise<Flat[]>) => load(), {
    done: ['Success', loaded],
    failed: why => ['Error', sentences('Some problem with Data load', why)],
  })
  return (
    <Page title={title} icon={FileSpreadsheet} wide>
      <ReportButtons>
        {Object.entries(loads).map(([label, load]) => (
          <Button key={label} busy={report.busy} onClick={() => report.run(load)}>
            {label}
          </Button>
        ))}
      </ReportButtons>
      <Grid records={report.value} file={file} />
    </Page>
  )
}

function Grid({ records, file }: { records: Flat[] | undefined; file: string }) {
  // Remembers which load the corrected rows belong to. When records is another array, of no longer
  // matches and the fresh rows are shown without the old corrections.
  const edited = useSignal({ of: records, rows: records })
  const rows = edited.value.of === records ? edited.value.rows : records
  // Must be renewed with rows: edit starts from the rows it closed over, so with old ones a second
  // correction would undo the first.
  const columns = useMemo(() => {
    const edit = (row: Flat, heading: string, text: string) => {
      // Finds the row by identity and replaces it with a copy, which leaves the loaded records
      // unchanged.
      edited.value = { of: records, rows: rows?.map(each => (each === row ? { ...row, [heading]: text } : each)) }
    }
    const cell = (heading: string) => (row: Flat) => (
      <input
        class="cell-input"
        aria-label={heading}
        defaultValue={row[heading] ?? ''}
        key={row[heading]}
        onChange={event => edit(row, heading, event.currentTarget.value)}
      />
    )
    // Gathers the headings of all records in order of first appearance: records with a, b and b, c
    // give the columns a, b, c. A record without a heading gets an empty cell.
    const headings = new Set(records?.flatMap(Object.keys))
    return [...headings].map((heading): Column<Flat> => [heading, heading, { draw: cell(heading) }])
  }, [rows])
  return <ReportTable columns={columns} rows={rows} height={500} download="Save" file={file} />
}
