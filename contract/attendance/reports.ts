/** What the absence reports answer. Dates in them are texts for people to read. */

export interface ReportPeriod {
  sDate: string
  eDate: string
}

/** Who misses several lessons of a day is absent once. */
export interface AbsenceOverview {
  mnt1: { month: string; count: number }[]
  day1: { day: string; count: number }[]
}

export interface MissedAttendance {
  /** The main classes that the report covers. */
  clsMaster: string[]
  /** Without `presence` no class has taken attendance on that day. */
  rDet: { aDate: string; presence: boolean; given: string[]; missed: string[] }[]
}

/** Girls, boys and others of a class: on the roll, present (p) and absent (a). */
export interface Headcount {
  female: number
  male: number
  other: number
  pfemale: number
  pmale: number
  pother: number
  afemale: number
  amale: number
  aother: number
  total: number
  /** Absent. */
  count: number
  /** Students whose record doesn't say their gender. */
  err: number
}

/** One attendance taken. */
export interface AttendanceRow extends Headcount {
  Date: string
  className: string
  subject: string
  classType: string
  /** The names of the absent. */
  slist: string[]
}

export interface ClassSection {
  className: string
  class: string
  classType: string
  details: AttendanceRow[]
}

export interface DateSection {
  Date: string
  details: AttendanceRow[]
}

/** Holds the sections that were asked for: by class, by date, and by date with girls and boys. */
export interface AttendanceDetails extends ReportPeriod {
  absDetail2?: ClassSection[]
  absDetail3?: DateSection[]
  absDetail4?: DateSection[]
}

/** The whole school on one date, for the day, half of it or one subject. */
export interface TotalsBlock {
  dt: string
  subject: string
  classType: string
  /** Every class; `take` is 1 for those that have taken attendance. */
  datasub: { data: Headcount & { className: string; take: number }; subject: string; classType: string }[]
  dataTotal: Record<
    | ('ncls' | 'nclsp' | 'nclsn' | 'ntot' | 'nclsa' | 'nerr')
    | ('nfemale' | 'nmale' | 'nfemalep' | 'nmalep' | 'nfemalea' | 'nmalea')
    | ('nother' | 'notherp' | 'nothera'),
    number
  >
}

export interface AttendanceTotals extends ReportPeriod {
  /** For the school: date by date. */
  absDetail5?: { dt: string; data: TotalsBlock[] }[]
  /** For one class: on how many days each student was absent. */
  absDetail2?: { studentID: string; studentName: string; count: number }[]
}

/** What a grid says of a student on a date. A cell is `null` where the student wasn't in the roll call. */
export const gridMarks = { present: 1, absent: 0, notified: 2 } as const

/** The students of a class by dates. A line begins with the student's id and name. */
export interface AttendanceGrid {
  cls: string
  subject: string
  dt: string[]
  stdl: (string | number | null)[][]
}

interface NamedEmployee {
  teacherID: string
  teacherName: string
}

export interface StaffAbsences extends ReportPeriod {
  /** On how many days each employee was absent. */
  absDetail2: (NamedEmployee & { count: number })[]
  /** Date by date; of the absent, `teacherList` are still in service and `tleft` have left since. */
  absDetail: { date: string; total: number; absence: number; teacherList: NamedEmployee[]; tleft: NamedEmployee[] }[]
}
