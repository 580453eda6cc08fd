/*
 * Enters one slip after another in a sample school, lets two nights pass, has it corrected, and
 * compares the whole store with that of a school where the slip never happened. `stateOf` takes
 * such a picture, `goBackTo` restores one before the next case, and `leftOf` lists the fields that
 * differ, apart from stamps and notices that `isSettled` accepts. The tests share the store, the
 * signed-in people and a simulated clock, so a case depends on being reset first. Further tests
 * misspell names and check that the correction reaches each place the wrong name was copied to.
 */
import { isDeepStrictEqual } from 'node:util'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { AttendanceDays } from '../contract/attendance/kinds.ts'
import { Classes } from '../contract/classes/kinds.ts'
import { type Cache, collections, type Doc } from '../contract/collections.ts'
import { addDays, dateOf, momentOn, today } from '../contract/days.ts'
import type { Appraisal } from '../contract/diary/appraisals.ts'
import { Appraisals, Badges } from '../contract/diary/kinds.ts'
import { UniformOrders } from '../contract/fees/kinds.ts'
import { CheckUps, MedicalEvents } from '../contract/health/kinds.ts'
import { ClassworkItems, HomeWorks } from '../contract/homework/kinds.ts'
import type { Kind } from '../contract/kind.ts'
import { Books } from '../contract/library/kinds.ts'
import { FeedbackRounds, PtmAttendances, Ptms, StudentMeetings } from '../contract/meetings/kinds.ts'
import { actingLine } from '../contract/messages/audiences.ts'
import { LastTold, Notices } from '../contract/messages/kinds.ts'
import type { Message } from '../contract/messages/message.ts'
import type { InAppNotice } from '../contract/messages/notice.ts'
import { CalendarEvents, EventCards, Plans, Tasks, TimetablePeriods } from '../contract/planning/kinds.ts'
import { QuizEntries, Quizzes, Resources } from '../contract/quizzes/kinds.ts'
import { MarkSheets, Terms } from '../contract/results/kinds.ts'
import { SmsUses, Subjects } from '../contract/setup/kinds.ts'
import { Passages } from '../contract/transport/kinds.ts'
import { NewsItems } from '../contract/website/kinds.ts'
import { Campaigns, HelpNotes, HelpRequests } from '../contract/wellbeing/kinds.ts'
import { features } from './features.ts'
import { daily as awaitAnew } from './meetings/feedback.ts'
import { daily as prepareAnew } from './meetings/ptm.ts'
import { daily as remindAnew } from './planning/reminders.ts'
import { type Cells, sheetFor } from './sheets/testing.ts'
import { sampleSchool } from './testing.ts'

/**
 * People notice a slip the next day, or later, when others have seen it. Each of these is entered on the last day of a month
 * and put right two nights later, as the screens offer it to who made it and to the office. The school has to be as if it had
 * been right from the start.
 */

const [first, noticed] = ['2026-11-30', '2026-12-02']
// The clock has to be set before the sample school is made, so that its records are dated from the
// simulated day. Only Date is replaced; timers keep running, and waiting for them still works.
vi.useFakeTimers({ toFake: ['Date'], now: momentOn(first, '10:00') })
afterAll(() => void vi.useRealTimers())

const { store, as, classNamed, employee, listsOf } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

// The school at a moment

type State = Map<string, Doc>
/**
 * Joins the collection's name and the id with a space. `cacheIn` takes what stands before the
 * first space, so ids may contain spaces but names of collections may not.
 */
const keyOf = (cache: Cache, { _id }: Doc) => `${cache} ${_id}`
/** All but the figures that each night counts anew. */
const caches = (Object.keys(collections) as Cache[]).filter(cache => cache !== 'AdminDash')
/**
 * Holds the records themselves, not copies. Comparing two states by identity therefore depends on
 * the store putting a new object in place of a changed record instead of altering the old one.
 */
const stateOf = (): State =>
  new Map(caches.flatMap(cache => store.find(cache).map((record): [string, Doc] => [keyOf(cache, record), record])))

/**
 * Brings the store back to an earlier state and the clock to the morning of the first day.
 * Signed-in people stay usable, because their sign-ins are part of the state taken after they
 * happened.
 */
async function goBackTo(state: State) {
  const now = stateOf()
  const cacheIn = (key: string) => key.split(' ')[0] as Cache
  await store.change(() => {
    // What was added since is removed, and what was changed or removed since is put back. Both go
    // round the rules, whose follow-ups would otherwise create new records or notices during the
    // reset.
    for (const [key, { _id }] of now) if (!state.has(key)) store.withoutRules.remove(cacheIn(key), _id)
    for (const [key, record] of state)
      if (now.get(key) !== record) store.withoutRules.put(cacheIn(key), record as { _id: string })
  })
  vi.setSystemTime(momentOn(first, '10:00'))
}

/** Reminders, and the lists of who is awaited, follow in the next night. */
const renewed = () =>
  store.change(() => {
    // Runs just these three daily jobs and leaves the clock where it is, so that a correction can
    // be compared at the same moment as the undisturbed school.
    for (const renew of [remindAnew, awaitAnew, prepareAnew]) renew(store)
  })

