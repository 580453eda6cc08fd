/*
 * Keeps the totals of points and the worn badges on students and employees by computing them
 * afresh from appraisals and awards. A reset marks the awards that count, after which the same
 * computation gives less, and keeps a record of which awards and people it touched. Undoing takes
 * the marks off those awards and computes again. The report ranks people by the totals that stand
 * on their records.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { type Appraisal, ownWords } from '../../contract/diary/appraisals.ts'
import { Appraisals, EmployeeAwards, LastResets } from '../../contract/diary/kinds.ts'
import type { PointsLine, PointsReset } from '../../contract/diary/requests.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { PersonKind } from '../../contract/people/person.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { allShown, type SchoolOpt } from '../../contract/setup/switches.ts'
import type { RecordFrom } from '../../contract/sources.ts'
import { sum } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { admin, type Context, granted, type Handlers, managers, wrong } from '../core/rights/access.ts'
import { writerOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'

const daysWorn = 30

/** A badge as its holder wears it. */
export const worn = (badgeId: string, badgeDesc: string, badgeUrl: string, awardDt: Date) => ({
  badgeId,
  badgeDesc,
  badgeUrl,
  awardDt,
  expDt: new Date(awardDt.getTime() + daysWorn * 86_400_000),
})

/**
 * Gives 0 for what is hidden, reset or without points. `awardsOf` uses the same test, so a reset
 * lists only appraisals that add something.
 */
const worth = (given: Appraisal | undefined) => (given?.showHide && !given.pointsReset ? (given.points ?? 0) : 0)

/** A student has the points and badges of those appreciations that the family can see. */
export function creditStudent(store: Records, studentID: string) {
  if (!store.get(Students, studentID)) return
  const given = store.find(Appraisals, { studentID, showHide: true }, { sort: { releaseDate: -1 } })
  // A reset isn't looked at here: it takes the points but leaves the badge. What lacks a badge, a
  // picture or a release date gives nothing to wear.
  const currBadges = given.flatMap(({ badgeId, badgeDesc = '', badgeUrl, releaseDate }) =>
    badgeId && badgeId !== ownWords.id && badgeUrl && releaseDate
      ? worn(badgeId, badgeDesc, badgeUrl, releaseDate)
      : [],
  )
  store.update(Students, studentID, { set: { points: sum(given, worth), currBadges } })
}

/** An employee has the badges and points of all awards. */
export function creditEmployee(store: Records, teacherId: string) {
  if (!store.get(Employees, teacherId)) return
  const awards = store.find(EmployeeAwards, { teacherId }, { sort: { creationDate: 1 } })
  const tbadge = awards.map(({ badge, creationDate }) =>
    worn(badge.badgeId, badge.badgeDesc, badge.badgeUrl ?? '', creationDate),
  )
  // An award that was reset adds 0 here, though its badge stays in the list above.
  const points = sum(awards, ({ badge, pointsReset }) => (pointsReset ? 0 : badge.points))
  store.update(Employees, teacherId, { set: { points, tbadge } })
}

// Beginning anew

function chosen(ids: string[] | undefined, what: string) {
  // This throws while the people are still being looked up, so a request without a choice changes
  // nothing.
  if (!ids?.length) throw wrong(`Select at least one ${what}.`)
  return { $in: ids }
}

const nobodyNamed = () => wrong('Choose whose points are to be reset.')

function employeesIn(store: Records, { school: schoolID, bdgEmpType, bdgSeleEmp }: PointsReset) {
  if (!bdgEmpType) throw nobodyNamed()
  // For any type but `1emp` this is false, and spreading false adds no condition, so all employees
  // of the school are found.
  const some = bdgEmpType === '1emp' && { teacherID: chosen(bdgSeleEmp, 'employee') }
  return store.find(Employees, { schoolID, ...some })
}

function studentsIn(store: Records, { school: schoolID, bdgStdType, bdgSeleStd, bdgSeleCls }: PointsReset) {
  if (!bdgStdType) throw nobodyNamed()
  // Without `1std` or `clsstd` only the school is left as a condition, which selects all its
  // students.
  return store.find(Students, {
    schoolID,
    ...(bdgStdType === '1std' && { _id: chosen(bdgSeleStd, 'student') }),
    ...(bdgStdType === 'clsstd' && { 'currClasses.classId': chosen(bdgSeleCls, 'class') }),
  })
}

/** The awards that count in the points of these people now. */
function awardsOf(store: Records, of: PersonKind, ids: Set<string>) {
  const awards =
    of === 'Staff'
      ? store.find(EmployeeAwards).filter(each => !each.pointsReset && ids.has(each.teacherId))
      : store.find(Appraisals).filter(each => worth(each) && ids.has(each.studentID))
  return awards.map(each => each._id)
}

