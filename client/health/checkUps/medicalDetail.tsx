import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { NewCheckUp } from './CheckUpForms.tsx'

export default function MedicalDetail({ classMenu }: { classMenu?: boolean }) {
  return (
    <Page
      title={_('MedicalDetail_1', 'Medical Review for Student')}
      about={formatcls(state.class)}
      classMenu={classMenu}
    >
      <NewCheckUp />
    </Page>
  )
}