async function passNights() {
  // Runs through both nights, the first of which leads into a new month. Days compare as text in
  // the order of the calendar.
  for (let day = addDays(first, 1); day <= noticed; day = addDays(day, 1)) {
    vi.setSystemTime(momentOn(day, '00:01'))
    // Each feature's daily job gets a change of its own at one minute past midnight, so a later
    // job sees what an earlier one has stored.
    for (const { daily } of features) if (daily) await store.change(() => daily(store))
  }
  vi.setSystemTime(momentOn(noticed, '10:00'))
}

/** Who touched a record last and when, when it was reckoned, and how somebody has signed in. */
const stamps = /^(modi|creation|created|lastUpd|takenUp|observationDate|teacherId|teacherName|services)/

/** No points are 0 points, and no list is an empty one. */
function unstamped(value: unknown): unknown {
  // Reduces a value to what matters in a comparison, going down into lists and objects. For a
  // field of a record, 0, false, null and an empty list all become undefined and so equal a
  // missing field. Dates are returned whole, since taking their entries would leave nothing to
  // compare.
  if (Array.isArray(value)) return value.length ? value.map(unstamped) : undefined
  if (!value) return undefined
  if (typeof value !== 'object' || value instanceof Date) return value
  const fields = Object.entries(value).filter(([name, content]) => content !== undefined && !stamps.test(name))
  return Object.fromEntries(fields.map(([name, content]) => [name, unstamped(content)]))
}

/**
 * Whoever heard of the slip hears of its correction, also by the same news once more, and a notice of what is gone shows to nobody.
 * A meeting that was called off and is over wasn't held. A text message that went out has been paid for, and what
 * was told last is known.
 */
function isSettled(key: string, rightly: State) {
  // Only keys of notices lose their prefix here. A key of another collection finds no notice and
  // leaves these fields undefined, so such a difference can only be settled by `isKept`.
  const { about, timestamp } = store.get(Notices, key.replace('Notifications ', '')) ?? {}
  const { userId, about: should, data } = (rightly.get(key) ?? {}) as Partial<InAppNotice>
  const isSame = { userId, 'about.id': should?.id, 'data.post.msg': data?.post?.msg }
  // The expected notice is missing, but the same person has another with the same text about the
  // same record. It was sent once more under a new id, and that counts as heard.
  if (!timestamp && should && store.first(Notices, isSame)) return true
  const isGone = !!about && !store.get(about.cache, about.id)
  // Without such a meeting the number is NaN, and NaN is less than nothing, so the test is false
  // for notices about other things.
  const isOver = about && Number(store.get(StudentMeetings, about.id)?.startDtTime) < Date.now()
  const isKept = [SmsUses, LastTold].some(kind => store.get(kind, key.replace('AuditLog ', '')))
  // An extra notice is accepted if it dates from the day of the correction or later, if its record
  // is gone, or if its meeting is over. An older one about something that still exists counts as
  // left behind.
  return isKept || (!!timestamp && (timestamp >= momentOn(noticed) || isGone || !!isOver))
}

/** What is otherwise than in a school that was never wrong: by record and field, as it should be and as it is. */
function leftOf(rightly: State) {
  const now = stateOf()
  // Takes the keys of both states, so that a missing record shows up as well as a surplus one.
  // Identical objects are skipped at once, which spares most of the store a closer look.
  const keys = [...new Set([...rightly.keys(), ...now.keys()])].filter(key => rightly.get(key) !== now.get(key))
  return keys
    .filter(key => !isSettled(key, rightly))
    .flatMap(key => {
      // A record that one side lacks becomes an empty map. Each of its fields with some content is
      // then reported, unless it is a stamp.
      const [should, is] = [rightly.get(key), now.get(key)].map(record => new Map(Object.entries(record ?? {})))
      const fields = [...new Set([...should!.keys(), ...is!.keys()])].filter(field => !stamps.test(field))
      return fields.flatMap(field => {
        const values = [should!.get(field), is!.get(field)].map(unstamped)
        // Each difference carries its key and field, then the right value, then the present one,
        // so that a failed test shows what remained and where.
        return isDeepStrictEqual(...(values as [unknown, unknown])) ? [] : [[`${key} ${field}`, ...values]]
      })
    })
}

/**
 * `before` is the start of each case, and `right` is the same school two nights later without any
 * slip. It has to pass the same nights, because the daily jobs change records too.
 */
let [before, right]: State[] = []
const people = new Map<string, Person>()
beforeAll(async () => {
  // Everybody signs in before the first state is taken. Otherwise each reset would undo what
  // signing in has stored.
  for (const name of ['teacher', 'principal', 'parent', 'librarian', 'counsellor']) people.set(name, await as(name))
  before = stateOf()
  await passNights()
  right = stateOf()
})
const by = (name: string) => people.get(name)!

// What is entered

const ishaan = 'GRN-S1001'
/**
 * A function, because the class is looked up when a slip is entered and not while the table of
 * slips is being built.
 */
