import { ChartNoAxesColumn } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { textOf, toast } from '../../core/work/notices.ts'
import { patiently, type Report, useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { askToRun } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'

interface Props<T> {
  title: string
  report: Pick<Report<T>, 'value' | 'busy'>
  buttons: ComponentChildren
  children: (value: T) => ComponentChildren
}

export const AccessReport = <T,>({ title, report, buttons, children }: Props<T>) => (
  <Page title={title} icon={ChartNoAxesColumn} wide>
    <ReportButtons>{buttons}</ReportButtons>
    <ReportResult of={report}>{children}</ReportResult>
  </Page>
)

/** Takes the last result away, and asks whether the next is worth the wait. */
export async function runOverSchool<A extends unknown[]>(report: Report<unknown, A>, ...args: A) {
  report.clear()
  if (await askToRun()) await report.run(...args)
}

/** The whole screen of a report that has one button. */
export function SchoolReport({ title, method }: { title: string; method: 'usremprep' | 'usrstdrep' }) {
  const report = useReport(() => call(method, { school: state.school! }), { ...patiently, kept: method })
  return (
    <AccessReport
      title={title}
      report={report}
      buttons={<Button onClick={() => runOverSchool(report)}>Run Report</Button>}
    >
      {markup => <IdTables of={markup} several={method === 'usrstdrep'} />}
    </AccessReport>
  )
}

/** A report's markup with its delete controls at work. With `several`, a control lists names, parted by commas. */
export function IdTables({ of, several }: { of: string; several?: boolean }) {
  async function press({ target }: MouseEvent) {
    const control = (target as Element).closest<HTMLButtonElement>('.btndel')
    const listed = control?.dataset.a1
    if (!listed) return
    const names = several ? listed.split(',') : [listed]
    if (!(await asking.toDelete(`The user name will be deleted!\n${names.join(', ')}`, 'Yes, do it!')())) return
    const deleted = await Promise.all(names.map(name => deleteId(name, several ? ` ${name}` : '')))
    // The report stays as it was run; only the control tells that it is spent.
    if (deleted.every(Boolean)) Object.assign(control, { disabled: true, textContent: 'Deleted' })
  }
  return (
    <Card>
      <Html of={of} class="text-sm" onClick={press} />
    </Card>
  )
}

async function deleteId(username: string, named: string) {
  try {
    await call('deleteUsrInSchool', username)
    toast.success(`deleted${named}`, 'success')
    return true
  } catch (error) {
    toast.error(`Ooops! ..met with an error${named}. ${textOf(error)}`, 'error')
    return false
  }
}
