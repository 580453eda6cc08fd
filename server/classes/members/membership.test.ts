/*
 * Changes class membership in a sample school and checks that whatever repeats it agrees: the
 * class record, the student's and employee's own lists, and the role lists of family and staff.
 * Changes mostly go through `change`, which opens a store change and hands the work a `Rolls`;
 * results are read once it resolves, since the lists are only brought into step when the work is
 * done. The store is shared by the tests and lives on between them, so `newGroup` gives a test a
 * group of its own name, and a school year turned in one test stays turned for the next.
 */
import { expect, it, vi } from 'vitest'
import { Classes } from '../../../contract/classes/kinds.ts'
import { presentIn } from '../../../contract/classes/stays.ts'
import { addDays, dateOf, momentOn, today } from '../../../contract/days.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { wrong } from '../../core/rights/refusals.ts'
import { sampleSchool } from '../../testing.ts'
import { changeMembership, daily, eachForItself } from './membership.ts'
import type { Rolls } from './rolls.ts'

const { store, as, listsOf } = sampleSchool()
const change = (work: (rolls: Rolls) => unknown) => store.change(() => void changeMembership(store, work))
/**
 * A function and not a constant, so that a check reads the record as the latest change has left
 * it.
 */
const child = () => store.need(Students, 'GRN-S1001')
const teacher = () => store.need(Employees, listsOf('teacher').empIdf)

/**
 * The id is put together by hand and must come out as the one `create` gives, since `join` and
 * `employ` find the class by it. The child joined nine days ago, so a leaving today doesn't fall
 * before the joining, which would be refused.
 */
async function newGroup(class1: string) {
  const id = `GRN-2040-${class1}`
  await change(rolls => {
    rolls.create({ schoolID: 'GRN', year: '2040', class1, typeOfClass: 'Other' })
    rolls.join(id, child(), { rollNo: '7', doj: dateOf(addDays(today(), -9)) })
    rolls.employ(id, teacher(), { headTeacher: 'Coordinator' })
  })
  // An employee's entry stays in `clsList` after leaving, with `status` false, so `listed` asks
  // for the status too. A student's entry moves from `currClasses` to `oldClasses` instead.
  const reach = () => ({
    current: child().currClasses!.some(each => each.classId === id),
    old: child().oldClasses!.some(each => each.classId === id),
    family: listsOf('parent').classlistKey!.includes(id),
    staff: listsOf('teacher').classtlistKey!.includes(id),
    listed: teacher().clsList!.some(each => each.cls === class1 && each.status),
  })
  return { id, reach, record: () => store.need(Classes, id) }
}

const everywhere = { current: true, old: false, family: true, staff: true, listed: true }
/**
 * This and the next are laid over `everywhere`, so what they don't name must be unchanged: a
 * student's leaving may not touch the staff's lists.
 */
const studentGone = { current: false, old: true, family: false }
const employeeGone = { staff: false, listed: false }

it('lists the running year’s class first, whichever year that is', async () => {
  const [running, next] = [mainAmong(child().currClasses)!.classId!, 'GRN-2041-6']
  await change(rolls => {
    rolls.create({ schoolID: 'GRN', year: '2041', class1: '6', typeOfClass: 'Main' })
    rolls.join(next, child())
  })
  const first = () => [mainAmong(child().currClasses)!.classId, listsOf('parent').classlistKey![0]]
  expect(first()).toEqual([running, running])
  // The year is turned by an ordinary update of the school, without `rolls`, so the new order has
  // to follow from that update by itself.
  await (await as('principal')).update('School', 'GRN', {
    set: { currYear: '2041', nextYearStDt: dateOf(addDays(today(), 90)) },
  })
  expect(first()).toEqual([next, next])
})

