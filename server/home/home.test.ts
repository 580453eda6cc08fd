/*
 * Calls the methods for classes and for the map as several users of one sample school, and
 * compares what each of them gets. The tests share a single store and don't undo their changes, so
 * a later test starts from what the earlier ones left. Where figures depend on the sample, they
 * are compared with other values read from it instead of with fixed numbers.
 */
import { expect, test } from 'vitest'
import { AttendanceDays, StudentLeaves } from '../../contract/attendance/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()

const ishaan = 'GRN-S1001'
/**
 * Looked up at each call, so no test has to know the id of the class.
 */
const fiveA = () => store.need(Students, ishaan).currClasses![0]!.classId!

test('the dashboard of a class tells of today’s leave, homework and attendance, and of no other day’s', async () => {
  const teacher = await as('teacher')
  const cls = fiveA()
  await store.change(() => {
    // The expected list must match in length, so leave from the sample would break it.
    for (const { _id } of store.find(StudentLeaves, { cls })) store.remove(StudentLeaves, _id)
    // The days count from today: the first leave ended yesterday, the second ends today, the third
    // starts tomorrow. Their creation date lies far back, so that none is listed for having been
    // asked for today.
    for (const [leaveNote, from, to] of [
      ['over', -3, -1],
      ['running', -1, 0],
      ['to come', 1, 2],
    ] as const)
      store.put(StudentLeaves, {
        schoolID: 'GRN',
        studentID: ishaan,
        cls,
        selectClass: [cls],
        leaveNote,
        creationDate: new Date(0),
        leaveStatus: 'applied',
        leaveStartDate: dateOf(addDays(today(), from)),
        leaveEndDate: dateOf(addDays(today(), to)),
      })
    const homework = store.first(PublishedMessages, { msgClass: cls, msgType: 'HomeWork' })!
    store.update(PublishedMessages, homework._id, { set: { creationDateChg: new Date(), msgSubject: 'Fractions' } })
    const sheet = store.first(AttendanceDays, { classId: cls })!
    const takenAt = new Date()
    // Places 0 and 1 are left unchecked, which makes two absences among five marks.
    const marks = sheet.marks.slice(0, 5).map((mark, place) => ({ ...mark, at: takenAt, checked: place > 1 }))
    store.update(AttendanceDays, sheet._id, { set: { createdDt: dateOf(today()), takenAt, subject: 'None', marks } })
  })
  expect(await teacher.call('clsDash1', cls)).toMatchObject({
    lv: [{ studentId: 'S1001', leaveNote: 'running' }],
    msg: [{ subject: 'Home Work: Fractions', creationBy: 'Asha Sundaram' }],
    att: [{ subject: 'All Day', total: 5, absence: 2 }],
  })
  await expect((await as('parent')).call('clsDash1', cls)).rejects.toThrow(/not authori/i)
})

test('the genders are counted from the records, and drawn only while all are known', async () => {
  const ratio = async () => (await as('parent')).call('getGenderRatio', fiveA())
  const { show, gender } = await ratio()
  expect([show, gender.male + gender.female]).toEqual([true, store.need(Classes, fiveA()).currFilledSeat])
  // Without a gender the student leaves the male count, while the total and the other counts stay
  // as they were.
  await store.change(() => store.update(Students, ishaan, { unset: ['gender'] }))
  expect(await ratio()).toMatchObject({ show: false, gender: { ...gender, male: gender.male - 1 } })
})

test('the map shows each person only the homes that are theirs to know', async () => {
  const map = async (username: string) => (await as(username)).call('mapcoordB', 'GRN')
  // This text can't be read as a position, so one student is counted but not placed.
  await store.change(() => store.update(Students, 'GRN-S1004', { set: { loc: '200,73' } }))
  const whole = await map('principal')
  expect(whole).toMatchObject({ scnt1: whole.scnt2 - 1, scnt3: 1 })
  expect(whole.clocS).toHaveLength(whole.scnt1)
  expect(whole.m2locname).toContain('Asha Sundaram')

  const children = ['Ishaan Krishnan', 'Diya Krishnan', 'Rohan Krishnan']
  const family = await map('parent')
  expect(family.m1locname.sort()).toEqual(children.sort())
  expect(family).toMatchObject({ clocT: [], maplist: [] })

  // A driver gets empty lists and not a refusal.
  expect(await map('driver')).toMatchObject({ clocS: [], clocT: [] })
})
