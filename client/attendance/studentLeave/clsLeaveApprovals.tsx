/*
 * Shows the same waiting requests of the class in context as the page with the class menu, but
 * under an icon and without that menu.
 */
import { Plane } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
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