// Each row names a deed, does it and says what differs from `everywhere` afterwards. Strike
// differs from Graduate only in `old`: who is struck out was never there, so no old class may
// remain.
it.each<[string, (rolls: Rolls, id: string) => unknown, object]>([
  ['Leave', (rolls, id) => rolls.leave(id, child()._id), studentGone],
  ['Graduate', rolls => rolls.leaveAll(child()), studentGone],
  ['Retire', rolls => rolls.leaveAll(teacher()), employeeGone],
  ['Strike', rolls => rolls.strike(child()), { ...studentGone, old: false }],
  ['Release', (rolls, id) => rolls.release(id, teacher()._id), employeeGone],
  ['Hide', (rolls, id) => rolls.change(id, { hideClass: true }), { family: false }],
  ['Close', (rolls, id) => rolls.change(id, { status: false }), { ...studentGone, ...employeeGone }],
  ['Remove', (rolls, id) => rolls.remove(id), { ...studentGone, ...employeeGone }],
])('keeps all lists in step: %s', async (name, work, expected) => {
  const { id, reach } = await newGroup(name)
  // Without this check, a membership that never reached the lists would pass as one that was taken
  // away.
  expect(reach()).toEqual(everywhere)
  await change(rolls => work(rolls, id))
  expect(reach()).toEqual({ ...everywhere, ...expected })
})

it('keeps the way of a child who joins, moves and comes back', async () => {
  const [june, september, december] = [-200, -100, -10].map(offset => dateOf(addDays(today(), offset)))
  const [a, b] = [await newGroup('WayA'), await newGroup('WayB')]
  const { _id } = store.need(Students, 'GRN-S1100')
  const diya = store.need(Students, _id)
  const lines = () => [a, b].map(aClass => aClass.record().studentList!.find(line => line._id === _id))
  await change(rolls => rolls.join(a.id, diya, { doj: june }))
  // On the day of the move the line in A ends and the line in B begins, both in one change, so the
  // lists never show the child in neither class.
  await change(rolls => [rolls.join(b.id, diya, { doj: september }), rolls.leave(a.id, _id, september)])
  expect(lines()).toMatchObject([{ doj: june, dol: september }, { doj: september }])
  await change(rolls => [rolls.join(a.id, diya, { doj: december }), rolls.leave(b.id, _id, december)])
  expect(lines()).toMatchObject([
    { doj: december, earlier: [{ doj: june, dol: september }] },
    { doj: september, dol: december },
  ])
  // `toMatchObject` overlooks additional fields, so a day of leaving left over from the first stay
  // would only be noticed here.
  expect(lines()[0]!.dol).toBeUndefined()
})

it('has one line and one seat for a student who joins again', async () => {
  const { id, reach, record } = await newGroup('Again')
  await change(rolls => rolls.leave(id, child()._id))
  expect(record().currFilledSeat).toBe(0)
  // The second join finds the line the first has just written and only adds the stop, so one seat
  // is counted and not two. Neither gives a roll number; the 7 comes from the stay before.
  await change(rolls => [rolls.join(id, child()), rolls.join(id, child(), { bstop: 'B' })])
  expect(record()).toMatchObject({ currFilledSeat: 1, studentList: [{ rollNo: '7', bstop: 'B' }] })
  expect(reach()).toEqual(everywhere)
})

it('lets a day of leaving come by itself', async () => {
  const { id, reach, record } = await newGroup('Later')
  await change(rolls => rolls.leave(id, child()._id, addDays(today(), 1)))
  expect(reach()).toEqual(everywhere)
  await store.change(() => {
    // The day is put into the line past `rolls`, so the other lists still show the child as
    // present and `daily` has something to bring into step.
    store.withoutRules.update(Classes, id, { set: { 'studentList.0.dol': dateOf(today()) } })
    daily(store)
  })
  expect([reach(), record().currFilledSeat]).toEqual([{ ...everywhere, ...studentGone }, 0])
})

