/*
 * Checks what becomes of a stay on a class roll when somebody is taken off, put back, moved or
 * removed as a slip, and who is noted as having entered it. Each case makes its own classes in one
 * sample school, acts through the calls and form saves of a teacher or the office, and then reads
 * the stored class back. Days count from today, so the cases hold whenever they run. The store and
 * its student are shared by all cases, so what one changes outside its own classes has to be put
 * right again.
 */
import { describe, expect, it } from 'vitest'
import type { RollLine } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { addDays, type CalendarDate, dateOf, today } from '../../../contract/days.ts'
import type { Meant } from '../../../contract/meant.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { sampleSchool } from '../../testing.ts'
import { changeMembership, daily } from './membership.ts'

const { store, as, sentTo, listsOf } = sampleSchool()
const day = (offset: number) => dateOf(addDays(today(), offset))
/**
 * The same student under both keys: a roll line has the short one as `studentID` and the one with
 * the school's prefix as `_id`.
 */
const [studentID, student] = ['S1100', 'GRN-S1100']
const teacher = () => listsOf('teacher').empIdf!
/**
 * Counts across all cases, because `create` refuses a name that the year already has.
 */
let made = 0

/** A class of the teacher's, with this on its roll. */
async function classWith(stay?: RollLine) {
  // Has to match the id that `create` derives from the school, year and name below: the first
  // class is GRN-2040-C1. Otherwise `employ` would find no class.
  const id = `GRN-2040-C${++made}`
  await store.change(() =>
    changeMembership(store, rolls => {
      rolls.create({ schoolID: 'GRN', year: '2040', class1: `C${made}`, typeOfClass: 'Other' })
      // Finds the class although it isn't stored yet, since both calls work on the same drafts.
      rolls.employ(id, store.need(Employees, teacher()))
    }),
  )
  // The line is written as it stands rather than through `join`, so a case can start from a stay
  // that ended long ago or has no note of who entered it.
  const studentList = stay ? [{ _id: student, studentID, ...stay }] : []
  await store.change(() => void store.update(Classes, id, { set: { studentList } }))
  return id
}
/**
 * Gives undefined for an empty roll, which the cases use to show that nothing was left.
 */
const lineIn = (id: string) => store.need(Classes, id).studentList![0]
/**
 * Replaces the whole list, as the form does: whoever isn't passed is taken off, and with no lines
 * at all the roll is emptied.
 */
const save = async (who: string, id: string, ...studentList: RollLine[]) =>
  (await as(who)).update('Classyear', id, { set: { studentList } })
const remove = async (id: string) => (await as('teacher')).call('removeStd', student, studentID, id, 'remove', 'GRN')
/**
 * The callers pass the id of the class as `class1`. Without a day, `doj` is left out altogether.
 */
const add = async (who: string, class1: string, doj?: CalendarDate) =>
  (await as(who)).call('insertStudentToClass', { schoolID: 'GRN', class1, studentID: [student], ...(doj && { doj }) })

describe.each<[string, (id: string) => Promise<unknown>]>([
  ['the method', remove],
  ['the form', id => save('teacher', id)],
])('a removal by %s', (_, takeOff) => {
  const before = { doj: day(-90), dol: day(-30) }
  // Each row has the stay before the removal and what must be left of it. An end noted for day 9
  // comes forward to day 0, while a stay begun and entered today vanishes, or gives way to the
  // earlier one from day -90 to -30.
  it.each<[string, RollLine, RollLine | undefined]>([
    ['ends a stay', { doj: day(-90) }, { doj: day(-90), dol: day(0) }],
    ['brings a later end forward', { doj: day(-90), dol: day(9) }, { dol: day(0) }],
    ['ends a stay that was entered late', { doj: day(-90), enteredOn: day(0) }, { doj: day(-90), dol: day(0) }],
    ['leaves nothing of one that begins today', { doj: day(0), enteredOn: day(0) }, undefined],
    ['undoes what is yet to begin', { doj: day(30), enteredOn: day(-5) }, undefined],
    ['keeps what came before a slip', { doj: day(0), enteredOn: day(0), earlier: [before] }, before],
  ])('%s', async (_, stay, left) => {
    const id = await classWith(stay)
    await takeOff(id)
    // An undefined `left` is passed on as it is and so demands that there is no line. Otherwise
    // only the fields named are compared.
    expect(lineIn(id)).toEqual(left && expect.objectContaining(left))
    // Holds for every row, also where a line remains: a stay that ends today fills no seat any
    // more.
    expect(store.need(Classes, id).currFilledSeat).toBe(0)
  })
})

