/*
 * Answers the diary report of a class for a period, with one line for each day and charts for the
 * whole. The handler checks the right to the class and the dates first, since the work grows with
 * the number of days. The lines tell which entries were made or are missing, where only days on
 * which the school was at work can miss any. The charts gather the diaries of each student for the
 * days in the class, then group them by student or by day.
 */
import { AttendanceDays } from '../../contract/attendance/kinds.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { presentOn, wasThereOn } from '../../contract/classes/stays.ts'
import { addDays, type Day, dateOf, dayOf, daysBetween, eachDay, formatDay, today } from '../../contract/days.ts'
import {
  asAbsent,
  enteredIn,
  isKeptByTeachers,
  moods,
  type StudentDiary,
  subjectsIn,
} from '../../contract/diary/entries.ts'
import { ClassDays, StudentDays } from '../../contract/diary/kinds.ts'
import { type ClsDiaryReports, type DayLine, type DiaryReport, entryStates } from '../../contract/diary/requests.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { average, countBy, groupBy, measure } from '../../contract/sums.ts'
import { awayAmong } from '../attendance/students/whereabouts.ts'
import { columnChart, columnPie } from '../core/outgoing/charts.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, staff, wrong } from '../core/rights/access.ts'
import { dayId } from './entries.ts'
import { classTaught } from './readers.ts'

/** When somebody recorded anything. On other days there was no school, whatever the weekday. */
const daysAtWork = (store: Records, schoolId: string, from: Day, to: Day) =>
  new Set([
    ...store
      .find(AttendanceDays, { schoolId, createdDt: { $gte: dateOf(from), $lte: dateOf(to) } })
      .map(({ createdDt }) => dayOf(createdDt)),
    ...store
      .find(ClassDays, { schoolId, sdate: { $gte: from, $lte: to } })
      .flatMap(each => (isKeptByTeachers(each) ? each.sdate : [])),
  ])

const hasFamilyEntry = (diary: StudentDiary | undefined) => enteredIn(diary).parent || enteredIn(diary).student

/**
 * `isDue` says whether the school was at work that day, as `daysAtWork` found it.
 */
function lineOf(store: Records, aClass: Classyear, rDate: Day, isDue: boolean): DayLine {
  const kept = store.get(ClassDays, dayId(aClass._id, rDate))
  // What was made counts on any day, but a gap is `missing` only on a day that was due, and
  // `notDue` otherwise.
  const stateOf = (grid: string) => entryStates[isKeptByTeachers(kept, grid) ? 'made' : isDue ? 'missing' : 'notDue']
  const members = presentOn(aClass, rDate)
  const without = members.filter(each => !hasFamilyEntry(store.get(StudentDays, dayId(each._id, rDate))))
  // Of 25 members with 22 entries, a due day gives 22 and 3 with their names. On another day the
  // 22 still count, but nobody is listed as lacking one.
  const slist = isDue ? without.map(({ studentID = '', studentName = '' }) => ({ studentID, studentName })) : []
  return {
    rDate,
    day: formatDay(rDate, 'ddd'),
    tReview: stateOf('teacher'),
    tScore: stateOf('score'),
    studentY: members.length - without.length,
    studentN: slist.length,
    slist,
  }
}

// Charts

type Groups = Map<string, StudentDiary[]>
type Charts = DiaryReport['chart']

/** A score may be a grade, or empty. */
const scoreIn = ({ score }: StudentDiary) =>
  /^\d+(\.\d+)?$/.test(score?.Gkscore ?? '') ? Number(score?.Gkscore) : undefined

const counted = (groups: Groups, counts: (diary: StudentDiary) => boolean) =>
  measure(groups, diaries => diaries.filter(counts).length)

/**
 * Both charts take the same groups, so their bars stand for the same students or days.
 */
const entriesAndScores = (groups: Groups, per: string): Charts => [
  {
    chartid: `Entries per ${per}`,
    chartdata: columnChart('bar', {
      Parent: counted(groups, diary => enteredIn(diary).parent),
      Student: counted(groups, diary => enteredIn(diary).student),
    }),
  },
  {
    chartid: `Average GK Score per ${per}`,
    chartdata: columnChart('bar', { Score: measure(groups, diaries => average(diaries, scoreIn, 1)) }),
  },
]

/** Whoever gave no answer counts nowhere. */
const shares = (chartid: string, answers: (string | undefined)[], order: string[] = []) => ({
  chartid,
  chartdata: columnPie(
    'donut',
    countBy(
      answers.flatMap(answer => answer ?? []),
      answer => answer,
      order,
    ),
  ),
})

/**
 * The order of `moods` is passed along, so the shares don't depend on which answer comes first.
 */
const moodShares = (diaries: StudentDiary[]) =>
  shares(
    'My Day at School',
    diaries.map(diary => diary.student?.dayAtSchool),
    moods.map(mood => mood.value),
  )

