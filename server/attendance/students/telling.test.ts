/*
 * Checks what a family reads and is texted about one child while rolls, leave, passages, gate
 * entries and moves come in changing order. The tests share one sample school and a faked clock;
 * each begins on the next morning, so that what earlier days left behind doesn't count for today.
 * Fixed stories come first, each a list of deeds and the notice that must stand after them, then
 * the counts of rolls and the text messages. Last, random deeds are played on a hundred days and
 * compared with a small model of what is true.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { marked } from '../../../contract/attendance/records.ts'
import { addDays, type Day, dateOf, momentOn, today } from '../../../contract/days.ts'
import { GateEntries } from '../../../contract/library/kinds.ts'
import { LastTold, Notices } from '../../../contract/messages/kinds.ts'
import type { Told } from '../../../contract/messages/told.ts'
import { Students } from '../../../contract/people/kinds.ts'
import type { Student } from '../../../contract/people/student.ts'
import { TimetablePeriods } from '../../../contract/planning/kinds.ts'
import { periodDays } from '../../../contract/planning/timetable.ts'
import { Passages } from '../../../contract/transport/kinds.ts'
import { newId } from '../../core/records/records.ts'
import { forgetNotices } from '../../messages/forgetting.ts'
import { chances } from '../../sample/sample.ts'
import { sampleSchool } from '../../testing.ts'
import { counting } from './absence.ts'
import { daily } from './telling.ts'

const monday = '2026-10-05'
// Only Date is faked, so timers and promises run as usual. The clock is set before sampleSchool()
// is called, so the school is built on this day.
vi.useFakeTimers({ toFake: ['Date'], now: momentOn(monday, '08:00') })
afterAll(() => void vi.useRealTimers())

const { store, as, classNamed, student, sentTo } = sampleSchool()

/**
 * Their order counts: the random test takes the first as place 1 and the last as place 4. Each
 * start gives its end too, as 09:00 becomes 09:50.
 */
const lessons = { English: '09:00', Hindi: '10:00', Science: '11:00', Mathematics: '12:00' }
const at = (clock: string) => vi.setSystemTime(momentOn(today(), clock))
const child = () => student('Ishaan Krishnan')
/**
 * Looked up at each call, because move() changes the class in the middle of a test.
 */
const classId = () => child().currClasses![0]!.classId!

let contacts: NonNullable<Student['contact']>
// The sample's own timetable and leave would mix with the stories, so they are cleared. Both
// classes get the same lessons at the same times, so a move changes the class but not the
// timetable. The contacts are kept as they were, since later tests overwrite them.
beforeAll(() =>
  store.change(() => {
    contacts = child().contact!
    for (const kind of [TimetablePeriods, StudentLeaves])
      for (const { _id } of store.find(kind)) store.remove(kind, _id)
    for (const { _id } of [classNamed('4'), classNamed('5')])
      for (const [lesson, start] of Object.entries(lessons))
        store.put(TimetablePeriods, {
          ...Object.fromEntries(periodDays.map(({ subject }) => [subject, lesson])),
          ...{ eventSchool: 'GRN', eventFor: _id, eventStart: dateOf(monday), eventEnd: dateOf('2027-09-30') },
          ...{ eventStartTime: start, eventEndTime: start.replace(':00', ':50') },
        })
  }),
)

let office: Awaited<ReturnType<typeof as>>
let parent: typeof office
let gate: typeof office
/**
 * Moves on from whatever day the clock shows, so the first test runs on the Tuesday. Signing in
 * again matters because a test before may have signed the mother out.
 */
async function wakeUp() {
  vi.setSystemTime(momentOn(addDays(today(), 1), '08:00'))
  ;[office, parent, gate] = [await as('principal'), await as('parent'), await as('receptionist')]
}
beforeEach(wakeUp)

/**
 * Sends this one child alone. A first roll therefore holds a single mark, which is why the counts
 * below are out of 1, and a correction keeps the marks of others. No version is passed.
 */
const roll = (lesson: string, checked: boolean, checkedN = false) =>
  office.call('absRecord', 'GRN', classId(), today(), [marked(child()._id, checked, checkedN)], lesson, 'None')

/**
 * What a teacher would find ticked on opening the roll; nothing is stored by asking.
 */
