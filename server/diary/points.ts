import { type Appraisal, Appraisals, ownWords } from '../../contract/diary/appraisals.ts'
import { EmployeeAwards } from '../../contract/diary/badges.ts'
import type { PointsLine, PointsReset } from '../../contract/diary/requests.ts'
import { mainAmong } from '../../contract/people/student.ts'
import { allShown, type SchoolOpt } from '../../contract/setup/switches.ts'
import type { Records } from '../core/records/store.ts'
import { type Context, type Handlers, managers, only, Refused, wrong } from '../core/rights/access.ts'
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

const worth = (given: Appraisal | undefined) => (given?.showHide && !given.pointsReset ? (given.points ?? 0) : 0)

/** A student has the points and badges of those appreciations that the family can see. */
export function creditStudent(
  store: Records,
  studentID: string,
  after: Appraisal | undefined,
  before: Appraisal | undefined,
) {
  const student = store.get('Student', studentID)
  if (!student || !!after?.showHide === !!before?.showHide) return
  const currBadges = store
    .find(Appraisals, { studentID, showHide: true }, { sort: { releaseDate: -1 } })
    .flatMap(({ badgeId, badgeDesc = '', badgeUrl, releaseDate }) =>
      badgeId && badgeId !== ownWords.id && badgeUrl && releaseDate
        ? worn(badgeId, badgeDesc, badgeUrl, releaseDate)
        : [],
    )
  const points = (student.points ?? 0) + worth(after) - worth(before)
  store.update('Student', studentID, { set: { points, currBadges } })
}

// Beginning anew

function chosen(ids: string[] | undefined, what: string) {
  if (!ids?.length) throw wrong(`Select at least one ${what}.`)
  return { $in: ids }
}

const nobodyNamed = () => wrong('Choose whose points are to be reset.')

function resetEmployees(store: Records, { school: schoolID, bdgEmpType, bdgSeleEmp }: PointsReset) {
  if (!bdgEmpType) throw nobodyNamed()
  const some = bdgEmpType === '1emp' && { teacherID: chosen(bdgSeleEmp, 'employee') }
  for (const { _id, points } of store.find('Teacher', { schoolID, ...some }))
    if (points) {
      store.update('Teacher', _id, { set: { points: 0 } })
      for (const award of store.find(EmployeeAwards, { teacherId: _id }))
        store.update(EmployeeAwards, award._id, { set: { pointsReset: true } })
    }
}

function resetStudents(store: Records, { school: schoolID, bdgStdType, bdgSeleStd, bdgSeleCls }: PointsReset) {
  if (!bdgStdType) throw nobodyNamed()
  const students = store.find('Student', {
    schoolID,
    ...(bdgStdType === '1std' && { _id: chosen(bdgSeleStd, 'student') }),
    ...(bdgStdType === 'clsstd' && { 'currClasses.classId': chosen(bdgSeleCls, 'class') }),
  })
  for (const { _id, points } of students) if (points) store.update('Student', _id, { set: { points: 0 } })
  const ids = new Set(students.map(student => student._id))
  for (const given of store.find(Appraisals, { schoolID }))
    if (worth(given) && ids.has(given.studentID)) store.update(Appraisals, given._id, { set: { pointsReset: true } })
}

// Who leads

/** Equal points share a rank. */
function ranked(lines: Omit<PointsLine, 'rank'>[]): PointsLine[] {
  const sorted = lines.filter(line => line.points).sort((one, other) => other.points - one.points)
  let rank = 0
  return sorted.map((line, place) => {
    if (line.points !== sorted[place - 1]?.points) rank = place + 1
    return { rank, ...line }
  })
}

const holders = {
  Student: (store: Records) =>
    store.find('Student', { status: true }).map(({ studentID, studentName = '', currClasses, points = 0 }) => ({
      id: studentID,
      name: studentName,
      place: mainAmong(currClasses)?.cls ?? '',
      points,
    })),
  Staff: (store: Records) =>
    store.find('Teacher', { status: true }).map(({ teacherID, teacherName, designation = '', points = 0 }) => ({
      id: teacherID,
      name: teacherName,
      place: designation,
      points,
    })),
}

const admin = only(['admin'])

function assertSchool({ store }: Context, school: string) {
  if (!store.get('School', school)) throw new Refused()
}

export const methods: Handlers = {
  resetBdgPoint: admin((context, request) => {
    assertSchool(context, request.school)
    if (request.bdgType === 'Staff') resetEmployees(context.store, request)
    else resetStudents(context.store, request)
  }),

  setBdgOpt: admin((context, { school: schoolId, empOpt, stdOpt }, was) => {
    assertSchool(context, schoolId)
    const options = context.store.first('SchoolOpt', { schoolId }) ?? { schoolId, ...allShown }
    const { optSchoolBadgeEmp = false, optSchoolBadgeStd = false }: Partial<SchoolOpt> = options
    assertStill(context, { empOpt: optSchoolBadgeEmp, stdOpt: optSchoolBadgeStd }, was)
    context.store.put('SchoolOpt', { ...options, optSchoolBadgeEmp: empOpt, optSchoolBadgeStd: stdOpt })
  }),

  pointsReport: managers(({ store }, _school, of) => ranked(holders[of](store))),
}
