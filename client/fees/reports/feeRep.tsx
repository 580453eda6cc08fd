/*
 * Runs three fee reports and the reminders to pay, and shows what comes of them in one report
 * area. A report's button first asks for a year, a class or dates and gets back a function that
 * fetches; only then is the report run, so a cancelled question leaves the page as it was. The
 * reminders go through a form that makes its own call and hands the finished markup to the same
 * report.
 */
import { classLabel } from '../../../contract/classes/names.ts'
import { classesMissing, FeeNotifyOpt } from '../../../contract/fees/reminders.ts'
import type { RecordOf } from '../../../contract/fields.ts'
import { perVisit } from '../../core/navigation/perVisit.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Classyear } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ask } from '../../core/work/notices.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { workingYears, yearsFrom } from '../Choosers.tsx'
import { FeeReportPage } from './FeeReport.tsx'

const named = (value: string) => ({ value, label: value })

const askYear = (first: number) =>
  asking.choice('Select Year', yearsFrom(first).map(named), {
    placeholder: 'Select year',
    missing: 'You need to select year :)',
  })()

/**
 * The value is the record's _id, not the class's name, and that is what the class report and the
 * reminders send.
 */
const classesOf = (year: string | undefined) =>
  Classyear.find({ schoolID: state.school, year }).map(aClass => ({ value: aClass._id, label: classLabel(aClass) }))

/** Each asks what it needs, and answers how the report is fetched. */
const reports: Record<string, (school: string) => Promise<(() => Promise<string>) | undefined>> = {
  async 'Studentwise Report'(school) {
    const year = await askYear(2015)
    return year ? () => call('feesumm', { school, year }) : undefined
  },

  async 'Classwise Report'(school) {
    const year = await askYear(2017)
    if (!year) return undefined
    // ALL comes first and is preset, so confirming without a choice sends ALL as cls; any other
    // choice sends a class's _id.
    const choices = [named('ALL'), ...classesOf(year)]
    const answers = await ask({
      title: 'Now select class',
      cancel: 'Cancel',
      inputs: [{ type: 'select', value: 'ALL', choices }],
    })
    // A cancelled dialog gives no answers, so no function is returned and nothing runs.
    return answers && (() => call('feesummcls', { school, year, cls: answers[0]! }))
  },

  async 'Payment List Datewise Report'(schoolId) {
    const answers = await ask({
      title: 'Select Date Range',
      cancel: 'Cancel',
      inputs: [
        { label: 'Date From', type: 'date' },
        { label: 'Date To', type: 'date' },
        { label: 'Select transaction type', type: 'radio', choices: ['Success', 'Failed'].map(named) },
      ],
      // Date fields give yyyy-mm-dd, so comparing them as text compares the days: 2024-03-01 sorts
      // before 2024-04-01. Equal days pass, and so does a range with one end left empty.
      refuse: ([from, to]) => (from && to && to < from ? 'Date To lies before Date From.' : undefined),
    })
    const [startDate = '', endDate = '', outcome] = answers ?? []
    // At most one of k1 and k2 is true. With no transaction type picked both are false, which is
    // what the Payment Records page sends too.
    const asked = { schoolId, startDate, endDate, k1: outcome === 'Success', k2: outcome === 'Failed' }
    return answers && (() => call('feesummDate', asked))
  },
}

/** The finance office's reports, and the reminders to pay. */
export default function FeeRep() {
  useSubscription('classes1', account.value ?? undefined)
  // The fetching function is itself the argument of the run, so one report serves the three
  // buttons and the reminders alike.
  const report = useReport((fetch: () => Promise<string>) => fetch(), patiently)
  return (
    <FeeReportPage title="Fee Report" of={report}>
      {Object.entries(reports).map(([label, prepare]) => (
        <Button key={label} onClick={() => prepare(state.school!).then(fetch => fetch && report.run(fetch))}>
          {label}
        </Button>
      ))}
      <Reminders show={markup => report.run(async () => markup)} />
    </FeeReportPage>
  )
}

/**
 * Until the form has a year, the school's current one counts. The choices and the check in refuse
 * both come through here, so they agree on the year.
 */
const offeredIn = ({ optYear }: { optYear?: unknown }) => classesOf(optYear ? String(optYear) : school()?.currYear)

/** What a dummy run was for. Nothing was sent yet, and the run that sends it begins with the same. */
const tried = perVisit<RecordOf<typeof FeeNotifyOpt> | undefined>(undefined)
const askToSend = asking.sure('The families will get this note at once.', 'Yes, send it!')

const Reminders = ({ show }: { show: (outcome: string) => Promise<unknown> }) => (
  <FormButton
    label="Send notification"
    look="soft"
    title="Fee Notification Menu"
    schema={FeeNotifyOpt}
    start={tried.value}
    stays
    looks={{
      optYear: { choices: workingYears() },
      optClass: { choices: offeredIn },
    }}
    refuse={options => {
      // Those of the dummy run may be of another year.
      const offered = offeredIn(options).map(each => each.value)
      // Classes that the chosen year doesn't offer are left out of the check. If the dummy run had
      // two classes of 2023 and the year is now 2024, an empty list reaches classesMissing.
      return {
        optClass: classesMissing({ ...options, optClass: options.optClass?.filter(id => offered.includes(id)) }),
      }
    }}
    save={async options => {
      // Read before the first await, so the call is for the school that was in context when the
      // form was submitted, even if the state changes during the confirmation.
      const schoolID = state.school
      // Only run2 has to be confirmed, and a refusal ends here, before the service is called.
      if (options.runType === 'run2' && !(await askToSend())) return false
      await show(await call('feeNotifyRepRun', { ...options, schoolID }))
      // Reached only once the call has succeeded. After run1 the options become the form's next
      // start; after any other run they are cleared, so the next one begins without them.
      tried.value = options.runType === 'run1' ? options : undefined
    }}
    submit="Run"
    reset={undefined}
    done="Report run. "
  >
    Select options to send notification as reminder to pay fee
  </FormButton>
)
