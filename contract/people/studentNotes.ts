/*
 * Describes what is noted of a student as one wide record, `ReviewSchema`, in which most fields
 * are optional because several sorts of note share it. Ready-made results nest in it: `resDetail`
 * lists categories, and each category lists its marks. Detailed reviews by teachers sit in
 * `reviews`. Several other parts are taken through `anything()`, so their shape isn't described
 * here.
 */
import { anything, day, files, list, moment, number, type RecordOf, record, required, text, yesNo } from '../fields.ts'

/** A subject's mark in a result that was loaded ready-made. */
export const Result1Schema = record({
  subjectCode: required(text('Subject Code')),
  subject: required(text('Subject')),
  markrange: required(text('Highest to Lowest')),
  mark: required(text('Mark/Grade')),
})
/**
 * Derived from the schema of the same name, so a field changed there changes here too. TypeScript
 * keeps values and types apart, which lets both bear one name.
 */
export type Result1Schema = RecordOf<typeof Result1Schema>

/**
 * Must stand after `Result1Schema` and before `ReviewSchema`: the schemas are built as the module
 * loads, and a `const` can't be read before its line has run.
 */
export const ResultSchema = record({
  category: required(text('Category')),
  markd: required(list(Result1Schema, 'Marks in Category')),
})
export type ResultSchema = RecordOf<typeof ResultSchema>

export const MarkSchema = record({
  cls: required(text('For Class')),
  desc: required(text('Description of Result')),
  descId: required(text('ID')),
})
export type MarkSchema = RecordOf<typeof MarkSchema>

/**
 * `rating` is required and runs from 0 to 5; `points` may be absent and is marked as whole.
 * `shareReview` holds the texts '1' or '2', not numbers, and may be missing, so whoever reads it
 * must expect three cases.
 */
export const SchemasInternalR = record({
  schoolId: required(text()),
  classId: required(text()),
  studentId: required(text()),
  observationDate: required(day()),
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
export interface Absence {
  /**
   * An interface leaves nothing at run time, so these names guide the compiler but can't
   * themselves check a stored `abs`.
   */
  subject: string
  classType: string
}

/** What is noted of a student. Results, awards, reviews, check-ups, absences and pick-up persons share these fields. */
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
  resType: text(),
  resCls: text(),
  class1: text(),
  section: text(),
  classId: text(),
  reference: text(),
  pdfreference: text(),
  teacherComment: text(),
  teacherCommentDt: day('Date'),
  pComment: text(),
  resDetail: list(ResultSchema),
  loadMarks: list(anything()),
  currYear: text(),
  abs: anything<Absence>(),
  reviews: list(SchemasInternalR),
  medical: anything(),
  pickup: anything(),
  badge: anything(),
})
