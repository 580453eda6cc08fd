/*
 * Calls the server's methods on classes in different roles, then reads the outcome from the store
 * or from what a role has been sent. One sample school is built once and shared by the tests, so
 * what one test changes is still there for those after it. New classes therefore get names of
 * their own, while tests that need a full roll, a route or fees take classes that the school
 * already has. The small helpers look into the store anew at each call, so they show the state
 * after the last change.
 */
import { describe, expect, it } from 'vitest'
import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { isMember, presentIn } from '../../contract/classes/stays.ts'
import { yearAfter } from '../../contract/classes/years.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools, Subjects } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, listsOf, sentTo } = sampleSchool()
const named = (class1: string, section?: string) =>
  store.first(Classes, { schoolID: 'GRN', class1, ...(section && { section }) })!
/**
 * Reads the student's own record, the other side of a class's roll. Checks that use it show that a
 * change to a roll has reached the student too.
 */
const classesOf = (id: string) => store.need(Students, id).currClasses!.map(each => each.classId)
const refused = /not allowed|not authori/i

/**
 * Works in two steps: the class is created bare, then the details are saved by an update, as a
 * form would save them. A failure of either step rejects the whole call, so tests can expect the
 * refusal of a list from here as well as that of a second class with the same id.
 */
async function newClass(class1: string, details: Partial<Classyear> = {}) {
  const principal = await as('principal')
  await principal.call('insClass', { schoolID: 'GRN', year: '2040', class1, typeOfClass: 'Other' })
  const id = `GRN-2040-${class1}`
  await principal.update('Classyear', id, { set: details })
  return id
}

// What is given is spread last and so replaces the valid defaults: `{ class1: '5', year: '20-40'
// }` goes out with that year instead of 2040. Each row thus spoils a request that is otherwise
// complete.
it.each([
  [{ class1: '5 A' }, 'Class cannot have spaces!'],
  [{ class1: '5', section: 'B-1' }, 'Section cannot have dashes!'],
  [{ class1: '5', year: '20-40' }, 'four digits'],
  [{ class1: '5', schoolID: 'OWN' }, refused],
  [{ class1: '5', typeOfClass: '' }, 'Type of Class is missing'],
])('creates no class of %o', async (given, said) => {
  const principal = await as('principal')
  await expect(
    principal.call('insClass', { schoolID: 'GRN', year: '2040', typeOfClass: 'Main', ...given }),
  ).rejects.toThrow(said)
})

it('creates a class once, active', async () => {
  expect(store.need(Classes, await newClass('Once')).status).toBe(true)
  await expect(newClass('Once')).rejects.toThrow('ID already exists!')
})

it('puts nobody into a class from a day after its end, who would be promoted with it unseen', async () => {
  const principal = await as('principal')
  const aClass = named('1', 'A')
  // Thirty days after the end of the class. The method takes a given `doj` as the first day just
  // as it stands and has it checked before the student is put on the roll.
  const doj = dateOf(addDays(aClass.validEnDt!, 30))
  const joining = { schoolID: 'GRN', class1: aClass._id, studentID: ['GRN-S1001'], doj }
  await expect(principal.call('insertStudentToClass', joining)).rejects.toThrow('Choose the class of the next year')
})

it('gathers the families of a class before its first day, so that they hear from it', async () => {
  const principal = await as('principal')
  // The class starts only in 30 days, and the child joins on that very day. The parent's list must
  // name the class now, not when the day comes.
  const starts = dateOf(addDays(today(), 30))
  const year = yearAfter(store.need(Schools, 'GRN'))
  await principal.call('insClass', { schoolID: 'GRN', year, class1: 'Coming', typeOfClass: 'Main' })
  const coming = `GRN-${year}-Coming`
  await principal.update('Classyear', coming, { set: { validStDt: starts } })
  const child = listsOf('parent2').stdlistKey![0]!
  await principal.call('insertStudentToClass', { schoolID: 'GRN', class1: coming, studentID: [child], doj: starts })
  expect(listsOf('parent2').classlistKey).toContain(coming)
})

