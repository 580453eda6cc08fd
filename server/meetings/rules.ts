/*
 * Lets signed-in people read feedback rounds and meetings of two; nothing here grants writing. A
 * round must be launched and its class open to the reader, while a meeting is read by either of
 * its sides.
 */
import { isOwnStudent } from '../../contract/access.ts'
import { FeedbackRounds, StaffMeetings, StudentMeetings } from '../../contract/meetings/kinds.ts'
import { rule } from '../core/rules.ts'

/** What both sides of a meeting know before it. Notes are for those who hold it. */
const appointment = [
  'status',
  'startDtTime',
  'endDtTime',
  'meetInfo',
  'meetingURL',
  'creationBy',
  'staffIdKey',
] as const

export const rules = [
  rule(FeedbackRounds, {
    read: [{ who: 'signedIn', if: ({ opensClass }, round) => round.launch && opensClass(round.classId) }],
  }),
  rule(StudentMeetings, {
    read: [
      {
        who: 'signedIn',
        // Either test is enough, and both sides get the same fields, so the employee does not
        // receive the notes through this rule either.
        if: ({ asker, isEmployee }, { studentIdKey, staffIdKey }) =>
          isOwnStudent(asker.role, studentIdKey) || isEmployee(staffIdKey),
        fields: [...appointment, 'studentIdKey', 'studentName', 'classIdp'],
      },
    ],
  }),
  rule(StaffMeetings, {
    read: [
      {
        who: 'signedIn',
        if: ({ isEmployee }, { staffIdKey, mgrIdKey }) => isEmployee(staffIdKey) || isEmployee(mgrIdKey),
        fields: [...appointment, 'staffName', 'mgrIdKey'],
      },
    ],
  }),
]
