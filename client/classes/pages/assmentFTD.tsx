import { _ } from '../../core/texts/index.ts'
import { formPage } from './ClassPage.tsx'

/** The class's subjects as a form. */
export default formPage(
  () => ({ title: _('classSubject_1', 'Assessment Areas'), back: '/class6' }),
  () => ({ fields: ['subList'] }),
)
