import { _ } from '../../core/texts/index.ts'
import { formPage } from './ClassPage.tsx'

/** The class's page of news. */
export default formPage(
  () => ({ title: _('classAnnounce_1', 'Class Titbits, News and Plans'), feature: 'classNews' }),
  () => ({ fields: ['page'], looks: { page: { placeholder: 'Add something to your page..' } } }),
)
