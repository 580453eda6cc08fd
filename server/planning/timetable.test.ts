/*
 * Enters timetables for sample classes through the office's sheet and form, then reads back what
 * follows from them. A load or insert writes TimetablePeriods, while many of the checks look at
 * TeachingSlots or at notices sent, so the derivation between the two is tested as well. The tests
 * share one sample school and depend on their order: dates are counted in weeks from `monday`,
 * several tests keep to weeks of their own, and some filter out or undo what an earlier one left
 * behind.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Classyear, subTObj } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, type Day, dateOf, isWithin, today, weekdayOf } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { TeachingSlots, TimetablePeriods } from '../../contract/planning/kinds.ts'
import type { TeachingSlot } from '../../contract/planning/timetable.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { type Cells, sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'

/** A term of 5 A at 8:20, as an office enters it and its teachers see it. */

const { store, as, sentTo, classNamed, listsOf } = sampleSchool()
/**
 * Filled in by `beforeAll`, because signing in is asynchronous. Test bodies can use it, but code
 * at the top level of the module runs too early for that.
 */
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
})

// A Monday, so that all that follows is on days of school.
const monday = addDays(today(), 8 - weekdayOf(today()))
/**
 * For the line above: if today is a Monday, 8 - 1 = 7 leads to the Monday a week later, so
 * `monday` lies after today whatever day the tests run on.
 */
const in5A = () => classNamed('5')._id
/**
 * These are the prefixes of the sheet's columns, such as `monSubject` and `monTeacher`. `lesson`
 * fills both for each of the six days.
 */
const week = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat']

/** What is taught at 8:20 on each Monday from now on. */
const mondays = (classId = in5A(), from = monday) =>
  Array.from({ length: 8 }, (_, weeks) => addDays(from, 7 * weeks)).map((day: Day) =>
    store
      .find(TeachingSlots, { classId, sTime: '08:20', day: 1 })
      .flatMap(({ sDt, eDt, subject }) => (isWithin(day, sDt, eDt) ? subject : []))
      .join(' and '),
  )

/**
 * Makes one row of the sheet with the same subject and teacher on six days. `from` and `to` count
 * weeks from `monday`, and the 5 added to the end reaches the Saturday: weeks 1 to 2 run from day
 * 7 to day 14 + 5 = 19.
 */
const lesson = (subject: string, from: number, to: number): Cells => ({
  ...{
    cls: '5-A',
    validFrom: addDays(monday, 7 * from),
    validTo: addDays(monday, 7 * to + 5),
    start: '08:20',
    end: '09:00',
  },
  ...Object.fromEntries(
    week.flatMap(day => [
      [`${day}Subject`, subject],
      [`${day}Teacher`, listsOf('teacher').empId!],
    ]),
  ),
})

test('a substitute who goes earlier or stays longer, a lesson from the form and a new timetable each hold in their days', async () => {
  const { load, held } = sheetFor(office, '9')
  // What the sample school teaches before anything is entered. Later expectations use it to show
  // where the usual lesson comes back.
  const [usual] = mondays() as [string]
  const loaded = { loaded: 1, refused: [] }
  expect(await load([lesson('Yoga', 1, 2)])).toMatchObject(loaded)
  expect(mondays()).toEqual([usual, 'Yoga', 'Yoga', usual, usual, usual, usual, usual])
  // Starts on the same day as the row before but ends a week earlier. Week 2 has to return to the
  // usual lesson, so the new row must replace the old one instead of lying on top of it.
  expect(await load([lesson('Yoga', 1, 1)])).toMatchObject(loaded)
  expect(mondays()).toEqual([usual, 'Yoga', usual, usual, usual, usual, usual, usual])
  expect(await load([lesson('Yoga', 1, 3)])).toMatchObject(loaded)
  expect(mondays()).toEqual([usual, 'Yoga', 'Yoga', 'Yoga', usual, usual, usual, usual])

  const byForm = {
    ...{ eventSchool: 'GRN', eventFor: in5A(), eventStartTime: '08:20', eventEndTime: '09:00' },
    ...{ eventStart: dateOf(addDays(monday, 14)), eventEnd: dateOf(addDays(monday, 14)) },
    ...{ mTeacher: listsOf('teacher').empId },
  }
  // Both go into the same single day of week 2. `mondays` joins simultaneous subjects with “ and
  // ”, so plain “Chess” shows that the second substitute displaced the first as well as Yoga.
  for (const eMonday of ['Judo', 'Chess']) await office.insert(TimetablePeriods, { ...byForm, eMonday, replaces: true })
  expect(mondays()).toEqual([usual, 'Yoga', 'Chess', 'Yoga', usual, usual, usual, usual])

  // Leaves out the rows that start with Yoga in week 1 or with the form's lesson in week 2, so
  // that the change below starts from the other rows held.
  const rows = (await held()).filter(
    row => row.validFrom !== addDays(monday, 7) && row.validFrom !== addDays(monday, 14),
  )
  const brought = rows.map(({ action, ...row }): Cells => row)
  // Day 35 is the Monday of week 5. The changed rows are loaded together with those they were made
  // from, and the usual lesson must survive in week 4, before the new start.
  const half = brought.map(row => ({ ...row, validFrom: addDays(monday, 35), monSubject: 'Reading' }))
  expect(await load(half, brought, 'change')).toMatchObject({ loaded: half.length, refused: [] })
  expect(mondays()).toEqual([usual, 'Yoga', 'Chess', 'Yoga', usual, 'Reading', 'Reading', 'Reading'])
})

