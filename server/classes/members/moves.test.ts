/*
 * Lets the office move, promote, add and remove children, and checks in which class they are
 * before, on and after the day of the change. Days are offsets from today, and classes are named
 * like "5-A" or "next 6-A", which `idOf` turns into ids. The long table runs its deeds one after
 * the other and then asks the class records, through `classesOn`, where the child is on given
 * days. The store is shared by the tests, so `prepared` first sees to the needed classes and then
 * picks a child for whom no leaving of 5-A is noted.
 */
import { beforeAll, expect, it } from 'vitest'
import type { StudentAbsences } from '../../../contract/attendance/calls.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { RollLine } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { className } from '../../../contract/classes/names.ts'
import { presentIn, presentOn } from '../../../contract/classes/stays.ts'
import { addDays, dateOf, formatDay, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { sampleSchool } from '../../testing.ts'
import { changeMembership } from './membership.ts'

const { store, as, sentTo } = sampleSchool()
const day = (offset: number) => dateOf(addDays(today(), offset))
/**
 * Read from the school at each call, because one of the tests turns the year and back again.
 */
const year = () => store.need(Schools, 'GRN').currYear!
const next = () => String(Number(year()) + 1)
const office = () => as('principal')

// With the next year starting in 60 days, the moves at 7 or 14 days fall in the running year and
// the promotions at 80 or 90 days in the next.
beforeAll(async () => void (await (await office()).update(Schools, 'GRN', { set: { nextYearStDt: day(60) } })))

/** In which main classes the child is on these days. */
const classesOn = (child: string, offsets: number[]) =>
  offsets.map(offset =>
    store
      .find(Classes, { schoolID: 'GRN', typeOfClass: 'Main' }, { sort: { year: 1, class1: 1, section: 1 } })
      .filter(aClass => presentOn(aClass, day(offset)).some(line => line._id === child))
      .map(aClass => (aClass.year === year() ? className(aClass) : `next ${className(aClass)}`))
      .join(' and '),
  )

/** "5-A", or "next 6-A". */
function idOf(name: string) {
  // "next 6-B" gives class 6, section B and the next year; without "next " the running year is
  // taken. The name must belong to a class that exists, or reading its `_id` throws.
  const [class1, section] = name.replace('next ', '').split('-')
  const ofYear = name.startsWith('next') ? next() : year()
  return store.first(Classes, { schoolID: 'GRN', year: ofYear, class1, section })!._id
}

/**
 * A deed looks up its class ids only when it runs. The table is built before `prepared` has
 * created 5-Z and next year's sections, so ids taken there would fail.
 */
type Deed = (child: { _id: string; studentID: string }) => Promise<unknown>

/**
 * Without an offset `joinDate` is left out altogether, and the method chooses the day itself. An
 * offset of 0 is sent as today's date, since only `undefined` counts as not given.
 */
const handOn =
  (method: 'stdMoveGroup' | 'stdPromoGroup') =>
  (from: string, to: string, offset?: number): Deed =>
  async ({ studentID }) =>
    (await office()).call(method, {
      schoolID: 'GRN',
      idSelected: idOf(from),
      toClass: idOf(to),
      studentName: [studentID],
      ...(offset !== undefined && { joinDate: day(offset) }),
    })
const [move, promote] = [handOn('stdMoveGroup'), handOn('stdPromoGroup')]
/**
 * The child is named by `_id` here, whereas moving and promoting take the `studentID`; that is why
 * a deed is given both.
 */
const remove =
  (name: string): Deed =>
  async ({ _id }) =>
    (await office()).call('stdRemoveGroup', { idSelected: _id, groupsName: idOf(name) })
const deleteClass =
  (name: string): Deed =>
  async () =>
    (await office()).remove('Classyear', idOf(name))
const setJoining =
  (name: string, offset: number): Deed =>
  async ({ _id }) => {
    const { _id: id, studentList = [] } = store.need(Classes, idOf(name))
    // The update sets the whole list, so the other students' lines have to go along unchanged.
    const corrected = studentList.map(line => (line._id === _id ? { ...line, doj: day(offset) } : line))
    await (await office()).update('Classyear', id, { set: { studentList: corrected } })
  }

/**
 * May be called any number of times: a class is created only if it isn't there yet.
 */
async function prepared() {
  await store.change(() =>
    changeMembership(store, rolls => {
      const main = { schoolID: 'GRN', typeOfClass: 'Main' }
      for (const section of ['A', 'B'])
        if (!rolls.get(`GRN-${next()}-6-${section}`)) rolls.create({ ...main, year: next(), class1: '6', section })
      if (!rolls.get(`GRN-${year()}-5-Z`)) rolls.create({ ...main, year: year(), class1: '5', section: 'Z' })
    }),
  )
  // Who is still in 5-A in 300 days has no leaving noted by an earlier test. A promotion leaves
  // the line in 5-A open, so a child promoted before may be picked again.
  const child = presentOn(store.need(Classes, idOf('5-A')), day(300)).at(-1)!
  return { _id: child._id!, studentID: child.studentID! }
}

// Each row has the deeds and, by day, the classes expected. Put off from day 7 to day 14, the
// child is still in 5-A on days 7 and 13. Planned for 6-A on day 7 and then for 5-B on day 5, the
// later deed wins, so day 7 shows 5-B too. After a promotion both classes show, because the one of
// the running year isn't ended by it.
it.each<[string, Deed[], Record<number, string>]>([
  ['brought forward', [move('5-A', '5-B', 7), move('5-A', '5-B', 0)], { [-1]: '5-A', 0: '5-B', 7: '5-B' }],
  ['put off', [move('5-A', '5-B', 7), move('5-A', '5-B', 14)], { 7: '5-A', 13: '5-A', 14: '5-B' }],
  ['made to another class', [move('5-A', '6-A', 7), move('5-A', '5-B', 5)], { 4: '5-A', 5: '5-B', 7: '5-B' }],
  ['made to another class on the same day', [move('5-A', '6-A', 7), move('5-A', '5-B', 7)], { 6: '5-A', 7: '5-B' }],
  ['taken off the next class', [move('5-A', '5-B', 7), remove('5-B')], { 0: '5-A', 7: '5-A' }],
  ['undone on the same day', [move('5-A', '5-B'), remove('5-B')], { 0: '5-A' }],
  ['corrected in the list', [move('5-A', '5-B', 7), setJoining('5-B', 3)], { 2: '5-A', 3: '5-B', 7: '5-B' }],
  ['moved on before it began', [move('5-A', '5-B', 7), move('5-B', '6-A')], { 6: '5-A', 7: '6-A' }],
  [
    'planned twice, and the first undone',
    [move('5-A', '5-B', 7), move('5-B', '6-A', 9), remove('5-B')],
    { 8: '5-A', 9: '6-A' },
  ],
  ['to a class that is deleted', [move('5-A', '5-Z', 7), deleteClass('5-Z')], { 0: '5-A', 7: '5-A' }],
  [
    'followed by a promotion',
    [move('5-A', '5-B', 7), promote('5-A', 'next 6-A', 90)],
    { 6: '5-A', 7: '5-B', 90: '5-B and next 6-A' },
  ],
  [
    'a promotion once more, after next year’s sections were sorted',
    [promote('5-A', 'next 6-A', 90), move('next 6-A', 'next 6-B'), promote('5-A', 'next 6-A', 90)],
    { 89: '5-A', 90: '5-A and next 6-B' },
  ],
  [
    'a correction of a promotion',
    [promote('5-A', 'next 6-A', 90), move('5-A', 'next 6-B', 90)],
    { 89: '5-A', 90: 'next 6-B' },
  ],
])('a move that is %s leaves the child in one class', async (_, deeds, expected) => {
  const child = await prepared()
  // One at a time, since each deed starts from what the one before has left.
  for (const deed of deeds) await deed(child)
  // The keys come as 0, 7, -1, since whole numbers from zero go first, so names and offsets are
  // paired by their place in this list and not by the order in the table.
  const offsets = Object.keys(expected).map(Number)
  expect(Object.fromEntries(classesOn(child._id, offsets).map((name, at) => [offsets[at], name]))).toEqual(expected)
})

it('leaves nothing of a class in which a child was never, however late that is noticed', async () => {
  const [child, { call }] = [await prepared(), await office()]
  const [right, wrong] = [idOf('5-A'), idOf('6-A')]
  await move('5-A', '6-A', -2)(child)
  // As if it had been entered then.
  const studentList = store.need(Classes, wrong).studentList!.map(line => ({ ...line, enteredOn: day(-2) }))
  // The rolls are bypassed to set `enteredOn` two days back; the move above was entered today,
  // which wouldn't show that a late discovery is handled too.
  await store.change(() => void store.withoutRules.update(Classes, wrong, { set: { studentList } }))
  const mark = marked(child._id, false)
  // Absences are recorded in the wrong class on both days, so that there is something the removal
  // has to clear away.
  for (const offset of [-2, -1]) await call('absRecord', 'GRN', wrong, addDays(today(), offset), [mark], 'None', 'None')
  const absences = async () =>
    ((await call('stdAbs', child._id)) as StudentAbsences).alist?.filter(each => each.classId === wrong)
  expect(await absences()).toHaveLength(2)

  // Called a slip, the removal undoes the stay from its beginning: the child counts as in 5-A on
  // the two past days as well, and the absences noted in 6-A are gone.
  const said = await call('stdRemoveGroup', { idSelected: child._id, groupsName: wrong }, 'slip')
  expect(said).toMatch('has been removed from 6-A, and is in 5-A now.')
  expect(classesOn(child._id, [-3, -2, -1, 0, 9])).toEqual(Array(5).fill('5-A'))
  expect((await absences()) ?? []).toEqual([])
  const { currClasses, oldClasses } = store.need(Students, child._id)
  // Counts the entries for the two classes in each list: one current, which is 5-A, and no old
  // one, since a class the child never was in may not be kept as left.
  expect(
    [currClasses, oldClasses].map(list => list!.filter(each => [right, wrong].includes(each.classId!)).length),
  ).toEqual([1, 0])
})

it('says from when a child who is taken off is in another class', async () => {
  const [{ _id: idSelected }, { call }] = [await prepared(), await office()]
  // The child is now in 5-A today and in 5-B from day 7. Taken off 5-A at once, the child is in no
  // class for a week, so the answer has to name the day.
  await call('stdAddGroup', { idSelected, groupsName: idOf('5-B'), joinDate: day(7) })
  const said = await call('stdRemoveGroup', { idSelected, groupsName: idOf('5-A') }, 'change')
  expect(said).toContain(`has been removed from 5-A, and is in 5-B from ${formatDay(day(7))}.`)
})

it('leaves the place of a child who was moved by mistake and back as it was', async () => {
  const [child, { call }] = [await prepared(), await office()]
  const line = () => store.need(Classes, idOf('5-A')).studentList!.find(each => each._id === child._id)
  const before = line()
  await move('5-A', '6-A', -2)(child)
  const back = { schoolID: 'GRN', idSelected: idOf('6-A'), toClass: idOf('5-A'), studentName: [child.studentID] }
  await call('stdMoveGroup', back, 'slip')
  // The move ended this line two days ago. Equal to `before` means that the day of leaving is gone
  // again and that no earlier stay was noted for the way there and back.
  expect(line()).toEqual(before)
})

it('refuses to move who is no longer in the class, also as a mistake', async () => {
  const [{ studentID }, { call }] = [await prepared(), await office()]
  // The child that `prepared` picks is in 5-A, while 6-A is given as the class to move from. Even
  // a slip, which may rewrite the past, needs somebody active there.
  const gone = { schoolID: 'GRN', idSelected: idOf('6-A'), toClass: idOf('5-B'), studentName: [studentID] }
  await expect(call('stdMoveGroup', gone, 'slip')).rejects.toThrow('None of these students is active in the class.')
})

it('lets nobody go up into a class of the year that is over, and still puts right who was where', async () => {
  const [child, principal, running] = [await prepared(), await office(), year()]
  const turnTo = (currYear: string) => principal.update('School', 'GRN', { set: { currYear } })
  // The ids are taken before the year turns, and so is `running`. Afterwards "5-A" would be looked
  // for in the new year.
  const up = { schoolID: 'GRN', idSelected: idOf('5-A'), toClass: idOf('6-A'), studentName: [child.studentID] }
  // Day 300 lies after the start of the next year, but 6-A belongs to the running one, so it is no
  // class to be promoted into then.
  await expect(principal.call('stdPromoGroup', { ...up, joinDate: day(300) })).rejects.toThrow('class of the next year')
  await turnTo(next())
  for (const method of ['stdMoveGroup', 'stdPromoGroup'] as const)
    await expect(principal.call(method, up)).rejects.toThrow(`6-A (${running}) is over.`)
  await expect(principal.call('stdAddGroup', { idSelected: child._id, groupsName: up.toClass })).rejects.toThrow(
    'is over',
  )
  const onItsPage = { schoolID: 'GRN', class1: up.toClass, studentID: [child._id] }
  await expect(principal.call('insertStudentToClass', onItsPage)).rejects.toThrow('is over')
  // Entered some days late, too.
  const { validEnDt } = store.need(Classes, up.toClass)
  // Called without a day, it puts the class's own end back.
  const endOn = (end = validEnDt) =>
    store.change(() => void store.withoutRules.update(Classes, up.toClass, { set: { validEnDt: end } }))
  await endOn(day(-9))
  // The class ended nine days ago and the joining is three days ago: entered late, but still after
  // the end, so it is refused.
  await expect(principal.call('stdPromoGroup', { ...up, joinDate: day(-3) })).rejects.toThrow('is over.')
  await endOn()
  // A slip is let through although the class is over, because it corrects where the child was. It
  // holds for the whole stay, so day -3 shows 6-A as well.
  await principal.call('stdMoveGroup', up, 'slip')
  // `classesOn` puts "next" before classes that aren't of the running year, so the year is turned
  // back before the names are compared.
  await turnTo(running)
  expect(classesOn(child._id, [-3, 0])).toEqual(['6-A', '6-A'])
})

it('lets who is still to join this year’s class begin with next year’s like the others', async () => {
  const [{ studentID }, { call }] = [await prepared(), await office()]
  await move('5-A', '5-B', 7)({ _id: `GRN-${studentID}`, studentID })
  const up = { schoolID: 'GRN', idSelected: idOf('5-B'), toClass: idOf('next 6-B'), studentName: [studentID] }
  // No day is given, so the new line begins with the first day of the class, `validStDt`, although
  // the child's line in 5-B only begins in a week.
  await call('stdPromoGroup', up)
  const { studentList = [], validStDt } = store.need(Classes, up.toClass)
  expect(studentList.find(line => line.studentID === studentID)!.doj).toEqual(validStDt)
})

it('promotes nobody who will have left the school by then, and says “copied” of a group', async () => {
  const [{ _id, studentID }, { call }] = [await prepared(), await office()]
  await call('exitStd', { idSelected: _id, lastDate: day(60) })
  // A group that is neither a main class nor a bus route. The child leaves the school on day 60,
  // so joining it on day 1 is allowed, while the promotion on day 90 is refused.
  const group = store.first(Classes, { status: true, year: year(), typeOfClass: { $nin: ['Main', 'BusRoute'] } })!
  const hand = (toClass: string, offset: number) => {
    const move = { schoolID: 'GRN', idSelected: idOf('5-A'), toClass, studentName: [studentID], joinDate: day(offset) }
    return call('stdPromoGroup', move)
  }
  await expect(hand(idOf('next 6-A'), 90)).rejects.toThrow('None of these students')
  expect(await hand(group._id, 1)).toMatch(/^[A-Z]\w+ \w+ copied to/)
  await call('exitStd', { idSelected: _id })
})

it('leaves nothing of a class of next year that is deleted', async () => {
  const child = await prepared()
  const before = store.need(Students, child._id).oldClasses
  await promote('5-A', 'next 6-B', 90)(child)
  await deleteClass('next 6-B')(child)
  // The class would have begun in 90 days. As the child was never in it, its deletion may not
  // leave it among the old classes.
  expect(store.need(Students, child._id).oldClasses).toEqual(before)
})

async function routeOfNextYear() {
  const running = { schoolID: 'GRN', typeOfClass: 'BusRoute', status: true, year: year() }
  const [route, other] = store.find(Classes, running, { sort: { class1: 1 } })
  const { class1, busStop } = route!
  const coming = { ...running, year: next(), class1, busStop }
  // Next year's route is created only if `named` finds none, so several tests can ask for it. It
  // takes over the stops, so the codes in the copied lines exist there too.
  await store.change(() => changeMembership(store, rolls => void (rolls.named(coming) ?? rolls.create(coming))))
  return { route: store.need(Classes, route!._id), other: other!, toClass: `GRN-${next()}-${class1}` }
}

it('promotes once more only who is in no class of that year, and changes nothing on a route that is copied again', async () => {
  const [child, { call }] = [await prepared(), await office()]
  await promote('5-A', 'next 6-B', 90)(child)
  const pupils = presentIn(store.need(Classes, idOf('5-A')))
  const isSorted = ({ _id }: RollLine) =>
    store.need(Students, _id!).currClasses!.some(each => each.type === 'Main' && each.year === next())
  // Counted and not taken to be one, since earlier tests may have promoted others who are still in
  // 5-A.
  const known = pupils.filter(isSorted)
  const all = { schoolID: 'GRN', allStd: true, joinDate: day(90) }
  // Asked for day 80, while those already promoted begin on day 90. The answer must name day 90,
  // the day that holds, and not the one just asked for.
  const again = { ...all, idSelected: idOf('5-A'), toClass: idOf('next 6-A'), joinDate: day(80) }
  const said = await call('stdPromoGroup', again)
  expect(said).toContain(`${pupils.length - known.length} students promoted to 6-A`)
  expect(said).toContain(`Already in a class of ${next()}: ${known.length} from ${formatDay(day(90))}.`)

  const { route, toClass } = await routeOfNextYear()
  const copy = () => call('stdPromoGroup', { ...all, idSelected: route._id, toClass })
  await copy()
  const [first, ...others] = store.need(Classes, toClass).studentList!
  // Gives the first child another stop on next year's route, which a second copy of the running
  // route would overwrite if it wrote the lines again.
  const studentList = [{ ...first, bstop: route.busStop!.find(({ code }) => code !== first!.bstop)!.code }, ...others]
  await (await office()).update('Classyear', toClass, { set: { studentList } })
  const sorted = store.need(Classes, toClass).studentList
  expect(await copy()).toContain(`Already there: ${sorted!.length} from ${formatDay(day(90))}.`)
  expect(store.need(Classes, toClass).studentList).toEqual(sorted)
})

it.each(['is taken off', 'goes over to another route', 'gets another stop'])(
  'tells the transport office that next year’s bus stays as it is when a child %s',
  async how => {
    const [{ call, update }, { route, other, toClass }] = [await office(), await routeOfNextYear()]
    // Day 90 is meant for the copy into next year. The move to another route further down sets
    // `joinDate` to `undefined` again, so that it takes effect without a day given.
    const handed = { schoolID: 'GRN', idSelected: route._id, joinDate: day(90) }
    await call('stdPromoGroup', { ...handed, allStd: true, toClass })
    const [first] = presentIn(route)
    const { _id: idSelected = '', studentID = '', studentName } = first!
    const before = sentTo('user-transport').length
    if (how === 'is taken off') await call('stdRemoveGroup', { idSelected, groupsName: route._id }, 'change')
    else if (how === 'gets another stop') {
      const bstop = route.busStop!.find(({ code }) => code !== first!.bstop)!.code
      // `first` is the very line object of this list, so it can be found by identity; the other
      // lines go along unchanged.
      const studentList = route.studentList!.map(line => (line === first ? { ...line, bstop } : line))
      await update('Classyear', route._id, { set: { studentList } })
    } else
      await call(
        'stdMoveGroup',
        { ...handed, toClass: other._id, studentName: [studentID], joinDate: undefined },
        'change',
      )
    const told = sentTo('user-transport')
    // The newest messages come first, so the leading ones are those sent since `before` was
    // counted: with 3 before and 4 now, only the first is looked at. Exactly one is expected.
    expect(told.slice(0, told.length - before).map(each => each.body)).toEqual([
      expect.stringContaining(`for ${studentName} doesn’t reach ${className(route)} (${next()})`),
    ])
  },
)

it('says the same of a group that goes on, and nothing of another', async () => {
  const { call } = await office()
  const chess = store.first(Classes, { schoolID: 'GRN', class1: 'Chess', year: year() })!
  const [{ _id: idSelected = '', studentID } = {}] = presentIn(chess)
  // The child is copied from Chess into both groups of next year. Only Chess goes on under the
  // same name, so only there does the removal call for a message.
  for (const class1 of ['Chess', 'Choir']) {
    const coming = { schoolID: 'GRN', typeOfClass: chess.typeOfClass, year: next(), class1 }
    const toClass = await store.change(() => changeMembership(store, rolls => rolls.create(coming)._id))
    const copied = { schoolID: 'GRN', idSelected: chess._id, toClass, studentName: [studentID!], joinDate: day(90) }
    await call('stdPromoGroup', copied)
  }
  await call('stdRemoveGroup', { idSelected, groupsName: chess._id }, 'change')
  // Earlier messages to the principal are in the list too, so only those that name Chess with a
  // year in brackets are kept.
  const told = sentTo('user-principal').filter(each => each.body.includes('Chess ('))
  expect(told.map(each => each.body)).toEqual([expect.stringContaining(`doesn’t reach Chess (${next()})`)])
})
