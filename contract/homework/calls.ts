import {
  answers,
  calendarDate,
  classId,
  count,
  day,
  form,
  id,
  method,
  object,
  oneOf,
  optional,
  publication,
  school,
  studentId,
  text,
  unheeded,
  was,
  wasOn,
  yesNo,
} from '../args.ts'
import { PostSchema } from './classwork.ts'
import type { TreeNode, Views } from './content.ts'
import { AnswerSchema, EvaluationSchema, type HomeWorkAnswer, type Solution } from './homework.ts'

export interface AnswerStatus {
  /** Whoever asks answers for this student. */
  std: boolean
  anschk: boolean
  ansdet?: HomeWorkAnswer
  /** The answer can still be written and changed. */
  open: boolean
  eval: boolean
}

/** What every line of a report says: about one item, whose id it bears, and one student. */
export interface ReportLine {
  _id: string
  shortDesc: string
  subject?: string
  /** Given on, and to be submitted by. */
  sdt?: string
  edt?: string
  /** The student's number in the school. */
  studentId?: string
  studentName?: string
}

export interface HomeWorkLine extends ReportLine {
  eval: string
  credits?: number
  stdAns: string
  stdAnsDt?: string
  stdTeachComment?: string
  stdScore?: string
}

// Assessments are viewed, dated, announced, copied and reported on by the same arguments

/** For one student or for `wholeClass`. They are always made anew, whether that is asked for or not. */
export const viewsMethod = method([school, classId, studentId, yesNo], answers<Views>())
export const datesMethod = method([id, day, day, was], answers<string>())
export const toggleMethod = method([id, wasOn])
/** Informs the class ("1"), or reminds those who haven't answered ("2"). What is said comes from the record. */
export const notifyMethod = method([object({ _id: id, type: oneOf('1', '2') })], answers<string>())
export const copyMethod = method([school, classId, id, unheeded])
export const treeMethod = method([school, yesNo], answers<TreeNode[]>())
/** For the whole class or else for one student: what was still due on that day or later. */
export const reportMethod = <Line>() => method([yesNo, classId, text, optional(calendarDate)], answers<Line[]>())

export const methods = {
  getClslRepo: viewsMethod,
  reportstdansclshomework: reportMethod<HomeWorkLine>(),
  chgdtclshomeworkid: datesMethod,
  /** Shows it to the students, or hides it again. */
  showclshomeworkid: toggleMethod,
  notifyclshomeworkid: notifyMethod,
  /** With its answers. */
  delclshomeworkid: method([id]),
  /** Into the school's repository, in place of an earlier copy. */
  moveclshomeworkid: method([id]),
  moveclshwcls: copyMethod,

  chkstdansclshomework: method([id, studentId, unheeded], answers<AnswerStatus>()),
  insStdHomeWork: method([form(AnswerSchema), was], answers<HomeWorkAnswer>()),
  insTeachHomeWork: method([form(EvaluationSchema), was]),
  /** Null until the day after the submission date. */
  getansclshomework: method([id, unheeded], answers<Solution | null>()),

  getSchlRepo: treeMethod,
  /** From the repository into a class: as homework, and as a draft of class work. */
  moveSchlHomeWork: copyMethod,
  movetoClsWork: copyMethod,
  delschlhomeworkid: method([id]),

  getFlipRepo: viewsMethod,
  /** A parent of several children in the class says for which. */
  addClassworkComm: method([form(PostSchema), optional(studentId)]),
  addClassworkRes: method([form(PostSchema), optional(studentId), was]),
  /** Makes the work active ("2") or closed ("3"), if it isn't yet, and tells the families: neither comes without the other. */
  clsWorkNotify: method([oneOf('2', '3'), id], answers<string>()),
  moveclswork: method([id]),
}

export const publications = {
  /** The homework of a class for its list: all of it, and what is shown to the students. */
  classHomeWork: publication([classId]),
  classHomeWorkStd: publication([classId]),
  /** One item, and for the teachers who has answered it. */
  classHomeWorkOne: publication([school, id]),
  /** One item with one answer. */
  classHomeWorkOneTeach: publication([school, id, id]),
  /** The repository's items of a grade, or of "All". */
  schlHomeWork: publication([school, text]),
  schlHomeWorkOne: publication([school, id]),

  /** The class work of a class for its list: with the own drafts, and what is active or closed. */
  classwork: publication([classId]),
  classworkstd: publication([classId]),
  classworkone: publication([id]),
  /** Its comments and responses. */
  classworkchild: publication([id]),

  /** The newest notes of a class. */
  msgscls: publication([object({ cls: classId, type: oneOf('HomeWork', 'TodayInClass'), limit: count })]),
}
