import { dateOf, todayAnywhere } from '../../contract/days.ts'
import { feedbackFrom, staffMeetings, studentMeetings } from '../../contract/meetings/open.ts'
import { type Asker, signedIn } from '../core/access.ts'
import type { Publishers } from '../core/live.ts'

/** What both sides of a meeting know before it. Notes are for those who hold it. */
const fields = [
  ...['schoolId', 'status', 'startDtTime', 'endDtTime', 'meetInfo', 'meetingURL', 'creationBy'],
  ...['studentIdKey', 'studentName', 'classIdp', 'staffIdKey', 'staffName', 'mgrIdKey'],
]

const listsOf = ({ role }: Asker) => role?.alist?.addInfo

export const publications: Publishers = {
  ptmlistopen: signedIn(({ asker }) => [
    {
      cache: 'Classptm',
      selector: { ...feedbackFrom(listsOf(asker)), endDate: { $gte: dateOf(todayAnywhere().earliest) } },
    },
  ]),
  oneononeOpen: signedIn(({ asker }, now) => [
    { cache: 'OneOnOne', selector: studentMeetings(listsOf(asker), now), fields },
  ]),
  oneononeStaffOpen: signedIn(({ asker }, now) => [
    { cache: 'OneOnOneStaff', selector: staffMeetings(listsOf(asker), now), fields },
  ]),
}
