import { _ } from '../../core/texts/index.ts'
import { formPage } from './ClassPage.tsx'
import { studentFields } from './lists.ts'

/** The class's students as a form. */
export default formPage(
  () => ({ title: _('classInfoMain_1', "Student's Record Update"), named: true, back: '/class1main' }),
  of => ({ fields: ['classDescription', ...studentFields(of)] }),
)
