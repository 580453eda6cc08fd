import { _ } from '../../core/texts/index.ts'
import { formPage } from './ClassPage.tsx'

/** The class's timetable in free form. */
export default formPage(
  () => ({ title: _('Timetable_1', 'Timetable'), named: true, feature: 'timetable' }),
  () => ({ fields: ['Timetable'], looks: { Timetable: { placeholder: 'Edit Timetable...' } } }),
)
