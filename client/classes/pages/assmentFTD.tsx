import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'

/** The class's subjects as a form. */
export default function AssmentFTD() {
  return (
    <ClassPage title={_('classSubject_1', 'Assessment Areas')} back="/class6">
      {of => <ClassForm of={of} fields={['subList']} />}
    </ClassPage>
  )
}
