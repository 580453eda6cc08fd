import { OneOnOneStaff } from '../../core/caches.ts'
import { usrRole } from '../../core/session.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { withId } from './History.tsx'
import { MeetingPanel } from './MeetingPanel.tsx'

export default function OneMainStaffUpd({ id }: { id: string }) {
  const asked = useSubscription('oneononeStaffRec', state.sklweb, id)
  const meeting = OneOnOneStaff.findOne(id)
  const isAboutOneself = meeting?.staffIdKey === usrRole.value?.alist?.addInfo?.empIdf
  return (
    <MeetingPanel
      meeting={meeting}
      name={withId(meeting?.staffName, meeting?.staffId)}
      asked={asked}
      keptIn={isAboutOneself ? undefined : OneOnOneStaff}
    />
  )
}
