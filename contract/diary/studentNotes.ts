import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import type { StoredFile } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Appraisal } from './appraisals.ts'

/** What the server keeps on a student's own record of the reviews and awards given in class. */

interface OfStudent extends Doc {
  schoolId: string
  /** The id of the student's record. */
  studentID: string
}

interface StudentNote extends OfStudent {
  creationDate?: Date
  creationBy?: string
  msgFrom?: string
  msgSubject?: string
  message?: string
}

export interface StudentAwardNote extends StudentNote {
  msgType: 'Reco'
  targetDate: CalendarDate
  apprType?: string
  attachURL?: StoredFile[]
}
export const AwardNotes = kind('StudentOther', { msgType: 'Reco' }, 'schoolId', shaped<StudentAwardNote>())

export interface StudentReviewNote extends StudentNote {
  msgType: 'Review'
  attachl?: StoredFile[]
  attachFiles?: StoredFile[]
}
export const ReviewNotes = kind('StudentOther', { msgType: 'Review' }, 'schoolId', shaped<StudentReviewNote>())

/** A review under its own id. */
export interface ReviewEntry extends Omit<Appraisal, 'creationId' | 'creationBy'> {
  teacherId?: string
  teacherName?: string
}

export interface StudentReviewYear extends OfStudent {
  msgType: 'InternalDiary'
  currYear: string
  reviews: ReviewEntry[]
}
export const ReviewYears = kind('StudentOther', { msgType: 'InternalDiary' }, 'schoolId', shaped<StudentReviewYear>())
