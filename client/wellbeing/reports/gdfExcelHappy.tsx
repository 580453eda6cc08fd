/*
 * Lets a counsellor extract check-ins by period, type and state. The form's choice of state is
 * turned into one true flag among eight, added to the request that both extracts share, and the
 * rows that come back fill the table.
 */
import type { HappyRow } from '../../../contract/wellbeing/reports.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { briefly, useReport } from '../../core/work/reports.ts'
import { ReportButton } from '../../kit/report/ReportForm.tsx'
import type { Column } from '../../kit/report/report.ts'
import { type Chosen, Extract, periodAndType, requestFor, whoAndWhen } from './Extract.tsx'

/**
 * The keys are both the radio values and the flag names in the request, so renaming one changes
 * what is sent.
 */
const states = {
  aa5: 'Very Happy',
  aa6: 'Happy',
  aa7: 'OK',
  aa8: 'Sad',
  aa9: 'Angry',
  aaa: 'Scared',
  aab: 'None',
  aac: 'All',
}
/**
 * Needs the same keys as `states`, so that each state not chosen goes out as false.
 */
const noState = { aa5: false, aa6: false, aa7: false, aa8: false, aa9: false, aaa: false, aab: false, aac: false }

const choices = {
  ...periodAndType,
  flag: {
    label: 'State',
    type: 'radio' as const,
    choices: Object.entries(states).map(([value, label]) => ({ value, label })),
    missing: 'Select a state option',
  },
}

const columns: Column<HappyRow>[] = [
  ...whoAndWhen,
  ['State', 'happyState', { width: 90 }],
  ['Due To', 'happyDueTo', { width: 90 }],
  ['Reason', 'happyReasonPresent', { width: 85 }],
  ['Comment', 'happyReason', { wrap: true, width: 260 }],
]

export default function GdfExcelHappy() {
  // The chosen flag has to come after `noState`, which would otherwise reset it. Choosing 'Sad'
  // sends `aa8` true and the other seven false.
  const report = useReport(
    (chosen: Chosen & { flag: string }) =>
      call('getgdfExcel', state.school!, { ...requestFor(chosen), ...noState, [chosen.flag]: true }),
    briefly,
  )
  return (
    <Extract title="Happiness Report - School" columns={columns} report={report}>
      <ReportButton title="Happiness Report" choices={choices} run={report.run} />
    </Extract>
  )
}