const classId = () => classNamed('5')._id
const ofClass = () => ({ schoolID: 'GRN', classId: classId() })
const claimed = ['', '', '', new Date()] as const
const choir = () => store.first(Classes, { schoolID: 'GRN', class1: 'Choir', status: true })!._id
/**
 * Ten days counted from the day of entry, so the round or meeting is still running when it is
 * removed two days later.
 */
const period = () => ({ startDate: dateOf(today()), endDate: dateOf(addDays(today(), 9)) })

/**
 * Fields in `what` win over the usual ones. Except for an internal diary entry, the appraisal is
 * also shown to the family, so that its correction has notices to deal with.
 */
async function give(what: Partial<Appraisal>) {
  const given = { _id: 'x', ...ofClass(), studentID: ishaan, observationDate: dateOf(today()), ...what }
  await by('teacher').insert(Appraisals, given)
  // The id “x” can be used by slip after slip, since the reset removes the record before the next
  // case begins.
  if (what.msgType !== 'InternalDiary') await by('teacher').call('showApprRec', 'x', ...claimed, true)
}

/**
 * One person writes the draft and the principal releases it, even where the writer is the
 * principal. Only then does it reach its readers.
 */
async function send(writer: string, message: Partial<Message>) {
  await by(writer).insert('MessagesTemp', { _id: 'x', school: 'GRN', ...message })
  await by('principal').call('addMessages', 'x', null)
}

const asTeacher = () => {
  // The sender's line is built from the teacher's own list of classes, so it agrees with what that
  // account may act as.
  const of = listsOf('teacher').classtlist!.find(each => each.id === classId())!
  return { appr: classId(), msgRole: 'Teacher', msgFrom: `from ${actingLine('Teacher', of)}` }
}

function praise() {
  // One grid touches several subjects of praise for a single child, who is named by the bare
  // student id and not by the one with the school in front.
  const choices = { Punctuality: 'OnTime', Turnout: 'SmartToday', Healthy: 'Good', Nutritious: 'Good', Brought: 'Yes' }
  return { schoolId: 'GRN', classId: classId(), sdate: today(), arec: { S1001: choices } }
}

const staff = ['teacher', 'principal']
const office = ['principal']
/** What `enter` answers is given to `correct`. */
type Slip = [
  what: string,
  enter: () => Promise<unknown>,
  who: string[],
  correct: (person: Person, entered: never) => Promise<unknown>,
]

/**
 * Each row is run once for each person in its third place, from a fresh school. What `enter`
 * returns reaches `correct`, which is needed where the id is made by the server; records entered
 * as “x” can be named directly.
 */
