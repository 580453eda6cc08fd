import { answers, classId, id, method, oneOf, publication, yesNo } from '../args.ts'
import type { ColumnChart } from '../charts.ts'

interface GenderRatio {
  /** False while some student's gender is not in the records: a chart would mislead. */
  show: boolean
  gender: { total: number; male: number; female: number; other: number }
  graph1: ColumnChart
}

/** What has happened in a class today. */
export interface ClassDay {
  lv: { studentId: string; studentName: string; leaveNote: string; leaveStartDate: string; leaveEndDate: string }[]
  msg: { subject: string; creationBy: string }[]
  att: { subject: string; total: number; absence: number }[]
}

interface NamedEmployee {
  teacherName: string
  teacherID: string
}

export interface ClassBlock {
  classID: string
  classD: string
  /** The class teachers, and all others who work with the class. */
  classT: NamedEmployee[]
  otherT: NamedEmployee[]
  student: { studentName?: string; studentID?: string }[]
}

/** Where people live. Positions are texts: "18.52,73.85". */
export interface Demography {
  /** The asker and the school. */
  selfloc?: string
  sloc?: string
  /** The homes of students and of employees, with their names at the same places. */
  clocS: string[]
  m1locname: string[]
  clocT: string[]
  m2locname: string[]
  sdesc: string
  maplist: ClassBlock[]
  /** Of students and of employees: how many have a position, how many there are, and how many have an unreadable one. */
  scnt1: number
  scnt2: number
  scnt3: number
  tcnt1: number
  tcnt2: number
  tcnt3: number
}

export const methods = {
  getGenderRatio: method([classId], answers<GenderRatio>()),
  clsDash1: method([classId], answers<ClassDay>()),
  /** Of a class, or of the school by its code. It names only those homes that the asker may know. */
  mapcoordB: method([id], answers<Demography>()),
}

export const publications = {
  /** The school's main classes, or all its other groups; with true the inactive ones too. */
  classes1Admin: publication([oneOf('Main', 'Other'), yesNo]),
}