const proposed = async (lesson: string) => {
  const { aList } = await office.call('absCheck', 'GRN', classId(), today(), lesson, 'None')
  const { checked, checkedN } = aList.find(each => each._id === child()._id)!
  return { checked, checkedN }
}

/**
 * Goes straight to the store and finds the roll by the exact subject it was recorded with, in the
 * child's present class. Without such a roll it throws.
 */
const remove = (lesson: string) =>
  store.change(() => {
    const rollCall = store.first(AttendanceDays, { createdDt: dateOf(today()), classId: classId(), subject: lesson })
    store.remove(AttendanceDays, rollCall!._id)
  })

/**
 * 'pick1' notes that the child came to class, 'drop1' that it went home.
 */
const pass = async (action: 'pick1' | 'drop1') =>
  office.call('pickChg', 'Mother', 'GRN', child()._id, action, new Date(), classId(), {})

/** Who comes late is let in at the gate, and signed out there. */
async function atGate(leftAt?: Date) {
  const of = { schoolID: 'GRN', regDate: today(), person: 'Student', studentID: child().studentID } as const
  // The first call of a day lets the child in; a second one finds that entry and sets when it
  // left.
  const entry = store.first(GateEntries, of)
  if (!entry) await gate.insert(GateEntries, { _id: newId(), ...of, gateNo: '1', allowedInside: 'Yes' })
  else await gate.update(GateEntries, entry._id, { set: { leftAt } })
}

const passages = () => store.find(Passages, { studentId: child()._id, recordDt: today() })
/**
 * Takes back the last passage of today, so there has to be one.
 */
const takeBackWay = () => store.change(() => store.remove(Passages, passages().at(-1)!._id))

const askForLeave = async () =>
  parent.call('leaveStudentApply', {
    studentID: child()._id,
    selectClass: [classId()],
    leaveStartDate: dateOf(today()),
    leaveNote: 'Fever',
  })
const leave = () => store.first(StudentLeaves, { studentID: child()._id, leaveStartDate: dateOf(today()) })
const takeBackLeave = async () => parent.call('stdLeaveDel', leave()!._id, true, '')

/**
 * Goes back and forth between classes 4 and 5. The old class is read before the call, as classId()
 * gives the new one afterwards. A 'slip' says that the child was never in the old class, a
 * 'change' that it was there until now.
 */
async function move(meant: 'change' | 'slip' = 'change') {
  const [idSelected, other] = [classId(), ['4', '5'].map(name => classNamed(name)._id)]
  const toClass = other.find(id => id !== idSelected)!
  const moved = { schoolID: 'GRN', idSelected, toClass, joinDate: dateOf(today()) }
  await office.call('stdMoveGroup', { ...moved, studentName: [child().studentID] }, meant)
}

/** What a mother finds on her page of where her child is today. */
const standing = () =>
  store
    .find(Notices, { userId: 'user-parent', 'about.cache': LastTold.cache, 'about.id': { $exists: true } })
    .filter(({ about }) => about!.id.endsWith(today()))
/**
 * Takes off the child's name and whatever runs from "today," to the next full stop, so that the
 * expected words hold on any date. What follows, such as how the child came, is left to compare.
 */
const reads = () => standing().map(({ data }) => data.post!.msg.replace(/^Ishaan Krishnan | today,.*?(\.|$)/g, ''))

