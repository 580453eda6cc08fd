/*
 * Describes what users fill in for diary reports, points resets and leaderboards, and the shape of
 * the rows that answer them. The forms are runtime records; `RecordOf` derives the types of the
 * first two from them, so a field changed there changes its type too. The results are plain
 * interfaces with no check at run time.
 */
import type { ColumnChart } from '../charts.ts'
import { type Day, far } from '../days.ts'
import { choice, day, hidden, list, type RecordOf, record, required, text, yesNo } from '../fields.ts'

export const ClsDiaryReports = record({
  typeOfReport: required(
    choice('', [{ value: 'Class', label: 'Class Overview' }, { value: 'ClassD', label: 'Class Detail' }, 'Student']),
  ),
  fromDate: day('From Date (Optional - defaults to 30 days before today )', far),
  toDate: day('To Date (Optional - default is today date)', far),
  schoolId: required(text('', hidden)),
  classId: required(text('', hidden)),
})
export type ClsDiaryReports = RecordOf<typeof ClsDiaryReports>

/** How the teacher's entries of a day stand. */
export const entryStates = { missing: 0, made: 1, notDue: 2 } as const

export interface DayLine {
  rDate: Day
  day: string
  tReview: number
  tScore: number
  /** How many students have an entry of their own or their parent's, and who hasn't. */
  studentY: number
  studentN: number
  slist: { studentID: string; studentName: string }[]
}

/**
 * `chart` and `chart2` share one shape, and both must be present, though either list may be empty.
 * `opt` requires both days, while the request may leave them out, so they have to be filled in
 * before a report is built.
 */
export interface DiaryReport extends Record<'chart' | 'chart2', { chartid: string; chartdata: ColumnChart }[]> {
  opt: Pick<ClsDiaryReports, 'classId' | 'typeOfReport'> & { fromDate: Day; toDate: Day }
  results: DayLine[]
}

const radio = { input: 'radio' } as const
/**
 * The keys of `when` are sibling fields of the same record, and its values are the stored choices,
 * not their labels.
 */
const chosen = (label: string, when: Record<string, string>) => list(text(), label, { input: 'search', when })

/**
 * Only `school` and `bdgType` are required; the rest hang on earlier answers. 'Student' with
 * 'clsstd' leads to `bdgSeleCls`, while 'sclstd' and 'allemp' need no list. Renaming a choice's
 * value means changing the `when` that names it.
 */
export const PointsReset = record({
  school: required(text('', hidden)),
  bdgType: required(choice('Select for whom point has to be reset', ['Staff', 'Student'], radio)),
  bdgEmpType: choice(
    'Reset points for',
    [
      { value: '1emp', label: 'a Staff' },
      { value: 'allemp', label: 'All Staff' },
    ],
    { ...radio, when: { bdgType: 'Staff' } },
  ),
  /** Employees by their numbers, students and classes by the ids of their records. */
  bdgSeleEmp: chosen('Select Staff', { bdgType: 'Staff', bdgEmpType: '1emp' }),
  bdgStdType: choice(
    'Reset points for',
    [
      { value: '1std', label: 'a Student' },
      { value: 'clsstd', label: 'All Student in class' },
      { value: 'sclstd', label: 'All Student in School' },
    ],
    { ...radio, when: { bdgType: 'Student' } },
  ),
  bdgSeleStd: chosen('Select Student', { bdgType: 'Student', bdgStdType: '1std' }),
  bdgSeleCls: chosen('Select Class', { bdgType: 'Student', bdgStdType: 'clsstd' }),
})
export type PointsReset = RecordOf<typeof PointsReset>

/** Who has reset the points of how many, and of whom. */
export interface LastReset {
  id: string
  whose?: string
  by: string
  at: Date
  people: number
}

export const LeaderboardOptions = record({
  school: required(text('', hidden)),
  empOpt: required(yesNo('Show Leaderboard for Staff', radio)),
  stdOpt: required(yesNo('Show Leaderboard for Student', radio)),
})

export interface PointsLine {
  rank: number
  id: string
  name: string
  /** A student's class, an employee's designation. */
  place: string
  points: number
}