it.each([0, -10, -200])('is not made a slip by entering the student again from day %i', async offset => {
  const id = await classWith({ doj: day(-90) })
  await remove(id)
  await add('teacher', id, day(offset))
  await remove(id)
  const line = lineIn(id)!
  // The first day may stand in the line itself or in an earlier stay. Offsets 0 and -10 leave it
  // at day -90, and -200 moves it back to day -200. The second removal must end the stay today,
  // not wipe it out.
  expect([line.earlier?.[0]?.doj ?? line.doj, line.dol]).toEqual([day(Math.min(offset, -90)), day(0)])
})

it('names the teacher who entered a student, whatever the teacher sends, until the office enters the student', async () => {
  const id = await classWith({ doj: day(-90), dol: day(-30) })
  await save('teacher', id, { studentID, doj: day(-90) })
  expect(lineIn(id)!.enteredBy).toBe(teacher())
  expect(sentTo('user-principal')[0]!.body).toMatch(/^Asha Sundaram has added .* Please press “Confirm”/)
  // Sends another name as `enteredBy`, which must not replace the teacher's own.
  await save('teacher', id, { studentID, doj: day(-90), enteredBy: 'GRN-E1', enteredOn: day(0) })
  await remove(id)
  await add('teacher', id)
  expect(lineIn(id)).toMatchObject({ enteredBy: teacher(), doj: day(-90) })
  await remove(id)
  await add('principal', id)
  expect(lineIn(id)!.enteredBy).toBeUndefined()
})

it('leaves the place of a child who is taken off and put on again as the office had confirmed it', async () => {
  const id = await classWith({ doj: day(-90), rollNo: '7' })
  const before = lineIn(id)
  await remove(id)
  await add('teacher', id)
  // The names are new, since joining writes them and the line had none. All else, such as the roll
  // number, must be as before, with no end and no `enteredBy`.
  expect(lineIn(id)).toEqual({ ...before, studentName: expect.any(String), admissionNo: expect.any(String) })
})

it('takes the office’s adding a student once more as its consent, and changes nothing else', async () => {
  const id = await classWith({ doj: day(-90), enteredBy: teacher() })
  await add('teacher', id)
  expect(lineIn(id)!.enteredBy).toBe(teacher())
  // The student is still on the roll, so the office's day -1 must not replace day -90; only
  // `enteredBy` goes.
  await add('principal', id, day(-1))
  expect([lineIn(id)!.enteredBy, lineIn(id)!.doj]).toEqual([undefined, day(-90)])
})

it('keeps no line of who left the school before the stay began, as older rolls do, when the form is saved or at night', async () => {
  // Ends before it begins, so there was no day in the class at all.
  const never = { doj: day(30), dol: day(-1) }
  const [saved, asleep] = [await classWith(never), await classWith(never)]
  const old = [saved, asleep].map(classId => ({ classId, year: '2040', cls: 'C' }))
  // The student's own record names both classes too, so that the last check can show these entries
  // going along with the lines.
  await store.change(() => void store.withoutRules.update(Students, student, { set: { oldClasses: old } }))
  await save('principal', saved, lineIn(saved)!, { studentID: 'S1001' })
  await store.change(() => daily(store))
  const listed = [saved, asleep].map(id => store.need(Classes, id).studentList!.map(line => line.studentID))
  expect([listed, store.need(Students, student).oldClasses]).toEqual([[['S1001'], []], []])
})

it('takes a place that has ended off the list where it never was, and says otherwise why it stays', async () => {
  const id = await classWith({ doj: day(-90), dol: day(-30) })
  const office = await as('principal')
  const saveEmpty = (meant: Meant) => office.update(Classes, id, { set: { studentList: [] } }, undefined, meant)
  // The same empty list is refused as a change and accepted as a slip; only what is meant by it
  // differs.
  await expect(saveEmpty('change')).rejects.toThrow('stays listed for the days before')
  await saveEmpty('slip')
  expect(store.need(Classes, id).studentList).toEqual([])
})

it.each<[string, (id: string) => Promise<unknown>]>([
  ['its form', id => save('principal', id, { studentID, doj: day(-90) })],
  ['its page', id => add('principal', id)],
  [
    'the page of the student',
    async groupsName => (await as('principal')).call('stdAddGroup', { idSelected: student, groupsName }),
  ],
])('lets nobody who has left the school back into a class by %s', async (_, comeBack) => {
  const id = await classWith({ doj: day(-90), dol: day(-30) })
  const setActive = (status: boolean) =>
    store.change(() => void store.withoutRules.update(Students, student, { set: { status } }))
  await setActive(false)
  await expect(comeBack(id)).rejects.toThrow('has left the school')
  // The same call must now succeed, which shows that only the status stood in its way. Later cases
  // need the student active as well.
  await setActive(true)
  await comeBack(id)
})

