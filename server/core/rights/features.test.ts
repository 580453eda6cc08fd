/*
 * Turns the switches of a sample school off and on in the store and asks, as different people, for
 * what they govern. The table of the first test pairs each switch with a request: it must be
 * served while the switch is on and refused while it is off, though often not to staff. The tests
 * after it cover what a switch must leave alone: operators, notices to parents and requests that
 * the server files itself. All share one store, so a switch that was turned off is turned on again
 * at the end; an expectation that fails before then leaves it off for the tests below.
 */
import { expect, test } from 'vitest'
import { OfficeRequests, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { AbsenceNotes, AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../../contract/days.ts'
import { ReviewYears } from '../../../contract/diary/kinds.ts'
import { isOpen } from '../../../contract/fees/account.ts'
import { StudentFees } from '../../../contract/fees/kinds.ts'
import { CheckUps } from '../../../contract/health/kinds.ts'
import { ClassworkItems, HomeWorks } from '../../../contract/homework/kinds.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Galleries } from '../../../contract/people/kinds.ts'
import { ResultSheets } from '../../../contract/results/kinds.ts'
import { SchoolOptions, Schools } from '../../../contract/setup/kinds.ts'
import { PickUpPersons } from '../../../contract/transport/kinds.ts'
import { sampleSchool } from '../../testing.ts'

const { store, as, sentTo, classNamed, student } = sampleSchool()

type Person = Awaited<ReturnType<typeof as>>

const ishaan = 'GRN-S1001'
/**
 * A function, so that the record is looked up when a request is made and not while the file loads.
 * Rows can pass it on uncalled, as in `notes(ResultSheets, kabir)`.
 */
const kabir = () => student('Kabir Anand')._id
const fiveA = () => classNamed('5')._id

/** What the person holds of a kind once this subscription has come. */
const notes = (kind: typeof ResultSheets | typeof AbsenceNotes, id: () => string) => (person: Person) => {
  // What `subscribe` answers is passed over here: only records of the kind that the person then
  // holds count as being served.
  person.subscribe('studentother', id(), kind === ResultSheets ? 'Results' : 'Absent', 'GRN')
  return person.holds(kind).length > 0
}

const summaries = (person: Person) => {
  person.subscribe('studentother', ishaan, 'InternalDiary', 'GRN')
  return person.holds(ReviewYears).length > 0
}
/**
 * Answers whatever the call does, so a refusal shows as a rejected promise, which `gets` turns
 * into false.
 */
const checkUp = (person: Person) => {
  const { _id } = store.first(CheckUps, { classId: fiveA() })!
  return person.call('showMedicalRec', _id, '', '', '', new Date(), true)
}

/**
 * A refused subscription answers false and ends it there; one that is accepted but brings no books
 * is false as well.
 */
const books = (person: Person) => person.subscribe('libBookListAll', 'GRN') && person.holds('LibBooks').length > 0
const pictures = (person: Person) =>
  person.subscribe('imagesgallery', fiveA()) && person.holds(Galleries).some(each => each.imgid.includes(fiveA()))

/**
 * Hands on the answer of `subscribe` itself, so this asks only whether the subscription is
 * accepted, not whether any notes come.
 */
const classNotes = (type: 'HomeWork' | 'TodayInClass') => (person: Person) =>
  person.subscribe('msgscls', { cls: fiveA(), type, limit: 5 })

/** Of the list by which children are handed over. */
const strikeOff = (person: Person) => {
  // The entry is looked up at each request, so the parent and the principal both name one that
  // exists at that moment.
  const { _id, studentID } = store.first(PickUpPersons, { studentID: student('Diya Krishnan')._id })!
  return person.call('pickChg', _id, 'GRN', studentID, 'change', new Date(), {})
}

const asked = { creationId: '-', creationBy: '-', creationDate: new Date(), oreq: 'A certificate' }
const request = { schoolID: 'GRN', wrkType: 'Others', ref: '1', rst: 'in Progress', ...asked } as const

/**
 * The three places where a switch can stand: the record of the school, its record of options,
 * which has the same id, and the record of a class. Each pairs the kind with a function for the
 * id, and `as const` keeps it a pair for the test to take apart.
 */
const school = [Schools, () => 'GRN'] as const
const operator = [SchoolOptions, () => 'GRN'] as const
const ownClass = [Classes, fiveA] as const

// `who` loses the answer when the switch goes off. `keeps`, where given, is somebody who must
// still get it then, which shows that the switch hides the thing from some and doesn't break it
// for everybody.
test.each<
  [
    field: string,
    at: typeof school | typeof operator | typeof ownClass,
    who: string,
    ask: (by: Person) => unknown,
    keeps?: string,
  ]
>([
  ['optSklStudentAttendence', school, 'student', ({ call }) => call('stdAbs', kabir()), 'principal'],
  ['optStdAttend', operator, 'parent', ({ call }) => call('stdAbs', ishaan), 'principal'],
  ['optStdAttendence', ownClass, 'parent', ({ call }) => call('stdAbs', ishaan), 'teacher'],
  ['optSchoolManageBus', operator, 'parent', strikeOff, 'principal'],
  ['optSklPStudentPickInfo', school, 'parent', strikeOff, 'principal'],
  ['optStdAttend', operator, 'parent', notes(AbsenceNotes, () => ishaan), 'teacher'],
  ['optStdResults', ownClass, 'parent', notes(ResultSheets, () => ishaan), 'teacher'],
  ['optSklStudentResults', school, 'student', notes(ResultSheets, kabir), 'principal'],
  ['optSklFee', school, 'parent', ({ subscribe }) => subscribe('feedetails', ishaan), 'finance'],
  ['optSchoolFee', operator, 'parent', ({ subscribe }) => subscribe('feedetails', ishaan), 'finance'],
  ['optSklPStudentPickInfo', school, 'parent', ({ subscribe }) => subscribe('pickcsr', ishaan), 'teacher'],
  ['optStdDiary', operator, 'parent', ({ subscribe }) => subscribe('stddiary', today(), ishaan, 'GRN', ''), 'teacher'],
  ['optSclAnnoun', operator, 'parent', ({ subscribe }) => subscribe('messagesAnnounce', { limit: 30 })],
  ['optSklDemography', school, 'parent', ({ call }) => call('mapcoordB', 'GRN')],
  ['optClsDemography', ownClass, 'parent', ({ call }) => call('mapcoordB', fiveA())],
  ['optSklLib', school, 'parent', books, 'librarian'],
  ['optClsTitbits', ownClass, 'parent', pictures, 'teacher'],
  ['optClsGallery', ownClass, 'parent', pictures, 'teacher'],
  ['optClsTodayinclass', ownClass, 'parent', classNotes('TodayInClass')],
  ['optClsHomework', ownClass, 'parent', classNotes('HomeWork')],
  ['optSchoolBadgeStd', operator, 'parent', async by => (await by.call('stdBadge', 'GRN', fiveA(), null)).length > 0],
  ['optSchoolBadgeEmp', operator, 'teacher', async by => (await by.call('empBadge', 'GRN', null)).length > 0],
  [
    'optClsAbs',
    operator,
    'teacher',
    ({ call }) => call('absCheck', 'GRN', fiveA(), today(), 'None', 'None'),
    'attendance',
  ],
  [
    'optClassMarksAnalytics',
    operator,
    'teacher',
    ({ call }) => call('getRepAParm', 'GRN', 'classanalyticssingle', fiveA()),
    'principal',
  ],
  [
    'optClsTimetable',
    ownClass,
    'parent',
    by => by.subscribe('classes1') && !!by.holds(Classes).find(each => each._id === fiveA())!.Timetable,
    'teacher',
  ],
  ['optStdIr', operator, 'teacher', summaries],
  ['optClsMed', operator, 'teacher', checkUp, 'nurse'],
  ['optSclRaiseReq', operator, 'parent', by => by.insert(OfficeRequests, request), 'principal'],
])('what %s hides is closed on the server too', async (field, [kind, id], who, ask, keeps) => {
  // Only a plain false or an error counts as refused; undefined and an empty list count as served.
  // That is why the rows for badges compare the length with 0 themselves: an empty list from
  // `stdBadge` would otherwise pass for an answer.
  const gets = async (username: string) => {
    try {
      return (await ask(await as(username))) !== false
    } catch {
      // A mistake in the request, or a sample record that isn't found, ends here too and looks
      // like a refusal. The expectation with the switch on guards against that, since such a
      // request would fail there already.
      return false
    }
  }
  // The kinds have different types, and the field is known only by its name, so the update is
  // typed as if it were always for a school.
  const turn = (on: boolean) => store.change(() => store.update(kind as typeof Schools, id(), { set: { [field]: on } }))
  // Switched on explicitly, so that the row doesn't depend on how the sample has it.
  await turn(true)
  expect(await gets(who)).toBe(true)
  await turn(false)
  expect(await gets(who)).toBe(false)
  if (keeps) expect(await gets(keeps)).toBe(true)
  await turn(true)
})

test('switches of a school don’t keep an operator who belongs to none from its records', async () => {
  // Without this record the operator has no role and so no school, but is still a super-admin.
  // `reaches` then lets every record through, as there is no code to compare with. The record
  // stays removed; the tests below ask as others.
  await store.change(() => store.remove(RoleRecords, store.first(RoleRecords, { userId: 'user-operator' })!._id))
  const operator = await as('operator')
  expect(operator.subscribe('student1', ishaan)).toBe(true)
  expect(operator.holds('Student')).toHaveLength(1)
})

test('without a record of switches all shows but the leaderboards, which a school switches on for itself', async () => {
  // The options are kept before they are removed, to be put back whole: the tests below update
  // that record.
  const [parent, options] = [await as('parent'), store.need(SchoolOptions, 'GRN')]
  const shown = async () => (await parent.call('stdBadge', 'GRN', fiveA(), null)).length > 0
  expect(await shown()).toBe(true)
  await store.change(() => store.remove(SchoolOptions, 'GRN'))
  // With the record gone the badges close and the library stays open.
  expect([await shown(), books(parent)]).toEqual([false, true])
  await store.change(() => store.put(SchoolOptions, options))
})

test('parents hear what happens to their child also where the page of it is hidden, which the notice doesn’t open then', async () => {
  const [teacher, principal] = [await as('teacher'), await as('principal')]
  const { _id: classId } = classNamed('5')
  // The newest notice comes first, each as its text and the page it opens, so `told()[0]` is about
  // the step just taken.
  const told = () =>
    store
      .find(Notices, { userId: 'user-parent' }, { sort: { timestamp: -1 } })
      .map(({ data: { post } }) => [post!.msg, post!.opens?.page])
  // It starts 200 days from now and so doesn't cover today, for which the child is reported
  // missing below.
  const leave = {
    studentID: ishaan,
    selectClass: [classId],
    leaveStartDate: dateOf(addDays(today(), 200)),
    leaveNote: 'Wedding',
  }
  // The parent applies while the switches are still on; they go off only afterwards, before the
  // teacher answers.
  await (await as('parent')).call('leaveStudentApply', leave)
  const { _id: asked } = store.first(StudentLeaves, { studentID: ishaan, leaveNote: 'Wedding' })!
  const switches = { optStdAttend: false, optSchoolManageBus: false }
  // Today's attendance is cleared in the same change, so that what the teacher records below is
  // the first for the day.
  await store.change(() => {
    for (const { _id } of store.find(AttendanceDays, { createdDt: dateOf(today()) })) store.remove(AttendanceDays, _id)
    store.update(SchoolOptions, 'GRN', { set: switches })
  })

  const missing = { _id: ishaan, checked: false, checkedN: false, checkedN1: '98.2', checkedN2: true }
  await teacher.call('absRecord', 'GRN', classId, today(), [missing], 'None', 'None')
  // Undefined is the point here: the text arrives, but with `optStdAttend` off it names no page to
  // open.
  expect(told()[0]).toEqual([expect.stringContaining('is not at school today'), undefined])
  expect(sentTo('user-parent')[0]!.body).toContain('is not at school today')
  await teacher.call('approveStudLeave', asked, 'Fine', '')
  expect(told()[0]).toEqual([expect.stringContaining('has been approved: Fine'), undefined])
  // Any entry serves as a pattern for the new person; only the name, the school and the child are
  // set.
  const { pickup } = store.first(PickUpPersons, {})!
  await principal.call('pickR1', { ...pickup, pickPersonName: 'Mr New', schoolId: 'GRN', studentId: ishaan } as never)
  expect(told()[0]).toEqual([expect.stringContaining('Mr New may collect Ishaan'), undefined])
  await store.change(() =>
    store.update(SchoolOptions, 'GRN', { set: { optStdAttend: true, optSchoolManageBus: true } }),
  )
})

test('nobody is told of work in a class where families can’t see it, and who tells them learns why', async () => {
  const teacher = await as('teacher')
  const { _id: classId } = classNamed('5')
  // Both pieces of work belong to the class that is switched below, and the homework is one that
  // is shown, so the class alone can be the reason for silence.
  const homework = store.first(HomeWorks, { classId, show: true })!
  const work = store.first(ClassworkItems, { classID: classId, parentId: null, status: '2' })!
  const before = sentTo('user-parent').length
  const turn = (set: object) => store.change(() => store.update(Classes, classId, { set }))

  await turn({ hideClass: true })
  // The homework call is rejected with the reason, whereas the one for classwork below succeeds
  // and says it in its answer.
  await expect(teacher.call('notifyclshomeworkid', { ...homework, type: '1' } as never)).rejects.toThrow(
    'while the class is hidden from them',
  )
  // The class is shown again in the same change, so only the switch for classwork can hold this
  // notice back.
  await turn({ hideClass: false, optClsClasswork: false })
  expect(await teacher.call('clsWorkNotify', '3', work._id)).toContain('while it is switched off for them')
  // Covers both attempts at once: neither the homework nor the classwork has reached the parent.
  expect(sentTo('user-parent')).toHaveLength(before)
  await turn({ optClsClasswork: true })
  expect(await teacher.call('clsWorkNotify', '3', work._id)).toContain('notified')
  // Exactly one more: the two that were held back aren't sent later.
  expect(sentTo('user-parent')).toHaveLength(before + 1)
})

test('a school without the tile for requests still hears of a fee that was paid elsewhere', async () => {
  const parent = await as('parent')
  // Looks for an account with an open item, so that the `find` on the next line has one to answer.
  const account = store.find(StudentFees, { studentKey: ishaan }).find(each => each.feePay?.some(isOpen))!
  const item = account.feePay!.find(isOpen)!
  await store.change(() => store.update(SchoolOptions, 'GRN', { set: { optSclRaiseReq: false } }))
  // Pays the item in full, as the amount is all that is outstanding. The description marks the
  // request that this should leave behind, for the count below.
  await parent.call(
    'addPayManual',
    'By cheque',
    [{ ...item, amtToPay: item.outstandingToPay }],
    account._id,
    ishaan,
    '',
  )
  expect(store.count(OfficeRequests, { rdesc: 'By cheque' })).toBe(1)
  // The same parent can't file a request directly, which proves that the switch was off while the
  // payment got through.
  await expect(parent.insert(OfficeRequests, request)).rejects.toThrow('not authorised')
  await store.change(() => store.update(SchoolOptions, 'GRN', { set: { optSclRaiseReq: true } }))
})
