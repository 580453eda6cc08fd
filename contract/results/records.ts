import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { anything, choice, list, moment, most, number, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import { ReportSection } from './job.ts'
import type { TermGrid } from './resultSheets.ts'

const byPlace = { repeats: true } as const

const whole = () => number('', { whole: true })

const res1Obj = record({
  termId: required(text()),
  mark: required(whole()),
  contribution: required(whole()),
  grade: required(text()),
})

const res2Obj = record({
  subId: required(text()),
  subject: required(text()),
  markFinal: required(whole()),
  markFinal100: required(whole()),
  gradeFinal: required(text()),
  markSet: required(list(res1Obj)),
})

/** Only an included mark counts. */
export const participations = ['Include', 'Exclude', 'NotConducted'] as const

/** A student's line in a test. A Summary adds the lists, in which a test that doesn't count has the maximum 0. */
export const StudentMarks = record({
  stdId: required(text()),
  stdANo: text(),
  stdRNo: text(),
  stdONo: text(),
  stdName: required(text()),
  mark: required(number()),
  mark100: required(number()),
  markGrade: text(),
  markA: list(number()),
  maxmarkA: list(number()),
  stdInEx: choice('Include/Exclude', participations),
  stdRemarks: text(),
  mark100A: list(number()),
  /** How many tests count. */
  avg: number(),
  final: number(),
  grade: text(),
  contribution: number(),
  contributionPercent: number(),
  markAObj: list(res2Obj),
})
export type StudentMarks = RecordOf<typeof StudentMarks>

interface Numbered {
  studentID: string
  stdANo?: string
  stdRNo?: string
}

/** What a prepared report says of one student. */
export interface PreparedResult extends Numbered {
  stdName: string
  stdONo?: string
  resultData: TermGrid[]
}

/** A student's year so far. Whoever has no mark that counts, joined after a test or has left, has no rank. */
interface FinalResult extends Numbered {
  studentName: string
  otherID?: string
  final: string
  rank?: number
  header: string[]
  rows: (string | number)[][]
}

/** What a teacher says about a test. */
const ofTest = {
  termId: required(text('Term', { input: 'select', missing: 'Term not entered' })),
  description: required(text('Unique Test Identifier')),
  descriptionLong: required(text('Test Description')),
  subId: required(text('Subject ID', { input: 'select', missing: 'Subject not entered' })),
  observationDate: required(text('', { ...past, input: 'day' })),
  status: required(choice('', ['Draft', 'Final'])),
  typeOfMark: choice(
    'Type of Result Entry',
    [
      { value: 'Mark', label: 'Marks' },
      { value: 'Grade', label: 'Grade' },
    ],
    { missing: 'Type of Result entry required' },
  ),
  markRange: text('Marks Range(eg:0-100,A-C)', { missing: 'Mark range required' }),
  maxMarks: required(whole()),
  stdMarks: required(list(StudentMarks, 'Marks', { max: most.entries })),
}

/** A new sheet as it is entered. All else that a sheet holds is the service's to say. */
export const NewMarkSheet = record({ classId: required(text()), ...ofTest })
export type NewMarkSheet = RecordOf<typeof NewMarkSheet>

export const SchemasClassResults = record({
  schoolId: required(text()),
  classId: required(text()),
  class1: required(text()),
  section: text(),
  currYear: required(text()),
  teacherId: text(),
  teacherName: required(text()),
  creationId: required(text()),
  lastUpdateDt: required(moment()),
  pdfreference: text(),
  ...ofTest,
  status: required(choice('', ['Draft', 'Final', 'Summary', 'PrepLoad', 'FinalSummary'])),
  subIdA: list(text('Subject ID'), '', byPlace),
  subject: required(text('Subject')),
  subjectA: list(text('Subject'), '', byPlace),
  subjectCategory: required(text('Category')),
  descriptionA: list(text(), 'Term Description', byPlace),
  termIdA: list(text('Term'), '', byPlace),
  termIdC: number('Term Contribution/Weightage'),
  termDesc: required(text('Term Desc')),
  maxMarksA: list(whole()),
  othMarks: anything<{ m1: { header: string[]; data: (string | number)[][] }; m2: FinalResult[] }>(),
  loadMarks: list(anything<PreparedResult>()),
  /** Of which sections the report was ordered. */
  c1section: list(ReportSection),
})

export type ClassResults = RecordOf<typeof SchemasClassResults> &
  Doc & {
    /** Whether whoever reads it may change the draft and make it final. */
    mayFinish?: boolean
  }

/**
 * The marks of a class in one test ("Draft", then "Final"), and what the service makes of the final ones: a "Summary" of a
 * subject in a term, the "FinalSummary" of the year, and "PrepLoad", a report that is ready for the students.
 */
export const MarkSheets = kind('ClassResults', {}, 'schoolId', shaped<ClassResults>(SchemasClassResults))