// Each story gives its deeds in order and the notices that stand at the end; an empty list means
// that none does. Several turn on what time a mark is about, not when it was entered: by
// lessonTimes, English marked at 11:20 is about 09:50, the end of that lesson, and so doesn't undo
// an absence from Science noted at 11:10.
test.each<[string, (() => unknown)[], news: string[]]>([
  [
    '“Notified Earlier” was ticked in the wrong row',
    [() => roll('All Day', false, true), () => roll('English', false, true), () => roll('All Day', false)],
    ['is not at school'],
  ],
  [
    'all day was taken for a lesson, and is deleted',
    [() => roll('All Day', false), () => roll('English', false), () => remove('All Day')],
    ['is not at school'],
  ],
  [
    'an earlier lesson is entered after the one from which the child is missing',
    [
      () => roll('All Day', true),
      () => at('11:10'),
      () => roll('Science', false),
      () => at('11:20'),
      () => roll('English', true),
    ],
    ['was missing from Science'],
  ],
  [
    'an earlier lesson is put right then',
    [
      () => at('09:10'),
      () => roll('English', false),
      () => at('10:10'),
      () => roll('Hindi', true),
      () => at('11:10'),
      () => roll('Science', false),
      () => at('14:00'),
      () => roll('English', true),
    ],
    ['was missing from Science'],
  ],
  [
    'leave is taken back after the roll was called',
    [askForLeave, () => roll('All Day', false, true), takeBackLeave],
    ['is not at school'],
  ],
  [
    'leave is taken back, and others had been told of it by phone',
    [() => roll('All Day', false, true), askForLeave, takeBackLeave],
    [],
  ],
  [
    '“Came to class” was a slip',
    [() => roll('All Day', false), () => pass('pick1'), takeBackWay],
    ['is not at school'],
  ],
  [
    'a child was there in the morning, and is missing from its new class at noon',
    [() => roll('All Day', true), () => at('12:30'), () => move(), () => roll('Second Half', false)],
    ['was missing from the second half of school'],
  ],
  [
    'a missing child has come, and goes home with its mother',
    [() => roll('All Day', false), () => pass('pick1'), () => at('12:00'), () => pass('drop1')],
    ['has come to school Came to class: Mother (8:00 am).'],
  ],
  [
    'a late child was let in at the gate',
    [() => roll('All Day', false), () => at('09:40'), () => atGate()],
    ['has come to school Came in at the gate (9:40 am).'],
  ],
  [
    'a child that was signed out at the gate is not there in the second half',
    [
      () => roll('All Day', true),
      () => at('11:00'),
      () => atGate(),
      () => atGate(new Date()),
      () => at('12:30'),
      async () => expect(await proposed('Second Half')).toEqual({ checked: false, checkedN: true }),
      () => roll('Second Half', false, true),
    ],
    [],
  ],
  [
    '“Went home” was noted for the wrong child, and a roll was sent before that was taken back',
    [
      () => roll('All Day', true),
      () => at('09:55'),
      () => pass('drop1'),
      () => at('10:05'),
      async () => expect(await proposed('Hindi')).toEqual({ checked: false, checkedN: true }),
      () => roll('Hindi', false, true),
      () => takeBackWay(),
      () => at('11:05'),
      async () => expect(await proposed('Science')).toEqual({ checked: true, checkedN: false }),
      () => roll('Science', false),
    ],
    ['was missing from Science'],
  ],
  [
    '“Came to class” was noted for the wrong child, and two rolls were sent before that was taken back',
    [
      () => roll('All Day', false),
      () => at('09:55'),
      () => pass('pick1'),
      () => at('10:05'),
      async () => expect(await proposed('Hindi')).toEqual({ checked: true, checkedN: false }),
      () => roll('Hindi', true),
      () => at('11:05'),
      () => roll('Science', true),
      () => takeBackWay(),
      async () => expect(await proposed('Mathematics')).toEqual({ checked: false, checkedN: false }),
    ],
    ['is not at school'],
  ],
  [
    'a missing child was never in the class that has called it: the next one looks for it',
    [
      () => roll('All Day', false),
      () => move('slip'),
      async () => expect(await proposed('English')).toEqual({ checked: false, checkedN: false }),
    ],
    ['is not at school'],
  ],
  [
    'a late child has moved since, and isn’t in the same lesson of its new class',
    [
      () => at('08:15'),
      () => roll('All Day', false),
      () => at('09:10'),
      () => roll('English', true),
      () => move(),
      () => at('12:10'),
      () => roll('English', false),
    ],
    ['was missing from English'],
  ],
  [
    'a late child was let in, and isn’t in the next lesson',
    [() => roll('All Day', false), () => atGate(), () => at('10:10'), () => roll('Hindi', false)],
    ['was missing from Hindi Came in at the gate (8:00 am).'],
  ],
])('a family reads what holds, where %s', async (_, deeds, news) => {
  // One after the other, since each deed builds on what the one before has stored. The whole list
  // is compared, so a second notice fails as much as a wrong one.
  for (const deed of deeds) await deed()
  expect(reads()).toEqual(news)
})

/** How many each roll of the day counts, and how many of them as absent. */
async function counted() {
  // Keyed by subject, so the rolls can come in any order.
  const { alist } = await office.call('absCheckToday', 'GRN', classId(), dateOf(today()))
  return Object.fromEntries(alist.map(({ subject, total, absence }) => [subject, `${absence} of ${total}`]))
}