test('a list whose times were put right takes the place of the one from the same day', async () => {
  const { load } = sheetFor(office, '9')
  const times = () =>
    store
      .find(TimetablePeriods, { eventFor: in5A(), eventStart: dateOf(addDays(monday, 49)) })
      .map(each => `${each.eventStartTime} ${each.eMonday}`)
      .sort()
  const list = (...rows: [start: string, end: string, subject: string][]) =>
    rows.map(([start, end, subject]): Cells => ({ ...lesson(subject, 7, 8), start, end }))
  // Chess and Judo share an hour within one list, and both must be kept. The second list starts on
  // the same day with each time ten minutes later, and no lesson of the first may remain beside
  // it.
  await load(list(['08:20', '09:00', 'Yoga'], ['09:00', '09:40', 'Chess'], ['09:00', '09:40', 'Judo']))
  expect(times()).toEqual(['08:20 Yoga', '09:00 Chess', '09:00 Judo'])
  await load(list(['08:30', '09:10', 'Yoga'], ['09:10', '09:50', 'Chess'], ['09:10', '09:50', 'Judo']))
  expect(times()).toEqual(['08:30 Yoga', '09:10 Chess', '09:10 Judo'])
})

// `kept` names the hours that the new list leaves uncovered. A list from 09:00 to 14:00 only
// touches the end of the 08:20 lesson, so that one stays; one from 08:00 to 12:00 leaves the three
// later ones. Without `kept`, the load must give no notes.
test.each<[what: string, times: string[], kept?: string]>([
  ['a list with later hours', ['09:00 10:00', '10:00 14:00'], '08:20'],
  ['a week of examinations', ['08:00 12:00'], '12:00, 12:40, 13:20'],
  ['a list of the whole day', ['08:00 10:00', '10:00 14:00']],
])('%s says what the class keeps beside it', async (_, times, kept) => {
  const week = times.map((time, index): Cells => {
    const [start, end] = time.split(' ') as [string, string]
    return { ...lesson(`Subject ${index}`, 9, 9), cls: '5-A', start, end }
  })
  const { refused, notes } = await sheetFor(office, '9').load(week)
  expect([refused, notes]).toEqual([
    [],
    kept && [`5-A also keeps its lessons at ${kept} in these days. “NA” at their time takes them away.`],
  ])
  // Clears day 63 again, since each case loads its list from that same day and would otherwise
  // meet the lessons of the case before.
  for (const { _id } of store.find(TimetablePeriods, { eventFor: in5A(), eventStart: dateOf(addDays(monday, 63)) }))
    await office.remove(TimetablePeriods, _id)
})

test('the teachers’ lessons follow when a subject becomes an elective', async () => {
  const { _id: cls, subList = [] } = classNamed('7')
  const [from] = mondays(cls) as [string]
  // Needs a subject with a teacher, as a lesson without one yields no slot, and one that differs
  // from the usual, so that the two can be told apart.
  const other = subList.find(({ subject, teacherId }) => teacherId && subject !== from)!
  const days = { eventStart: dateOf(monday), eventEnd: dateOf(monday), eventStartTime: '08:20', eventEndTime: '09:00' }
  const lesson = { eMonday: other.subject, mTeacher: other.teacherId }
  await office.insert(TimetablePeriods, { eventSchool: 'GRN', eventFor: cls, ...days, ...lesson })
  expect(mondays(cls)[0]).toBe(other.subject)
  // Only the class is saved here, not a period. The teachers' lessons must be derived anew all the
  // same, and two electives at one time stand side by side instead of one displacing the other.
  await office.update(Classes, cls, { set: { subList: subList.map(each => ({ ...each, elective: true })) } })
  expect(mondays(cls)[0]!.split(' and ').sort()).toEqual([from, other.subject].sort())
})

test.each<[what: string, cls: string, happens: (subject: subTObj, aClass: Classyear) => Promise<unknown>]>([
  [
    'who has given up the subject',
    '6',
    ({ subId, teacherId }, { _id, subList = [] }) => {
      const other = subList.find(each => each.teacherId !== teacherId)!
      const taught = subList.map(each => (each.subId === subId ? { ...each, teacherId: other.teacherId } : each))
      return office.update(Classes, _id, { set: { subList: taught } })
    },
  ],
  [
    'who has left the class',
    '7',
    ({ teacherId }, { _id }) =>
      store.change(() => changeMembership(store, rolls => rolls.release(_id, `GRN-${teacherId}`))),
  ],
  [
    'who has left the school',
    '8',
    ({ teacherId }) => office.update(Employees, `GRN-${teacherId}`, { set: { status: false } }),
  ],
])('the office is told that a timetable still names somebody %s', async (_, cls, happens) => {
  const aClass = classNamed(cls)
  // Takes a subject that is really taught in the timetable, because losing one without lessons
  // gives nothing to tell. Each case has a class of its own, and the filter on its name keeps the
  // other cases' notices out.
  const subject = aClass.subList!.find(each =>
    store.first(TeachingSlots, { classId: aClass._id, subject: each.subject }),
  )!
  const { teacherName } = store.need(Employees, `GRN-${subject.teacherId}`)
  await happens(subject, aClass)
  const told = sentTo('user-principal').filter(each => each.body.includes(`The timetable of ${cls}-A still names`))
  expect(told.map(each => each.body)).toEqual([expect.stringContaining(`${teacherName} for ${subject.subject}`)])
})

