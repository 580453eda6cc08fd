/*
 * Describes what can be noted of a student and sets the absences among those notes apart as a kind
 * of their own. One schema serves several sorts of note, so fields that only some of them need are
 * optional. A note can hold a list of reviews, each shaped by a schema of its own, and an absence
 * says in `abs` what it was for. The exported types are derived from these definitions and follow
 * a change to them.
 */
import { past } from '../days.ts'
import { anything, day, files, list, moment, number, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/**
 * One entry in a note's `reviews`. `rating` must be given, from 0 to 5, while `points` may be left
 * out. `shareReview` holds the text "1" or "2", not a number.
 */
export const SchemasInternalR = record({
  schoolId: required(text()),
  classId: required(text()),
  studentId: required(text()),
  observationDate: required(day('', past)),
  teacherName: required(text()),
  teacherId: required(text()),
  creationId: required(text()),
  status: required(text('Review type')),
  subId: required(text('Subject ID')),
  subject: required(text('Subject')),
  subjectCategory: required(text('Category')),
  description: required(text('Review Notes')),
  badgeId: text('Badge'),
  badgeUrl: text('Review Notes'),
  badgeDesc: text('Review Notes'),
  rating: required(number('', { min: 0, max: 5 })),
  points: number('', { whole: true }),
  attachFiles: files('Please select supporting docs', { directive: 'otherLoad' }),
  shareReview: text('Sharing of Review', {
    input: 'radio',
    choices: [
      { value: '1', label: 'Do Not Share - Internal Review Only' },
      { value: '2', label: 'Share to Parent/Student' },
    ],
  }),
})
export type SchemasInternalR = RecordOf<typeof SchemasInternalR>

/** For what an absence was noted. */
interface Absence {
  subject: string
  classType: string
}

/** What is noted of a student. Awards, reviews, check-ups, absences and pick-up persons share these fields. */
export const ReviewSchema = record({
  studentID: required(text('Student Id')),
  schoolId: text('School Id'),
  msgType: required(text('Type')),
  msgSubject: text('Subject'),
  message: text('Message'),
  targetDate: day(),
  apprType: text(),
  attachURL: files('', { directive: 'otherLoad' }),
  msgFrom: required(text()),
  creationBy: required(text()),
  creationID: required(text()),
  creationDate: required(moment()),
  status: yesNo(),
  class1: text(),
  section: text(),
  classId: text(),
  reference: text(),
  teacherComment: text(),
  teacherCommentDt: day('Date'),
  currYear: text(),
  abs: anything<Absence>(),
  reviews: list(SchemasInternalR),
  medical: anything(),
  pickup: anything(),
  badge: anything(),
})

/**
 * The schema accepts other sorts of note too, so `msgType` alone makes a note an absence: changing
 * "Absent" here would lose the match with notes stored under it.
 */
export const AbsenceNotes = kind('StudentOther', { msgType: 'Absent' }, 'schoolId', ReviewSchema)
export type AbsenceNote = RecordOfKind<typeof AbsenceNotes>