const slips: Slip[] = [
  ['an appreciation', () => give({ msgType: 'Appreciation', bid: 'STAR' }), staff, who => who.remove(Appraisals, 'x')],
  ['an award', () => give({ msgType: 'Reco', apprType: 'Sports' }), staff, who => who.remove(Appraisals, 'x')],
  [
    'a review',
    () => give({ msgType: 'InternalDiary', status: 'Positive', subId: 'ENG', rating: 4, shareReview: '1' }),
    staff,
    who => who.remove(Appraisals, 'x'),
  ],
  [
    'an appreciation for a badge with mistyped points',
    async () => {
      // The badge is back at 20 points before the appraisal is removed. The removal must take away
      // what was really given: subtracting the present 20 from 2000 would leave 1980.
      const { _id } = store.first(Badges, { code: 'STAR' })!
      await by('principal').update(Badges, _id, { set: { points: 2000 } })
      await give({ msgType: 'Appreciation', bid: 'STAR' })
      await by('principal').update(Badges, _id, { set: { points: 20 } })
    },
    staff,
    who => who.remove(Appraisals, 'x'),
  ],
  [
    'a reset of all points',
    () => by('principal').call('resetBdgPoint', { school: 'GRN', bdgType: 'Student', bdgStdType: 'sclstd' }),
    office,
    async who => who.call('undoBdgReset', 'GRN', (await who.call('lastBdgResets', 'GRN'))[0]!.id),
  ],
  [
    'a badge given by a message',
    () => {
      // The badge travels in the message and goes to a teacher, not a student. Deleting the
      // message must also take back the points that came with it.
      const badge = { badgeId: 'MENTOR', desc: 'Mentor', badgeUrl: '/star.png', points: 50 }
      const to = { msgFor: 'Admin2', msgTeacher: [employee('Mary Kurian').teacherID] }
      return send('principal', { appr: 'GRN', msgRole: 'SchoolAdmin', msgType: 'Badge', badge, ...to })
    },
    office,
    who => who.call('msgdel1', { id: 'x', userl: '' }),
  ],
  [
    'an award given by a message',
    () => send('teacher', { ...asTeacher(), msgFor: 'Student', msgType: 'Reco', msgStudent: ['S1001'] }),
    ['teacher'],
    who => who.call('msgdel1', { id: 'x', userl: '' }),
  ],
  [
    'a message to a class, with a comment',
    async () => {
      // The parent's comment belongs to the message but was written by somebody else. It has to
      // disappear with the message although the teacher didn't write it.
      await send('teacher', {
        ...asTeacher(),
        msgFor: 'Class',
        msgClass: [classId()],
        stdTeachMsg: ['Students'],
        msgSubject: 'Trip',
        msgComment: true,
      })
      await by('parent').call('addComment', { parent: 'x', comment: 'When?' })
    },
    ['teacher'],
    who => who.call('msgdel1', { id: 'x', userl: '' }),
  ],
  [
    'news for everybody',
    async () => {
      const written = { creationId: 'x', creationBy: 'x', creationDate: dateOf(today()) }
      await by('principal').insert(NewsItems, {
        _id: 'x',
        schoolId: 'GRN',
        msgSubject: 'No school',
        msg: '.',
        ...written,
      })
      // Saving news doesn't yet publish it. The slip is only complete once others can see it, so
      // this call is part of the entry.
      await by('principal').call('publishNewsSchl', 'x', 'GRN')
    },
    office,
    who => who.remove(NewsItems, 'x'),
  ],
  [
    'a diary grid of the wrong day',
    () => by('teacher').call('dairyUpdateTeacher', praise()),
    staff,
    who => who.call('dairyRemove', classId(), first, 'teacher'),
  ],
  [
    'attendance under the wrong lesson',
    async () => {
      const mark = { checkedN: false, checkedN1: '', checkedN2: false }
      // Marks one child absent and the others present. The lesson chosen is the mistake, and the
      // sheet's id is made by the server, so it is looked up afterwards and handed to the
      // correction.
      const marks = classNamed('5').studentList!.map(({ _id = '' }) => ({ _id, checked: _id !== ishaan, ...mark }))
      await by('teacher').call('absRecord', 'GRN', classId(), today(), marks, 'English', 'None')
      return store.first(AttendanceDays, { classId: classId(), subject: 'English', createdDt: dateOf(today()) })!._id
    },
    staff,
    (who, id) => who.remove(AttendanceDays, id),
  ],
  [
    'a child that went home with its father',
    async () => {
      await by('teacher').call('pickChg', 'Father', 'GRN', ishaan, 'drop1', new Date(), classId())
      // The call stores a passage under an id of its own, found here by child, day and kind.
      return store.first(Passages, { studentId: ishaan, recordDt: today(), type: 'OthDrop' })!._id
    },
    staff,
    (who, id) => who.remove(Passages, id),
  ],
  [
    'a medical event',
    () => by('teacher').insert(MedicalEvents, { _id: 'x', ...ofClass(), studentId: ishaan, shortDesc: 'Dizzy' }),
    staff,
    who => who.remove(MedicalEvents, 'x'),
  ],
  [
    'a medical event that the parents have read',
    async () => {
      await by('teacher').insert(MedicalEvents, { _id: 'x', ...ofClass(), studentId: ishaan, shortDesc: 'Dizzy' })
      // The event goes to the nurse first and then, by the principal, to the parents. Notices from
      // both steps have to be settled when it is removed.
      await by('teacher').call('infirmSendNurse', 'x', ...claimed)
      await by('principal').call('infirmSendToParent', 'x', ...claimed)
    },
    office,
    who => who.remove(MedicalEvents, 'x'),
  ],
  [
    'a check-up',
    async () => {
      const examined = { studentID: ishaan, observationDate: dateOf(today()) }
      await by('teacher').insert(CheckUps, { _id: 'x', ...ofClass(), ...examined })
      await by('teacher').call('showMedicalRec', 'x', ...claimed, true)
    },
    staff,
    who => who.remove(CheckUps, 'x'),
  ],
  [
    'homework with an answer',
    async () => {
      const task = { shortDesc: 'Rivers', longDesc: '.', subId: 'SOC', docType: 'Essay', gradeId: 'Grade5' }
      // The steps build on each other: the homework gets its days, is shown, is announced, and
      // only then does the parent answer. Deleting it has to take the child's answer along.
      await by('teacher').insert(HomeWorks, { _id: 'x', classId: classId(), ...task, evaluated: false, reuse: true })
      await by('teacher').call('chgdtclshomeworkid', 'x', today(), addDays(today(), 3))
      await by('teacher').call('showclshomeworkid', 'x')
      await by('teacher').call('notifyclshomeworkid', { _id: 'x', type: '1' })
      await by('parent').call('insStdHomeWork', { parentId: 'x', studentId: ishaan, ansDesc: 'Mine' })
    },
    staff,
    who => who.call('delclshomeworkid', 'x'),
  ],
  [
    'class work with a comment and a response',
    async () => {
      const work = {
        workTitle: 'Clouds',
        workDesc: '.',
        workType: 'EvalY',
        status: '1',
        submissionDate: momentOn(noticed),
      } as const
      await by('teacher').insert(ClassworkItems, { _id: 'x', classID: classId(), ...work })
      // Saved first with status 1 and then moved to 2 before it is announced. A parent adds a
      // comment and a response, two further records that hang on this one by `parentId`.
      await by('teacher').update(ClassworkItems, 'x', { set: { status: '2' } })
      await by('teacher').call('clsWorkNotify', '2', 'x')
      await by('parent').call('addClassworkComm', { parentId: 'x', workDesc: 'Hi' }, ishaan)
      await by('parent').call('addClassworkRes', { parentId: 'x', workDesc: 'Grey' }, ishaan)
    },
    staff,
    who => who.remove(ClassworkItems, 'x'),
  ],
  [
    'a comment on the wrong class work',
    async () => {
      // With `parentId` null this finds a piece of work and not a comment on one. Only the comment
      // is entered and removed; the work was there before and must stay as it was.
      const work = store.first(ClassworkItems, { classID: classId(), status: '2', parentId: null })!
      await by('parent').call('addClassworkComm', { parentId: work._id, workDesc: 'Ours' }, ishaan)
      return store.first(ClassworkItems, { workDesc: 'Ours' })!._id
    },
    ['parent', ...staff],
    (who, id) => who.remove(ClassworkItems, id),
  ],
  [
    'an assessment with an answer',
    async () => {
      const quiz = { shortDesc: 'Plants', longDesc: '.', subId: 'SCI', gradeId: 'Grade5' }
      const question = { question: '?', answerType: '3', answerMarks: '3', sequence: '1' } as const
      await by('teacher').insert(Quizzes, { _id: 'x', classId: classId(), ...quiz })
      // The question is a record of its own below the assessment, and the answer refers to both.
      // Deleting the assessment by its id must clear away all three.
      await by('teacher').insert(QuizEntries, { _id: 'y', parentId: 'x', docType: 'Question', ...question })
      await by('teacher').call('chgdtquizmainid', 'x', today(), today())
      await by('teacher').call('showquizmain', 'x')
      await by('teacher').call('notifyclsquiz', { _id: 'x', type: '1' })
      await by('parent').call('clsUpdAnsNew', { parentId: 'x', questionId: 'y', studentId: ishaan, ans: '.' }, 0, 0, 0)
    },
    staff,
    who => who.call('delquizmainid', 'x'),
  ],
  [
    'marks that were made final',
    async () => {
      const { studentList = [] } = classNamed('5')
      // Each child gets 9 out of 10. The sheet is saved as a draft, found by its description and
      // then made final, so the removal is tested on marks that have already taken effect.
      const stdMarks = studentList.map(({ studentID: stdId = '' }) => ({ stdId, stdName: '.', mark: 9, mark100: 0 }))
      const sheet = { termId: 'UT1', subId: 'ENG', description: 'x', descriptionLong: 'x', maxMarks: 10, stdMarks }
      const kind = { classId: classId(), observationDate: today(), status: 'Draft', typeOfMark: 'Mark' } as const
      await by('teacher').call('internalR2', { ...sheet, ...kind })
      const { _id } = store.first(MarkSheets, { description: 'x' })!
      await by('teacher').call('finalStdMarks', { classId: classId(), id: _id }, 'GRN')
      return _id
    },
    staff,
    (who, id) => who.remove(MarkSheets, id),
  ],
  [
    'a task',
    () => {
      // The task has somebody in charge and another member, neither of whom entered it. What
      // either was told about it must be settled after the removal.
      const [primaryId, member] = ['principal', 'nurse'].map(name => listsOf(name).empIdf!)
      const task = { shortDesc: 'Call', priority: 'High', todoBy: momentOn(noticed), status: 'Open' } as const
      return by('teacher').insert(Tasks, { _id: 'x', schoolId: 'GRN', ...task, primaryId, teamIds: [member!] })
    },
    staff,
    who => who.remove(Tasks, 'x'),
  ],
  [
    'an event of tomorrow',
    () => {
      // The event falls on the day between entry and correction. It is therefore over when it is
      // removed, and what the nights did on its account must be gone too.
      const dates = { eventStart: dateOf(addDays(today(), 1)), eventEnd: dateOf(addDays(today(), 1)) }
      const event = { eventType: 'Others', eventTitle: 'Sports', eventReccur: false, eventAllDay: true }
      return by('principal').insert(CalendarEvents, {
        _id: 'x',
        eventSchool: 'GRN',
        eventFor: ['GRN'],
        ...event,
        ...dates,
      })
    },
    office,
    who => who.remove(CalendarEvents, 'x'),
  ],
  [
    'a plan that the class has seen',
    async () => {
      // Changing the status and sharing the plan come after saving it, so the deletion has to undo
      // more than one record's first entry.
      const plan = { planType: 'Weekly', startMonday: dateOf(first), subject: 'English', planDesc: '.' } as const
      await by('teacher').insert(Plans, { _id: 'x', schoolId: 'GRN', classId: classId(), ...plan })
      await by('teacher').call('planStatusChg', 'x', 'GRN', 'notStarted')
      await by('teacher').call('planShareChg', 'x', 'GRN')
    },
    staff,
    who => who.call('planDelete', 'x', 'GRN'),
  ],
  [
    'a lesson in the timetable',
    () => {
      // The hour lies late in the afternoon, and the period lasts beyond the correction. No
      // teacher is named, so the period itself is what has to go.
      const times = { eventStartTime: '16:00', eventEndTime: '16:40', eMonday: 'English' }
      const dates = { eventStart: dateOf(today()), eventEnd: dateOf(addDays(today(), 60)) }
      return by('teacher').insert(TimetablePeriods, {
        _id: 'x',
        eventSchool: 'GRN',
        eventFor: classId(),
        ...dates,
        ...times,
      })
    },
    staff,
    who => who.remove(TimetablePeriods, 'x'),
  ],
  [
    'a card for visitors',
    () => {
      // Only the card is saved here; there is no later step, and removing it has to be enough.
      const card = { intRef: 'Fete', cardTitle: 'Fete', subtype: 'Events' } as const
      return by('principal').insert(EventCards, { _id: 'x', schoolID: 'GRN', ...card })
    },
    office,
    who => who.remove(EventCards, 'x'),
  ],
  [
    'a resource',
    () => by('principal').insert(Resources, { _id: 'x', rType: 'allSchool', descs: 'All' }),
    office,
    who => who.remove(Resources, 'x'),
  ],
  [
    'a loan to the wrong student',
    async () => {
      // Borrows a book that was free and returns its id, because the correction is made on the
      // book and not on a loan. The book is due on the very day it is brought back, after a night
      // in which a reminder may be prepared.
      const { _id } = store.first(Books, { bookAvailable: 'Available' })!
      const loan = {
        bookInternalId: _id,
        personType: 'Student',
        studentID: 'S1001',
        returnDate: dateOf(noticed),
      } as const
      await by('librarian').call('libAssignUpd', { schoolID: 'GRN', ...loan })
      return _id
    },
    ['librarian', 'principal'],
    (who, id) => who.call('returnlibBook', 'GRN', id, '', new Date()),
  ],
  [
    'an order for a uniform',
    () => {
      // Sizes are one text separated by commas. The first is taken and trimmed, so that the order
      // names a size the uniform really has.
      const { code, sizes = '' } = store.first('SchoolOther', { type: 'uniformId' })!
      const order = { studentKey: ishaan, code, sizes: sizes.split(',')[0]!.trim(), nosReq: '2' } as const
      return by('parent').insert(UniformOrders, { _id: 'x', schoolID: 'GRN', ...order })
    },
    ['parent', 'principal'],
    who => who.remove(UniformOrders, 'x'),
  ],
  [
    'a campaign that was launched',
    async () => {
      const texts = { inviteMailBody: '.', firstMailBody: '.', reminderMailBody: '.' }
      const kind = { campaignDesc: 'x', campaignType: 'memo', target: 'parent', ansOnce: true } as const
      await by('principal').call('addCamp', { schoolId: 'GRN', msgClass: [classId()], ...kind, ...texts })
      const { _id } = store.first(Campaigns, { campaignDesc: 'x' })!
      // Launching and reminding both reach the parents, and the id is found by the description
      // given above. Removing the campaign has to settle what each of the two steps sent.
      await by('principal').call('campLaunch', _id, 'progress')
      await by('principal').call('campaignReminder', 'GRN', _id, 'First')
      return _id
    },
    office,
    (who, id) => who.remove(Campaigns, id),
  ],
  [
    'a note on the wrong child’s wish for help',
    () => {
      // Picks a request that nobody has dealt with, since it has no status. The note refers to it
      // by `recId`, so the request has to look untouched again once the note is gone.
      const { recId, recType, name } = store.find(HelpRequests).find(each => !each.status)!
      return by('counsellor').insert(HelpNotes, {
        _id: 'x',
        schoolId: 'GRN',
        recId,
        recType,
        name,
        notes: 'We talked.',
      })
    },
    ['counsellor'],
    who => who.remove(HelpNotes, 'x'),
  ],
  [
    'a meeting with a student',
    () => {
      // The meeting is at 15:00 on the day of the correction, which happens at 10:00. It is still
      // to come when it is removed, so it is called off and not merely cleared away.
      const meeting = { studentIdKey: ishaan, startDtTime: momentOn(noticed, '15:00'), status: 'Scheduled' } as const
      return by('teacher').insert(StudentMeetings, { _id: 'x', classId: classId(), ...meeting })
    },
    staff,
    who => who.remove(StudentMeetings, 'x'),
  ],
  [
    'a feedback campaign',
    async () => {
      // The call after saving prepares the list of those who are awaited. `renewed` has to drop
      // them again after the removal.
      const round = { code: 'x', desc: 'x', classId: classId(), stdParent: true }
      await by('teacher').insert(FeedbackRounds, { _id: 'x', ...round, ...period() })
      await by('teacher').call('ptmins', 'x')
    },
    staff,
    who => who.remove(FeedbackRounds, 'x'),
  ],
  [
    'a parent-teacher meeting',
    async () => {
      // The meeting is prepared before it is shown to the families. Its removal has to take along
      // the attendance entries made for it.
      await by('principal').insert(Ptms, { _id: 'x', desc: 'x', ...period() })
      await by('principal').call('prepareSklPtm', 'x')
      await by('principal').call('showSklPtm', 'x', ...claimed, true)
    },
    office,
    who => who.remove(Ptms, 'x'),
  ],
  [
    'a visit noted for the wrong family',
    async () => {
      const { _id: pId } = store.first(Ptms, { showHide: true })!
      // Without a `modiDate` nobody has touched this entry yet. The correction therefore clears
      // the two fields instead of removing the record, which belongs to the meeting.
      const { _id } = store.find(PtmAttendances, { pId }).find(each => !each.modiDate)!
      await by('teacher').update(PtmAttendances, _id, { set: { ptcAttend: true, whoAttend: ['Father'] } })
      return _id
    },
    staff,
    (who, id) => who.update(PtmAttendances, id, { unset: ['ptcAttend', 'whoAttend'] }),
  ],
  [
    'a student in the wrong group',
    () => by('principal').call('stdAddGroup', { idSelected: ishaan, groupsName: choir() }),
    office,
    who => who.call('stdRemoveGroup', { idSelected: ishaan, groupsName: choir() }, 'slip'),
  ],
  [
    'a student who has left',
    () => by('principal').call('exitStd', { idSelected: ishaan, lastDate: dateOf(first) }),
    office,
    who => who.update('Student', ishaan, { set: { status: true } }, undefined, 'slip'),
  ],
  [
    'a student who is inactive in the sheet',
    () => sheetFor(by('principal'), '1').correct(row => row.studentID === 'S1001', { status: 'Inactive' }),
    office,
    // A list brings back today; that somebody never left is said on the own page.
    who => who.update('Student', ishaan, { set: { status: true } }, undefined, 'slip'),
  ],
  [
    'the next school year, a month early',
    () => by('principal').update('School', 'GRN', { set: { currYear: '2027' } }),
    office,
    who => who.update('School', 'GRN', { set: { currYear: '2026' } }),
  ],
  [
    'a misspelt name',
    () => by('principal').update('Student', ishaan, { set: { studentName: 'Ishan' } }),
    office,
    who => who.update('Student', ishaan, { set: { studentName: 'Ishaan Krishnan' } }),
  ],
]

