/*
 * Puts a sample school's attendance calls to the test as persons of several roles, and compares
 * the answers with what was recorded for class 5-A. One store serves the whole run, so the order
 * of the tests matters: the setup clears yesterday and records two lessons, and later tests add
 * lessons to that same day and count on what is already there. The marks go by place on the roll,
 * which is how the expected figures can be worked out from the roll alone.
 */
import { beforeAll, expect, test } from 'vitest'
import type { StudentAbsences } from '../../../contract/attendance/calls.ts'
import { AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { ColumnChart } from '../../../contract/charts.ts'
import type { subTObj } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { addDays, dateOf, formatDay, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import { sum } from '../../../contract/sums.ts'
import { sampleSchool } from '../../testing.ts'

const { store, as, classNamed, listsOf } = sampleSchool()

/**
 * Yesterday is past, yet recent enough for the thirty days of daily figures, and a period from
 * here to today has exactly two days.
 */
const day = addDays(today(), -1)
/**
 * The constant tuple keeps its length and order, so it can be spread as the first three arguments
 * of a report call.
 */
const period = ['GRN', day, day] as const
/**
 * A function, so that the class is asked for at each use; one test adds a subject to it midway.
 */
const fiveA = () => classNamed('5')
const genderOf = (id: string) => store.need(Students, id).gender

/** Records a lesson of 5-A yesterday. The first on the roll is absent, and the second absent with notice. */
async function record(person: string, subject: string) {
  // The check comes before the recording, so pCheck tells whether the lesson had a record before
  // this call made or replaced one.
  const { call } = await as(person)
  const { aList, pCheck } = await call('absCheck', 'GRN', fiveA()._id, day, subject, 'Online')
  // Place 0 gets false and false, absent; place 1 gets false and true, absent with notice; from
  // place 2 on it is true and false, present.
  const marks = aList.map(({ _id }, place) => marked(_id, place > 1, place === 1))
  await call('absRecord', 'GRN', fiveA()._id, day, marks, subject, 'Online')
  return { roll: aList, pCheck }
}

/**
 * Filled by the setup and then only read. Its first two entries are the absentees, so its order
 * must stay that of the recording.
 */
let roll: Awaited<ReturnType<typeof record>>['roll']
beforeAll(async () => {
  await store.change(() => {
    // Roll calls left on this day would add classes and lessons to the reports, and 5-A would no
    // longer be the only one that took attendance.
    for (const { _id } of store.find(AttendanceDays, { createdDt: dateOf(day) })) store.remove(AttendanceDays, _id)
    // One child without a gender makes the err figure 1. It counts over the whole roll, so it
    // doesn't matter whether this child is among the absent.
    const { _id } = store.first(Students, { 'currClasses.classId': fiveA()._id })!
    store.update(Students, _id, { unset: ['gender'] })
  })
  roll = (await record('attendance', 'First Half')).roll
  await record('attendance', 'Second Half')
})

test('every report tells the same of what the office has recorded', async () => {
  const { call } = await as('attendance')
  const absent = roll.slice(0, 2)
  const girls = (lines: typeof roll) => lines.filter(line => genderOf(line._id) === 'Female').length
  // Girls present are girls on the roll less girls absent, the same subtraction the register
  // makes.
  const row = {
    total: roll.length,
    count: 2,
    female: girls(roll),
    afemale: girls(absent),
    pfemale: girls(roll) - girls(absent),
    err: 1,
  }
  const named = { ...row, slist: absent.map(line => line.studentName), classType: 'Online' }
  const details = [
    { ...named, subject: 'First Half' },
    { ...named, subject: 'Second Half' },
  ]
  expect(await call('schlAbs4', ...period, true, true, true)).toMatchObject({
    absDetail2: [{ class: '5-A', details }],
    absDetail3: [{ Date: formatDay(day), details }],
    absDetail4: [{ details }],
  })

  // With false in place of a class id the call covers the whole school; the first block is the
  // first lesson of the only day.
  const { datasub, dataTotal } = (await call('schlAbs5', ...period, false, true)).absDetail5![0]!.data[0]!
  expect(datasub.filter(({ data }) => data.take)).toMatchObject([{ data: row }])
  // Of 12 classes one took attendance and 11 didn't. Those 11 add nobody to the present, so the
  // girls present are those of 5-A alone.
  expect(dataTotal).toMatchObject({ ncls: 12, nclsp: 1, nclsn: 11, nclsa: 2, nfemalep: row.pfemale, nerr: 1 })
  // Classes without a roll call still bring their expected children into the total, so it equals
  // all who are in a main class.
  expect(dataTotal.ntot).toBe(store.count(Students, { schoolID: 'GRN', 'currClasses.type': 'Main' }))

  const [grid] = await call('schlAbs6', ...period, undefined)
  // In the grid 0 is absent, 2 is absent with notice and 1 is present, hence 0, 2, 1 for the first
  // three places.
  expect(grid!.stdl.slice(0, 3)).toEqual([0, 2, 1].map((mark, n) => [roll[n]!.studentID, roll[n]!.studentName, mark]))

  // Who misses both halves of a day is absent once.
  expect((await call('schlAbs')).day1).toContainEqual({ day: formatDay(day, 'DD-MMM'), count: 2 })
  const byStudent = await (await as('teacher')).call('schlAbs5', ...period, fiveA()._id)
  expect(byStudent.absDetail2!.map(each => each.count)).toEqual(roll.map((_, place) => (place < 2 ? 1 : 0)))
})

test('missed attendance names the classes, takes an empty day for a holiday, and ends today', async () => {
  const { call } = await as('attendance')
  // The end lies 30 days ahead but the report stops at today, which leaves two lines: yesterday
  // and today.
  const { clsMaster, rDet } = await call('schlAbs2', 'GRN', day, addDays(today(), 30))
  expect(rDet).toHaveLength(2)
  expect(rDet[0]).toMatchObject({ presence: true, given: ['5-A'], missed: clsMaster.filter(name => name !== '5-A') })
  expect((await call('schlAbs2', 'GRN', '2020-01-01', '2020-01-01')).rDet).toMatchObject([{ presence: false }])
  await expect(call('schlAbs2', 'GRN', '1900-01-01', day)).rejects.toThrow('two years at most')
  // This range counts as -1 day, so the limit of two years lets it through and it has to be
  // refused for its order.
  await expect(call('schlAbs2', 'GRN', today(), day)).rejects.toThrow('end before it starts')
})

test('a lesson has one record, whether the office or the class names it', async () => {
  const { subject } = fiveA().subList![0]!
  const { code } = store.first(Subjects, { schoolID: 'GRN', subject })!
  // The teacher gives the bare subject and the office puts the code before it. The second check
  // finds the first record, so both names lead to one lesson.
  expect((await record('teacher', subject)).pCheck).toBe(false)
  expect((await record('attendance', `${code} ${subject}`)).pCheck).toBe(true)
  // None and All Day are likewise two names for one lesson.
  expect((await record('teacher', 'None')).pCheck).toBe(false)
  expect((await record('teacher', 'All Day')).pCheck).toBe(true)
  // The four are both halves from the setup, the subject and the whole day. A duplicate made under
  // a second name would give more.
  expect(store.count(AttendanceDays, { classId: fiveA()._id, createdDt: dateOf(day) })).toBe(4)
})

test('a teacher gets the reports of her class, and nothing of the whole school', async () => {
  const teacher = await as('teacher')
  const { classtlistKey } = listsOf('teacher')
  const other = store.first(Classes, { schoolID: 'GRN', typeOfClass: 'Main', _id: { $nin: classtlistKey } })!
  expect(await teacher.call('schlAbs6', ...period, fiveA()._id)).not.toEqual([])
  // Functions rather than promises, so that each call starts only when the loop awaits it and no
  // rejection goes unhandled meanwhile.
  const refused = [
    () => teacher.call('schlAbs'),
    () => teacher.call('schlAbs2', ...period),
    () => teacher.call('schlAbs4', ...period, true, false, false),
    () => teacher.call('schlAbs5', ...period, false),
    () => teacher.call('schlAbs6', ...period),
    () => teacher.call('schlAbs6', ...period, other._id),
    async () => (await as('parent')).call('schlAbs6', ...period, fiveA()._id),
  ]
  for (const ask of refused) await expect(ask()).rejects.toThrow('not authorised')
  // A refused subscription answers false; it doesn't throw as the calls do.
  expect(teacher.subscribe('studLvRqsts', 'GRN', 'ALL')).toBe(false)
})

test('the office decides on the leave of any class', async () => {
  const office = await as('attendance')
  office.subscribe('studLvRqsts', 'GRN', 'ALL')
  const [first, ...rest] = office.holds(StudentLeaves)
  // Requests from more than three classes show that the office isn't held to the classes of one
  // teacher.
  expect(new Set(rest.map(each => each.cls)).size).toBeGreaterThan(3)
  await office.call('addCommentL', first!._id, 'Please bring a certificate', '')
  await office.call('approveStudLeave', first!._id, 'Noted', '')
  // Once approved, the request leaves what the office holds, and the others stay as they were.
  expect(office.holds(StudentLeaves)).toEqual(rest)
})

test("the family's chart counts a day with two missed lessons once, as the school's reports do", async () => {
  const { call } = await as('principal')
  const { charts, alist } = (await call('stdAbs', roll[0]!._id)) as StudentAbsences
  expect(alist.filter(each => each.cdate === formatDay(day)).length).toBeGreaterThan(1)
  // A column is its name followed by its numbers, so the name is cut off before summing.
  const { columns } = charts![0]!.data as ColumnChart['data']
  const counted = columns.find(([name]) => name === 'Absence')!.slice(1) as number[]
  expect(sum(counted, each => each)).toBe(new Set(alist.map(each => each.cdate)).size)
})

test('two subjects of one name have a roll call each', async () => {
  // The second subject, because an earlier test has already recorded the first one on this day and
  // its check would answer true.
  const [, first] = fiveA().subList!
  const { subject, subjectCategory } = first!
  const second = { ...first!, subId: 'TWIN', subjectCategory: 'Clubs' }
  await store.change(() => {
    store.put(Subjects, { schoolID: 'GRN', code: 'TWIN', subject })
    store.update(Classes, fiveA()._id, { set: { subList: [...fiveA().subList!, second] } })
  })
  // With two subjects of one name, the teacher's name for the lesson carries the category and the
  // office's the code. The last check is still false, so the twin's record isn't taken for that of
  // the original.
  expect((await record('teacher', `${subject} (Clubs)`)).pCheck).toBe(false)
  expect((await record('attendance', `TWIN ${subject}`)).pCheck).toBe(true)
  expect((await record('teacher', `${subject} (${subjectCategory})`)).pCheck).toBe(false)
})

test('an elective lesson expects only those who have chosen it, or nothing yet', async () => {
  const aClass = store.first(Classes, { schoolID: 'GRN', typeOfClass: 'Main', 'subList.elective': true })!
  const [{ subId, subject }, other] = aClass.subList!.filter(each => each.elective) as [subTObj, subTObj]
  const [own, another, ...open] = presentOn(aClass, today())
  // One child has chosen this elective, one the other, and the rest have no choice on their line.
  // Only the second child is left out of the lesson; those without a choice are still expected.
  const studentList = [
    { ...own!, electives: [`${subId}-${subject}`] },
    { ...another!, electives: [`${other.subId}-${other.subject}`] },
    ...open.map(({ electives: _, ...line }) => line),
  ]
  await store.change(() => store.update(Classes, aClass._id, { set: { studentList } }))
  const { call } = await as('attendance')
  const expected = async (lesson: string) =>
    (await call('absCheck', 'GRN', aClass._id, today(), lesson, 'None')).aList.map(each => each._id).sort()
  const everybody = studentList.map(line => line._id).sort()
  expect(await expected(`${subId} ${subject}`)).toEqual(everybody.filter(id => id !== another!._id))
  expect(await expected('All Day')).toEqual(everybody)
})