it('lets a day of joining come by itself, and opens a running class to the family only then', async () => {
  const tomorrow = { doj: dateOf(addDays(today(), 1)) }
  // 2041 is the running year because the first test turned it, and 2042 is the one to come. This
  // test relies on that one having run.
  const [running, next] = ['GRN-2041-Soon', 'GRN-2042-Soon']
  await change(rolls => {
    for (const year of ['2041', '2042']) rolls.create({ schoolID: 'GRN', year, class1: 'Soon', typeOfClass: 'Other' })
    for (const id of [running, next]) rolls.join(id, child(), tomorrow)
  })
  const opened = () => [running, next].map(id => listsOf('parent').classlistKey!.includes(id))
  expect(opened()).toEqual([false, true])
  await store.change(() => {
    store.withoutRules.update(Classes, running, { set: { 'studentList.0.doj': dateOf(today()) } })
    daily(store)
  })
  expect(opened()).toEqual([true, true])
})

// The child leaves in 10 days and returns in 40. `from` is empty while the child is there, holds
// the day of return while away, and is empty again once that day has come.
it('leaves a child who is noted to be away for some weeks where it is until then', async () => {
  const { id } = await newGroup('Weeks')
  const [leaves, returns] = [10, 40].map(offset => addDays(today(), offset))
  const from = () => child().currClasses!.find(each => each.classId === id)!.from
  await change(rolls => [rolls.leave(id, child()._id, leaves!), rolls.join(id, child(), { doj: dateOf(returns!) })])
  const seen = [from()]
  for (const day of [leaves!, returns!]) {
    // Only `Date` is faked, so timers that the awaited store change may need still run.
    vi.useFakeTimers({ toFake: ['Date'], now: momentOn(day, '00:01') })
    await store.change(() => daily(store))
    seen.push(from())
  }
  vi.useRealTimers()
  expect(seen).toEqual([undefined, dateOf(returns!), undefined])
})

it('keeps nobody from leaving for another who can’t, and of that one does nothing', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const { id, record } = await newGroup('Refused')
  const others = store.find(Students, { schoolID: 'GRN', status: true }, { limit: 5 }).filter(each => each !== child())
  await change(rolls => others.map(each => rolls.join(id, each)))
  await store.change(() =>
    eachForItself(store, [child(), ...others], (student, rolls) => {
      // The leaving comes before the refusal, so the check below proves that a half-done step is
      // taken back, and not merely that nothing was begun.
      rolls.leave(id, student._id)
      if (student === child()) throw wrong('Not this one.')
    }),
  )
  expect(presentIn(record()).map(line => line._id)).toEqual([child()._id])
  expect(logged).toHaveBeenCalledOnce()
  logged.mockRestore()
})

it('carries new names to the rolls and the role lists', async () => {
  const { record } = await newGroup('Names')
  await change(rolls => {
    rolls.personChanged(store.update(Students, child()._id, { set: { studentName: 'New Child' } }))
    rolls.personChanged(store.update(Employees, teacher()._id, { set: { teacherName: 'New Teacher' } }))
  })
  expect(record()).toMatchObject({
    studentList: [{ studentName: 'New Child' }],
    classTeacher: [{ teacherName: 'New Teacher' }],
  })
  expect([listsOf('parent').stdlist![0]!.studentName, listsOf('teacher').empName]).toEqual(['New Child', 'New Teacher'])
})

it('says in the role lists from when a child is at the school that is only to come', async () => {
  const { doj } = child()
  const from = () => listsOf('parent').stdlist![0]!.from
  const join = (day: typeof doj) =>
    change(rolls => rolls.personChanged(store.update(Students, child()._id, { set: { doj: day! } })))
  expect(from()).toBeUndefined()
  await join(dateOf(addDays(today(), 90)))
  // The role list has the day as `addDays` gives it, while the student's record holds what
  // `dateOf` makes of it.
  expect(from()).toBe(addDays(today(), 90))
  await join(doj)
  expect(from()).toBeUndefined()
})

it('opens no class to a family whose child is not in it', async () => {
  const id = 'GRN-2040-Others'
  await change(rolls => {
    rolls.create({ schoolID: 'GRN', year: '2040', class1: 'Others' })
    rolls.join(id, store.need(Students, 'GRN-S1100'))
    rolls.personChanged(child())
  })
  expect(listsOf('parent').classlistKey).not.toContain(id)
})
