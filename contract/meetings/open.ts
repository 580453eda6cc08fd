import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { ClassFeedback } from './feedback.ts'
import type { StaffMeeting, StudentMeeting } from './oneOnOne.ts'

/** Who can be asked for feedback, and about what: the school, a teacher, a student or oneself. */
const feedbackBy = {
  student: ['sklStudent', 'stdStudent', 'teachStudent', 'stdSelf'],
  parent: ['stdParent', 'teachParent', 'sklParent'],
  teacher: ['sklTeacher', 'stdTeacher', 'teachTeacher', 'teachSelf'],
} as const

export type Giver = keyof typeof feedbackBy
export type FeedbackFlag = (typeof feedbackBy)[Giver][number]
const givers = Object.keys(feedbackBy) as Giver[]

/** The classes in which a person has a role. */
const classesAs = (giver: Giver, lists: RoleList) =>
  (lists[giver] && lists[giver === 'teacher' ? 'classtlistKey' : 'classlistKey']) || []

/** What a campaign asks of a person, role by role. */
export const askedOf = (round: ClassFeedback, lists: RoleList = {}) =>
  givers
    .filter(giver => classesAs(giver, lists).includes(round.classId))
    .map(giver => ({ giver, flags: feedbackBy[giver].filter(flag => round[flag]) as FeedbackFlag[] }))
    .filter(({ flags }) => flags.length)

/** Feedback campaigns that ask a person, in one role or another. */
export const feedbackFrom = (lists: RoleList = {}): Selector<ClassFeedback> => ({
  launch: true,
  $or: givers.flatMap(giver =>
    feedbackBy[giver].map(flag => ({ [flag]: true, classId: { $in: classesAs(giver, lists) } })),
  ),
})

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
