import { afterAll, describe, expect, it, vi } from 'vitest'
import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import { AttendanceDays } from '../../contract/attendance/kinds.ts'
import { checkWrite } from '../../contract/checkWrite.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type Cache, collections, type RecordIn } from '../../contract/collections.ts'
import { dayOf, isWithin, momentOn } from '../../contract/days.ts'
import { Appraisals } from '../../contract/diary/kinds.ts'
import { CheckUps, MedicalEvents } from '../../contract/health/kinds.ts'
import { ClassworkItems, HomeWorks } from '../../contract/homework/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { kindOf } from '../../contract/kinds.ts'
import { Books, GateEntries } from '../../contract/library/kinds.ts'
import {
  FeedbackAnswers,
  FeedbackRounds,
  PtmAttendances,
  Ptms,
  StaffMeetings,
  StudentMeetings,
} from '../../contract/meetings/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { QuizEntries, Quizzes, Resources } from '../../contract/quizzes/kinds.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { Passages } from '../../contract/transport/kinds.ts'
import { CampaignQuestions, Campaigns, HelpActions, HelpNotes, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { MemoryRecords } from '../../test/memoryRecords.ts'
import { isExcused } from '../attendance/students/leaveDays.ts'
import { itself } from '../core/rights/access.ts'
import { serviceOf } from '../core/wire/service.ts'
import { features } from '../features.ts'
import { samples } from '../samples.ts'
import { buildSample } from './sample.ts'

// What the handlers' functions draw by lot or read off the clock is no difference between two samples.
const lots = vi.hoisted(() => ({ drawn: 0 }))
// Vitest moves this call above the imports, so the counter has to come from vi.hoisted to exist by
// then. The rest of the module stays real.
vi.mock('node:crypto', async original => ({
  ...(await original<object>()),
  // Each call gives the next number as text, filled up with zeros to the size asked for: the first
  // call for 8 bytes gives 00000001. So the bytes differ from call to call, but not from build to
  // build.
  randomBytes: (size: number) => Buffer.from(String(++lots.drawn).padStart(size, '0')),
}))
afterAll(() => void vi.useRealTimers())

const { rules } = serviceOf(features)
/**
 * The counter goes back to 0 and the clock to noon of the given day before anything is built;
 * otherwise a second build could get other bytes and times than the first. The lists are read
 * once, after the build, while the store stays at hand for searches by kind.
 */
const at = (today: string, size: number) => {
  lots.drawn = 0
  vi.setSystemTime(momentOn(today, '12:00'))
  const store = new MemoryRecords(itself(rules))
  buildSample(store, samples, { today, size })
  const records = new Map((Object.keys(collections) as Cache[]).map(cache => [cache, store.find(cache)]))
  const all = <C extends Cache>(cache: C) => records.get(cache) as RecordIn<C>[]
  return { store, records, all, has: (cache: Cache, id: string | undefined) => !!store.get(cache, id) }
}

/**
 * Field names with blanks between them. They are split at any white space, so the longer lists
 * below may run over several lines.
 */
const signatures = 'creationId creationUId creationBy creationDate modiId modiUId modiBy modiDate'
const releasedWork = `${signatures} subject createdDt show relDt submitDt`

/** What the service says of a record itself, and drops from anybody's write. Every other field has to be in the schema. */
const stamps = new Map<Kind | undefined, string>([
  [
    Appraisals,
    `${signatures} showHide releaseDate stdId studentName subject subjectCategory apprType msgFrom badgeId badgeUrl badgeDesc`,
  ],
  [Books, `${signatures} bookAvailable earliestDtAvailable`],
  [CampaignQuestions, signatures],
  [Campaigns, `${signatures} status targetList`],
  [CheckUps, `${signatures} stdId studentName showHide`],
  [Classes, 'closedOn'],
  [
    ClassworkItems,
    `${signatures} createdUserName classYear subject active evaluated noComments noResponse parentId studentID studentName`,
  ],
  [FeedbackAnswers, 'classId subType creationDate'],
  [FeedbackRounds, 'class1 section year launch createdDt createdId'],
  [GateEntries, 'studentName teacherName'],
  [HelpActions, signatures],
  [HelpNotes, signatures],
  [HomeWorks, `${releasedWork} closed`],
  [
    MedicalEvents,
    `${signatures} studentDId studentName specialNeed classDisplay createdDt lastModiDt modiDtTeach relToParentDt
    nurseId nurseUId nurseName modiDtNurse relDtNurse drId drUId drName modiDtDr relDtDr`,
  ],
  [Notices, 'userId schoolId courier timestamp about data'],
  [
    PtmAttendances,
    `${signatures} schoolID pId campaignType stdID studentID studentName contactList
    mainClass mainClassID otherGroups otherGroupsID`,
  ],
  [Ptms, `${signatures} campaignType showHide`],
  [QuizEntries, 'classId gradeId subId subject lesson createdDt'],
  [Quizzes, `${releasedWork} evaluatedDt`],
  [Resources, 'loadedBy loadedUserId loadedUserName creationDate'],
  [Schools, 'blocked'],
  [StaffMeetings, `${signatures} staffId staffName mgrIdKey`],
  [StudentMeetings, `${signatures} studentId studentName classIdp staffIdKey`],
])

/** The service makes these. Their schemas are of one form that bears on them, which not every record has been through. */
const madeByService: (Kind | undefined)[] = [HelpRequests, OfficeRequests]

/**
 * Gives a copy without the fields that the service sets itself, which is what a checked write
 * should leave. A record of Classes loses closedOn; one of a kind that has no entry in stamps
 * keeps everything.
 */
function unstamped(record: object, kind: Kind | undefined) {
  const fields = stamps.get(kind)?.split(/\s+/) ?? []
  return Object.fromEntries(Object.entries(record).filter(([field]) => !fields.includes(field)))
}

// The year began six months before the day: June 2026 leads back to December 2025, and July 2026
// to January 2026. The last row starts from a 31st, though June has only 30 days, and has fewer
// students than there are main classes.
describe.each([
  ['2026-06-01', 300, '2025'],
  ['2026-07-01', 300, '2026'],
  ['2027-01-15', 5000, '2026'],
  ['2026-12-31', 7, '2026'],
])('the sample of %s with %i students', (today, size, year) => {
  // Vitest runs the bodies of all groups before the first test, so all these samples are built by
  // then.
  const { store, records, all, has } = at(today, size)

  it('holds only what the service would accept, and would keep whole', () => {
    // By now the clock stands at the day of the group that was built last, and the check for dates
    // in the past would measure by that.
    vi.setSystemTime(momentOn(today, '12:00'))
    for (const [cache, list] of records)
      for (const record of list) {
        // One cache can hold records of several kinds, so the kind is asked for each record.
        const kind = kindOf(cache, record)
        if (madeByService.includes(kind)) continue
        // Without problems the condition below is undefined, and the comparison runs. A record
        // whose problems all concern the past is passed over; a single other fault leads on to the
        // comparison, which then fails and shows it.
        const checked = checkWrite(cache, { insert: { ...record } }, undefined)
        // What was set for later may have come by now.
        if (checked.problems?.every(({ fault }) => fault === 'can’t lie in the past')) continue
        // A field that the check drops, but that stamps doesn't list, shows up here as a
        // difference. Fields that are undefined count as absent for toEqual.
        expect(checked, `${cache} ${record._id}`).toEqual({ value: { insert: unstamped(record, kind) } })
      }
    // Thousands of records take their time on a busy machine.
  })

  it('has a school year that fits the calendar', () => {
    // This alone would also pass with no schools at all; the next line asks for a class that
    // really bears the year.
    expect(all('School').every(school => school.currYear === year)).toBe(true)
    expect(all('Classyear').some(each => each._id === `GRN-${year}-5-A`)).toBe(true)
  })

  it('has nothing happen in a class before the class began or after its end', () => {
    const { validStDt, validEnDt } = all('Classyear').find(each => each._id === `GRN-${year}-5-A`)!
    // The days come from all classes, but are measured by the dates of 5-A, so this counts on the
    // classes sharing one school year.
    const days = [
      ...store.find(AttendanceDays).map(each => dayOf(each.createdDt)),
      ...store.find(MarkSheets).map(each => each.observationDate!),
    ]
    // Without enough days the next check would pass with nothing to look at.
    expect(days.length).toBeGreaterThan(100)
    // Comparing the days that fall outside with an empty list, rather than counting them, makes a
    // failure name them.
    expect(days.filter(day => !isWithin(day, validStDt, validEnDt))).toEqual([])
  })

  it('has nobody come to school who is on leave', () => {
    const came = store.find(Passages, { recordDt: today }).filter(each => isExcused(store, each.studentId, today))
    expect(came.map(each => each.info)).toEqual([])
  })

  it('spreads its students over the classes', () => {
    expect(all('Student').filter(each => each.schoolID === 'GRN')).toHaveLength(size)
    const main = all('Classyear').filter(each => each.schoolID === 'GRN' && each.typeOfClass === 'Main')
    const sizes = main.map(each => each.studentList!.length)
    expect(main).toHaveLength(12)
    // 5000 students in 12 classes make 416 or 417 each, and a difference of up to 2 passes. The
    // sample of 7 can't fill the classes and is left out.
    if (size > 100) expect(Math.max(...sizes) - Math.min(...sizes)).toBeLessThan(3)
  })

  it('names only records that exist', () => {
    for (const { _id, studentList, classTeacher, subList, termList, busStop } of all('Classyear')) {
      for (const each of studentList ?? []) expect(has('Student', each._id), `${_id} ${each._id}`).toBe(true)
      for (const each of classTeacher ?? []) expect(has('Teacher', each._id), `${_id} ${each._id}`).toBe(true)
      for (const each of [...(subList ?? []), ...(termList ?? [])]) expect(has('SchoolOther', each._id)).toBe(true)
      // Subjects hold the teacher's bare number, so the school has to be put before it; the class
      // teachers above hold the full id.
      for (const each of subList ?? []) expect(has('Teacher', `GRN-${each.teacherId}`)).toBe(true)
      for (const each of busStop ?? []) expect(has('SchoolOther', each.id)).toBe(true)
    }
    for (const role of all('UsrRole')) {
      expect(has('Users', role.userId)).toBe(true)
      // Parents have a list and students a single id. Both are brought into one list of bare ids,
      // which the school's id completes.
      const students = [...(role.parentOf ?? []), ...(role.studentId ? [role.studentId] : [])]
      for (const id of students) expect(has('Student', `${role.schoolId}-${id}`)).toBe(true)
      if (role.employeeId) expect(has('Teacher', `${role.schoolId}-${role.employeeId}`)).toBe(true)
      // These are full ids of classes already and take no prefix.
      for (const id of [...(role.primaryApproverOf ?? []), ...(role.driverOf ? [role.driverOf] : [])])
        expect(has('Classyear', id)).toBe(true)
    }
  })
})

it('is the same at every fresh start', () => {
  // Each call builds a store of its own, so a draw that isn't tied to a seed would show as a
  // difference.
  expect(at('2026-06-01', 300).records).toEqual(at('2026-06-01', 300).records)
})

it('has the people whom its sign-ins promise', () => {
  const { all } = at('2026-06-01', 300)
  const roleOf = (name: string) => all('UsrRole').find(role => role.userId === `user-${name}`)
  // Takes the bare student id that roles hold. The order of the classes matters to the callers,
  // who take the first one.
  const classesOf = (id: string) =>
    all('Student')
      .find(each => each.studentID === id)!
      .currClasses!.map(each => each.cls)
  const asha = all('Teacher').find(each => each.teacherID === roleOf('teacher')!.employeeId)!
  expect(asha.teacherName).toBe('Asha Sundaram')
  expect(asha.clsList!.map(each => [each.cls, each.role])).toEqual([
    ['4-A', 'Teacher'],
    ['5-A', 'Class-Teacher'],
    ['5-B', 'Teacher'],
  ])
  // The children are compared in the order in which the role lists them.
  expect(roleOf('parent')!.parentOf!.map(id => classesOf(id)[0])).toEqual(['5-A', '2-A', '8-A'])
  expect(classesOf(roleOf('student')!.studentId!)[0]).toBe('5-A')
  expect(roleOf('newcomer')).toBeUndefined()
})
