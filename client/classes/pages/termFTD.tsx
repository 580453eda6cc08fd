import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'

/** The class's terms as a form. */
export default function TermFTD() {
  return (
    <ClassPage title={_('classTerm_1', 'Term List')} named back="/class7">
      {of => <ClassForm of={of} fields={['termList']} />}
    </ClassPage>
  )
}
