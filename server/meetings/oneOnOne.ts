/*
 * Keeps the one-on-one meetings with students and with staff: who may read and write them, what is
 * stamped on them, who hears of a change, and the histories and live lists that show them. The
 * rules at the centre name check, stamp and follow as their hooks; follow compares a meeting with
 * its earlier state and sends the difference through tellNews. tellOfMeetings takes the same way
 * out when a person leaves, comes back or is absent. Predicates such as holdsInClass and keeps
 * serve both the rules and the histories, so a change to one shifts both.
 */
import dayjs from 'dayjs'
import { management, staff as staffRoles } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, dayAt, formatDay, momentFormat, momentOn, today } from '../../contract/days.ts'
import { StaffMeetings, StudentMeetings } from '../../contract/meetings/kinds.ts'
import {
  type Meeting,
  meetingProblem,
  type StaffMeeting,
  type StudentMeeting,
  startProblem,
} from '../../contract/meetings/oneOnOne.ts'
import { staffMeetings, studentMeetings } from '../../contract/meetings/open.ts'
import { leaders } from '../../contract/meetings/roles.ts'
import type { NoticePage } from '../../contract/messages/notice.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { groupBy } from '../../contract/sums.ts'
import { askersClock } from '../core/outgoing/clock.ts'
import { familyFinding } from '../core/outgoing/finding.ts'
import { html, markupOf, paragraph, richText, subheading } from '../core/outgoing/markup.ts'
import { familyOf, notify, usersOfEmployee } from '../core/outgoing/notify.ts'
import { notifyOnce, takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import {
  type Context,
  type Handlers,
  isOwn,
  only,
  Refused,
  refuseFor,
  signedIn,
  staff,
  wrong,
} from '../core/rights/access.ts'
import { tellWriter } from '../core/rights/corrections.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Acting, createdByEmployee, modifiedByEmployee, writerOf } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { studentKnown, teachesStudent } from '../diary/readers.ts'

/** What the server says about a new meeting with a student of a class. */
export function withStudent(acting: Acting, aClass: Classyear, studentIdKey: string) {
  const { class1, section, year } = aClass
  // The key is matched with _id, while the meeting keeps the separate studentID as its studentId.
  const student = presentIn(aClass).find(each => each._id === studentIdKey)
  if (!student) throw wrong('This student is not in the class.')
  const { employee } = writerOf(acting)
  // The class label is built from three parts: class1 "5", section "B" and year 2024 give "5
  // B(2024)", and without a section "5(2024)". staffIdKey is left out when the writer has no
  // employee record.
  return {
    studentId: student.studentID,
    studentName: studentCalled(student),
    classIdp: `${class1}${section ? ` ${section}` : ''}(${year})`,
    ...(employee && { staffIdKey: employee.key }),
    ...createdByEmployee(acting),
  }
}

/**
 * The counterpart of withStudent: id and name are copied from the employee's record, and the
 * writer's own employee key goes in as mgrIdKey.
 */
export function withEmployee(acting: Acting, staffIdKey: string) {
  const { teacherID, teacherName } = acting.store.need(Employees, staffIdKey)
  const { employee } = writerOf(acting)
  // Nobody sets up a meeting with themselves. A writer without an employee record has no key to
  // compare and passes.
  if (employee?.key === staffIdKey) throw wrong('not allowed')
  return {
    staffId: teacherID,
    staffName: teacherName,
    ...(employee && { mgrIdKey: employee.key }),
    ...createdByEmployee(acting),
  }
}

/**
 * Stamped on new meetings only, so a later edit doesn't set a completed one back.
 */
const scheduled = { status: 'Scheduled' } as const

function check(_: Context, meeting: Meeting, before: Meeting | undefined) {
  // startProblem is asked only of a new meeting, so a later edit, such as completing it, isn't
  // refused on that ground. Its finding comes first; meetingProblem is reached only when it has
  // none.
  refuseFor((before ? undefined : startProblem(meeting)) ?? meetingProblem(meeting))
}

type OfTwo = StudentMeeting | StaffMeeting

/** Whose meeting it is, and who comes to it. */
function partiesOf(store: Records, meeting: OfTwo) {
  const employee = usersOfEmployee(store, meeting.staffIdKey)
  // The presence of studentIdKey tells the two kinds apart, here and in readersOf. The name in
  // whose is the student's or the employee's the meeting is about, not that of whoever set it up.
  return 'studentIdKey' in meeting
    ? { whose: meeting.studentName, both: [...familyOf(store, meeting.studentIdKey), ...employee] }
    : { whose: meeting.staffName, both: [...employee, ...usersOfEmployee(store, meeting.mgrIdKey)] }
}

/** Who reads what was noted at a meeting once it is completed, and where. */
function readersOf(store: Records, meeting: OfTwo): [readers: string[], notes: NoticePage] {
  if (!('studentIdKey' in meeting))
    return [usersOfEmployee(store, meeting.staffIdKey), { page: 'meetingNotes', employee: meeting.staffIdKey }]
  const { schoolId, studentIdKey: student } = meeting
  // These come from familyFinding for the reviews, not from familyOf, so they need not be the same
  // users that partiesOf gives.
  return [familyFinding(store, 'reviews', schoolId!, student), { page: 'review', student }]
}

/** A completed meeting stays, and the other side of one that is to come is told what has become of it. */
function follow(context: Context, meeting: OfTwo | undefined, before: OfTwo | undefined) {
  const { asker, everything: store } = context
  const known = (meeting ?? before)!
  // On a removal there is no meeting, on an insert no before; one of the two has to be there.
  const { whose, both } = partiesOf(store, known)
  // Once completed, a meeting can be neither deleted nor given another status. An edit that leaves
  // the status at Completed, say of the notes, gets through.
  if (before?.status === 'Completed' && meeting?.status !== 'Completed')
    throw wrong(meeting ? 'A completed meeting stays completed. Please set up a new one.' : 'Cannot delete')
  if (meeting && before) {
    const { schoolId, creationUId: writer, notes: was } = before
    tellWriter(context, { schoolId, writer, was, is: meeting.notes })
  }
  // Whoever makes the change isn't told of it.
  const others = both.filter(userId => userId !== asker.userId)
  // Runs only on the step to Completed, so later edits of a completed meeting don't announce it
  // again. It returns before newsOf is asked, which keeps one change from giving two messages.
  if (meeting && before && isCompleted(meeting) && !isCompleted(before)) {
    const [readers, notes] = readersOf(store, meeting)
    const held = `The meeting of ${whose} with ${meeting.creationBy} has been held`
    // Completing a meeting before its start concerns everybody who still expects it. One set for
    // 15:00 and completed at 10:00 is told to all the others, with the time and place it had;
    // completed at 16:00, it is told only to those who may read the notes.
    const [to, text] = isToCome(before)
      ? [others, `${held} already, so nobody is expected any more (${whenAndWhere(before)}).`]
      : [readers, `${held}.`]
    // Only those who can open the notes are pointed to them; the rest get the bare text.
    const reading = to.filter(userId => readers.includes(userId))
    const rest = to.filter(userId => !readers.includes(userId))
    // This comes first and runs even when rest is empty, because tellNews takes back the earlier
    // news before either group gets the new text. The second group goes through plain tell.
    tellNews(store, meeting, rest, text)
    tell(store, meeting, reading, `${text} You can read what was noted.`, notes)
    return
  }
  // A change without a user behind it sends no news, nor does one for which newsOf finds nothing
  // to say.
  const news = asker.userId && newsOf(meeting, before)
  if (!news) return
  const text = `Meeting of ${whose} with ${known.creationBy}: ${news}`
  // When this yields nothing, the asker is told to pass the word on in person. A removed meeting
  // gets no page to open.
  if (!tellNews(store, known, others, text, meeting && shownAs(meeting)))
    notify(store, [asker.userId], {
      schoolId: known.schoolId!,
      text: `Nobody else is signed in, so please tell them yourself. ${text}`,
    })
}

/** The newest word on a meeting takes the place of the earlier ones. */
function tellNews(store: Records, meeting: Meeting, to: readonly string[], text: string, opens?: NoticePage) {
  takeBackNews(store, meeting._id, text)
  return tell(store, meeting, to, text, opens)
}

function tell(store: Records, { _id: id, schoolId }: Meeting, to: readonly string[], text: string, opens?: NoticePage) {
  // A Meeting doesn't say which kind it is, so its id is looked up in both. If neither has it, the
  // notice goes out without about.
  const kind = [StudentMeetings, StaffMeetings].find(each => store.get(each, id))
  return notifyOnce(store, to, {
    schoolId: schoolId!,
    text,
    opens,
    ...(kind && { about: { cache: kind.cache, id } }),
  })
}

/**
 * Both are needed: a meeting still Scheduled whose start has passed no longer counts, and neither
 * does a missing one.
 */
const isToCome = (meeting: Meeting | undefined) => meeting?.status === 'Scheduled' && meeting.startDtTime > new Date()
/** The dashboards list what is to come. */
const shownAs = (meeting: Meeting): NoticePage | undefined =>
  isToCome(meeting) ? { page: 'meetings', record: meeting._id } : undefined
/**
 * Empty parts drop out, so without a link the text is just the moment and the place. newsOf also
 * compares these texts to find out whether anything changed.
 */
const whenAndWhere = ({ startDtTime, meetInfo, meetingURL }: Meeting) =>
  [dayjs(startDtTime).format(momentFormat), meetInfo, meetingURL].filter(Boolean).join(', ')

function newsOf(meeting: Meeting | undefined, before: Meeting | undefined) {
  // What wasn't to come before is news only if it is now: a new meeting, or a past one moved to a
  // later day. Anything else, such as editing an old meeting, gives a falsy result and stays
  // silent.
  if (!isToCome(before)) return meeting && isToCome(meeting) && whenAndWhere(meeting)
  const known = whenAndWhere(before!)
  if (!meeting) return `doesn’t take place (${known})`
  // Only the moment, the place and the link count. Moving from Room 4 to Room 7 gives "now …, Room
  // 7 (was …, Room 4)", while a change of the notes alone gives false.
  return whenAndWhere(meeting) !== known && `now ${whenAndWhere(meeting)} (was ${known})`
}

/** Not what colleagues prepare about the own child. */
const holdsInClass = (context: Context, { classId, studentIdKey, creationUId }: StudentMeeting) =>
  context.opensClass(classId, 'staff') &&
  (!context.isOwnStudent(studentIdKey) || !creationUId || isOwn(context, creationUId))

/** An approver who isn't of the management has to do with the own meetings only. */
const convenes = (context: Context, meeting: StaffMeeting) =>
  context.is(management) || (context.is(staffRoles) && isOwn(context, meeting.creationUId))
const isAbout = ({ isEmployee }: Context, meeting: StaffMeeting) => isEmployee(meeting.staffIdKey)
/**
 * Enough to learn of the meeting, not to read its notes before it is completed; the rules and the
 * history ask keeps for that.
 */
const knows = (context: Context, meeting: StaffMeeting) => convenes(context, meeting) || isAbout(context, meeting)
/** Nobody rewrites what was noted about themselves. */
const keeps = (context: Context, meeting: StaffMeeting) => convenes(context, meeting) && !isAbout(context, meeting)

const isCompleted = ({ status }: Meeting) => status === 'Completed'
/** What both sides know of a meeting to come. Whoever prepares it has notes that nobody else reads before it is held. */
const appointed = ['status', 'startDtTime', 'endDtTime', 'meetInfo', 'meetingURL', 'creationBy', 'staffIdKey'] as const

export const rules = [
  rule(StudentMeetings, {
    read: [
      { who: staffRoles, if: holdsInClass },
      {
        who: 'signedIn',
        // Being named in the meeting is enough here, without any right to the class. The fields
        // leave out the notes, also after completion; those are read through the history.
        if: ({ isOwnStudent, isEmployee }, { studentIdKey, staffIdKey }) =>
          isOwnStudent(studentIdKey) || isEmployee(staffIdKey),
        fields: [...appointed, 'studentIdKey', 'studentName', 'classIdp'],
      },
    ],
    write: [{ who: staffRoles, if: holdsInClass }],
    fixed: ['classId', 'studentIdKey'],
    check,
    // Names and class label are copied once, on insert, where withStudent also refuses a student
    // who isn't in the class. An update stamps only who modified it, and the copies still match
    // because classId and studentIdKey are fixed.
    stamp: (context, { classId, studentIdKey }, before) =>
      before
        ? modifiedByEmployee(context)
        : { ...scheduled, ...withStudent(context, context.classOf(classId), studentIdKey) },
    follow,
  }),
  rule(StaffMeetings, {
    read: [
      {
        who: 'signedIn',
        // The whole record, notes included. Somebody of the management who is the subject of a
        // meeting knows of it but doesn't keep it, so until it is completed only the fields of the
        // next entry are theirs.
        if: (context, meeting) => knows(context, meeting) && (isCompleted(meeting) || keeps(context, meeting)),
      },
      { who: 'signedIn', if: isAbout, fields: [...appointed, 'mgrIdKey', 'staffId', 'staffName'] },
    ],
    insert: leaders,
    update: [{ who: leaders, if: keeps }],
    remove: [{ who: leaders, if: keeps }],
    fixed: ['staffIdKey'],
    check,
    // As with students, the copied name holds because staffIdKey is fixed. withEmployee refuses a
    // meeting with oneself, on insert only.
    stamp: (context, { staffIdKey }, before) =>
      before ? modifiedByEmployee(context) : { ...scheduled, ...withEmployee(context, staffIdKey) },
    follow,
  }),
]

const latestFirst = { sort: { startDtTime: -1 } } as const

/**
 * The notes come as a separate argument, so that leaving them out is the caller's decision and the
 * meeting's own notes are never shown by accident.
 */
const entryOf = (context: Context, { startDtTime, status, creationBy, meetInfo }: Meeting, notes?: string) => [
  subheading(`${askersClock(context)(startDtTime)} (${status})`),
  creationBy && paragraph(html`<b>Meeting with</b> ${creationBy}`),
  meetInfo && paragraph(html`<b>Meeting Info:</b> ${meetInfo}`),
  notes && html`<blockquote>${richText(notes)}</blockquote>`,
]

/**
 * Lists every meeting it is given, so callers must filter beforehand. Only the notes are held back
 * here: those of a completed meeting are shown, those of another one only if prepares agrees.
 */
const historyOf = <M extends Meeting>(
  context: Context,
  meetings: M[],
  prepares: (context: Context, meeting: M) => boolean,
) =>
  markupOf(
    meetings.length
      ? meetings.map((each, index) => [
          index > 0 && html`<hr>`,
          entryOf(context, each, isCompleted(each) || prepares(context, each) ? each.notes : undefined),
        ])
      : paragraph('No meetings yet'),
  )

/**
 * The first text follows the date and the second the name, with a full stop added: "… may not take
 * place: (name) is absent. Please ask the school."
 */
const outcomes = {
  left: ['doesn’t take place', 'has left the school'],
  back: ['takes place after all', 'is at the school again'],
  // It may still be held, by telephone say.
  absent: ['may not take place', 'is absent. Please ask the school'],
} as const

/** Whoever was to meet somebody hears of it when that one has left or comes back, and of an absence on the day itself. */
export function tellOfMeetings(store: Records, person: Teacher | Student, now: keyof typeof outcomes) {
  const { _id } = person
  const name = 'teacherName' in person ? person.teacherName : studentCalled(person)
  const [outcome, why] = outcomes[now]
  // The users of the person concerned, who are left out below as they know already.
  const own = usersOfEmployee(store, _id)
  const midnight = momentOn(addDays(today(), 1))
  // Leaving or coming back touches all meetings ahead, an absence only those until midnight.
  // Reported at 10:00, it reaches a meeting at 14:00 today but not one at 9:00 tomorrow.
  const ahead = { $gte: new Date(), ...(now === 'absent' && { $lt: midnight }) }
  const toCome = { status: 'Scheduled', startDtTime: ahead } as const
  // The person may be on either side, so the id is compared with both keys of each kind.
  for (const meeting of [
    ...store.find(StudentMeetings, { ...toCome, $or: [{ staffIdKey: _id }, { studentIdKey: _id }] }),
    ...store.find(StaffMeetings, { ...toCome, $or: [{ staffIdKey: _id }, { mgrIdKey: _id }] }),
  ]) {
    const { whose, both } = partiesOf(store, meeting)
    const others = both.filter(userId => !own.includes(userId))
    const when = formatDay(dayAt(meeting.startDtTime))
    const text = `The meeting of ${whose} on ${when} ${outcome}: ${name} ${why}.`
    // Notice of a leaver opens no page, since the open lists below leave out meetings with people
    // whose status is false. tellNews makes a return replace the news of the leaving.
    tellNews(store, meeting, others, text, now === 'left' ? undefined : shownAs(meeting))
  }
}

export function passOnMeetings(store: Records, gone: Teacher) {
  // An employee whose status is already false has left, so an absence isn't passed on.
  if (gone.status) tellOfMeetings(store, gone, 'absent')
}

/** For a condition: not among those who have left. */
const present = ({ store }: Context, kind: typeof Employees | typeof Students = Employees) => ({
  $nin: store.find<typeof Employees | typeof Students>(kind, { status: false }).map(each => each._id),
})

/** How many earlier meetings stand in an employee's row. The history has all. */
const earlierShown = 5

export const methods: Handlers = {
  oneMainsumm: staff((context, { classId, id }) => {
    // The history is limited to this one class, and the id is looked up for staff before anything
    // is read.
    const held = { classId: context.classOf(classId, 'staff')._id, studentIdKey: id }
    return historyOf(context, context.store.find(StudentMeetings, held, latestFirst), holdsInClass)
  }),
  oneMainStdsumm: signedIn((context, { id }) => {
    const { _id: studentIdKey } = studentKnown(context, id)
    // Families find these among the reviews.
    if (!teachesStudent(context, studentIdKey) && !familyFinds(context, 'reviews', studentIdKey)) throw new Refused()
    // Unlike oneMainsumm, this spans all classes of the student. holdsInClass is asked for each
    // meeting with its own classId, so notes still in preparation show only where the asker holds
    // that class.
    return historyOf(context, context.store.find(StudentMeetings, { studentIdKey }, latestFirst), holdsInClass)
  }),
  oneMainStaffsumm: signedIn((context, { id }) => {
    if (!context.is(leaders) && !context.isEmployee(id)) throw new Refused()
    const meetings = context.store.find(StaffMeetings, { staffIdKey: id }, latestFirst)
    // An approver gets the meetings they set up, and an employee also those about themselves.
    // Passing keeps instead of knows holds back the notes on oneself until completion.
    return historyOf(
      context,
      meetings.filter(meeting => knows(context, meeting)),
      keeps,
    )
  }),
  onemainstafflist: only(leaders)((context, schoolId, before) => {
    const { store } = context
    // The slice below counts on this order to take the newest ones. A meeting starting exactly at
    // before is left out.
    const earlier = store.find(StaffMeetings, { schoolId, startDtTime: { $lt: before } }, latestFirst)
    // Filtered before the rows are cut, so meetings the asker may not know of don't use up places:
    // of nine earlier ones with six known, five are shown, not fewer.
    const byEmployee = groupBy(
      earlier.filter(meeting => knows(context, meeting)),
      meeting => meeting.staffIdKey,
    )
    // The rows come from the employees rather than the meetings, so somebody without earlier
    // meetings still has a row, with an empty recl.
    const employees = store.find(Employees, { schoolID: schoolId, status: true }, { sort: { teacherName: 1 } })
    const staffl = employees.map(({ _id, teacherID, teacherName }) => ({
      _id,
      staffId: teacherID,
      staffName: teacherName,
      recl: (byEmployee.get(_id) ?? [])
        .slice(0, earlierShown)
        .map(meeting => ({ recid: meeting._id, dt: meeting.startDtTime, stat: meeting.status })),
    }))
    // stafflkey holds the ids in the order of the rows, ready to be handed on as a list of
    // employees.
    return { staffl, stafflkey: staffl.map(row => row._id) }
  }),
}

/**
 * The two open lists leave out meetings in which either side has status false, with the ids looked
 * up when the condition is built. The lists by class, by employee and by record keep them, so past
 * meetings with leavers can still be found there.
 */
export const publications: Publishers = {
  oneononeOpen: signedIn((context, now) => [
    records(StudentMeetings, {
      ...studentMeetings(context.asker.role?.alist?.addInfo, now),
      staffIdKey: present(context),
      studentIdKey: present(context, Students),
    }),
  ]),
  oneononeStaffOpen: signedIn((context, now) => [
    records(StaffMeetings, {
      ...staffMeetings(context.asker.role?.alist?.addInfo, now),
      staffIdKey: present(context),
      mgrIdKey: present(context),
    }),
  ]),
  oneononecls: staff(({ classOf }, _, classId) => [
    records(StudentMeetings, { classId: classOf(classId, 'staff')._id }),
  ]),
  oneononeRec: staff((_context, _school, _id) => [records(StudentMeetings, { _id })]),
  oneononestaff: only(leaders)((_context, _school, from, employees) => [
    records(StaffMeetings, { staffIdKey: { $in: employees }, startDtTime: { $gte: from } }),
  ]),
  oneononeStaffRec: only(leaders)((_context, _school, _id) => [records(StaffMeetings, { _id })]),
}
