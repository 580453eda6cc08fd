/*
 * Runs the access report for a chosen class or the whole school and shows its markup through
 * IdTables, whose delete controls here may list several names. Both buttons drive one report
 * object: runForClass passes a class id or 'ALL', while runOverSchool passes nothing, so that cls
 * is undefined.
 */
import { ChartNoAxesColumn } from 'lucide-preact'
import { classLabel } from '../../../contract/classes/names.ts'
import { state } from '../../core/person/state.ts'
import { Classyear } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { dismiss, toast } from '../../core/work/notices.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { IdTables, runOverSchool } from './AccessReport.tsx'

/** The ids of the families of one class, or of all. */
export default function Usrclsrep() {
  const classes = useSubscription('classes1', account.value ?? undefined)
  const report = useReport(
    (cls?: string) => {
      // With cls 'ALL' the notice ends in ' ..Report for ALL'; without cls that part is left out.
      const notice = toast.info(`Please be patient ..may take some time${cls ? ` ..Report for ${cls}` : ''}`, 'info')
      // The notice goes away on success and on failure, and finally passes the result or the error
      // on to the report.
      return call('usrclsrep', { school: state.school!, cls }).finally(() => dismiss(notice))
    },
    { failed: patiently.failed, kept: 'usrclsrep' },
  )
  async function runForClass() {
    // Read at the click and not at render, from the cache of classes; the button stays disabled
    // while their subscription is busy.
    const choices = [
      { value: 'ALL', label: 'ALL' },
      ...Classyear.find({ schoolID: state.school, status: true }).map(aClass => ({
        value: aClass._id,
        label: classLabel(aClass),
      })),
    ]
    // asking.choice gives back a function, which the last brackets call at once. Without a choice
    // nothing is run.
    const chosen = await asking.choice('select class', choices, { missing: 'You need to select class :)' })()
    if (chosen) await report.run(chosen)
  }
  const buttons = (
    <>
      <Button disabled={classes.busy} onClick={runForClass}>
        Run Report
      </Button>
      <Button look="soft" title="Of all classes" onClick={() => runOverSchool(report)}>
        Report
      </Button>
    </>
  )
  return (
    <ReportPage title="Class/Student Access Report" icon={ChartNoAxesColumn} of={report} buttons={buttons}>
      {markup => <IdTables of={markup} several />}
    </ReportPage>
  )
}