it('tells a family neither who entered its child nor when', async () => {
  const id = await classWith()
  await save('teacher', id, { studentID: 'S1001' })
  const parent = await as('parent')
  parent.subscribe('classesone', id)
  const [line] = parent.holds('Classyear').find(aClass => aClass._id === id)!.studentList!
  expect([line!.studentID, line!.enteredBy, line!.enteredOn]).toEqual(['S1001', undefined, undefined])
})

it('knows since when a class is closed, until it is opened again', async () => {
  const [id, principal] = [await classWith(), await as('principal')]
  await principal.update('Classyear', id, { set: { status: false } })
  expect(store.need(Classes, id).closedOn).toEqual(day(0))
  // Opens the class through the rolls and not the form, so `settle` has to clear the day by
  // itself.
  await store.change(() => changeMembership(store, rolls => rolls.change(id, { status: true })))
  expect(store.need(Classes, id).closedOn).toBeUndefined()
})

describe('a leaving that was noted in advance', () => {
  const noted = { doj: day(-90), dol: day(9) }
  const moveBack = async (toClass: string, joinDate?: CalendarDate) => {
    // A second class that the student joins on the very day noted for leaving the first. Moving
    // its whole roll then moves just this student.
    const idSelected = await classWith({ doj: day(9) })
    const move = { schoolID: 'GRN', idSelected, toClass, allStd: true, ...(joinDate && { joinDate }) }
    await (await as('principal')).call('stdMoveGroup', move)
  }

  it('is taken back by moving the student back', async () => {
    const id = await classWith(noted)
    await moveBack(id)
    expect([lineIn(id)!.doj, lineIn(id)!.dol]).toEqual([day(-90), undefined])
  })

  it.each(['insertTeachersToClass', 'empAddGroup'] as const)('is taken back for an employee by %s', async method => {
    const id = await classWith()
    const staff = () => store.need(Classes, id).classTeacher!
    // The teacher is on the staff already, so the line is kept and only given the noted days.
    await store.change(() => void store.update(Classes, id, { set: { classTeacher: [{ ...staff()[0]!, ...noted }] } }))
    const { call } = await as('principal')
    if (method === 'empAddGroup') await call(method, { idSelected: teacher(), groupsName: [id] })
    else await call(method, { schoolID: 'GRN', class: id, teacherID: teacher() })
    expect([staff()[0]!.doj, staff()[0]!.dol]).toEqual([day(-90), undefined])
  })

  it('holds for who is moved back for a later day', async () => {
    const id = await classWith(noted)
    await moveBack(id, day(20))
    // Day 20 lies after the noted end on day 9, so the student is away in between: the old stay is
    // kept under `earlier`, and a new one without an end begins.
    expect(lineIn(id)).toMatchObject({ doj: day(20), earlier: [noted] })
    expect(lineIn(id)!.dol).toBeUndefined()
  })
})

it('sorts students into the sections of a class that is yet to begin', async () => {
  const [idSelected, toClass] = [await classWith({ doj: day(90) }), await classWith()]
  await (await as('principal')).call('stdMoveGroup', { schoolID: 'GRN', idSelected, toClass, allStd: true })
  // The stay had yet to begin, so the first class keeps no line, and the section takes over day 90
  // instead of today.
  expect([lineIn(idSelected), lineIn(toClass)!.doj]).toEqual([undefined, day(90)])
})

it.each([
  ['stdMoveGroup', 0, 'SENIOR'],
  ['stdPromoGroup', 1, undefined],
] as const)('hands on the own template by %s, %i years later, as %s', async (method, later, feeId) => {
  const [from, to] = [await classWith({ doj: day(-90), feeId: 'SENIOR' }), await classWith()]
  // Moves the target from 2040 to 2041 for the promotion and leaves it in 2040 for the move. The
  // student's own template is carried only within the same year.
  const year = String(Number(store.need(Classes, from).year) + later)
  await store.change(() => void store.update(Classes, to, { set: { year } }))
  await (await as('principal')).call(method, { schoolID: 'GRN', idSelected: from, toClass: to, allStd: true })
  expect(lineIn(to)!.feeId).toBe(feeId)
})
