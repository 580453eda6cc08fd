import { type ChoiceQuestion, fitsOptions, isChoice, optionsOf } from '../choices.ts'
import type { Doc } from '../collections.ts'
import { schoolDay } from '../days.ts'
import { choice, hidden, type RecordOf, record, required, rich, text } from '../fields.ts'
import { type Assigned, type Authored, grade, isPastDue } from '../homework/content.ts'
import { kind, shaped } from '../kind.ts'
import { byFields } from '../query.ts'

export const QuizSchema = record({
  schoolID: required(text('', hidden)),
  classId: required(text('', hidden)),
  shortDesc: required(text('Short Description')),
  subId: required(text('Subject')),
  lesson: text('Lesson/Topic'),
  subtopic: text('Sub Topic'),
  keywords: text('Keywords or Key Areas covered'),
  gradeId: required(grade('Grade Applicable for')),
  longDesc: required(rich('Assessment Description', 200, { placeholder: 'Write your content here..' })),
})

export type Quiz = RecordOf<typeof QuizSchema> &
  Doc &
  Authored &
  Assigned & {
    subject?: string
    /** Takes no answers, whatever its dates. */
    close?: boolean
    /** The ids of its entries in order, and how many of them are questions. */
    qlist?: string[]
    qno?: number
    /** When it was last evaluated. From then on the scores follow every change. */
    evaluatedDt?: Date
  }
export const Quizzes = kind('ClassQuizMain', {}, 'schoolID', shaped<Quiz>(QuizSchema))

/** Students find an assessment once it is shown and its day has come. */
export const isReleased = ({ show, relDt }: Quiz) => !!show && !!relDt && relDt <= schoolDay()

/** Why it takes no more answers, or none in place of the one that is given. */
export function whyClosed(quiz: Quiz, given?: Partial<QuizAnswer>) {
  if (isPastDue(quiz)) return 'Date over for submission'
  if (quiz.close) return 'The assessment is closed for answering.'
  return given?.sealed ? 'The correct answer has been shown since you gave yours, so yours stays.' : undefined
}

/** Whether families may know keys and scores. Closing alone isn't enough: it may be a pause. */
export const isRevealed = (quiz: Quiz) => isPastDue(quiz) || (!!quiz.close && !!quiz.evaluatedDt)

export const openEnded = '3'

const marksLike = /^\d{1,4}(\.\d{1,2})?$/
const filled = (position: number) => ({ [`option${position}`]: { $regex: /\S/ } })

/** A form offers one option more than are filled. */
const option = (position: number) =>
  text(`Option ${position}`, {
    when:
      position <= 2
        ? { answerType: { $in: ['1', '2', '4'] } }
        : { answerType: { $in: ['2', '4'] }, $or: [filled(position - 1), filled(position)] },
  })

export const EntrySchema = record({
  schoolID: required(text('', hidden)),
  /** The assessment. */
  parentId: required(text('', hidden)),
  docType: required(choice('', ['Question', 'Placeholder'], hidden)),
  question: required(rich('Question Description', 120)),
  answerType: choice(
    'Answer Type',
    [
      { value: '1', label: 'Yes/No' },
      { value: '2', label: 'Select Options(Single)' },
      { value: openEnded, label: 'Open Ended' },
      { value: '4', label: 'Select Options(Multiple)' },
    ],
    { input: 'radio' },
  ),
  option1: option(1),
  option2: option(2),
  option3: option(3),
  option4: option(4),
  option5: option(5),
  option6: option(6),
  option7: option(7),
  option8: option(8),
  option9: option(9),
  /** The key: positions of options, or a model answer. */
  answer: text('Correct Answer'),
  answerMarks: text('Marks/Points', { like: marksLike, message: 'must be a number, such as 2 or 0.5' }),
  sequence: text('Question Sequence', { max: 20, hint: 'Sorted as text: 01, 02 … 10.' }),
  answerDescription: rich('Answer explanation', 100),
})

