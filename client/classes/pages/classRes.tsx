import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'

/** What the class needs and uses. */
export default function ClassRes() {
  return (
    <ClassPage title={_('classRes_1', 'Class Resources')}>
      {of => (
        <ClassForm of={of} fields={['reslist']} looks={{ reslist: { placeholder: 'Add something to your page..' } }} />
      )}
    </ClassPage>
  )
}
