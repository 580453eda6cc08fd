/*
 * Describes the badges that a school defines, the awards of them to employees, and the log of
 * point resets. Badges and resets share the 'SchoolOther' collection and are told apart by `type`;
 * awards lie in 'TeacherOther' under their `msgType`. Only badges have a form with rules for their
 * fields, while the other two are given just a type.
 */
import { code } from '../codes.ts'
import type { Doc } from '../collections.ts'
import { choice, hidden, number, record, required, text } from '../fields.ts'
import type { RecordId } from '../ids.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'
import type { PersonKind } from '../people/person.ts'

/**
 * Shared by both picture fields, so that they apply to a 'Badge' and not to a 'Note'.
 */
const pictured = { when: { typeb: 'Badge' } }

export const SchlBadge = record({
  schoolID: text('', hidden),
  code: code(),
  typeb: required(choice('Appreciation Type', ['Badge', 'Note'])),
  desc: text('Description'),
  tempUrl: text('Image URL', { hint: 'or', ...pictured }),
  badgeUrl: text('Please select a photo of size 100x100 to load', {
    input: 'picture',
    upload: [{ directive: 'avatarLoad' }],
    ...pictured,
  }),
  points: required(number('Points', { whole: true })),
  applicableFor: required(
    text('Applicable For', {
      input: 'select',
      choices: [
        { value: 'Student', label: 'Student' },
        { value: 'Teacher', label: 'Teacher/Staff' },
        { value: 'Club', label: 'Club Colors' },
        { value: 'House', label: 'House Colors' },
        { value: 'Other', label: 'Other' },
      ],
    }),
  ),
})
export const Badges = kind('SchoolOther', { type: 'badge' }, 'schoolID', SchlBadge)
export type SchlBadge = RecordOfKind<typeof Badges>

/** A badge given to an employee. */
interface EmployeeAward extends Doc {
  msgType: 'Appreciation'
  schoolId: string
  /** The employee's record. */
  teacherId: string
  /**
   * Holds the badge's description and points within the award itself, beside its id.
   */
  badge: { badgeId: string; badgeDesc: string; badgeUrl?: string; points?: number }
  creationDate: Date
  /** The employee's points have begun anew since. */
  pointsReset?: boolean
}
/**
 * The school's field is `schoolId` here but `schoolID` in the other two kinds; the name passed has
 * to match the record's.
 */
export const EmployeeAwards = kind('TeacherOther', { msgType: 'Appreciation' }, 'schoolId', shaped<EmployeeAward>())

/** What a reset of points has taken, for whoever takes it back. */
interface ResetPoints extends Doc {
  type: 'pointsReset'
  schoolID: string
  of: PersonKind
  whose?: string
  /**
   * One amount for each person, as a single total couldn't tell whom to give how much back.
   */
  points: { id: RecordId; points: number }[]
  /** The awards that they came from. */
  awards: RecordId[]
  by: string
  at: Date
}
export const LastResets = kind('SchoolOther', { type: 'pointsReset' }, 'schoolID', shaped<ResetPoints>())
