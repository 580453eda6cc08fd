import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'

/** The class's timetable in free form. */
export default function Timetable() {
  return (
    <ClassPage title={_('Timetable_1', 'Timetable')} named feature="timetable">
      {of => <ClassForm of={of} fields={['Timetable']} looks={{ Timetable: { placeholder: 'Edit Timetable...' } }} />}
    </ClassPage>
  )
}
