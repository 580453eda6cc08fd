import { momentOn, today } from '../../../contract/days.ts'
import { coincide, type Meeting, meetingProblem, startProblem } from '../../../contract/meetings/oneOnOne.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { OneOnOne, OneOnOneStaff } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'

/** When, how and where. */
export const appointment = ['startDtTime', 'endDtTime', 'meetInfo', 'meetingURL'] as const

/** What the dialogs that set a meeting up have in common. */
export function useSetUp() {
  const [midnight, own = ''] = [momentOn(today()), ownEmployee()]
  useSubscription('oneononeOpen', midnight, [], own)
  useSubscription('oneononeStaffOpen', midnight, own)
  /** Some are asked to come together. Who hasn't meant that learns of it before both have been told. */
  const ask = (meeting: Pick<Meeting, 'startDtTime' | 'endDtTime'>) => {
    const others = [
      ...OneOnOne.find({ status: 'Scheduled', staffIdKey: own }).map(each => ({ ...each, name: each.studentName })),
      ...OneOnOneStaff.find({ status: 'Scheduled', mgrIdKey: own }).map(each => ({ ...each, name: each.staffName })),
      ...OneOnOneStaff.find({ status: 'Scheduled', staffIdKey: own }).map(each => ({ ...each, name: each.creationBy })),
    ].filter(other => coincide(meeting, other))
    const known = others.map(each => `${each.name}, ${ldatet(each.startDtTime)}`).join('; ')
    return others.length > 0 && asking.sure(`You have a meeting at that time already: ${known}.`, 'Yes, both at once')
  }
  return { title: 'Setup Meeting', stays: true, done: 'Noted. ', precheck: startProblem, refuse: meetingProblem, ask }
}
