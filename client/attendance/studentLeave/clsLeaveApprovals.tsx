import { Plane } from 'lucide-preact'
import { formatcls } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { ClsLeaveApprovalsExt } from './ClsLeaveApprovalsExt.tsx'

export default function ClsLeaveApprovals() {
  return (
    <Page title={_('clsLeaveApprovals_1', 'Approve Leaves')} icon={Plane} about={formatcls(state.class)}>
      <ClsLeaveApprovalsExt />
    </Page>
  )
}
