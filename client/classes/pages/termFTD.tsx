import { _ } from '../../core/texts/index.ts'
import { formPage } from './ClassPage.tsx'

/** The class's terms as a form. */
export default formPage(
  () => ({ title: _('classTerm_1', 'Term List'), named: true, back: '/class7' }),
  () => ({ fields: ['termList'] }),
)
