import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'

/** The class's page of news. */
export default function ClassAnnounce() {
  return (
    <ClassPage title={_('classAnnounce_1', 'Class Titbits, News and Plans')} feature="classNews">
      {of => <ClassForm of={of} fields={['page']} looks={{ page: { placeholder: 'Add something to your page..' } }} />}
    </ClassPage>
  )
}