/** Takes these awards out of the points, or puts them back. */
function markAwards(
  store: Records,
  { of, awards, points }: Pick<RecordFrom<typeof LastResets>, 'of' | 'awards' | 'points'>,
  isReset: boolean,
) {
  const kind = of === 'Staff' ? EmployeeAwards : Appraisals
  const change = isReset ? { set: { pointsReset: true } } : { unset: ['pointsReset' as const] }
  // An award may have been deleted between the reset and its undoing, so ids that are no longer in
  // the store are passed over.
  for (const id of awards) if (store.get(kind, id)) store.withoutRules.update(kind, id, change)
  // Totals are computed only once all awards carry their new mark; computed earlier, they would
  // still hold some of the old state.
  for (const { id } of points) (of === 'Staff' ? creditEmployee : creditStudent)(store, id)
}

const everybody: Partial<Record<string, string>> = { allemp: 'all staff', sclstd: 'all students' }

/** As whoever has ordered a reset knows it from the others. */
function whoseIn(store: Records, { bdgType, bdgEmpType, bdgStdType, bdgSeleCls = [] }: PointsReset, names: string[]) {
  const type = (bdgType === 'Staff' ? bdgEmpType : bdgStdType)!
  const chosen = type === 'clsstd' ? bdgSeleCls.map(id => className(store.need(Classes, id))) : names
  return everybody[type] ?? chosen.join(', ')
}

const daysKept = 60

function resetPoints(context: Context, request: PointsReset) {
  const { store } = context
  const { school: schoolID, bdgType: of } = request
  granted(store.get(Schools, schoolID))
  const people = of === 'Staff' ? employeesIn(store, request) : studentsIn(store, request)
  const names = people.map(each => ('teacherID' in each ? each.teacherName : studentCalled(each)))
  // Read before the marking, which changes these totals. People without points are left out, so
  // the number of people shown for a reset counts only those who had some.
  const points = people.flatMap(each => (each.points ? { id: each._id, points: each.points } : []))
  // Must come before `markAwards` too: once marked, an award no longer counts and wouldn't be
  // found.
  const awards = awardsOf(store, of, new Set(people.map(each => each._id)))
  markAwards(store, { of, awards, points }, true)
  if (!points.length) return
  const [by, whose, at] = [writerOf(context).name, whoseIn(store, request, names), new Date()]
  store.put(LastResets, { schoolID, of, whose, points, awards, by, at })
  // Each new reset clears the school's records older than 60 days, and a reset whose record is
  // gone can't be undone.
  const old = new Date(at.getTime() - daysKept * 86_400_000)
  for (const { _id } of store.find(LastResets, { schoolID, at: { $lt: old } })) store.remove(LastResets, _id)
}

// Who leads

/** Equal points share a rank. */
function ranked(lines: Omit<PointsLine, 'rank'>[]): PointsLine[] {
  // Whoever has no points isn't in the report at all, rather than last in it.
  const sorted = lines.filter(line => line.points).sort((one, other) => other.points - one.points)
  let rank = 0
  return sorted.map((line, index) => {
    // Totals of 50, 30, 30 and 10 get the ranks 1, 2, 2 and 4, as a new total takes its position
    // in the list. The first line has none before it, so it gets 1.
    if (line.points !== sorted[index - 1]?.points) rank = index + 1
    return { rank, ...line }
  })
}

const holders = {
  Student: (store: Records) =>
    store.find(Students, { status: true }).map(({ studentID, studentName = '', currClasses, points = 0 }) => ({
      id: studentID,
      name: studentName,
      place: mainAmong(currClasses)?.cls ?? '',
      points,
    })),
  Staff: (store: Records) =>
    store.find(Employees, { status: true }).map(({ teacherID, teacherName, designation = '', points = 0 }) => ({
      id: teacherID,
      name: teacherName,
      place: designation,
      points,
    })),
}

export const methods: Handlers = {
  resetBdgPoint: admin(resetPoints),

  lastBdgResets: admin(({ store }, schoolID) =>
    store
      .find(LastResets, { schoolID }, { sort: { at: -1 } })
      .map(({ _id: id, whose, by, at, points }) => ({ id, whose, by, at, people: points.length })),
  ),

  /** What people have earned since then stays beside it, and what was taken back since then stays away. */
  undoBdgReset: admin(({ store }, school, id) => {
    granted(store.get(Schools, school))
    // The record is needed for its list of awards, so it is removed last. Undoing the same reset
    // twice fails at `need`, before anything is marked.
    markAwards(store, store.need(LastResets, id), false)
    store.remove(LastResets, id)
  }),

  setBdgOpt: admin((context, { school: schoolId, empOpt, stdOpt }, was) => {
    granted(context.store.get(Schools, schoolId))
    // A school without a record of options starts from `allShown`, so that saving these two
    // switches doesn't leave the others unset.
    const options = context.store.first(SchoolOptions, { schoolId }) ?? { schoolId, ...allShown }
    const { optSchoolBadgeEmp = false, optSchoolBadgeStd = false }: Partial<SchoolOpt> = options
    // The stored switches are compared with what the caller takes them to be before the new ones
    // are written.
    assertStill(context, { empOpt: optSchoolBadgeEmp, stdOpt: optSchoolBadgeStd }, was)
    context.store.put(SchoolOptions, { ...options, optSchoolBadgeEmp: empOpt, optSchoolBadgeStd: stdOpt })
  }),

  pointsReport: managers(({ store }, _school, of) => ranked(holders[of](store))),
}
