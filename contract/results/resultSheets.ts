import { anything, hidden, lines, list, moment, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/** A subject's mark in a result that was loaded ready-made. */
const Result1Schema = record({
  subjectCode: text('Subject Code'),
  subject: required(text('Subject')),
  markrange: text('Highest to Lowest'),
  mark: required(text('Mark/Grade')),
})

export const ResultSchema = record({
  category: required(text('Category')),
  markd: required(list(Result1Schema, 'Marks in Category')),
})
export type ResultSchema = RecordOf<typeof ResultSchema>

export interface Remark {
  id: string
  subId: string
  subject: string
  termId: string
  teacherName: string
  remark: string
}

/** Stands in place of the mark of a test that doesn't count for a student. */
export const exempted = 'Ex'

/** Stands where a student has no test at all. */
export const noMark = '-'

/** Stands in place of the rank of a student who has marks but isn't compared with the class, and why. */
export const notRanked = 'Not ranked'
export const whyNotRanked =
  'A rank is for those who were in the class for all these tests, have marks for most of them and have not left it.'

/** A subject's line. Both lists begin with its name, so that a term has the same place in them. */
export interface GridRow {
  mark: (string | number)[]
  max: (string | number)[]
  remark: Remark[]
}

/** A section of a report: subjects down the side, terms along the top. */
export interface TermGrid {
  section: string
  term?: string[]
  /** The headings of the terms, as markup. */
  termdesc: string[]
  /** The letter of each column's kind of marks, as the job named it. */
  kinds?: string[]
  data: GridRow[]
}

/** What the marks at this place of the lines are out of, each once. */
export const maximaAt = (rows: readonly GridRow[], place: number) => [
  ...new Set(rows.flatMap(row => row.max[place] || [])),
]

export const StudentResultSheet = record({
  /** The id of the student's record. */
  studentID: required(text('Student Id')),
  schoolId: required(text('School Id')),
  classId: required(text()),
  resCls: required(text('Class')),
  class1: required(text()),
  section: text(),
  resType: text('Results for'),
  currYear: required(text('Year')),
  /** The same for all sheets of a class that were loaded together: the id of their report, or what the office wrote. */
  reference: required(text()),
  pdfreference: text(),
  /** Whether the family sees it. */
  status: yesNo(),
  creationDate: required(moment()),
  creationBy: required(text()),
  creationID: required(text()),
  msgFrom: text(),
  teacherComment: lines(),
  teacherCommentDt: moment(),
  pComment: text(),
  resDetail: list(ResultSchema),
  loadMarks: list(anything<TermGrid>()),
})

/** One report card of one student. Only the service writes them. */
export const ResultSheets = kind('StudentOther', { msgType: 'Results' }, 'schoolId', StudentResultSheet)
export type StudentResultSheet = RecordOfKind<typeof ResultSheets>

export const SheetRemark = record({
  id: required(text('', hidden)),
  teacherComment: lines('Teacher Remarks', 5),
  teacherCommentDt: moment('', hidden),
  pComment: text('Promoted to(Leave it blank if not applicable)'),
})
