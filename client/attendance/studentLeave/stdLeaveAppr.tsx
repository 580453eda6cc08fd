/*
 * Shows the waiting leave requests of all classes on one wide page.
 */
import { Plane } from 'lucide-preact'
import { Page } from '../../kit/Page.tsx'
import { ClsLeaveApprovalsExt } from './ClsLeaveApprovalsExt.tsx'

export default function StdLeaveAppr() {
  return (
    <Page title="Student Leave Approval" icon={Plane} wide>
      <ClsLeaveApprovalsExt wholeSchool />
    </Page>
  )
}
