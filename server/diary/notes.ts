/*
 * Keeps two kinds of record in step with a student's appraisals: a note copied from one shown
 * appraisal, and a list of the internal reviews of one class year. Both carry ids made from their
 * source, so that writing again replaces the record instead of adding another. The rules at the
 * end open notes to teachers and family, but the year's list to staff alone.
 */
import { staff } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import type { Appraisal } from '../../contract/diary/appraisals.ts'
import { Appraisals, AwardNotes, ReviewNotes, ReviewYears } from '../../contract/diary/kinds.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { familyReads, teachesStudent } from './readers.ts'

/** A student's own records follow what is given in class: a note for what the family sees, and each year's reviews. */

const yearOf = (store: Records, { classId }: Appraisal) => store.get(Classes, classId)?.year ?? ''

/**
 * Builds the whole year anew from the store, so an added, changed or deleted review takes the same
 * path; `changed` only tells which student and year to rebuild.
 */
export function collectReviews(store: Records, changed: Appraisal) {
  const { studentID, schoolID } = changed
  const currYear = yearOf(store, changed)
  const _id = `${studentID}-reviews-${currYear}`
  const reviews = store
    .find(Appraisals, { studentID, msgType: 'InternalDiary' }, { sort: { observationDate: 1, creationDate: 1 } })
    .filter(review => yearOf(store, review) === currYear)
    .map(({ creationId, creationBy, ...review }) => ({ ...review, teacherId: creationId, teacherName: creationBy }))
  // When the last review of the year is gone, its record goes too, so no empty list stays behind.
  if (reviews.length) store.put(ReviewYears, { _id, schoolId: schoolID, studentID, currYear, reviews })
  else if (store.get(ReviewYears, _id)) store.remove(ReviewYears, _id)
}

const noteId = ({ _id }: Appraisal) => `${_id}-note`

function writeNote(store: Records, given: Appraisal) {
  const { studentID, creationDate, creationBy, msgFrom = 'from Teacher', attachFiles } = given
  const note = {
    _id: noteId(given),
    schoolId: given.schoolID,
    studentID,
    creationDate,
    creationBy,
    msgFrom,
    msgSubject: given.shortDesc ?? given.subject,
    message: given.description,
  }
  if (given.msgType === 'Reco')
    store.put(AwardNotes, {
      ...note,
      targetDate: given.observationDate,
      apprType: given.apprType,
      attachURL: attachFiles,
    })
  else store.put(ReviewNotes, { ...note, attachFiles })
}

/** A note that an administrator has deleted comes back with a new release, but not with a correction. */
export function keepNote(store: Records, after: Appraisal | undefined, before: Appraisal | undefined) {
  const known = before && store.get('StudentOther', noteId(before))
  // Shown before and after without a note means that the note was deleted, so nothing is written.
  // Hidden before and shown now writes it again, and hidden or deleted now removes it.
  if (after?.showHide && (known || !before?.showHide)) writeNote(store, after)
  else if (known) store.remove('StudentOther', known._id)
}

const teachers = {
  who: staff,
  if: (context: Context, of: { studentID: string }) => teachesStudent(context, of.studentID),
}
const notes = { read: [teachers, { who: 'signedIn', if: familyReads }], remove: ['admin'] } as const

export const rules = [
  rule(AwardNotes, notes),
  rule(ReviewNotes, notes),
  rule(ReviewYears, {
    read: [{ who: staff, if: (context, of) => finds(context, 'internalReviews') && teachers.if(context, of) }],
  }),
]
