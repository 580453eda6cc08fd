/*
 * Defines a student's check-up: the schema holds what a form edits, and the interface adds what is
 * kept around it, such as who wrote it and whether the family sees it. `CheckUps` ties both to one
 * `msgType`.
 */
import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { day, files, hidden, lines, number, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/**
 * Measurements may be missing, but `observationDate` may not: `needsOf` sorts check-ups by it. A
 * vision typed as '6/9' turns into NaN and is refused, hence the hints.
 */
export const CheckUpSchema = record({
  schoolID: required(text('School', hidden)),
  classId: required(text('Class', hidden)),
  /** The id of the student's record. */
  studentID: required(text('Student', { input: 'select' })),
  observationDate: required(day('Observation Date', past)),
  hgt: number('Height (cm)', { min: 20, max: 220 }),
  wgt: number('Weight (kg)', { min: 10, max: 220 }),
  visionL: number('Vision (L)', { hint: 'As a number: 6/9 is 0.67.' }),
  visionR: number('Vision (R)', { hint: 'As a number: 6/9 is 0.67.' }),
  dental: text('Dental hygiene'),
  aler: lines('Allergy / Other Health Condition'),
  drnote: lines("Doctor's note"),
  attachURL: files('Attach', { directive: 'medLoad' }),
})

/** What was observed of a student on one day. */
export interface CheckUp extends Doc, RecordOf<typeof CheckUpSchema> {
  /**
   * The same literal as in `CheckUps` below; the two have to change together.
   */
  msgType: 'MedicalDiary'
  studentName?: string
  /** The student's number in the school. */
  stdId?: string
  /** The family sees it. */
  showHide?: boolean
  /**
   * The schema names none of these fields, so checking a record with it drops them from the
   * result.
   */
  creationId?: string
  creationUId?: string
  creationBy?: string
  creationDate?: Date
  modiId?: string
  modiUId?: string
  modiBy?: string
  modiDate?: Date
}

export const CheckUps = kind('StudentOther', { msgType: 'MedicalDiary' }, 'schoolID', shaped<CheckUp>(CheckUpSchema))
