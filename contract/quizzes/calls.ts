import {
  answers,
  classId,
  id,
  markup,
  method,
  object,
  oneOf,
  publication,
  school,
  studentId,
  text,
  unheeded,
  was,
} from '../args.ts'
import {
  copyMethod,
  datesMethod,
  notifyMethod,
  type ReportLine,
  reportMethod,
  toggleMethod,
  treeMethod,
  viewsMethod,
} from '../homework/calls.ts'
import type { QuizAnswer, QuizEntry, Totals } from './quiz.ts'

export interface QuizLine extends ReportLine, Partial<Pick<Totals, 'marks' | 'qAssessed' | 'qNotAssessed'>> {
  classId: string
  /** The id of the student's record. */
  stdId: string
  /** The most marks that can be had, and the number of questions. */
  eval: number
  credits: number
  answered: number
}

/** What one student has answered. */
export interface QuizResponse {
  det: QuizEntry[]
  detStd: QuizAnswer[]
  /** With the student's number in the school. */
  std: { studentName?: string; studentId?: string }
}

const answerTo = { questionId: id, parentId: id, studentId }

export const methods = {
  getClsQuiz: viewsMethod,
  reportstdansclsquiz: reportMethod<QuizLine>(),
  chgdtquizmainid: datesMethod,
  /** Shows it to the students, or hides it again. */
  showquizmain: toggleMethod,
  /** Closes it for answering, or opens it again. */
  showquizmainClose: toggleMethod,
  notifyclsquiz: notifyMethod,
  /** With its entries and answers. */
  delquizmainid: method([id]),
  moveclsquiztocls: copyMethod,
  /** In place of an earlier copy. */
  moveclsquiztoschlrepo: method([id]),

  /** The time, the user and the class are told for the record; services know them better. */
  clsUpdAnsNew: method([object({ ...answerTo, ans: markup }), unheeded, unheeded, unheeded, was]),
  clsquizevaluate: method([id]),
  clsUpdMarksOpenEnded: method([text, unheeded, object(answerTo), was]),
  getStdQuizDets: method([object({ parentId: id, studentId })], answers<QuizResponse>()),

  getSchlQuizRepo: treeMethod,
  moveSchlQuizWork: copyMethod,
  delSchlQuiz: method([school, id]),
}

export const publications = {
  /** The assessments of a class: all of them, and those that are released today. */
  classQuizMain: publication([classId]),
  classQuizMainStd: publication([classId, unheeded]),
  /** One with its entries, and the attempts of the class. */
  classQuizMainOne: publication([classId, id]),
  /** One with its entries, and the attempt and answers of one student. */
  classQuizMainOneStd: publication([classId, id, studentId]),
  /** The repository's assessments of a grade, or of "All". */
  schlQuiz: publication([school, text]),
  schlQuizMainOne: publication([id]),

  /** The resources of a class, a student, an employee or the school, by the id of its record. */
  resList: publication([oneOf('class', 'student', 'staff', 'schoolStaff', 'allSchool'), id]),
}
