/*
 * Shows the fee status of one class as a report with its download. The class and the school come
 * from the shared state, and the service's markup goes to FeeReport.
 */
import { Wallet } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Page } from '../../kit/Page.tsx'
import { Shown } from '../../kit/states.tsx'
import { FeeReport } from './FeeReport.tsx'

/** How the fees of the class in context stand. */
export default function Clsfeerep() {
  const { school, class: cls } = state
  // The school and the class go together or not at all: with either unset, undefined is passed
  // instead of half a question.
  const report = useAnswer('feesummclsnew', school && cls ? { school, cls } : undefined)
  return (
    <Page title={`${formatcls(cls)} - Fee Status for the Class`} icon={Wallet} wide>
      <p class="text-base-content/70 text-sm">Studentwise Fee Status for the Current Academic Year for the Class</p>
      <Shown of={report}>{markup => <FeeReport of={markup} />}</Shown>
    </Page>
  )
}
