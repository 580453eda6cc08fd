/*
 * Keeps one attendance record per student for a school-wide parent-teacher meeting and decides who
 * may read and change it. The management creates a meeting and prepares it, which fills in the
 * records; showSklPtm then opens it to the staff, who enter who came. daily repeats the
 * preparation for meetings that are not over, so names, classes and contacts stay current until
 * the last day. Cleaning up turns on modiDate: a record that has it counts as the staff's entry
 * and survives both a student's leaving and the deletion of the meeting.
 */
import { management, staff as staffRoles } from '../../contract/access.ts'
import { belongsOn, dayOf, today } from '../../contract/days.ts'
import { DeletedPtms, PtmAttendances, Ptms } from '../../contract/meetings/kinds.ts'
import { periodProblem } from '../../contract/meetings/period.ts'
import type { SchoolPtmAttendance, SchoolPtmMeeting } from '../../contract/meetings/ptm.ts'
import { contactsOf } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import type { Student, studentClsSchema } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, once, refuseFor, staff, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { createdByEmployee, modifiedByEmployee } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

const words = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' ')
const nameOf = (of: studentClsSchema | undefined) => words(of?.class1, of?.section)

/** What the staff want to know at the desk, as it is now. */
function introduction(student: Student) {
  const { _id, studentID, studentName = '', currClasses = [] } = student
  // Only an explicit false ends a class; an entry without a status counts as current.
  const classes = currClasses.filter(each => each.status !== false)
  const main = mainAmong(classes)
  // The year is that of the first current class. With no classes the callback never runs, so
  // classes[0]! is never read from an empty list.
  const others = classes.filter(each => each.type !== 'Main' && each.year === classes[0]!.year)
  return {
    stdID: _id,
    studentID,
    studentName,
    mainClass: nameOf(main),
    mainClassID: main?.classId ?? '',
    otherGroups: others.map(each => each.classDescription || nameOf(each)).join(', '),
    otherGroupsID: others.map(each => each.classId).join(','),
    contactList: contactsOf(student)
      .map(each => words(each.name, each.relation && `(${each.relation})`, each.mobileNo))
      .join(', '),
  }
}

/**
 * The last day still counts: a meeting that ends today is over from tomorrow.
 */
export const isOver = ({ endDate }: SchoolPtmMeeting) => dayOf(endDate) < today()

/** Who has left the school is no longer expected. What the staff have entered stays. */
function dropLeavers(store: Records, meeting: SchoolPtmMeeting) {
  // A student who is missing altogether is treated like one whose status is off.
  for (const { _id, stdID, modiDate } of store.find(PtmAttendances, { pId: meeting._id }))
    if (!modiDate && !store.get(Students, stdID)?.status) store.remove(PtmAttendances, _id)
}

/** A meeting that is over keeps the classes of its time, and gets nobody who came to the school after it. */
export function prepare(store: Records, meeting: SchoolPtmMeeting) {
  const schoolID = meeting.schoolID!
  // Only doj is handed to belongsOn, so a leaving date plays no part in it; those who left are
  // already out through status: true.
  const students = store
    .find(Students, { schoolID, status: true })
    .filter(({ doj }) => belongsOn(meeting.endDate, { doj }))
  if (!isOver(meeting)) dropLeavers(store, meeting)
  return students.map(student => {
    // Built from both ids, so a repeated run finds the same record instead of adding a second:
    // meeting GRN-ptm-2 and studentID 7 give GRN-ptm-2-7.
    const _id = `${meeting._id}-${student.studentID}`
    const entered = store.get(PtmAttendances, _id)
    // Once the meeting is over, existing records come back untouched, but a student without one
    // still gets it, so a past meeting can be prepared for the first time.
    if (entered && isOver(meeting)) return entered
    // entered is spread first: what introduction returns overwrites the old values, while fields
    // it does not return, such as whoAttend and teach, are carried over.
    return store.put(PtmAttendances, {
      ...entered,
      _id,
      schoolID,
      pId: meeting._id,
      campaignType: 'SchoolPtm',
      ...introduction(student),
    })
  })
}