/**
 * Observations count once a day, but lessons once for each subject: a diary with six subjects puts
 * six answers into each of the last two charts.
 */
function details(diaries: StudentDiary[]): Charts {
  const observed = diaries.flatMap(diary => diary.teacher ?? [])
  const lessons = diaries.flatMap(diary => subjectsIn(diary).map(([, block]) => block))
  const sharesOf = <T>(title: string, blocks: T[], answer: (block: T) => string) => shares(title, blocks.map(answer))
  return [
    moodShares(diaries),
    sharesOf('Punctuality', observed, each => each.Punctuality),
    sharesOf('Turnout', observed, each => each.Turnout),
    sharesOf('Healthy Food', observed, each => each.Healthy),
    sharesOf('Work Completion', lessons, each => each.Completion),
    sharesOf('In Class Performance', lessons, each => each.Performance),
  ]
}

/**
 * A day counts once as not completed, however many subjects fell short. The same day may also
 * count as late, so a stacked bar can exceed the number of days. A diary without the teacher's
 * part is never late.
 */
const concerns = (students: Groups) => ({
  chartid: 'Days of Concern per Student',
  chartdata: columnChart(
    'bar',
    {
      Late: counted(students, ({ teacher }) => !!teacher && teacher.Punctuality !== 'OnTime'),
      'Work not completed': counted(students, diary =>
        subjectsIn(diary).some(([, block]) => block.Completion !== 'Completed'),
      ),
    },
    { stacked: true },
  ),
})

/** Names stand one under the other, where there is room for all. */
const turned = ({ chartid, chartdata }: Charts[number]) => ({
  chartid,
  chartdata: { ...chartdata, axis: { ...chartdata.axis, rotated: true } },
})

function chartsOf(store: Records, aClass: Classyear, days: Day[], type: ClsDiaryReports['typeOfReport']) {
  // Whoever was in the class for at least one of the days has a place in the charts, also after
  // leaving it.
  const members = (aClass.studentList ?? []).filter(line => days.some(day => wasThereOn(day, line)))
  const ids = members.map(line => line._id!)
  // Looked up once for each day and all members together, so that the diaries below need no search
  // of their own.
  const away = new Map(days.map(day => [day, awayAmong(store, ids, day)]))
  // Leaves out the days before joining and after leaving, and days without a diary. A diary of a
  // day on which the student was away is read through `asAbsent`.
  const diariesOf = (line: RollLine) =>
    days
      .filter(day => wasThereOn(day, line))
      .flatMap(day => store.get(StudentDays, dayId(line._id, day)) ?? [])
      .map(diary => (away.get(diary.sdate)?.has(line._id!) ? asAbsent(diary) : diary))
  // The id in the key keeps two students of the same name apart; the name alone would merge their
  // diaries.
  const students: Groups = new Map(members.map(each => [`${each.studentID}-${studentCalled(each)}`, diariesOf(each)]))
  // The diaries come student by student, so they are put in order of date before being grouped by
  // day.
  const diaries = [...students.values()].flat().sort((one, other) => one.sdate.localeCompare(other.sdate))
  // With no diary at all the charts are left out, while the lines of days are still answered.
  if (!diaries.length) return { chart: [], chart2: [] }
  if (type === 'Student')
    return { chart: entriesAndScores(students, 'Student').map(turned), chart2: [turned(concerns(students))] }
  // Only `ClassD` gets all the shares; the other types that reach this point get the moods alone.
  return {
    chart: entriesAndScores(
      groupBy(diaries, diary => formatDay(diary.sdate)),
      'Day',
    ),
    chart2: type === 'ClassD' ? details(diaries) : [moodShares(diaries)],
  }
}

export const methods: Handlers = {
  dairyClsReport: staff((context, { classId, typeOfReport, ...period }) => {
    // Comes first, so that whoever has no part in the class learns nothing from the later errors.
    const aClass = classTaught(context, classId)
    const fromDate = dayOf(period.fromDate ?? addDays(today(), -30))
    const toDate = dayOf(period.toDate ?? today())
    if (fromDate > toDate) throw wrong('The From Date lies after the To Date.')
    // A span of 366 days passes and 367 is refused, before the list of days is made.
    if (daysBetween(fromDate, toDate) > 366) throw wrong('A report covers a year at most.')
    const days = eachDay(fromDate, toDate)
    // Asked for the whole school: a day counts as due for this class even if only another class
    // recorded something.
    const atWork = daysAtWork(context.store, aClass.schoolID!, fromDate, toDate)
    return {
      opt: { classId, typeOfReport, fromDate, toDate },
      results: days.map(day => lineOf(context.store, aClass, day, atWork.has(day))),
      ...chartsOf(context.store, aClass, days, typeOfReport),
    }
  }),
}