// Turns each slip into one case for each person who may correct it, so a slip listed for teacher
// and principal gives two tests with separate resets.
test.each(slips.flatMap(([what, enter, people, correct]) => people.map(name => [what, name, enter, correct] as const)))(
  '%s, taken back by the %s, leaves nothing behind',
  async (_, name, enter, correct) => {
    await goBackTo(before!)
    const entered = (await enter()) as never
    // The nights must pass between entry and correction, so that reminders, counts and notices
    // have already followed from the slip. The store is then compared with `right`, which stands
    // at the same moment.
    await passNights()
    await correct(by(name), entered)
    await renewed()
    expect(leftOf(right!)).toEqual([])
  },
)

// What others have taken over meanwhile

async function teachEnglish() {
  // Uses the subject in three places: homework, the diary and a report. Each may copy its name, so
  // each has to be reached by the correction.
  const task = { shortDesc: 'Rivers', longDesc: '.', subId: 'ENG', docType: 'Essay', gradeId: 'Grade5' }
  await by('teacher').insert(HomeWorks, { _id: 'x', classId: classId(), ...task, evaluated: false, reuse: true })
  // The name is read from the class and not written out, because the diary has to be entered under
  // the mistyped name while that one is in force.
  const { subject } = classNamed('5').subList!.find(each => each.subId === 'ENG')!
  const lesson = { Completion: 'Completed', Performance: 'Good', Materials: 'All' }
  const grid = { schoolId: 'GRN', classId: classId(), sdate: today(), arec: { S1001: lesson } }
  await by('teacher').call('dairyUpdateSubject', { ...grid, subject })
  await loadReport()
}

