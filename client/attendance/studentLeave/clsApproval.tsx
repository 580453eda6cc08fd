/*
 * Puts the waiting leave requests of the class in context on a page that also has the class menu.
 */
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { ClsLeaveApprovalsExt } from './ClsLeaveApprovalsExt.tsx'

export default function ClsApproval() {
  return (
    <Page title={_('clsApproval_1', 'Approvals for Leave')} classMenu about={formatcls()}>
      <ClsLeaveApprovalsExt />
    </Page>
  )
}