it('copies students by promoting, and takes them away by moving', async () => {
  const principal = await as('principal')
  // `from` is read before anybody is promoted, so its number of students is what the copy is
  // measured against.
  const [first, second, from] = [await newClass('First'), await newClass('Second'), named('5', 'A')]
  const promotion = { schoolID: 'GRN', idSelected: from._id, toClass: first, allStd: true }
  await principal.call('stdPromoGroup', promotion)
  // The same promotion again must find everybody there and copy nobody; the length checked next
  // would show a doubled roll.
  expect(await principal.call('stdPromoGroup', promotion)).toMatch(/^0 students.*Already there/)
  expect(store.need(Classes, first).studentList).toHaveLength(from.studentList!.length)
  await principal.call('stdMoveGroup', { schoolID: 'GRN', idSelected: first, toClass: second, studentName: ['S1001'] })
  // Promoting left the student in 5 A and added First; moving then replaced First by Second. So 5
  // A and Second remain.
  expect(classesOf('GRN-S1001')).toEqual(expect.arrayContaining([from._id, second]))
  expect(classesOf('GRN-S1001')).not.toContain(first)
  // Source and target are the same class here, which is refused instead of taking students off and
  // putting them back.
  await expect(principal.call('stdMoveGroup', { ...promotion, toClass: from._id })).rejects.toThrow('already')
})

it('takes along what holds in the next class too: electives, the way home, and the stop where the new route has it', async () => {
  const { call } = await as('principal')
  const [from, next] = [named('6', 'A'), await newClass('Next', { typeOfClass: 'Main' })]
  const { studentID, _id } = from.studentList![0]!
  const studentList = from.studentList!.map(line =>
    line._id === _id ? { ...line, electives: ['FRE-French'], pickDropType: 'Walk' } : line,
  )
  // Goes straight to the store, past the server's methods, to give just one line of the roll the
  // electives and the way home that the promotion has to carry over.
  await store.change(() => store.update(Classes, from._id, { set: { studentList } }))
  await call('stdPromoGroup', { schoolID: 'GRN', idSelected: from._id, toClass: next, studentName: [studentID!] })
  // An array matches only at equal length, so this also proves that nobody but the chosen student
  // was copied.
  expect(store.need(Classes, next).studentList).toMatchObject([{ electives: ['FRE-French'], pickDropType: 'Walk' }])

  const route = store.first(Classes, { schoolID: 'GRN', typeOfClass: 'BusRoute', status: true })!
  // The new route gets all stops but the first, so whoever boards at the first one can't keep the
  // stop.
  const [gone, ...busStop] = route.busStop!
  const to = await newClass('NextRoute', { typeOfClass: 'BusRoute', busStop })
  const told = await call('stdPromoGroup', { schoolID: 'GRN', idSelected: route._id, toClass: to, allStd: true })
  const riders = (id: string) => presentIn(store.need(Classes, id)).map(({ _id, bstop }) => [_id, bstop])
  // What is expected of the new route: the same riders in the same order, with no stop for those
  // of the dropped one. If two riders boarded there and the others have stops that remain, the
  // answer must end in a count of 2.
  const kept = riders(route._id).map(([id, stop]) => [id, stop === gone!.code ? undefined : stop])
  expect(riders(to)).toEqual(kept)
  expect(told).toContain(`Without a stop of this route: ${kept.filter(([, stop]) => !stop).length}.`)
})