const loadReport = () => {
  const { _id } = store.first(MarkSheets, { classId: classId(), description: 'Half-Yearly Report' })!
  return by('teacher').call('loadStdMarks', { classId: classId(), id: _id }, 'GRN')
}

/**
 * Each row says which record is mistyped, where its sheet is, which wrong values it gets, and how
 * it is then used. `code` finds the record, as that is not among the values changed.
 */
type Mistyped = [what: string, kind: Kind, dtype: string, code: string, set: Cells, use: () => Promise<unknown>]
const mistyped: Mistyped[] = [
  ['badge', Badges, '8', 'STAR', { points: 2000, desc: 'Sttar' }, () => give({ msgType: 'Appreciation', bid: 'STAR' })],
  ['subject', Subjects, '6', 'ENG', { subject: 'Englsh' }, teachEnglish],
  ['term', Terms, '7', 'UT1', { desc: 'Unti Tset' }, loadReport],
]

test('the attendance of a lesson is found under the corrected name, however the lesson was chosen', async () => {
  const [teacher, { _id }] = [by('teacher'), store.first(Subjects, { code: 'ENG' })!]
  const marks = [{ _id: 'GRN-S1001', checked: false, checkedN: false, checkedN1: '', checkedN2: false }]
  const call = (subject: string, meant?: 'slip') =>
    by('principal').update(Subjects, _id, { set: { subject } }, undefined, meant)
  // Without “slip” this is an ordinary renaming. The same call with it, further down, says that
  // the old name was never right, so records made under it have to follow.
  await call('Englsh')
  // The index serves as the number of days back: “Englsh” is used today, and the code followed by
  // the name yesterday. Both ways of choosing the lesson are then looked up as “English”.
  for (const [day, lesson] of ['Englsh', 'ENG Englsh'].entries())
    await teacher.call('absRecord', 'GRN', classId(), addDays(today(), -day), marks, lesson, 'None')
  await call('English', 'slip')
  for (const day of [0, -1])
    expect(await teacher.call('absCheck', 'GRN', classId(), addDays(today(), day), 'English', 'None')).toMatchObject({
      pCheck: true,
    })
})