// In each case the last passage is taken back at the end. With “Came to class” Hindi was marked
// there, yet it has to count '1 of 1' absent: the tick rested on the passage, and without it the
// absence of All Day goes on. In the third case only “Went home” goes, and the earlier arrival
// still holds.
test.each<[string, (() => unknown)[], counts: Record<string, string>]>([
  [
    '“Went home”',
    [() => roll('All Day', true), () => pass('drop1'), () => roll('Hindi', false, true)],
    { 'All Day': '0 of 1', Hindi: '0 of 1' },
  ],
  [
    '“Went home”, of a child that never came,',
    [() => roll('All Day', false), () => pass('drop1'), () => roll('Hindi', false, true)],
    { 'All Day': '1 of 1', Hindi: '1 of 1' },
  ],
  [
    '“Went home”, of a child that had come late,',
    [() => roll('All Day', false), () => pass('pick1'), () => pass('drop1'), () => roll('Hindi', false, true)],
    { 'All Day': '0 of 1', Hindi: '0 of 1' },
  ],
  [
    '“Came to class”',
    [() => roll('All Day', false), () => pass('pick1'), () => roll('Hindi', true)],
    { 'All Day': '1 of 1', Hindi: '1 of 1' },
  ],
  [
    '“Came to class”, before the second half was called,',
    [
      () => roll('All Day', false),
      () => pass('pick1'),
      () => roll('Second Half', true),
      () => roll('Mathematics', true),
    ],
    { 'All Day': '1 of 1', 'Second Half': '1 of 1', Mathematics: '1 of 1' },
  ],
  [
    '“Came to class”, of a child that was there,',
    [() => roll('All Day', true), () => pass('pick1'), () => roll('Hindi', true)],
    { 'All Day': '0 of 1', Hindi: '0 of 1' },
  ],
])('%s was a slip: a roll that rested on it counts the child as it would have without', async (_, deeds, counts) => {
  for (const [index, deed] of deeds.entries()) {
    // Gives each deed a minute of its own, 08:20, 08:21 and so on, so that their order can be told
    // from the times.
    at(`08:${index + 20}`)
    await deed()
  }
  await takeBackWay()
  expect(await counted()).toEqual(counts)
  // Reports count days of absence by what was counted before.
  const once = counting(store, store.find(AttendanceDays, { classId: classId(), createdDt: dateOf(today()) }))
  // Counting what has been counted already must change nothing.
  expect(counting(store, once)).toEqual(once)
})

/**
 * Without sign-ins the mother can't be reached on her page, which is what makes a text message
 * necessary.
 */
const signOut = () =>
  store.change(() => void store.update(Accounts, 'user-parent', { set: { 'services.signIns': [] } }))

/** Ishaan's mother comes first among his contacts, and isn't signed in: she gets a text message. */
async function byText() {
  const [father, mother] = contacts
  await store.change(() => store.withoutRules.update(Students, child()._id, { set: { contact: [mother!, father!] } }))
  await signOut()
  // Messages pile up over the tests, so the numbers sent so far are noted and taken off later. The
  // result is in the order mother, father: [1, 0] means that she alone got one.
  const before = [mother, father].map(each => sentTo(each!.mobileNo!).length)
  return () => [mother, father].map((each, index) => sentTo(each!.mobileNo!).length - before[index]!)
}

/** Corrects yesterday's roll for another child. */
async function correctForAnother(day: Day) {
  const { aList } = await office.call('absCheck', 'GRN', classId(), day, 'All Day', 'None')
  // The child keeps the tick it has and all others are set to away. Its own mark is then the same
  // before and after, so followRollCall has no reason to look at it again.
  const marks = aList.map(({ _id, checked, checkedN }) => marked(_id, _id === child()._id && checked, checkedN))
  await office.call('absRecord', 'GRN', classId(), day, marks, 'All Day', 'None')
}

test('nobody gets an old text message because somebody else has read hers', async () => {
  const [texts, day] = [await byText(), today()]
  await roll('All Day', false)
  expect(texts()).toEqual([1, 0])
  // From here on she can read on her page. That mustn't turn the news into a message for the
  // father.
  parent = await as('parent')
  await askForLeave()
  await roll('English', false)
  expect(texts()).toEqual([1, 0])
  // Makes the day noted above yesterday, so what follows corrects a past roll.
  await wakeUp()
  await correctForAnother(day)
  expect(texts()).toEqual([1, 0])
})

