import type { Doc } from '../collections.ts'
import { type Day, dayAt } from '../days.ts'
import { files, hidden, number, type RecordOf, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Classwork } from './classwork.ts'
import { type Assigned, type Authored, attachment, grade, isPastDue } from './content.ts'

export const HomeWorkSchema = record({
  schoolID: required(text('', hidden)),
  classId: required(text('', hidden)),
  shortDesc: required(text('Short Description')),
  subId: required(text('Subject')),
  lesson: text('Lesson/Topic'),
  subtopic: text('Section/Sub Topic'),
  keywords: text('Keywords or Key Areas covered'),
  docType: required(text('Content Type', { placeholder: 'Assignments, Quiz, Sample Papers ...' })),
  gradeId: required(grade('Grade Applicable for')),
  longDesc: required(rich('Content', 200, { placeholder: 'Write your content here..' })),
  attachURL1: attachment('Attach Files'),
  attachURL2: attachment('Attach Files'),
  ansDesc: rich('Answer', 200, { placeholder: 'Write the Answers here..' }),
  attachURL3: attachment('Attach Answer Files'),
  attachURL4: attachment('Attach Answer Files'),
  evaluated: required(yesNo('Is it Evaluated?', { input: 'radio' })),
  maxCredits: number('Max Credits', { min: 0, when: { evaluated: true } }),
  reuse: required(yesNo('Can this be used for future?', { input: 'radio' })),
})

export type HomeWork = RecordOf<typeof HomeWorkSchema> &
  Doc &
  Authored &
  Assigned & {
    subject?: string
    closed?: boolean
    /** Where more time was given once families could read the solution: the last day on which nobody could. */
    solvedAfter?: Day
  }
export const HomeWorks = kind('ClassHomeWork', {}, 'schoolID', shaped<HomeWork>(HomeWorkSchema))

export type Solution = Pick<HomeWork, 'ansDesc' | 'attachURL3' | 'attachURL4'>

/** Whether families can read its solution. */
export const isSolved = (item: HomeWork) =>
  !!item.show && isPastDue(item) && !!(item.ansDesc || item.attachURL3 || item.attachURL4)

export const takesAnswers = (item: HomeWork) => !!item.show && !item.closed && !isPastDue(item)

export const creditsProblem = ({ evaluated, maxCredits }: Pick<HomeWork, 'evaluated' | 'maxCredits'>) =>
  evaluated && !maxCredits ? { maxCredits: 'Specify credits for home work' } : undefined

/** Homework that the school keeps for any class. */
export type RepositoryHomeWork = Omit<HomeWork, 'classId' | 'closed' | 'solvedAfter' | keyof Assigned> & {
  /** The item of a class that it is a copy of, and the account that made the copy. */
  sourceId: string
  keptBy: string
  /** What it was as class work, if it was. */
  workType?: Classwork['workType']
}
export const RepositoryHomeWorks = kind('SchlHomeWork', {}, 'schoolID', shaped<RepositoryHomeWork>())

export const AnswerSchema = record({
  /** The homework. */
  parentId: required(text('', hidden)),
  studentId: required(text('', hidden)),
  ansDesc: required(rich('Answer Content', 200)),
  attachURL1: attachment('Attach Single File, wait for it to be loaded'),
  attachURL2: attachment('Attach Single File, wait for it to be loaded'),
  attachURLMulti: files('Attach Multiple files and wait for all to be loaded', { directive: 'otherLoad' }),
})

export const EvaluationSchema = record({
  /** The answer. */
  parentId: required(text('', hidden)),
  tcomment: required(rich('Teacher Comment', 120)),
  /** As it is typed: "8", "8/10" or "A". */
  tmark: required(text('Marks', { max: 40 })),
})

/** The one answer of a student, as it was last saved, with what the teacher has said about it. */
export type HomeWorkAnswer = RecordOf<typeof AnswerSchema> &
  Doc &
  Required<Authored> & {
    schoolID: string
    classId: string
    studentName: string
    tcomment?: string
    tmark?: string
    /** Who evaluated it: employee, name, time and account. */
    tId?: string
    tBy?: string
    tDt?: Date
    tUId?: string
  }
/** What the teacher has said is about an earlier answer. */
export const isRewritten = ({ tDt, createdDt }: Pick<HomeWorkAnswer, 'tDt' | 'createdDt'>) => !!tDt && tDt < createdDt

/** It was given when its family could have read the solution. */
export const isAfterSolution = ({ solvedAfter }: HomeWork, { createdDt }: Pick<HomeWorkAnswer, 'createdDt'>) =>
  !!solvedAfter && dayAt(createdDt) > solvedAfter

export const HomeWorkAnswers = kind('ClassHomeWorkAns', {}, 'schoolID', shaped<HomeWorkAnswer>())
