/*
 * Shows the reward points of a school's students or staff, with a download as CSV. One signal
 * holds which of the two is shown, and it decides the report asked for, the table's columns and
 * the pressed button, so that these change together.
 */
import { useSignal } from '@preact/signals'
import { Trophy } from 'lucide-preact'
import type { PointsLine } from '../../../contract/diary/requests.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { Shown } from '../../kit/states.tsx'

/**
 * Both reports have the same fields; only the heading over `place` differs, "Class" for students
 * and "Designation" for staff.
 */
const columnsWith = (place: string): Column<PointsLine>[] => [
  ['Rank', 'rank'],
  ['Name', 'name'],
  ['Points', 'points'],
  [place, 'place'],
  ['Id', 'id'],
]
/**
 * The keys are also the values of the signal, the button texts and the argument of the report
 * call, so renaming one changes what the service is asked.
 */
const columns = { Student: columnsWith('Class'), Staff: columnsWith('Designation') }

/** Who has how many points. */
export default function BadgeRep() {
  const of = useSignal<keyof typeof columns>('Student')
  const report = useAnswer('pointsReport', state.school, of.value)
  return (
    <Page title="Reward Points Report" icon={Trophy}>
      <div class="flex flex-wrap gap-2">
        {(['Student', 'Staff'] as const).map(each => (
          <Button
            key={each}
            look={each === of.value ? 'primary' : 'soft'}
            aria-pressed={each === of.value}
            onClick={() => (of.value = each)}
          >
            {each} Report
          </Button>
        ))}
      </div>
      <Shown of={report}>
        {lines => <ReportTable columns={columns[of.value]} rows={lines} download="Download" file="points.csv" />}
      </Shown>
    </Page>
  )
}
