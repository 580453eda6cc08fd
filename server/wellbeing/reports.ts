/*
 * Turns the check-ins of students and staff into charts, grouped comments and extract rows.
 * Check-ins are read through find, which drops whatever the asker may not hear, and are then
 * narrowed by day, type or class. The same three shapes, summary, details and comments, serve both
 * the school and a single class: ofSchool and ofClass check the rights, choose the answers and
 * pass them on with a title. The handlers at the end join these pieces and number the charts for
 * the page.
 */
import { servesClass } from '../../contract/access.ts'
import type { ColumnChart } from '../../contract/charts.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { wasThereOn } from '../../contract/classes/stays.ts'
import { withYear } from '../../contract/classes/years.ts'
import { type Day, daysBetween, eachDay } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import { CheckIns } from '../../contract/wellbeing/kinds.ts'
import type { CheckInRecord } from '../../contract/wellbeing/records.ts'
import { type ChartItem, type ExtractRow, moodFlags } from '../../contract/wellbeing/reports.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, sharedClassesOf, wrong } from '../core/rights/access.ts'
import { answeredBy, counsellor, mayHear } from './help.ts'
import { happinessByGroup, lastDays, moodShares, moodsByDay, moodsByGroup, trend } from './moodCharts.ts'

type Answers = CheckInRecord[]
type RecType = CheckInRecord['recType']

/** What the asker may hear of it. */
const find = (context: Context, selector: Partial<CheckInRecord>) =>
  context.store
    .find(CheckIns, selector)
    .filter(({ feedbackForId: recId, recType }) => mayHear(context, { recId, recType }))

/** Day by day, so that the years before are never looked at. */
const answersOn = (context: Context, days: Day[]) => days.flatMap(regDate => find(context, { regDate }))

/** Enough for 30 days of averages over 30 days. */
const daysNeeded = 60

/**
 * Reads whole days for the whole school, so callers that look at 30 days only should pass 30
 * rather than take the default.
 */
const recent = (context: Context, days = daysNeeded) => answersOn(context, lastDays(days))
/**
 * An undefined recType falls back to 'Student', which ofSchool relies on when the request names no
 * type.
 */
const ofType = (answers: Answers, recType: RecType = 'Student') => answers.filter(each => each.recType === recType)

/**
 * Days are compared as text, and the first entry of lastDays is taken as the oldest day that still
 * counts.
 */
function ofLastMonth(answers: Answers) {
  const [first = ''] = lastDays(30)
  return answers.filter(each => each.regDate >= first)
}

/** A check-in belongs to the class in which its student was on that day. */
const madeIn = ({ studentList = [] }: Classyear, answersOf: (student: string) => Answers | undefined) =>
  studentList.flatMap(line => answersOf(line._id!)?.filter(each => wasThereOn(each.regDate, line)) ?? [])

/** Student by student, so that a teacher's look at a class doesn't make the whole school wait. */
function recentIn(context: Context, aClass: Classyear) {
  // A student's check-ins are found by id, whatever their age, so the last 60 days have to be
  // picked out afterwards. The set spares a search through the list for each answer.
  const days = new Set(lastDays(daysNeeded))
  const isRecent = (each: CheckInRecord) => each.recType === 'Student' && days.has(each.regDate)
  return madeIn(aClass, feedbackForId => find(context, { feedbackForId }).filter(isRecent))
}

/**
 * Sorts the given array in place. Callers hand over the fresh result of a filter, so no shared
 * list is reordered.
 */
const newestFirst = (answers: Answers) => answers.sort((a, b) => b.creationDate.getTime() - a.creationDate.getTime())

/**
 * Numbers start at 1 and follow the order of the charts: the second chart under 'gdfDetail' gets
 * the id 'gdfDetail2'. Moving a chart in its list therefore changes its id.
 */
const withIds = (name: string, charts: ColumnChart[]): ChartItem[] =>
  charts.map((chartdata, index) => ({ chartid: `${name}${index + 1}`, chartdata }))

// The extracts

/** Ten megabytes. A term of a large school would be a hundred, and hold everybody up for seconds. */
const mostRows = 50_000

