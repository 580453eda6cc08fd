/*
 * Extracts the health answers of the check-ins by period and type. It uses the shared choices and
 * request as they are, with no flag for a state, and puts the health columns after the shared
 * ones.
 */
import type { HealthRow } from '../../../contract/wellbeing/reports.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { briefly, useReport } from '../../core/work/reports.ts'
import { ReportButton } from '../../kit/report/ReportForm.tsx'
import type { Column } from '../../kit/report/report.ts'
import { type Chosen, Extract, periodAndType, requestFor, whoAndWhen } from './Extract.tsx'

const columns: Column<HealthRow>[] = [
  ...whoAndWhen,
  ['Symptom', 'symptom', { width: 100 }],
  ['Temperature', 'temperature', { width: 120 }],
  ['Info', 'symptomInfo', { wrap: true, width: 260 }],
]

export default function GdfExcelHealth() {
  // `requestFor` drops nothing here, since the form asks only for the period and the type.
  const report = useReport((chosen: Chosen) => call('getgdfExcelHealth', state.school!, requestFor(chosen)), briefly)
  return (
    <Extract title="Health Report" columns={columns} report={report}>
      <ReportButton title="Health Report" choices={periodAndType} run={report.run} />
    </Extract>
  )
}
