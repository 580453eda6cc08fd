import { usrRole } from '../../client/core/person/session.ts'
import { setSubject } from '../../client/core/person/state.ts'
import { useSubscription } from '../../client/core/service/subscriptions.ts'
import { MsgFormNotifyOth } from '../../client/messages/index.ts'

/** A note of homework to the class whose approver the teacher is. */
export default function Note() {
  const role = usrRole.value!
  const of = role.alist!.addInfo!.classtlist!.find(each => each.id === role.primaryApproverOf![0])!
  setSubject({ class: of.id })
  useSubscription('classesone', of.id)
  return <MsgFormNotifyOth title="Write HomeWork" msgType="HomeWork" />
}