test('a wrong number is put right: only that one gets the message of today too, whoever has read it since', async () => {
  const texts = await byText()
  // Goes through the office's update and not withoutRules, because what follows from a changed
  // contact is what is tested.
  const put = async (mobileNos: string[], mailIDs: string[] = []) => {
    const contact = child().contact!.map((each, index) => ({
      ...each,
      mobileNo: mobileNos[index]!,
      mailID: mailIDs[index],
    }))
    await office.update(Students, child()._id, { set: { contact } })
  }
  const [mothers, fathers] = child().contact!.map(each => each.mobileNo!)
  await roll('All Day', false)
  parent = await as('parent')
  // Step by step: a mail address changes no number; a new number for the father, who hadn't been
  // texted, brings nothing; a new one for the mother gets the message; and her old one, put back,
  // has had it already. That makes 1, 0, 0 and 1.
  await put([mothers!, fathers!], ['deepa@home.example'])
  await put([mothers!, '9811100001'])
  await put(['9811100002', '9811100001'])
  await put([mothers!, fathers!])
  expect([...texts(), ...['9811100001', '9811100002'].map(to => sentTo(to).length)]).toEqual([1, 0, 0, 1])
})

test('the other parent’s number was wrong, so that nobody was texted: put right, it gets the message of today', async () => {
  const [father, mother] = contacts
  // Only the father's number differs between the two writes, so the message that follows can be
  // due to nothing else.
  const withNumber = (mobileNo: string) => ({ set: { contact: [mother!, { ...father!, mobileNo }] } })
  await store.change(() => store.withoutRules.update(Students, child()._id, withNumber('2345678')))
  await roll('All Day', false)
  await office.update(Students, child()._id, withNumber('9811100003'))
  expect(sentTo('9811100003')).toHaveLength(1)
})

test.each<[string, first: boolean, later: () => unknown]>([
  ['signs out', true, () => signOut()],
  ['signs in', false, () => as('parent')],
])('who couldn’t be told is decided then, where a mother without a number %s later', async (_, isHere, later) => {
  await store.change(() => store.withoutRules.update(Students, child()._id, { set: { contact: [] } }))
  if (!isHere) await signOut()
  // Compares the ids of the notices, so one that is replaced by another shows up even where their
  // number stays the same.
  const news = () => store.find(Notices, { 'about.id': { $regex: `${child()._id}-${today()}` } }).map(each => each._id)
  await roll('All Day', false)
  const told = news()
  await later()
  await roll('English', false)
  // Also requires that something was told at first, or two empty lists would pass.
  expect([told.length > 0, news()]).toEqual([true, told])
})

test.each<[string, (() => unknown)[], holds: object]>([
  ['is missing', [() => roll('All Day', false)], { isMissing: true, words: 'is not at school.' }],
  [
    'has come',
    [() => roll('All Day', false), () => roll('English', true)],
    { isMissing: false, words: 'was at school' },
  ],
])(
  'an older build has told that a child %s, and kept less of it: that stands, and nobody hears it again',
  async (_, deeds, holds) => {
    const texts = await byText()
    for (const deed of deeds) await deed()
    const [before, said] = [texts(), reads()]
    const of = { schoolId: 'GRN', whose: child()._id, matter: today() }
    // The record is put back under its own id with no more than what holds, to see that this
    // little is enough to go by.
    const [{ _id }] = store.find(LastTold, of) as [Told]
    await store.change(() => {
      store.remove(LastTold, _id)
      store.put(LastTold, { _id, ...of, holds })
    })
    // Hindi repeats what holds already: there in the story with two deeds, away in the one with a
    // single deed. So neither texts nor page may change.
    await roll('Hindi', deeds.length > 1)
    expect([texts(), reads()]).toEqual([before, said])
  },
)

test('what was noted of a past day is no news when a list changes for another reason', async () => {
  const [texts, day] = [await byText(), today()]
  await roll('All Day', false)
  await store.change(() => {
    // With this gone nothing says that the family was told. Only the day being past can then keep
    // the news from going out again.
    for (const { _id } of store.find(LastTold, { whose: child()._id })) store.remove(LastTold, _id)
  })
  await wakeUp()
  await correctForAnother(day)
  await move()
  expect(texts()).toEqual([1, 0])
})

