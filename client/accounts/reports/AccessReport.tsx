import { ChartNoAxesColumn } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { textOf, toast } from '../../core/work/notices.ts'
import { patiently, type Report, useReport } from '../../core/work/reports.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card } from '../../kit/Page.tsx'
import { askToRun } from '../../kit/report/ReportForm.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { askToDelete, type Deletion } from '../users/DeleteId.tsx'

/** Takes the last result away, and asks whether the next is worth the wait. */
export async function runOverSchool<A extends unknown[]>(report: Report<unknown, A>, ...args: A) {
  report.clear()
  if (await askToRun()) await report.run(...args)
}

/** The whole screen of a report that has one button. */
export const schoolReport = (title: string, method: 'usremprep' | 'usrstdrep') =>
  function SchoolReport() {
    const report = useReport(() => call(method, { school: state.school! }), { ...patiently, kept: method })
    return (
      <ReportPage
        title={title}
        icon={ChartNoAxesColumn}
        of={report}
        buttons={<Button onClick={() => runOverSchool(report)}>Run Report</Button>}
      >
        {markup => <IdTables of={markup} several={method === 'usrstdrep'} />}
      </ReportPage>
    )
  }

/** A report's markup with its delete controls at work. With `several`, a control lists names, parted by commas. */
export function IdTables({ of, several }: { of: string; several?: boolean }) {
  const remove = useTask(
    async (control: HTMLButtonElement, listed: string) => {
      const names = several ? listed.split(',') : [listed]
      const deletions = await askToDelete(names, `The user name will be deleted!\n${names.join(', ')}`)
      if (!deletions) return
      const deleted = await Promise.all(deletions.map(each => deleteId(each, several ? ` ${each[0]}` : '')))
      // The report stays as it was run; only the control tells that it is spent.
      if (deleted.every(Boolean)) Object.assign(control, { disabled: true, textContent: 'Deleted' })
    },
    { inParts: true },
  )
  return (
    <Card>
      <Html
        of={of}
        class="text-sm"
        onClick={({ target }) => {
          const control = (target as Element).closest<HTMLButtonElement>('.btndel')
          if (control?.dataset.a1) void remove(control, control.dataset.a1)
        }}
      />
    </Card>
  )
}

async function deleteId(deletion: Deletion, named: string) {
  try {
    await call('deleteUsrInSchool', ...deletion)
    toast.success(`deleted${named}`, 'success')
    return true
  } catch (error) {
    toast.error(`Ooops! ..met with an error${named}. ${textOf(error)}`, 'error')
    return false
  }
}