/** A question, or a placeholder: a heading or an instruction between the questions. */
export type QuizEntry = RecordOf<typeof EntrySchema> &
  Doc &
  Pick<Authored, 'createdDt' | 'creationUId'> &
  Partial<Pick<Quiz, 'classId' | 'gradeId' | 'subId' | 'subject' | 'lesson' | 'subtopic' | 'keywords'>> & {
    numberOfOpt?: string
  }
export const QuizEntries = kind('ClassQuizMainDet', {}, 'schoolID', shaped<QuizEntry>(EntrySchema))

export const isQuestion = ({ docType }: QuizEntry) => docType === 'Question'
export const worthOf = ({ answerMarks }: QuizEntry) => Number(answerMarks ?? 0)

const newestFirst = byFields({ createdDt: -1 })

/** By sequence, letter by letter: "10" stands before "2", and "A" after both. */
export const inOrder = (entries: readonly QuizEntry[]) =>
  entries.toSorted((a, b) => {
    const [one, other] = [a.sequence ?? '', b.sequence ?? '']
    return one === other ? newestFirst(a, b) : one < other ? -1 : 1
  })

/** What keeps a question from being answered or scored, by field. */
export function questionProblem(question: ChoiceQuestion & { answer?: string }): Record<string, string> | undefined {
  if (!question.answerType) return { answerType: 'Choose how the question is answered.' }
  if (!isChoice(question)) return undefined
  if (!optionsOf(question).length) return { option1: 'Write the options to choose from.' }
  if (fitsOptions(question, question.answer)) return undefined
  return {
    answer: 'Answer has to be position of the option, separated by comma if multiple for Closed ended questions',
  }
}

/** What is wrong with the marks that a teacher gives for an answer. */
export const marksProblem = (marks: string, question: QuizEntry) =>
  marksLike.test(marks) && Number(marks) <= worthOf(question)
    ? undefined
    : `Marks must be a number from 0 to ${worthOf(question)}, which the question is worth.`

interface OfStudent extends Doc {
  schoolID: string
  classId: string
  /** The assessment. */
  parentId: string
  studentId: string
}

export interface Totals {
  tQuestions: number
  maxmark: number
  answered: number
  marks: number
  /** Of the answered questions, those with marks and those without. */
  qAssessed: number
  qNotAssessed: number
}

/** Comes with a student's first answer, and has totals once the assessment is evaluated. */
type Attempt = OfStudent & Partial<Totals> & { docType: 'Main'; createdDt: Date }
export const Attempts = kind('ClassQuizMainDetStd', { docType: 'Main' }, 'schoolID', shaped<Attempt>())

export interface QuizAnswer extends OfStudent {
  docType: 'Ans'
  questionId: string
  /** Positions of options, or formatted text. Empty is not answered. */
  ans: string
  ecorrect?: boolean
  emark?: number
  /** A teacher gave the marks: evaluating leaves them alone. */
  byHand?: boolean
  /** The key was out, and the assessment was opened again after that. */
  sealed?: boolean
  /** What the teacher gave. `emark` is no more than the question is worth at present. */
  given?: number
}
export const QuizAnswers = kind('ClassQuizMainDetStd', { docType: 'Ans' }, 'schoolID', shaped<QuizAnswer>())

/** An assessment that the school keeps for any class. */
export type RepositoryQuiz = Omit<Quiz, 'classId' | 'close' | 'qlist' | 'qno' | 'evaluatedDt' | keyof Assigned> & {
  docType: string
  /** The assessment of a class that it is a copy of, and the account that made the copy. */
  sourceId: string
  keptBy: string
}
export const RepositoryQuizzes = kind('SchlQuizMain', {}, 'schoolID', shaped<RepositoryQuiz>())
export const RepositoryEntries = kind('SchlQuizMainDet', {}, 'schoolID', shaped<QuizEntry>())
