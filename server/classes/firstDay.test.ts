/*
 * Tests from which day on somebody belongs to a class, whichever way the entry is made. Pupils are
 * put in through several roads, and teachers through two, and the tests then read the stored rolls
 * for the day that was noted. Later tests move the start of a class or of the school year and
 * expect noted first days to follow, unless a day was chosen or has already begun. The sample
 * school is shared by the tests, so what one changes, the next one finds.
 */
import { expect, test, vi } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { yearAfter } from '../../contract/classes/years.ts'
import { addDays, type CalendarDate, dateOf, dayOf, momentOn, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { daily as beginYears } from '../setup/newYear.ts'
import { sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './members/membership.ts'

const { store, as, classNamed, listsOf } = sampleSchool()

/**
 * A week and a month ahead leave room for a first day before, between or after them.
 */
const [soon, later] = [addDays(today(), 7), addDays(today(), 30)]
type Office = Awaited<ReturnType<typeof as>>

/**
 * Every road gets the same arguments and takes what it needs: some know the student by _id, others
 * by studentID.
 */
const roads: [string, (office: Office, classId: string, id: string, studentID: string) => Promise<unknown>][] = [
  ['the student’s page', ({ call }, groupsName, idSelected) => call('stdAddGroup', { idSelected, groupsName })],
  [
    'the class’s page',
    ({ call }, class1, id) => call('insertStudentToClass', { schoolID: 'GRN', class1, studentID: [id] }),
  ],
  [
    'the class’s form',
    ({ update }, classId, _, studentID) => {
      // The form writes the list as a whole, so the lines already there have to be sent along with
      // the new one.
      const { studentList = [] } = store.need(Classes, classId)
      return update(Classes, classId, { set: { studentList: [...studentList, { studentID }] } })
    },
  ],
  [
    'a sheet',
    ({ call }, classId, _, studentID) => {
      const { class1, section, year } = store.need(Classes, classId)
      return call('load', { schl: 'GRN', dtype: '3', data: [['I', class1, section ?? '', year!, studentID]] })
    },
  ],
]

// The slice drops the student's page, which therefore has to remain the first of the roads.
test.each(roads.slice(1))(
  'a class gets by %s nobody who is in another one, and after its end nobody',
  async (_, enter) => {
    const office = await as('principal')
    const inClass = (id: string) => presentIn(store.need(Classes, id)).map(line => line._id)
    const [from, to] = [classNamed('4')._id, classNamed('6')._id]
    // Each run takes whoever is in the class at that moment, since the run before has taken its
    // own child out.
    const child = store.need(Students, inClass(from)[0])
    // A road may reject or may answer with a report that contains the refusal. Both become one
    // text here, and in either case the child must not be on the roll.
    const refusal = async () => {
      const said = await enter(office, to, child._id, child.studentID).catch(error => error.message)
      expect(inClass(to)).not.toContain(child._id)
      return typeof said === 'string' ? said : JSON.stringify(said)
    }
    expect(await refusal()).toContain('is in 4-A. “Move Students” there leads to 6-A')
    // Once the child is in no other class, the next refusal can only come from the end of the
    // class.
    await office.call('stdRemoveGroup', { idSelected: child._id, groupsName: from })
    const { validEnDt } = store.need(Classes, to)
    // Called without a day, this puts back the end that was read before the change. The next road
    // uses the same class and needs it running again.
    const endOn = (end = validEnDt) => office.update(Classes, to, { set: { validEnDt: end! } })
    await endOn(dateOf(addDays(today(), -2)))
    expect(await refusal()).toContain('is over. Choose the class of the next year')
    await endOn()
  },
)

test.each(roads)(
  'who is put into a class by %s without a day begins with the class, and not before coming to the school',
  async (_, enter) => {
    const office = await as('principal')
    const entered = async (doj: string, classId: string) => {
      // The count grows with each student added, so every call gets a studentID of its own.
      const studentID = `N${store.count(Students, {})}`
      const name = `Mira ${studentID}`
      await office.call('insStudent', {
        schoolID: 'GRN',
        studentID,
        admissionNo: studentID,
        studentName: name,
        doj: dateOf(doj),
        status: true,
      })
      await enter(office, classId, `GRN-${studentID}`, studentID)
      return dayOf(store.need(Classes, classId).studentList!.find(line => line.studentID === studentID)!.doj!)
    }
    const running = classNamed('5')._id
    // The first day is the latest of three: today, the first day at school and the start of the
    // class. Here the child came nine days ago and the class is running, so it is today.
    expect(await entered(addDays(today(), -9), running)).toBe(today())
    expect(await entered(soon, running)).toBe(soon)
    const next = `Y${store.count(Classes, {})}`
    await office.call('insClass', {
      schoolID: 'GRN',
      class1: next,
      year: '2041',
      typeOfClass: 'Main',
      status: true,
      validStDt: dateOf(later),
    })
    // The child comes to the school in 7 days and the class begins in 30, so the 30th day counts.
    expect(await entered(soon, `GRN-2041-${next}`)).toBe(later)
  },
)

test.each([
  ['earlier', '2042', 16],
  ['later', '2043', 44],
])('who is to begin with a class does so also when that begins %s than noted', async (name, year, days) => {
  const office = await as('principal')
  const noted = { schoolID: 'GRN', year, class1: name, typeOfClass: 'Main', status: true }
  await office.call('insClass', { ...noted, validStDt: dateOf(later) })
  const toClass = `GRN-${year}-${name}`
  const { _id: idSelected, studentList = [] } = classNamed('5')
  const [promoted, apart] = studentList.map(line => line.studentID!)
  const promote = (studentID: string, joinDate?: CalendarDate) =>
    office.call('stdPromoGroup', { schoolID: 'GRN', idSelected, toClass, studentName: [studentID], joinDate })
  // Without a joinDate the pupil gets the start of the class, day 30. The second one is given a
  // day of its own, 30 days after that, which is day 60.
  await promote(promoted!)
  await promote(apart!, dateOf(addDays(later, 30)))
  const { empIdf = '' } = listsOf('teacher')
  const role = 'Class-Teacher'
  await office.call('insertTeachersToClass', {
    schoolID: 'GRN',
    class: toClass,
    teacherID: empIdf,
    doj: dateOf(later),
    role,
  })
  // Whoever was noted for the old start moves with it, from day 30 to 16 or 44. Day 60 was chosen
  // apart from the start and stays.
  await office.update(Classes, toClass, { set: { validStDt: dateOf(addDays(today(), days)) } })
  const { studentList: pupils = [], classTeacher = [] } = store.need(Classes, toClass)
  expect([...pupils, ...classTeacher].map(line => dayOf(line.doj!))).toEqual(
    [days, 60, days].map(count => addDays(today(), count)),
  )
})

test('who has begun with a group was there, though it is made valid anew for the next year', async () => {
  const office = await as('principal')
  const { _id, studentList = [] } = classNamed('6')
  const begun = studentList[0]!.doj!
  // The first update makes the class begin on the very day the pupil did, which is the case in
  // which a noted day would follow the start. The second moves the start into the future, and a
  // day already begun must not go with it.
  for (const validStDt of [begun, dateOf(later)]) await office.update(Classes, _id, { set: { validStDt } })
  expect(store.need(Classes, _id).studentList![0]!.doj).toEqual(begun)
})

test.each<
  [string, string, (office: Office, classId: string, teacherID: string, doj: CalendarDate) => Promise<unknown>]
>([
  [
    'the class’s page',
    '5',
    ({ call }, id, teacherID, doj) =>
      call('insertTeachersToClass', { schoolID: 'GRN', class: id, teacherID, doj, role: 'Class-Teacher' }),
  ],
  [
    'the employee’s page',
    '4',
    ({ call }, id, idSelected, joinDate) =>
      call('empAddGroup', { idSelected, groupsName: [id], joinDate, classTeacher: 'Class-Teacher' }),
  ],
])('who is to take over a class, entered on %s, has it from that day on', async (_, name, enter) => {
  // Each road takes over a different class, because the librarian already has the first one when
  // the second run starts.
  const [office, { empIdf = '' }, { _id }] = [await as('principal'), listsOf('librarian'), classNamed(name)]
  const add = (day: string) => enter(office, _id, empIdf, dateOf(day))
  const served = () => listsOf('librarian').classtlistKey
  await add(soon)
  expect(served()).not.toContain(_id)
  // Only Date is faked; real timers keep running, so awaited work still finishes. The nightly run
  // just after midnight of that day is what hands the class over.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(soon, '00:01') })
  await store.change(() => daily(store))
  expect(served()).toContain(_id)
  vi.setSystemTime(momentOn(addDays(soon, 1), '10:00'))
  // Once the teacher has the class, entering the same role for a future day is refused.
  await expect(add(later)).rejects.toThrow('Please enter on')
  vi.useRealTimers()
})

test('the next year begins by itself on the day that the office has said, and its classes with it', async () => {
  const office = await as('principal')
  const school = () => store.need(Schools, 'GRN')
  const [running, next] = [school().currYear, yearAfter(school())]
  const begin = (day: string) => office.update(Schools, 'GRN', { set: { nextYearStDt: dateOf(day) } })
  const add = (year: string) => sheetFor(office, '2').load([{ class1: '5', section: 'N', year }])
  // Without a start for the next year, a class of that year can't be added, and the answer asks
  // for the day.
  await office.update(Schools, 'GRN', { unset: ['nextYearStDt'] })
  expect(JSON.stringify(await add(next))).toMatch(`When does the school year ${next} begin?`)
  await begin(later)
  await add(next)
  const { _id: idSelected, studentList = [] } = classNamed('5')
  const toClass = `GRN-${next}-5-N`
  await office.call('stdPromoGroup', {
    schoolID: 'GRN',
    idSelected,
    toClass,
    studentName: [studentList[0]!.studentID!],
  })
  const first = () => dayOf(store.need(Classes, toClass).studentList![0]!.doj!)
  expect(first()).toBe(later)
  // Moving the start of the year from day 30 to day 7 moves the class of that year, and with it
  // the first day already noted for the pupil.
  await begin(soon)
  expect(first()).toBe(soon)

  const years = [school().currYear]
  // The run on the night before must change nothing, the one on the day begins the year, and the
  // one after it must not begin yet another. With the year at the outset this makes four entries.
  for (const day of [addDays(soon, -1), soon, addDays(soon, 1)]) {
    vi.useFakeTimers({ toFake: ['Date'], now: momentOn(day, '00:01') })
    await store.change(() => beginYears(store))
    years.push(school().currYear)
  }
  vi.useRealTimers()
  expect(years).toEqual([running, running, next, next])
  expect(mainAmong(store.need(Students, studentList[0]!._id).currClasses)!.classId).toBe(toClass)
  // The start that was noted served for one year only, so the year after asks for its own.
  expect(JSON.stringify(await add(yearAfter(school())))).toContain('When does')
})