test.each(mistyped.flatMap(([what, ...rest]) => ['form', 'sheet'].map(where => [what, where, ...rest] as const)))(
  'a mistyped %s, corrected as a slip in its %s, is right wherever it was used',
  async (_, where, kind, dtype, code, set, use) => {
    const useIt = async () => {
      // A class takes over the names of its subjects and terms when its lists are saved.
      const { _id, subList = [], termList = [] } = classNamed('5')
      // Lists are saved with their own content, only to make the class copy the names that are
      // valid at this moment. Without that the wrong name would not reach it.
      await by('principal').update('Classyear', _id, { set: { subList: [...subList], termList: [...termList] } })
      await use()
      await passNights()
    }
    await goBackTo(before!)
    await useIt()
    // The state to compare with isn't `right` here, since the school has been used with the
    // correct name. The same use is repeated below under the wrong one.
    const rightly = stateOf()
    // Each notice has an id of its own.
    const left = () => leftOf(rightly).filter(([what]) => !String(what).startsWith('Notifications'))

    await goBackTo(before!)
    // The right values are kept before the record is changed, and the correction is later made up
    // of just the fields in `set`.
    const master = new Map(Object.entries(store.first<Kind>(kind, { code })!))
    const id = String(master.get('_id'))
    await by('principal').update<Kind>(kind, id, { set })
    await useIt()
    // Shows that the mistake has spread beyond the record itself. With one wrong field, at least
    // two differences are needed; with two, at least three. Otherwise the final check could
    // succeed without having tested anything.
    expect(left().length).toBeGreaterThan(Object.keys(set).length)
    const correction = Object.fromEntries(Object.keys(set).map(field => [field, master.get(field)]))
    // The form has to say that a slip is meant. The sheet corrects the row with the same code, and
    // its result has to be the same.
    if (where === 'form') await by('principal').update<Kind>(kind, id, { set: correction }, undefined, 'slip')
    else await sheetFor(by('principal'), dtype).correct(row => row.code === code, correction as Cells)
    expect(left()).toEqual([])
  },
)