describe('a list that a form saves', () => {
  it('gets its names from the records, and reaches the students', async () => {
    // The line comes with an id of another school and a wrong name. Only `studentID` may count:
    // from it the server finds GRN-S1001 and fills in id, name and today as the day of joining.
    const id = await newClass('Listed', { studentList: [{ studentID: 'S1001', _id: 'OWN-S1', studentName: 'Nobody' }] })
    const { studentName } = store.need(Students, 'GRN-S1001')
    expect(store.need(Classes, id)).toMatchObject({
      currFilledSeat: 1,
      studentList: [{ _id: 'GRN-S1001', studentName, doj: dateOf(today()) }],
    })
    expect(classesOf('GRN-S1001')).toContain(id)
  })

  // The class itself is created before its list is refused, so the rejection comes from the second
  // step of `newClass`.
  it.each([
    ['Unknown', ['S9'], "S9 is not in the school's list."],
    ['Twice', ['S1001', 'S1001'], 'S1001 is in the list twice.'],
  ])('is refused: %s', (name, ids, said) =>
    expect(newClass(name, { studentList: ids.map(studentID => ({ studentID })) })).rejects.toThrow(said),
  )

  it('shows the driver no stop and no home that a passenger no longer has', async () => {
    const principal = await as('principal')
    const route = store.first(Classes, { schoolID: 'GRN', typeOfClass: 'BusRoute', status: true })!
    const [first, ...others] = presentIn(route)
    // A function, not a value: the line has to be read again after each update, as the route read
    // above keeps its old state.
    const line = () => store.need(Classes, route._id).studentList!.find(each => each._id === first!._id)
    expect(line()).toMatchObject({ stopName: expect.any(String), loc: expect.any(Array) })
    await principal.update('Student', first!._id!, { unset: ['loc'] })
    expect(line()).not.toHaveProperty('loc')
    // Only `bstop` is left out; the line sent still carries the old `stopName`. The server has to
    // drop that name itself, or the driver would go on seeing the stop.
    const { bstop: _, ...without } = line()!
    await principal.update('Classyear', route._id, { set: { studentList: [without, ...others] } })
    expect(line()).not.toHaveProperty('stopName')
  })

  it('calls by their numbers whoever and whatever has no name yet', async () => {
    // Puts a student without a name and a subject with only its code directly into the store. The
    // class must then show “Student N7” and “GK” instead of an empty name.
    await store.change(() => {
      store.put(Students, {
        schoolID: 'GRN',
        studentID: 'N7',
        admissionNo: 'N7',
        status: true,
        _id: 'GRN-N7',
        doj: dateOf(today()),
      })
      store.put(Subjects, { _id: 'GRN-course-GK', schoolID: 'GRN', code: 'GK' })
    })
    const id = await newClass('Unnamed', { studentList: [{ studentID: 'N7' }], subList: [{ subId: 'GK' }] as never })
    expect(store.need(Classes, id)).toMatchObject({
      studentList: [{ studentName: 'Student N7' }],
      subList: [{ subject: 'GK' }],
    })
  })

  it('keeps a subject that the school no longer lists', async () => {
    const principal = await as('principal')
    const { _id, subList } = named('1')
    await principal.remove('SchoolOther', 'GRN-course-ART')
    // Reversed, so that the list saved differs from the one stored and the check can tell that the
    // save took effect. `toReversed` leaves the original as it was.
    await principal.update('Classyear', _id, { set: { subList: subList!.toReversed() } })
    expect(named('1').subList).toEqual(subList!.toReversed())
  })
})

it('lets teachers keep their own classes, and only those in charge give roles', async () => {
  const [teacher, parent] = [await as('teacher'), await as('parent')]
  // Three degrees of closeness: the teacher leads 5 A, merely teaches in 5 B and has no part in 9.
  // The updates that follow must pass; the attempts after them must not.
  const [led, taught, other] = [named('5', 'A'), named('5', 'B'), named('9')]
  const page = { set: { page: 'News' } }
  const joining = { schoolID: 'GRN', teacherID: 'GRN-E101', role: 'Class-Teacher' }
  await teacher.update('Classyear', taught._id, page)
  await teacher.update('Classyear', led._id, { set: { maxSeats: 31 } })
  await teacher.call('insertTeachersToClass', { ...joining, class: led._id })
  // Kept as functions so that an attempt starts only when its turn comes and its rejection is
  // awaited at once. The last one shows that even leading a class doesn't allow deleting it.
  for (const attempt of [
    () => teacher.update('Classyear', other._id, page),
    () => parent.update('Classyear', led._id, page),
    () => teacher.update('Classyear', led._id, { set: { typeOfClass: 'Other' } }),
    () => teacher.update('Classyear', taught._id, { set: { classTeacher: [] } }),
    () => teacher.update('Classyear', taught._id, { set: { feeTemplate: ['ROBOTICS'] } }),
    () => teacher.update('Classyear', taught._id, { set: { status: false } }),
    () => teacher.update('Classyear', taught._id, { set: { optStdResults: false } }),
    () => teacher.call('insertTeachersToClass', { ...joining, class: taught._id }),
    () => teacher.call('insertStudentToClass', { schoolID: 'GRN', class1: other._id, studentID: ['GRN-S1001'] }),
    () => teacher.remove('Classyear', led._id),
  ])
    await expect(attempt()).rejects.toThrow(refused)
})

