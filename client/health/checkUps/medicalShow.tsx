/*
 * Shows the tests of the student whom `StudentPage` hands to its child function, passing on just
 * the `_id`.
 */
import { HeartPulse } from 'lucide-preact'
import { _ } from '../../core/texts/index.ts'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Tests } from './Tests.tsx'

export default function MedicalShow() {
  return (
    <StudentPage title={_('MedicalShow_5', 'Medical Test Info')} icon={HeartPulse}>
      {({ _id }) => <Tests of={_id} />}
    </StudentPage>
  )
}
