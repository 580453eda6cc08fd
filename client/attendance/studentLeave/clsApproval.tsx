import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { ClsLeaveApprovalsExt } from './ClsLeaveApprovalsExt.tsx'

export default function ClsApproval() {
  useSubscription('classesone', state.class)
  return (
    <Page title={_('clsApproval_1', 'Approvals for Leave')} classMenu about={formatcls()}>
      <ClsLeaveApprovalsExt />
    </Page>
  )
}
