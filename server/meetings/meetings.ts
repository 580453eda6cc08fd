/*
 * Publishes three live lists of open meetings to signed-in askers, each query narrowed by the
 * lists in the asker's role. The first also drops records whose endDate lies before the earliest
 * day that todayAnywhere gives.
 */
import { dateOf, todayAnywhere } from '../../contract/days.ts'
import { feedbackFrom, staffMeetings, studentMeetings } from '../../contract/meetings/open.ts'
import { type Asker, signedIn } from '../core/access.ts'
import { type Publishers, records } from '../core/live.ts'

const listsOf = ({ role }: Asker) => role?.alist?.addInfo

export const publications: Publishers = {
  ptmlistopen: signedIn(({ asker }) => [
    records('Classptm', { ...feedbackFrom(listsOf(asker)), endDate: { $gte: dateOf(todayAnywhere().earliest) } }),
  ]),
  oneononeOpen: signedIn(({ asker }, now) => [records('OneOnOne', studentMeetings(listsOf(asker), now))]),
  oneononeStaffOpen: signedIn(({ asker }, now) => [records('OneOnOneStaff', staffMeetings(listsOf(asker), now))]),
}
