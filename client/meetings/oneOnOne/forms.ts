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
export const setUp = {
  title: 'Setup Meeting',
  stays: true,
  done: 'Noted. ',
  precheck: startProblem,
  refuse: meetingProblem,
}

/** Some are asked to come together. Who hasn't meant that learns of it before both have been told. */
export function useOwnAppointments() {
  const [midnight, own = ''] = [momentOn(today()), ownEmployee()]
  useSubscription('oneononeOpen', midnight, [], own)
  useSubscription('oneononeStaffOpen', midnight, own)
  return async (meeting: Pick<Meeting, 'startDtTime' | 'endDtTime'>) => {
    const others = [
      ...OneOnOne.find({ status: 'Scheduled', staffIdKey: own }).map(each => ({ ...each, name: each.studentName })),
      ...OneOnOneStaff.find({ status: 'Scheduled', mgrIdKey: own }).map(each => ({ ...each, name: each.staffName })),
      ...OneOnOneStaff.find({ status: 'Scheduled', staffIdKey: own }).map(each => ({ ...each, name: each.creationBy })),
    ].filter(other => coincide(meeting, other))
    if (!others.length) return true
    const known = others.map(each => `${each.name}, ${ldatet(each.startDtTime)}`).join('; ')
    return !!(await asking.sure(`You have a meeting at that time already: ${known}.`, 'Yes, both at once')())
  }
}
