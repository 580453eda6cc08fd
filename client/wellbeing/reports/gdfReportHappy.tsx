/*
 * Runs the happiness charts for the whole school, for a summary of classes, for ticked classes or
 * for chosen people. All the buttons feed a single report, so a new run takes the place of the
 * last result on the page. The class dialog and the people form only gather a choice; the charts
 * are drawn by `ReportResult` below the buttons.
 */
import { useSignal } from '@preact/signals'
import { Smile } from 'lucide-preact'
import { choice, list, record, required, text } from '../../../contract/fields.ts'
import type { ChartItem } from '../../../contract/wellbeing/reports.ts'
import { state } from '../../core/person/state.ts'
import { pickList, refreshPickList, useFreshPickLists } from '../../core/school/pickLists.ts'
import { account, call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { useReport } from '../../core/work/reports.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { Tick } from '../../kit/Tick.tsx'
import { Charts } from './Moods.tsx'

/**
 * The names drive both the loading on opening and the refresh, and each comes with the message
 * shown once its list has arrived.
 */
const lists = [
  ['classlist', 'Class list updated'],
  ['stdlist', 'Student list updated'],
  ['teachlist', 'Staff list updated'],
] as const

/** The trends of happiness: of the school, of its classes, or of single people. */
export default function GdfReportHappy() {
  useFreshPickLists(...lists.map(([name]) => name))
  // Takes a promise instead of a request, because the charts come from three different calls.
  const report = useReport((charts: Promise<ChartItem[]>) => charts, { blank: true })
  // The lists are fetched side by side, and each reports its own arrival. The task ends when all
  // have arrived, or fails with the first that fails.
  const refresh = useTask(() => {
    toast.info('Please be patient as we update Class list')
    return Promise.all(lists.map(([name, said]) => refreshPickList(name).then(() => toast.info(said))))
  })
  // The last argument of `getgdfChart` sets the scope: 1 for the school, 2 for the class summary.
  return (
    <Page title="Happiness Report - School" icon={Smile} wide>
      <ReportButtons>
        <Button onClick={() => report.run(call('getgdfChart', state.school!, 1))}>Run for School</Button>
        <Button look="soft" onClick={() => report.run(call('getgdfChart', state.school!, 2))}>
          Run for Class Summary
        </Button>
        <DialogButton label="Run for Class Detail" look="soft" title="Happiness Report - Class">
          {close => (
            <ClassChoice
              onChosen={classIds => {
                // The dialog closes without waiting for the charts, which appear on the page.
                close()
                void report.run(call('getgdfChartCls', state.school!, classIds))
              }}
            />
          )}
        </DialogButton>
        <PeopleChoice onCharts={charts => report.run(Promise.resolve(charts))} />
        <Button look="ghost" busy={refresh.busy} onClick={refresh}>
          Refresh Data
        </Button>
        <Button look="ghost" onClick={report.clear}>
          Clear
        </Button>
      </ReportButtons>
      <ReportResult of={report}>{charts => <Charts of={charts} />}</ReportResult>
    </Page>
  )
}

/** "5-A, Class 5 A, Year:2026" is "5-A (2026)". */
function classLabel(label: string) {
  // The third part, " Year:2026", is cut at the colon to give "2026". Without a colon the whole
  // part goes in the brackets, and without a third part the name stands alone.
  const [name = '', , third] = label.split(',')
  return third ? `${name} (${(third.split(':')[1] ?? third).trim()})` : name
}

function ClassChoice({ onChosen }: { onChosen: (classIds: string[]) => void }) {
  const ticked = useSignal<Record<string, boolean>>({})
  const classes = pickList('classlist').filter(each => each.valuel === 'Main')
  const run = useTask(() => {
    // Filtering the classes, not the ticks, gives the ids in the order of the list, whatever the
    // order of ticking, and ignores ticks of classes that are no longer in it.
    const classIds = classes.map(each => each.value).filter(id => ticked.value[id])
    if (classIds.length) onChosen(classIds)
    else toast.error('You need to select a class')
  })
  return (
    <>
      <fieldset class="mb-3 grid grid-cols-2">
        <legend class="mb-1 font-semibold">Select Class</legend>
        {classes.map(({ value, label }) => (
          <Tick
            key={value}
            checked={ticked.value[value]}
            onValue={isTicked => {
              // A signal notifies its readers only when it gets a new value, so the record is
              // copied; changing it in place would not redraw the ticks.
              ticked.value = { ...ticked.value, [value]: isTicked }
            }}
          >
            {classLabel(label)}
          </Tick>
        ))}
      </fieldset>
      <Button onClick={run}>Get Report</Button>
    </>
  )
}

/**
 * Only the list that goes with `selOpt` applies. `refuse` below relies on this: it looks at
 * `employeeId` only when `studentId` is null or undefined, so an empty `studentId` would hide the
 * chosen staff.
 */
const selgdfReportSchema = record({
  selOpt: required(choice('Select type', ['Staff', 'Student'], { input: 'radio' })),
  studentId: list(text(), 'Students', { when: { selOpt: 'Student' }, placeholder: 'Select' }),
  employeeId: list(text(), 'Staff members', { when: { selOpt: 'Staff' }, placeholder: 'Select' }),
})

/**
 * Entries without an id are left out, as there would be nothing to send for them.
 */
const peopleOf = (name: 'stdlist' | 'teachlist') => ({
  choices: pickList(name).flatMap(({ id, label }) => (id ? { value: id, label } : [])),
})

/**
 * Fetches the charts inside `save`, so that a failed call is reported by the form and never
 * reaches `onCharts`. The caller therefore wraps finished charts in a resolved promise to fit the
 * report.
 */
const PeopleChoice = ({ onCharts }: { onCharts: (charts: ChartItem[]) => unknown }) => (
  <FormButton
    label="Run for Staff/Student"
    look="soft"
    title="Happiness Report - Student/Staff"
    schema={selgdfReportSchema}
    looks={{ studentId: peopleOf('stdlist'), employeeId: peopleOf('teachlist') }}
    refuse={({ selOpt, studentId, employeeId }) =>
      (studentId ?? employeeId)?.length
        ? undefined
        : { [selOpt === 'Staff' ? 'employeeId' : 'studentId']: 'You need to select somebody' }
    }
    submit="Get Report"
    reset=""
    stays
    done="Report data fetched"
    failed="Some problem with Data entered or System "
    save={async chosen =>
      onCharts(await call('gdfReportStaffStd', { ...chosen, userId: account.value, schoolId: state.school! }))
    }
  />
)
