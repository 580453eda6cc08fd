/*
 * Holds what the happiness and health extracts share: the form's first choices, the request they
 * become, the leading columns and the page around the table. A screen spreads `periodAndType` into
 * its form, passes the chosen values through `requestFor`, and hands the report to `Extract`,
 * which shows the rows of `rlist`.
 */
import { FileChartColumn } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { ExtractRow } from '../../../contract/wellbeing/reports.ts'
import type { Report } from '../../core/work/reports.ts'
import { type Period, period } from '../../kit/report/ReportForm.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'

/** What both extracts ask first, how they pass it on, and the columns with which they begin. */
export const periodAndType = {
  ...period('Info!'),
  type: {
    label: 'Type',
    type: 'radio' as const,
    choices: ['Student', 'Staff'].map(value => ({ value, label: value })),
    missing: 'Select a type option',
  },
}

export type Chosen = Period & { type: string }

/**
 * The type becomes two flags, of which the radio choices set exactly one: 'Student' gives `aa3`
 * true and `aa4` false.
 */
export const requestFor = ({ from, to, type }: Chosen) => ({
  aa1: from,
  aa2: to,
  aa3: type === 'Student',
  aa4: type === 'Staff',
})

/**
 * Each names a field of `ExtractRow`, so an extract can put its own columns after these if its
 * rows extend that type.
 */
export const whoAndWhen: Column<ExtractRow>[] = [
  ['ID', 'feedbackForId', { width: 110 }],
  ['Name', 'feedbackForName', { width: 150 }],
  ['Type', 'recType', { width: 80 }],
  ['Reg Date', 'regDate', { width: 110 }],
  ['Time', 'creationDate', { as: 'moment', width: 150 }],
  ['Class', 'classDetail', { width: 80 }],
  ['Answered By', 'by', { width: 100 }],
]

interface Props<R> {
  title: string
  columns: Column<R>[]
  report: Report<{ rlist: R[] }>
  /** The `ReportButton` that runs it. */
  children: ComponentChildren
}

/** The check-ins of some days, as they were given. */
export const Extract = <R extends ExtractRow>({ title, columns, report, children }: Props<R>) => (
  <ReportPage title={title} icon={FileChartColumn} buttons={children} of={report}>
    {({ rlist }) => <ReportTable columns={columns} rows={rlist} height={innerHeight - 200} download="Download Data" />}
  </ReportPage>
)