it('holds teachers to the same in the sheets of a class', async () => {
  const teacher = await as('teacher')
  const { empId = '' } = listsOf('teacher')
  const load = ({ _id: cls }: Classyear, dtype: string, ...row: string[]) =>
    teacher.call('load', { type: 'inputdata', schl: 'GRN', dtype, cls, data: [['U', ...row]] })
  await load(named('5', 'B'), '24', 'UT1', '', '12')
  // Whether this load is rejected or the row merely passed over doesn't matter here, hence the
  // empty catch. What counts is checked below: the teacher's role in 5 B is still “Teacher”.
  await load(named('5', 'B'), '22', empId, '', '', 'Class-Teacher').catch(() => {})
  expect(named('5', 'B').termList![0]!.contribution).toBe(12)
  expect(named('5', 'B').classTeacher!.find(each => each.teacherID === empId)!.headTeacher).toBe('Teacher')
  await expect(load(named('9'), '24', 'UT1', '', '12')).rejects.toThrow(refused)
})

it('keeps the code of a fee template that a class names', async () => {
  // A class names its template by code, not by id. With another code on the template, 5 A would
  // name one that is no longer found.
  const template = store.first(FeeTemplates, { code: named('5', 'A').feeTemplate![0] })!
  const principal = await as('principal')
  await expect(principal.update('FeeTemplate', template._id, { set: { code: 'NEW' } })).rejects.toThrow(
    "can't be changed",
  )
})

