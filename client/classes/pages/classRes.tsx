import { _ } from '../../core/texts/index.ts'
import { formPage } from './ClassPage.tsx'

/** What the class needs and uses. */
export default formPage(
  () => ({ title: _('classRes_1', 'Class Resources') }),
  () => ({ fields: ['reslist'], looks: { reslist: { placeholder: 'Add something to your page..' } } }),
)