/**
 * extract reads these as the first day, the last day, whether students are wanted and whether
 * staff are wanted.
 */
type Asked = { aa1: Day; aa2: Day; aa3: boolean; aa4: boolean }

/**
 * Collects the wanted check-ins of a span of days. Both checks of the span come before the first
 * read, so a bad request costs nothing, and the count is checked after each day rather than at the
 * end.
 */
function extract(context: Context, asked: Asked, isWanted: (answer: CheckInRecord) => unknown) {
  const { aa1: from, aa2: to, aa3: Student, aa4: Staff } = asked
  // The keys are the values of recType, so a check-in's own type looks up whether it was asked
  // for.
  const types = { Student, Staff }
  if (to < from) throw wrong('Date From lies after Date To.')
  // The limit is 1098 days, a little more than three calendar years can have, so leap days never
  // make a span of three years too long.
  if (daysBetween(from, to) > 3 * 366) throw wrong('Choose at most three years.')
  let found: Answers = []
  // Days run from the last to the first and each day is sorted by itself, so the joined list is
  // newest first without a sort over all rows.
  for (const day of eachDay(from, to).reverse()) {
    found = found.concat(newestFirst(answersOn(context, [day]).filter(each => types[each.recType] && isWanted(each))))
    // The days after this one still fitted, or the loop would have stopped earlier. If 14 March
    // lifts the count from 49,800 to 50,300, beginning after 14 March leaves the 49,800 rows
    // already counted.
    if (found.length > mostRows) throw wrong(`These days have more than ${mostRows} check-ins. Begin after ${day}.`)
  }
  return found
}

/**
 * The columns that both extracts share. The class names are a list in the record and become one
 * text, parted by spaces.
 */
function whoAndWhen(context: Context, answer: CheckInRecord): ExtractRow {
  const { feedbackForId, feedbackForName, recType, regDate, creationDate, classDetail } = answer
  return {
    feedbackForId,
    feedbackForName,
    recType,
    regDate,
    creationDate,
    classDetail: classDetail.join(' '),
    by: answeredBy(context, answer),
  }
}

// The three parts of a report on the students, the staff or a class

const summary = (answers: Answers) => ({
  chartid: 'gdfSummary',
  chartdata: moodShares(ofLastMonth(answers), 'Moods of the last 30 days'),
})

/**
 * Without answers there are no charts at all, rather than empty ones. The first two charts use all
 * the answers given, the one about reasons only those of the last 30 days that name a cause. It
 * stands last, so the ids of the others stay the same when it is left out.
 */
function details(answers: Answers, whose: string) {
  if (!answers.length) return []
  const explained = ofLastMonth(answers).filter(each => each.happyDueTo)
  const reasons = moodsByGroup(
    groupBy(explained, each => String(each.happyDueTo)),
    'What the moods were due to',
  )
  return withIds('gdfDetail', [
    moodsByDay(answers, whose),
    trend(answers, whose),
    ...(explained.length ? [reasons] : []),
  ])
}

/**
 * Compared with the output of wordsIn, so they have to be in lower case and free of punctuation.
 */