test('a roll begins without the tick for leave that was taken back', async () => {
  await askForLeave()
  expect(await proposed('All Day')).toEqual({ checked: false, checkedN: true })
  await roll('All Day', false, true)
  await takeBackLeave()
  // All Day has its mark, whose tick for being known must fall with the leave. English has none,
  // so its proposal comes from the day: the child is away, and nobody vouches for it any more.
  for (const lesson of ['All Day', 'English'])
    expect(await proposed(lesson)).toEqual({ checked: false, checkedN: false })
})

test('what was told of a day is kept for as long as its notice', async () => {
  await roll('All Day', false)
  // Reads day only when called, which is after the next line has set it.
  const kept = () => store.count(LastTold, { whose: child()._id, matter: day })
  const [day, nights] = [today(), [5, 35]]
  const left: number[] = []
  for (const later of nights) {
    // A minute past midnight, 5 and then 35 days on: at first both are still there, later what was
    // told must be gone with its notice.
    vi.setSystemTime(momentOn(addDays(day, later), '00:01'))
    await forgetNotices(store)
    await store.change(() => daily(store))
    left.push(kept())
  }
  expect(left).toEqual([1, 0])
  // The clock goes back, so the next morning follows this day and not the one 35 days later.
  vi.setSystemTime(momentOn(day))
})

/** One line of the plain table of a day: whether the child is there, and else whether its family knows. */
interface Line {
  /**
   * Orders the day: 0 is All Day, 1 to 4 are the lessons, and a passage noted after lesson 2
   * stands at 2.5.
   */
  place: number
  there: boolean
  /**
   * A function, because leave may be taken back after the roll was called, and the answer changes
   * with it.
   */
  known: () => boolean
  /** The record of the way, or of that on which a call rests. */
  way?: string | undefined
  /**
   * Left out for a passage; that is how the model tells the two kinds of line apart.
   */
  lesson?: string
  classId?: string
}

/** What a family has to read by that table: nothing of a child that is missing, unless it is. */
function expected(table: Line[]) {
  const called = table.filter(line => line.lesson)
  // After a move, what the next class calls replaces the same of the one before.
  const isOwn = (line: Line) => line.classId === classId()
  // A line of the former class drops out only if the present class has called the same lesson.
  const current = called.filter(line => isOwn(line) || !called.some(each => isOwn(each) && each.lesson === line.lesson))
  const lines = [...current, ...table.filter(line => !line.lesson)]
  lines.sort((one, other) => one.place - other.place)
  // What came after the child was last seen or passed. With All Day away, English there and
  // Science away, the last sighting is at index 1, so only Science is left. With no sighting
  // findLastIndex gives -1, and the slice takes all lines.
  const since = lines.slice(lines.findLastIndex(line => line.there || !line.lesson) + 1)
  // True where the line just before those absences is a passage home.
  const isFetched = lines.some(line => !line.there && !line.lesson && line === lines[lines.length - since.length - 1])
  const isKnown = since.every(line => line.known())
  // Being fetched explains the absences only while each of them is known; one roll that says
  // otherwise makes the child missing again.
  const goneBy = isFetched && isKnown ? lines[lines.length - since.length - 1]!.way : undefined
  if (!since.length || goneBy) return { isKnown: true, missing: undefined, goneBy }
  // The child is “not at school” if the absences begin with All Day or nothing shows it there
  // before them; else it is missing from the first lesson among them.
  const isUnseen = since[0]!.lesson === 'All Day' || since.length === lines.length
  return { isKnown, missing: isUnseen ? 'is not at school' : `was missing from ${since[0]!.lesson}` }
}