describe('enrolment', () => {
  const open = { enroll: true, enrollAuto: true }
  // The class id goes in twice, and the student is S1001 unless another is named. The same call
  // serves parents, teachers and the office, so tests differ only in who asks and by which method.
  const enrol = async (who: string, method: 'addEnrollAuto' | 'addEnrollManual', id: string, student = 'S1001') =>
    (await as(who)).call(method, 'GRN', id, id, student, '', '', '', new Date())
  const day = (offset: number) => dateOf(addDays(today(), offset))

  it('is immediate for a parent where the class allows it, and once only', async () => {
    // Opening and closing on the same day, today, shows that both days count as open. After the
    // first enrolment the only seat is gone, yet the second attempt must hear “Already enrolled”,
    // not that the seats are taken.
    const id = await newClass('Open', { ...open, enrollStDt: day(0), enrollEnDt: day(0), maxSeats: 1 })
    const leader = { idSelected: listsOf('teacher').empIdf!, groupsName: [id], classTeacher: 'Class-Teacher' }
    // Makes the teacher lead the new class, so that there is somebody on the staff to be told of
    // the enrolment.
    await (await as('principal')).call('empAddGroup', leader)
    await enrol('parent', 'addEnrollAuto', id)
    expect(sentTo('user-teacher')[0]?.body).toBe('Deepa Krishnan has enrolled Ishaan Krishnan in Open.')
    expect(store.need(Classes, id).studentList).toMatchObject([{ studentID: 'S1001' }])
    expect(store.need(Classes, id).studentList![0]!.feeId).toBeUndefined()
    await expect(enrol('parent', 'addEnrollAuto', id)).rejects.toThrow('Already enrolled')
  })

  it('brings the fees of the group to pay', async () => {
    const { _id, year } = named('Robotics')
    // Reads what is to pay for the year of the group. Only the difference is checked, so other
    // fees of the child don't matter: 4200 must be added to whatever was owed before.
    const owed = () => store.first(StudentFees, { studentKey: 'GRN-S1001', year })!.payNet!
    const before = owed()
    await enrol('parent', 'addEnrollAuto', _id)
    expect(owed() - before).toBe(4200)
  })

  // Each row takes a class open for enrolment and closes it in its own way. In “Full”, S1100 holds
  // the only seat; “Early” opens tomorrow and “Late” closed yesterday, the nearest days that must
  // be refused.
  it.each<[string, Partial<Classyear>, string]>([
    ['Closed', { enroll: false }, 'not open'],
    ['Hidden', { hideClass: true }, 'not open'],
    ['Early', { enrollStDt: day(1) }, 'opens on'],
    ['Late', { enrollEnDt: day(-1) }, 'closed on'],
    ['Over', { validEnDt: day(-1) }, 'is over'],
    ['Past', { year: '2020' }, 'is over'],
    ['Full', { maxSeats: 1, studentList: [{ studentID: 'S1100' }] }, 'seats are taken'],
  ])('is refused either way: %s', async (name, details, said) => {
    const id = await newClass(name, { ...open, ...details })
    await expect(enrol('parent', 'addEnrollAuto', id)).rejects.toThrow(said)
    await expect(enrol('parent', 'addEnrollManual', id)).rejects.toThrow(said)
  })

  it('is otherwise one request, for the own child, which the office completes', async () => {
    const id = await newClass('Asked', { enroll: true })
    await expect(enrol('parent', 'addEnrollAuto', id)).rejects.toThrow('Automatic enrollment not allowed')
    await expect(enrol('parent', 'addEnrollManual', id, 'S1100')).rejects.toThrow(refused)
    await enrol('parent', 'addEnrollManual', id)
    // The request is counted by child and class, not by who asks: a teacher asking for the same
    // child meets the parent's request.
    await expect(enrol('teacher', 'addEnrollManual', id)).rejects.toThrow('with the school already')
    // Asking alone must not put the child on the roll; that happens only when the office enrols it
    // below.
    expect(isMember(store.need(Classes, id), 'S1001')).toBe(false)
    // The class allows no automatic enrolment, but that binds the parent, not the principal. The
    // call also has to complete the waiting request, which is looked up by its class afterwards.
    await enrol('principal', 'addEnrollAuto', id)
    expect(classesOf('GRN-S1001')).toContain(id)
    const request = store.first(OfficeRequests, { 'wrkOj.classId': id })!
    expect(request).toMatchObject({ rst: 'Completed', rcom: expect.stringContaining('is enrolled in Asked') })
    const told = store.find(Notices, { userId: 'user-parent' }).map(each => each.data.post!)
    expect(told.map(each => each.opens?.record)).toContain(request._id)
    // A child may have asked for what its parents pay.
    expect(told.map(each => each.msg)).toContainEqual(expect.stringMatching(/has enrolled Ishaan Krishnan in Asked/))
  })

  it('shows nobody who else is in a group that is on offer', async () => {
    const id = await newClass('Offered', { ...open, studentList: [{ studentID: 'S1100' }] })
    const parent = await as('parent')
    parent.subscribe('enrolloptOne', id)
    // The number of seats taken may be seen, since a parent needs it to choose; the roll behind
    // it, here S1100, must not be sent at all.
    expect(parent.holds('Classyear')).toMatchObject([{ _id: id, currFilledSeat: 1 }])
    expect(parent.holds('Classyear')[0]!.studentList).toBeUndefined()
  })
})

it('puts a rider whom the form adds on the map of the route', async () => {
  const { _id, studentList = [] } = store.first(Classes, {
    schoolID: 'GRN',
    typeOfClass: 'BusRoute',
    status: true,
  })!
  // Somebody with a known home who is nowhere on the roll, not even on a line that has ended, as
  // the whole list is excluded.
  const rider = store.first(Students, {
    schoolID: 'GRN',
    status: true,
    loc: { $exists: true },
    _id: { $nin: studentList.map(each => each._id!) },
  })!
  // The new line has nothing but the student's number, so the two coordinates checked below can
  // only come from the student's record.
  const set = { studentList: [...studentList, { studentID: rider.studentID }] }
  await (await as('principal')).update('Classyear', _id, { set })
  expect(store.need(Classes, _id).studentList!.at(-1)!.loc).toHaveLength(2)
})