const titles = 'teacher teachers sir madam maam mam miss mr mrs ms principal coach'.split(' ')
const wordsIn = (text: string) =>
  text
    .toLowerCase()
    .replace(/ma['’]am/g, 'madam')
    // Who misses somebody speaks of no teacher.
    .replace(/\bmiss (?=(my|our|him|her|them|the|you|it)\b)/g, '')
    .split(/[^\p{L}\p{M}]+/u)

/**
 * What is said of a teacher goes to the counsellors alone: the reader may be that teacher. Words don't tell for sure, in many
 * languages and misspelt, so the reason has to say that it is about somebody else.
 */
function mayBeOfTeachers(store: Records, schoolID: string | undefined) {
  const names = store.find(Employees, { schoolID }).flatMap(each => wordsIn(each.teacherName))
  // Single letters are dropped from the names: the initial in "A. Rao" would otherwise match the
  // "a" in nearly any English sentence. The empty strings from wordsIn go with them.
  const teachers = new Set([...titles, ...names.filter(name => name.length > 1)])
  // Words are looked at only when the cause is Family, Friend or Student. With any other cause, or
  // with none, the check-in is withheld whatever its text says: 'School' is enough.
  return ({ happyDueTo = 'None', happyReason = '' }: CheckInRecord) =>
    !['Family', 'Friend', 'Student'].includes(happyDueTo) || wordsIn(happyReason).some(word => teachers.has(word))
}

/** A parent who speaks for a child is not to be read as that child. */
const wordsOf = (context: Context, answer: CheckInRecord) =>
  `${answer.happyReason}${answeredBy(context, answer) === 'Parent' ? ' (in a parent’s words)' : ''}`

/**
 * Gathers the written reasons of the last 30 days by mood and cause. The title is ignored, and is
 * a parameter only so that ofSchool and ofClass can call this like the other reports.
 */
function comments(answers: Answers, _: string, context: Context) {
  // Sorted before the grouping, because the sort below orders only the groups by their keys and
  // leaves the reasons inside them alone.
  const told = newestFirst(ofLastMonth(answers).filter(each => each.happyReason))
  const groups = [...groupBy(told, each => `${each.happyState} ${each.happyDueTo}`)].sort(([a], [b]) => compare(a, b))
  return {
    data1: groups.map(([, group]) => ({
      reasonType: group[0]?.happyState ?? 'None',
      happyDueTo: group[0]?.happyDueTo ?? 'None',
      reason: group.map(each => wordsOf(context, each)),
    })),
  }
}

/**
 * Makes a handler for one class out of a report. Counsellors get every class, teachers only those
 * they serve, and the answers are narrowed once more for teachers before the report sees them.
 */
const ofClass = <R>(report: (answers: Answers, whose: string, context: Context) => R) =>
  only([...counsellors, 'teacher'])((context: Context, { classId }: { classId: string }) => {
    const { store, is, asker } = context
    // Comes before the class is fetched, so a teacher of other classes is turned away without
    // anything being read about it.
    if (!is(counsellors) && !servesClass(asker.role, classId)) throw new Refused()
    const aClass = store.need(Classes, classId)
    // Serving the class is not enough for a teacher: the student must also share a class with the
    // asker by sharedClassesOf. Counsellors skip that lookup.
    const isTold = ({ feedbackForId }: CheckInRecord) =>
      is(counsellors) || sharedClassesOf(context, feedbackForId).length > 0
    return report(recentIn(context, aClass).filter(isTold), className(aClass), context)
  })

/**
 * The number of days is fixed for each report, since it decides how much is read: 60 for details
 * with its running averages, 30 where only the last month is shown.
 */
const ofSchool = <R>(report: (answers: Answers, whose: string, context: Context) => R, days: number) =>
  counsellor((context: Context, { rtype }: { rtype?: 'Staff' }) =>
    report(ofType(recent(context, days), rtype), rtype ?? 'Students', context),
  )

/**
 * Reads the month once for all classes and groups it by student, so that madeIn can take each
 * student's answers from the map. A student who changed class within the month counts in each
 * class for the days spent there.
 */
function classesCompared(context: Context) {
  const { store } = context
  const people = groupBy(ofType(recent(context, 30)), each => each.feedbackForId)
  const classes = store.find(Classes, { typeOfClass: 'Main', status: true }, { sort: { class1: 1, section: 1 } })
  const groups = new Map(
    classes.map(aClass => [withYear(className(aClass), aClass, classes), madeIn(aClass, id => people.get(id))]),
  )
  return [happinessByGroup(groups, 'Classes: % happy or excited'), moodsByGroup(groups, 'Classes: moods of 30 days')]
}

/**
 * The two trends keep students and staff apart, while the last chart counts both together. All
 * three come from one read of the days.
 */
function schoolTrends(context: Context) {
  const all = recent(context)
  return [trend(ofType(all), 'Students'), trend(ofType(all, 'Staff'), 'Staff'), moodsByDay(all, 'School')]
}

/**
 * Each handler names its own rights, through counsellor or ofClass. For the mood extract,
 * moodFlags gives the flag that stands for a mood, and aac takes every mood. A check-in without a
 * mood is left out either way.
 */
export const methods: Handlers = {
  getgdfExcel: counsellor((context, _school, asked) => ({
    rlist: extract(context, asked, ({ happyState }) => happyState && (asked.aac || asked[moodFlags[happyState]])).map(
      each => ({
        ...whoAndWhen(context, each),
        happyState: each.happyState,
        happyDueTo: each.happyDueTo,
        happyReasonPresent: each.happyDueTo || each.happyReason ? 'Yes' : 'No',
        happyReason: each.happyReason,
      }),
    ),
  })),

  getgdfExcelHealth: counsellor((context, _school, asked) => ({
    rlist: extract(context, asked, each => each.symptom).map(each => ({
      ...whoAndWhen(context, each),
      symptom: each.symptom,
      temperature: each.temperature,
      symptomInfo: each.symptomInfo,
    })),
  })),

  getgdfChart: counsellor((context, _school, number) =>
    withIds('gdfSchool', number === 1 ? schoolTrends(context) : classesCompared(context)),
  ),

  getgdfChartCls: counsellor((context, _school, classIds) => {
    const classes = classIds.map(id => context.store.need(Classes, id))
    const charts = classes.flatMap(aClass => {
      // withYear receives all the chosen classes along with the one to be named, so the names are
      // made with the whole choice in view.
      const [answers, name] = [recentIn(context, aClass), withYear(className(aClass), aClass, classes)]
      return [trend(answers, name), moodsByDay(answers, name)]
    })
    // Two charts for each class are numbered in one run: with two classes, gdfClass3 is the trend
    // of the second.
    return withIds('gdfClass', charts)
  }),

  gdfReportStaffStd: counsellor((context, { selOpt, studentId = [], employeeId = [] }) => {
    const { store } = context
    // A list missing from the request counts as empty, so choosing a type without ids gives no
    // charts.
    const people = {
      Student: studentId.map(id => ({ id, name: studentCalled(store.need(Students, id)) })),
      Staff: employeeId.map(id => ({ id, name: store.need(Employees, id).teacherName })),
    }
    // Only the list of the chosen type is used. The check-ins of a person are taken whatever their
    // age, unlike in the reports on a class or the school.
    const charts = people[selOpt].flatMap(({ id, name }) => {
      const answers = find(context, { feedbackForId: id, recType: selOpt })
      return [moodsByDay(answers, name), trend(answers, name)]
    })
    return withIds('gdfPerson', charts)
  }),

  gdfSchoolData: ofSchool(summary, 30),
  gdfSchoolData1: ofSchool(details, daysNeeded),
  gdfSchoolData2: ofSchool(comments, 30),
  gdfClassData: ofClass(summary),
  gdfClassData1: ofClass(details),
  gdfClassData2: ofClass((answers, whose, context) => {
    const { is, store, schoolId } = context
    // The names of the employees are read once, when the test is made, and not again for each
    // answer. Counsellors need no names, so nothing is read for them.
    const isWithheld = is(counsellors) ? () => false : mayBeOfTeachers(store, schoolId)
    return comments(
      answers.filter(each => !isWithheld(each)),
      whose,
      context,
    )
  }),

  gdfSchoolData3: counsellor(context => {
    // The groups are keyed by the answer about help. Only 'Yes1' and 'Yes2' are picked out below,
    // so check-ins with 'No' or no answer drop out there.
    const wishes = groupBy(recent(context, 60), each => each.help)
    // One entry for each person, with the days on which that person asked. Two wishes on the same
    // day count as one day, and whoever asked on the most days comes first.
    const askers = (answers: Answers = []) =>
      [...groupBy(answers, each => `${each.recType} ${each.feedbackForId}`).values()]
        .map(own => ({
          id: `${own[0]!.feedbackForId} (${own[0]!.feedbackForName})`,
          dt: [...new Set(own.map(each => each.regDate))],
        }))
        .sort((a, b) => b.dt.length - a.dt.length)
    const groups = (['Yes1', 'Yes2'] as const).map(_id => ({ _id, rec: askers(wishes.get(_id)) }))
    return { data1: groups.filter(group => group.rec.length) }
  }),
}
