import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { ClassFeedback, StaffMeeting, StudentMeeting } from './records.ts'
import { feedbackBy } from './records.ts'

/** Feedback campaigns that ask a person, in one role or another. */
export function feedbackFrom(lists: RoleList = {}): Selector<ClassFeedback> {
  const { student, parent, teacher, classlistKey = [], classtlistKey = [] } = lists
  const asks = (kinds: readonly string[], classes: string[]) =>
    kinds.map(kind => ({ [kind]: true, classId: { $in: classes } }))
  return {
    launch: true,
    $or: [
      ...asks(feedbackBy.student, student ? classlistKey : []),
      ...asks(feedbackBy.parent, parent ? classlistKey : []),
      ...asks(feedbackBy.teacher, teacher ? classtlistKey : []),
    ],
  }
}

const toCome = (now: Date) => ({ status: 'Scheduled', startDtTime: { $gte: now } }) as const

/** Meetings to come with a person's students, or led by the person. */
export const studentMeetings = (
  { stdlistKey = [], empIdf = '' }: RoleList = {},
  now: Date,
): Selector<StudentMeeting> => ({
  ...toCome(now),
  $or: [{ studentIdKey: { $in: stdlistKey } }, { staffIdKey: empIdf }],
})

export const staffMeetings = ({ empIdf = '' }: RoleList = {}, now: Date): Selector<StaffMeeting> => ({
  ...toCome(now),
  $or: [{ staffIdKey: empIdf }, { mgrIdKey: empIdf }],
})