test('who takes over a class hears whom its timetable still names, and who has left it doesn’t', async () => {
  const { _id, classTeacher = [] } = classNamed('5')
  const [former, next] = ['teacher', 'staffparent'].map(name => listsOf(name).empId!)
  // Hands the former teacher's line to the next one. The notice goes to the staff as it is after
  // the change, so only the newcomer hears it. The old staff is put back at the end for the tests
  // that follow.
  const staff = classTeacher.map(line => (line.teacherID === former ? { ...line, teacherID: next! } : line))
  await office.update(Classes, _id, { set: { classTeacher: staff } })
  const heard = (name: string) => sentTo(`user-${name}`).some(each => each.body.includes('The timetable of 5-A still'))
  expect(['teacher', 'staffparent'].map(heard)).toEqual([false, true])
  await office.update(Classes, _id, { set: { classTeacher } })
})

test('next year’s timetable, made of the present one, is for next year’s class', async () => {
  const { load, held } = sheetFor(office, '9')
  const { _id, year, validEnDt, validStDt, ...aClass } = classNamed('5')
  const rows = (await held()).filter(
    row => [_id, '5-A'].includes(`${row.cls}`) && row.validFrom !== addDays(monday, 35),
  )
  const brought = rows.map(({ action, ...row }): Cells => row).slice(0, 1)
  // Twelve months after the present class begins lies beyond its last day. As there is no class
  // for that year yet, the row is refused.
  const begins = addMonths(validStDt!, 12)
  const next = brought.map(row => ({ ...row, validFrom: begins, validTo: addMonths(begins, 10) }))
  expect(await load(next, brought, 'change')).toMatchObject({
    loaded: 0,
    refused: [{ text: expect.stringContaining('ends on') }],
  })

  const nextYear = `${Number(year) + 1}`
  const nextId = _id.replace(year!, nextYear)
  // Next year's class is stored without rules, as a copy with its own id, year and start. The end
  // date was taken out above, so it has none.
  await store.change(() =>
    store.withoutRules.put(Classes, { ...aClass, _id: nextId, year: nextYear, validStDt: dateOf(begins) }),
  )
  const before = store.count(TimetablePeriods, { eventFor: _id })
  // Without an end date the present class could hold these days too. The load then has to ask
  // which of the two is meant instead of choosing one.
  await store.change(() => store.update(Classes, _id, { unset: ['validEnDt'] }))
  expect(await load(next, brought, 'change')).toMatchObject({
    loaded: 0,
    refused: [{ text: expect.stringContaining(`Write ${_id} or ${nextId}`) }],
  })
  await store.change(() => store.update(Classes, _id, { set: { validEnDt } }))
  expect(await load(next, brought, 'change')).toMatchObject({ loaded: next.length, refused: [] })
  // The row must land in next year's class alone, so the count for the present class stays as it
  // was.
  expect([
    store.count(TimetablePeriods, { eventFor: _id }),
    store.count(TimetablePeriods, { eventFor: nextId }),
  ]).toEqual([before, next.length])
})

test('whoever has a teacher in two classes at once learns of it, and nobody who hasn’t', async () => {
  const [{ teacherId, classId, sTime, eTime }] = store.find(TeachingSlots, {
    teacherId: listsOf('teacher').empIdf!,
    day: 1,
  }) as [TeachingSlot]
  const other = store.find(Classes, { 'classTeacher._id': teacherId, _id: { $ne: classId } })[0]!
  const { teacherID, teacherName } = store.need(Employees, teacherId)
  const told = () =>
    store.find(Notices, { userId: 'user-principal' }).filter(each => each.data.post?.msg.startsWith('In two classes'))
  const substitute = (eventStart: Day) =>
    office.insert(TimetablePeriods, {
      ...{ eventFor: other._id, eventStart: dateOf(eventStart), eventEnd: dateOf(eventStart) },
      ...{ eventStartTime: sTime, eventEndTime: eTime, eMonday: 'Art', mTeacher: teacherID, replaces: true },
    })
  const before = told()
  // The substitute's only subject is for Mondays, while this period covers just a Tuesday. It
  // yields no lesson and therefore no notice. On the Monday itself the same entry overlaps, and
  // exactly one notice is added.
  await substitute(addDays(monday, 1))
  expect(told()).toEqual(before)
  await substitute(monday)
  expect(told().slice(before.length)).toMatchObject([
    { data: { post: { msg: expect.stringContaining(`${teacherName} (`) } } },
  ])
})