/**
 * These names must match those in `slips` exactly, for one that matches nothing is passed over
 * without an error. They are entered together in one school, so two that store the same kind of
 * record as “x” would collide.
 */
const used = new Set([
  'an appreciation',
  'a medical event',
  'a check-up',
  'homework with an answer',
  'a task',
  'a meeting with a student',
  'class work with a comment and a response',
  'an assessment with an answer',
  'marks that were made final',
  'a plan that the class has seen',
  'a visit noted for the wrong family',
  'a loan to the wrong student',
  'a diary grid of the wrong day',
  'a lesson in the timetable',
])

test.each([
  ['Student', 'GRN-S1001', 'studentName'],
  ['Teacher', 'GRN-E104', 'teacherName'],
] as const)('a misspelt name of a %s is nowhere left', async (cache, id, field) => {
  await goBackTo(before!)
  // Keeps the right name for the correction. The field differs between students and teachers, so
  // it is looked up by its name.
  const name = Object.entries(store.need(cache, id)).find(([each]) => each === field)![1]
  await by('principal').update<Kind | typeof cache>(cache, id, { set: { [field]: 'Mispelt' } })
  // The slips serve as ordinary use here and are not taken back. Each runs while the wrong name is
  // in force, so that it is copied into as many kinds of records as possible.
  for (const [what, enter] of slips) if (used.has(what)) await enter()
  await passNights()
  // Searches the whole text of each record, so a copy is found in whatever field or depth it lies.
  // The invented spelling must therefore not occur in the sample data.
  const left = () =>
    [...stateOf()].filter(([, record]) => JSON.stringify(record).includes('Mispelt')).map(([key]) => key)
  // Makes sure that the name was really copied widely before the correction is judged. If use
  // stopped spreading it, the last check would prove little.
  expect(left().length).toBeGreaterThan(10)
  await by('principal').update<Kind | typeof cache>(cache, id, { set: { [field]: name } })
  // Notices stay as they were sent, and a day of the diary says the names anew with its next entry.
  expect(left().filter(key => !/^Notifications|-diary-/.test(key))).toEqual([])
})
