import { anything, list, moment, number, type RecordOf, record, required, text } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'
import { ReviewSchema } from '../people/studentNotes.ts'

const whole = () => number('', { whole: true })

export const res1Obj = record({
  termId: required(text()),
  mark: required(whole()),
  contribution: required(whole()),
  grade: required(text()),
})
export type res1Obj = RecordOf<typeof res1Obj>

export const res2Obj = record({
  subId: required(text()),
  subject: required(text()),
  markFinal: required(whole()),
  markFinal100: required(whole()),
  gradeFinal: required(text()),
  markSet: required(list(res1Obj)),
})
export type res2Obj = RecordOf<typeof res2Obj>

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
  stdInEx: text(),
  stdRemarks: text(),
  mark100A: list(number()),
  avg: number(),
  final: number(),
  grade: text(),
  contribution: number(),
  contributionPercent: number(),
  markAObj: list(res2Obj),
})
export type StudentMarks = RecordOf<typeof StudentMarks>

export const SchemasClassResults = record({
  schoolId: required(text()),
  classId: required(text()),
  class1: required(text()),
  section: text(),
  currYear: required(text()),
  teacherId: required(text()),
  teacherName: required(text()),
  creationId: required(text()),
  observationDate: required(text('', { input: 'day' })),
  lastUpdateDt: required(moment()),
  pdfreference: text(),
  status: required(text('', { input: 'select', choices: ['Draft', 'Final'] })),
  subId: required(text('Subject ID')),
  subIdA: list(text('Subject ID')),
  subject: required(text('Subject')),
  subjectA: list(text('Subject')),
  subjectCategory: required(text('Category')),
  description: required(text('Term Description')),
  descriptionLong: required(text('Term Description')),
  descriptionA: list(text(), 'Term Description'),
  termId: required(text('Term')),
  termIdA: list(text('Term')),
  termIdC: number('Term Contribution/Weightage'),
  termDesc: required(text('Term Desc')),
  maxMarks: required(whole()),
  typeOfMark: text('Type of Mark', {
    input: 'select',
    choices: [
      { value: 'Mark', label: 'Marks' },
      { value: 'Grade', label: 'Grade' },
    ],
  }),
  markRange: text('Marks Range(eg:0-100,A-C)'),
  maxMarksA: list(whole()),
  stdMarks: required(list(StudentMarks)),
  othMarks: anything<{ m1?: { header: string[]; data: unknown[][] } }>(),
  loadMarks: list(anything()),
})

/** The marks of a class in one test, or a record that sums up such sheets: `status` "Summary" or "FinalSummary". */
export const MarkSheets = kind('ClassResults', {}, 'schoolId', SchemasClassResults)
export type ClassResults = RecordOfKind<typeof MarkSheets>

export const ResultSheets = kind('StudentOther', { msgType: 'Results' }, 'schoolId', ReviewSchema)