test('whatever is called, corrected, deleted, asked for and recorded on a day, and in which order: one notice, and a true one', async () => {
  const chance = chances('whereabouts')
  // An empty list gives undefined in spite of the !, so those who pick from a filtered table check
  // for it.
  const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!
  for (let day = 0; day < 100; day++) {
    await wakeUp()
    let table: Line[] = []
    const done: string[] = []
    let isMoved = false
    const call = async (lesson: string, place: number, there = chance() < 0.5) => {
      const known = !there && chance() < 0.4
      const byLeave = !!leave()
      // Read before the roll is sent, since the new line would change the answer.
      const { goneBy } = expected(table)
      await roll(lesson, there, known)
      const before = table.findIndex(line => line.lesson === lesson && line.classId === classId())
      const [was] = before < 0 ? [] : table.splice(before, 1)
      // Follows absRecord: an unchanged tick keeps the way it rested on, a new one takes the
      // passage that explains the absence now.
      const way = known ? (was?.there === there ? was.way : goneBy) : undefined
      // An absence recorded as known while leave was asked for stays known only as long as there
      // is leave.
      table.push({ place, there, known: () => known && (!byLeave || !!leave()), lesson, classId: classId(), way })
      done.push(`${lesson}: ${there ? 'there' : known ? 'away, as is known' : 'away'}`)
    }
    const deeds = (place: number) => ({
      call() {
        // Draws among the lessons so far: at place 3 it is 1, 2 or 3, so earlier ones are entered
        // late or corrected too.
        const number = 1 + Math.floor(chance() * place)
        return call(Object.keys(lessons)[number - 1]!, number)
      },
      async callAgain() {
        const line = pick(table.filter(each => each.lesson === 'All Day' && each.classId === classId()))
        if (line) await call('All Day', 0, line.there)
      },
      async remove() {
        // Passages carry no classId, so only rolls of the present class can be drawn.
        const line = pick(table.filter(each => each.classId === classId()))
        if (!line) return
        table.splice(table.indexOf(line), 1)
        await remove(line.lesson!)
        done.push(`${line.lesson} is deleted`)
      },
      async pass() {
        const action = pick(['pick1', 'drop1'] as const)
        await pass(action)
        const way = passages().at(-1)!._id
        table.push({ place: place + 0.5, there: action === 'pick1', known: () => true, way })
        done.push(action)
      },
      async board() {
        // A boarding is not put into the table: it must leave what the family reads as it is.
        const place = { schoolId: 'GRN', studentId: child()._id, classId: classNamed('5')._id, recordDt: today() }
        const way = { type: 'BusPickup', createdDt: new Date(), info: 'Boarded', creationId: 'user-driver' } as const
        await store.change(() => store.put(Passages, { ...place, ...way }))
        done.push('boards')
      },
      async takeBackWay() {
        const way = passages().at(-1)?._id
        if (!way) return
        await takeBackWay()
        // Takes out the passage and also the rolls that rested on it, as their marks no longer
        // stand.
        table = table.filter(line => line.way !== way)
        done.push('that was a slip')
      },
      async leave() {
        await (leave() ? takeBackLeave() : askForLeave())
        done.push(leave() ? 'leave' : 'no leave')
      },
      async move() {
        // At most one move a day, so a child has no more than one former class.
        if (isMoved) return
        isMoved = true
        await move()
        done.push('moves')
      },
    })
    if (chance() < 0.8) await call('All Day', 0)
    for (const [index, start] of Object.values(lessons).entries())
      for (let turn = 0; turn < 2; turn++) {
        // The two turns fall at :55 and :56, when the lesson has ended and the next hasn't begun.
        at(start.replace(':00', `:5${turn + 5}`))
        const [before] = standing()
        const some = deeds(index + 1)
        await some[pick(Object.keys(some) as (keyof typeof some)[])]()
        const { missing, isKnown } = expected(table)
        const now = standing()
        // Gives the whole story of the day with a failure, which couldn't be followed from the
        // ticks alone.
        const said = `day ${day}: ${done.join(', ')}; reads ${reads()}`
        const news = reads().filter(text => /is not at|was missing/.test(text))
        const way = passages().at(-1)?.info ?? ''
        expect(now.length, said).toBeLessThan(2)
        // Where the child is missing but its family knows, it may read nothing, and that is let
        // pass. If it does read something, that has to be true, and has to name the last passage
        // as well.
        if (!missing || !isKnown || news.length)
          expect(
            news.map(text => text.startsWith(`${missing}`) && text.includes(way)),
            said,
          ).toEqual(missing ? [true] : [])
        // A notice that takes the place of another must say something else, or the family would be
        // told the same twice.
        if (before && now[0] && before._id !== now[0]._id)
          expect(now[0].data.post!.msg, said).not.toBe(before.data.post!.msg)
      }
  }
})