/** Once prepared, a meeting expects also who has come to the school since, and knows where each is now. */
export function daily(store: Records) {
  // A meeting without a single record is left alone until the management prepares it.
  const meetings = store.find(Ptms).filter(each => !isOver(each) && store.first(PtmAttendances, { pId: each._id }))
  for (const meeting of meetings) prepare(store, meeting)
}

/** What was noted of the families stays with the children. A meeting of which nothing was leaves nothing behind. */
function keepVisits(store: Records, { recType: _, ...meeting }: SchoolPtmMeeting) {
  const visits = store.find(PtmAttendances, { pId: meeting._id })
  // One record with a modiDate is enough to keep the meeting, and then the untouched records stay
  // as well. ptmStdDet reads DeletedPtms beside Ptms for a child's history.
  if (visits.some(each => each.modiDate)) store.put(DeletedPtms, meeting)
  else for (const { _id } of visits) store.remove(PtmAttendances, _id)
}

/** The management may work on a meeting at any time, the staff while it is shown. */
const openMeetings = once(context => {
  // Only Ptms is read, so the id of a deleted meeting is absent and isOpen turns down its
  // remaining records, for the management too.
  const shown = (meeting: SchoolPtmMeeting) => meeting.showHide && finds(context, 'parentMeetings')
  return new Set(context.store.find(Ptms).flatMap(each => (context.is(management) || shown(each) ? each._id : [])))
})
const isOpen = (context: Context, { pId }: SchoolPtmAttendance) => openMeetings(context).has(pId)

/** As in the students' own records. */
const seesNumbers = once(context => context.is(['teacher', ...management]) && finds(context, 'studentContacts'))

const arrival = ['ptcAttend', 'reportTime', 'whoAttend', 'guardian'] as const
const listed = ['pId', 'studentID', 'studentName', 'mainClass', ...arrival] as const
const visit = ['otherGroups', 'whoApp', 'teach'] as const

export const rules = [
  rule(Ptms, {
    read: [{ who: management }, { who: staffRoles, if: (_, meeting) => meeting.showHide }],
    write: management,
    check: (_, meeting) => refuseFor(periodProblem(meeting)),
    stamp: (context, _, before) =>
      before ? modifiedByEmployee(context) : { campaignType: 'SchoolPtm' as const, ...createdByEmployee(context) },
    // No new meeting means a deletion, and before then holds what was deleted. On a create or
    // update the || stops at meeting.
    follow: ({ everything }, meeting, before) => meeting || keepVisits(everything, before!),
  }),
  rule(PtmAttendances, {
    read: [
      { who: staffRoles, if: isOpen, fields: [...listed, ...visit] },
      { who: staffRoles, if: (context, record) => seesNumbers(context) && isOpen(context, record) },
    ],
    update: [{ who: staffRoles, if: isOpen }],
    stamp: context => modifiedByEmployee(context),
  }),
]

export const methods: Handlers = {
  prepareSklPtm: managers(({ store }, id) => void prepare(store, store.need(Ptms, id))),
  showSklPtm: managers((context, id, _user, _employee, _name, _now, showHide) => {
    // Asked only when the meeting is to be shown; hiding needs no records. showHide is the sixth
    // argument after the context, so the unused ones before it must keep their places.
    if (showHide && !context.store.first(PtmAttendances, { pId: id }))
      throw wrong('Press “Prepare” first: until then the staff find no student in this PTM.')
    context.store.update(Ptms, id, { set: { showHide, ...modifiedByEmployee(context) } })
  }),
}

export const publications: Publishers = {
  ptmSchoolList: managers(() => [records(Ptms)]),
  ptmSchoolListActive: staff(() => [records(Ptms, { showHide: true })]),
  ptmSchoolListOne: staff((_, pId) => [
    records(Ptms, { _id: pId }),
    records(PtmAttendances, { pId }, { fields: ['recType', 'schoolID', ...listed] }),
  ]),
  ptmSchoolUpdAns: staff((_, _id) => [records(PtmAttendances, { _id })]),
}
