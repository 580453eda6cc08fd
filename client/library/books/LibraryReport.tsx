/*
 * Draws the page that the library's reports have in common: one button for each entry of `runs`,
 * and a table of the rows which the last run brought. A press hands the button's label to
 * `useReport`, which calls the function under that label and keeps label and rows as one value.
 * The column lists exported here are building blocks that reports spread into their own.
 */
import { LibraryBig } from 'lucide-preact'
import type { Lending, ReportedLending } from '../../../contract/library/books.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'

export const bookColumns: Column<Lending>[] = [
  ['Book I', 'bookId', { width: 100 }],
  ['Title', 'bookTitle', { width: 200, wrap: true }],
]

/**
 * The class column is computed, as a person can have several classes: ['5A', '6B'] of somebody who
 * has left reads "5A, 6B, has left", and without a class just "has left".
 */
export const borrowerColumns: Column<ReportedLending>[] = [
  ['Rec Type', 'recType', { width: 100, wrap: true }],
  ['Int Id', 'loanerInternalId', { width: 100 }],
  ['Id', 'loanerId', { width: 100 }],
  ['Name', 'loanerName', { width: 150 }],
  ['Type', 'personType', { width: 100 }],
  ['Class', ({ classId, hasLeft }) => [...classId, ...(hasLeft ? ['has left'] : [])].join(', '), { width: 130 }],
]

interface Props<R> {
  title: string
  columns: readonly Column<R>[]
  /** By the label of its button. Where there are several, that also stands over the rows. */
  runs: Record<string, () => Promise<R[]>>
  download?: string
}

export function LibraryReport<R extends object>({ title, columns, runs, download = 'Download Data' }: Props<R>) {
  const names = Object.keys(runs)
  // The label is kept with its rows, so the heading names the run that the rows came from. The `!`
  // holds because `names` are the keys of the same object.
  const report = useReport(async (name: string) => ({ name, rows: await runs[name]!() }))
  const buttons = names.map(name => (
    <Button key={name} onClick={() => report.run(name)}>
      {name}
    </Button>
  ))
  return (
    <ReportPage title={title} icon={LibraryBig} buttons={buttons} of={report}>
      {({ name, rows }) => (
        <>
          {names.length > 1 && <h2 class="font-semibold">{name}</h2>}
          <ReportTable columns={columns} rows={rows} download={download} height={500} />
        </>
      )}
    </ReportPage>
  )
}
