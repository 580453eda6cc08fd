/*
 * Takes requests for student leave from asking through comments, approval and withdrawal, and
 * tells those concerned at each step. One request becomes a record for each class chosen, and
 * takenBackWith finds the records that belong together again. Deciders, the rest of the family and
 * the bus are told by separate helpers; the set of users that tellDeciders returns keeps the bus
 * news from reaching somebody twice. When a class, a post or a teacher's presence changes, the
 * waiting requests are found again and put to whoever decides now.
 */
import { isDeepStrictEqual } from 'node:util'
import { servesClass } from '../../../contract/access.ts'
import { StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { notDeleted, type StudentLeaveRequest, takenBackWith } from '../../../contract/attendance/leave.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import { type Classyear, isRoute } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { className } from '../../../contract/classes/names.ts'
import { atWorkIn, leadsClass, presentOn } from '../../../contract/classes/stays.ts'
import { dayOf, today } from '../../../contract/days.ts'
import type { NoticePage } from '../../../contract/messages/notice.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Selector } from '../../../contract/query.ts'
import { groupBy } from '../../../contract/sums.ts'
import { tellFamily } from '../../core/outgoing/finding.ts'
import { holdersOf, notify, staffOf, usersOfEmployee } from '../../core/outgoing/notify.ts'
import { orAlso } from '../../core/outgoing/presence.ts'
import { notifyOnce, takeBackNews } from '../../core/outgoing/told.ts'
import { newId, type Records } from '../../core/records/records.ts'
import { type Context, type Handlers, Refused, signedIn, staff, wrong } from '../../core/rights/access.ts'
import { created, writerOf } from '../../core/rights/writer.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { studentFollowed } from '../access.ts'
import { dated, daysOfLeave } from '../days.ts'
import { isKnown, isMain, isVouchedFor } from './leaveDays.ts'
import { classAtWork } from './rollCalls.ts'

/** A request for days to come would else wait on the desk of a main class that no longer has the child. */
export function passOnRequests(store: Records, aClass: Classyear, before?: Classyear) {
  // Only a change of a main class moves requests on. The earlier state is asked too, as the class
  // may just have stopped being one.
  if (![aClass, before].some(each => each?.typeOfClass === 'Main')) return
  const { schoolID, studentList = [] } = aClass
  // Who was there by mistake is no longer on the list.
  const members = [...studentList, ...(before?.studentList ?? [])].map(each => each._id!)
  for (const leave of requestsAhead(store, { studentID: { $in: members } })) {
    const { cls, selectClass, studentID } = leave
    const [days] = dated(leave)
    // A request without dates can't be placed in a class, and one addressed to a club or a route
    // stays where it is.
    if (!days || !isMain(store, cls)) continue
    // The later of the two days: leave from the 10th, looked at on the 6th, is judged by the class
    // of the 10th, while leave already running is judged by today's. Days are texts that sort by
    // date, so the second after sorting is the later.
    const first = [dayOf(days.leaveStartDate), today()].sort()[1]!
    const classes = store
      .find(Classes, { schoolID, typeOfClass: 'Main', status: true }, { sort: { year: 1 } })
      .filter(aClass => presentOn(aClass, first).some(each => each._id === studentID))
    const next = classes[0]?._id
    // Nothing moves if the child has no main class on that day, or if one of its classes is
    // already among those asked.
    if (!next || classes.some(aClass => selectClass.includes(aClass._id))) continue
    // The old class is replaced in both places: cls A with A and a route chosen becomes cls B with
    // B and the route. The other choices stay.
    const set = { cls: next, selectClass: selectClass.map(id => (id === cls ? next : id)) }
    askAnew(store, [store.update(StudentLeaves, leave._id, { set })])
  }
}

/**
 * Leave that has begun but still runs counts as ahead, since it is the last day that is compared
 * with today.
 */
const requestsAhead = (store: Records, of: Selector<StudentLeaveRequest>) =>
  store
    .find(StudentLeaves, { ...waitingLeaves(store), ...of })
    .filter(leave => dated(leave).some(({ leaveEndDate }) => dayOf(leaveEndDate) >= today()))

/**
 * Somebody else may have taken the request back while it was still on a screen, so a missing one
 * gets a message of its own.
 */
function requestOf({ store }: Context, id: string) {
  const request = store.get(StudentLeaves, id)
  if (!request) throw wrong('This request no longer exists.')
  return request
}

/**
 * Spaces alone don't count as a note, and what is kept is trimmed.
 */
function noteIn(text: string) {
  const note = text.trim()
  if (!note) throw wrong('A note is needed.')
  return note
}

/**
 * Refuses an empty text by throwing, so callers build the comment before they change the store.
 */
const commentBy = (context: Context, text: string) => ({
  commentedBy: writerOf(context).name,
  comment: noteIn(text),
  commentDateTime: new Date(),
})

/**
 * Tells those who decide on it, and each of them once: who leads a class, and where none of them is there, the office. What is approved
 * is on neither's list.
 */
function tellDeciders(
  store: Records,
  leaves: StudentLeaveRequest[],
  text: string,
  writer = leaves[0]!.creationId,
  tell: typeof notifyOnce = notifyOnce,
) {
  // School and child are read from the first record, so the list must not be empty and must belong
  // to one child.
  const { schoolID: schoolId, studentID: student } = leaves[0]!
  // Starts with the writer, who therefore hears nothing of what they wrote themselves.
  const told = new Set([writer])
  for (const { _id: id, cls, leaveStatus } of leaves) {
    const aClass = store.need(Classes, cls)
    const leading = atWorkIn(aClass).filter(({ _id }) => leadsClass(aClass, _id))
    const leaders = leading.flatMap(({ _id }) => usersOfEmployee(store, _id))
    const waits = leaveStatus === 'applied'
    // A waiting request opens on the page of the class where it can be decided; one already
    // approved opens the child's attendance at that record.
    const forLeader: NoticePage = waits
      ? { page: 'studentLeave', class: cls }
      : { page: 'attendance', student, record: id }
    const forOffice: NoticePage | undefined = waits ? { page: 'studentLeaves' } : undefined
    // The office is looked up by a function, so that orAlso can ask for it depending on the
    // leaders.
    for (const userId of orAlso(store, leaders, () => holdersOf(store, schoolId, ['attendancestd']))) {
      const opens = leaders.includes(userId) ? forLeader : forOffice
      // The link to the record lets takeBackNews withdraw this news when the request is deleted.
      // Whoever decides for two of the classes hears only for the first, as the set already holds
      // them then.
      if (!told.has(userId)) tell(store, [userId], { schoolId, text, opens, about: { cache: StudentLeaves.cache, id } })
      told.add(userId)
    }
  }
  // Includes the writer, so the caller can leave out all of them when it tells the bus.
  return told
}

const asksFor = (store: Records, leaves: StudentLeaveRequest[]) =>
  `${leaves[0]!.creationBy ?? 'The family'} has asked for ${leaveOf(store, leaves)}`

/** Whoever decides on these requests now hears of them. */
function askAnew(store: Records, waiting: StudentLeaveRequest[]) {
  // Records of one request share the same selector, and its text serves as the key. Three waiting
  // records of which two belong together thus lead to two rounds of news.
  for (const [leave] of groupBy(waiting, each => JSON.stringify(takenBackWith(each))).values()) {
    // Read again from the store, so that the text names all classes of the request and not just
    // those that were passed in.
    const leaves = store.find(StudentLeaves, takenBackWith(leave!))
    tellDeciders(store, leaves, asksFor(store, leaves))
  }
}

/**
 * Goes by the class teacher noted on an active class; isMeant narrows the classes further.
 */
function askIn(store: Records, teacher: Teacher, isMeant: (aClass: Classyear) => boolean) {
  const classes = store.find(Classes, { 'classTeacher._id': teacher._id, status: true }).filter(isMeant)
  askAnew(store, requestsAhead(store, { cls: { $in: classes.map(each => each._id) } }))
}

/** Others decide in the classes of a teacher who is away. */
export const passOnStudentLeave = (store: Records, teacher: Teacher) => askIn(store, teacher, () => true)

/** The same where a teacher begins or ends. */
export function followPosts(store: Records, teacher: Teacher, before: Teacher) {
  const postIn = ({ clsList }: Teacher, aClass: Classyear) =>
    clsList?.find(({ cls, year }) => cls === className(aClass) && year === aClass.year)
  // Compared by content, since equal entries are still different objects. A class in neither list
  // gives undefined twice and is left alone.
  askIn(store, teacher, aClass => !isDeepStrictEqual(postIn(teacher, aClass), postIn(before, aClass)))
}

/** Which leave is meant: whose, from what and when. */
function leaveOf(store: Records, leaves: StudentLeaveRequest[]) {
  // The records share child and days, so the first speaks for all; only the classes are gathered
  // from each.
  const [leave] = leaves
  const classes = leaves.map(({ cls }) => className(store.need(Classes, cls)))
  return `leave for ${studentCalled(store.get(Students, leave!.studentID) ?? {})} (${classes.join(', ')}) ${daysOfLeave(leave!)}`
}

/** Tells the others of the family what somebody has asked for or decided. */
function tellRestOfFamily({ store, asker }: Context, leaves: StudentLeaveRequest[], whatOf: (leave: string) => string) {
  // The news opens the first record, though the text covers all of them. The asker is left out,
  // having just done it.
  const { _id: record, schoolID, studentID: _id } = leaves[0]!
  const text = () => whatOf(leaveOf(store, leaves))
  const opens = { page: 'attendance', record } as const
  tellFamily(store, 'attendance', { student: { _id, schoolID }, text, opens, but: [asker.userId] })
}

/** Whoever drives, and who plans the routes, decides on no leave and has to know for whom not to wait. */
function tellBus(
  { store, asker }: Context,
  leaves: StudentLeaveRequest[],
  whatOf: (leave: string) => string,
  told: ReadonlySet<string | undefined> = new Set([asker.userId]),
) {
  for (const leave of leaves) {
    const { cls, schoolID: schoolId } = leave
    // The bus hears only of leave on a route, and only where isVouchedFor agrees. Records of
    // ordinary classes are passed over.
    if (!isRoute(store.need(Classes, cls)) || !isVouchedFor(store, leave)) continue
    const crew = [...staffOf(store, cls), ...holdersOf(store, schoolId, ['gpsadmin'])]
    // Made anew for each record, so the crew reads the name of its own route and not the other
    // classes of the request.
    const text = whatOf(leaveOf(store, [leave]))
    notify(store, crew, { schoolId, text, opens: { page: 'bus', class: cls }, but: [...told] })
  }
}

export const methods: Handlers = {
  leaveStudentApply: signedIn((context, request) => {
    const { store } = context
    const { selectClass, leaveNote } = request
    const { _id: studentID, schoolID = '', currClasses = [] } = studentFollowed(context, request.studentID!)
    // The form may have been opened before the child changed class, so every chosen class must
    // still be one of its current ones.
    if (!selectClass.every(id => currClasses.some(each => each.classId === id)))
      throw wrong('The classes of the student have changed. Choose again.')
    const [days] = dated(request)
    if (!days) throw wrong('Leave Start Date is missing')
    const { leaveStartDate, leaveEndDate } = days
    // Equal dates pass, as that is leave for one day.
    if (leaveEndDate < leaveStartDate) throw wrong('The leave would end before it starts.')
    const asked = {
      type: 'studentLeave',
      schoolID,
      studentID,
      selectClass,
      leaveStartDate,
      leaveEndDate,
      leaveNote,
      leaveStatus: 'applied',
      ...created(context),
    } as const
    // The set drops a class chosen twice, and isKnown the classes already asked for. Choosing A, A
    // and B with B known leaves one record, for A, which still lists the whole choice in
    // selectClass.
    const leaves = [...new Set(selectClass)]
      .map(cls => ({ ...asked, _id: newId(), cls }))
      .filter(leave => !isKnown(store, leave))
    // Refused only if nothing new is left; a request that is new for some of the classes goes
    // through for those.
    if (!leaves.length)
      throw wrong(`Leave ${daysOfLeave(asked)} has been asked for already. It needs no second request.`)
    for (const leave of leaves) store.put(StudentLeaves, leave)
    const news = () => asksFor(store, leaves)
    // Those who decide are told only where the family asks. Otherwise told stays undefined and
    // tellBus falls back to leaving out just the asker.
    const told = context.isOwnStudent(studentID) ? tellDeciders(store, leaves, news()) : undefined
    tellRestOfFamily(context, leaves, news)
    tellBus(context, leaves, news, told)
  }),

  addCommentL: signedIn((context, id, text) => {
    const { store, asker, is, studentOf } = context
    const request = requestOf(context, id)
    // The office and whoever serves the class may comment; for others studentOf is asked, and its
    // result isn't used.
    if (!is(studentOffice) && !servesClass(asker.role, request.cls)) studentOf(request.studentID)
    const comment = commentBy(context, text)
    store.update(StudentLeaves, id, { push: { comment } })
    const said = (leave: string) => `${comment.commentedBy} on the ${leave}: ${comment.comment}`
    tellRestOfFamily(context, [request], said)
    // Passes notify in place of notifyOnce, because each comment is news of its own while a
    // request is to be announced once. The asker is given as writer, as the one who comments
    // needn't be the one who made the request.
    const told = context.isOwnStudent(request.studentID)
      ? tellDeciders(store, [request], said(leaveOf(store, [request])), asker.userId, notify)
      : undefined
    tellBus(context, [request], said, told)
  }),

  stdLeaveDel: signedIn((context, id) => {
    const { store, studentOf } = context
    const request = requestOf(context, id)
    studentOf(request.studentID)
    if (request.leaveStatus === 'approved') throw wrong(notDeleted)
    const leaves = store.find(StudentLeaves, takenBackWith(request))
    // Takes back the records of all classes asked together, and with each the news that pointed to
    // it.
    for (const { _id } of leaves) {
      store.remove(StudentLeaves, _id)
      takeBackNews(store, _id)
    }
    // The removed records are still at hand in the list, which is enough for the texts that name
    // child, classes and days.
    const news = (leave: string) => `${writerOf(context).name} has taken back the request for ${leave}`
    tellRestOfFamily(context, leaves, news)
    tellBus(context, leaves, news)
  }),

  approveStudLeave: staff((context, id, note, _by, meant) => {
    const request = requestOf(context, id)
    const { leaveStatus } = request
    // Comes before either branch, so approving and taking an approval back go through the same
    // check on the class.
    classAtWork(context, request.cls)
    if (meant === 'slip') {
      if (leaveStatus !== 'approved') throw wrong('This request is not approved.')
      // An empty reason throws here, before the approval is touched.
      const comment = commentBy(context, note)
      // The request waits again and can be approved anew. The note of the approval goes, and
      // isRevoked marks that there had been one.
      context.store.update(StudentLeaves, id, {
        set: { leaveStatus: 'applied', isRevoked: true },
        unset: ['ackNote'],
        push: { comment },
      })
      // The bus hears that the approval is gone, and only the family hears the reason.
      tellBus(context, [request], leave => `The ${leave} is no longer approved.`)
      return tellRestOfFamily(context, [request], leave => `The ${leave} is no longer approved: ${comment.comment}`)
    }
    // Two people may have the same request open; the second is told so and doesn't overwrite the
    // first one's note.
    if (leaveStatus === 'approved') throw wrong('Somebody else has approved this request.')
    const ackNote = noteIn(note)
    // Clears the mark of an earlier withdrawal, so an approved record doesn't carry both states.
    const approved = context.store.update(StudentLeaves, id, {
      set: { leaveStatus: 'approved', ackNote },
      unset: ['isRevoked'],
    })
    tellRestOfFamily(context, [approved], leave => `The ${leave} has been approved: ${ackNote}`)
    tellBus(context, [approved], leave => `The ${leave} has been approved.`)
  }),
}

/** The requests that wait. What was asked for a child that has left the school needs no answer, unless it comes back. */
export const waitingLeaves = (store: Records): Selector<StudentLeaveRequest> => ({
  leaveStatus: 'applied',
  studentID: { $nin: store.find(Students, { status: false }).map(each => each._id) },
})

/**
 * Decides which leave records a client is sent: a family or follower gets those of one student in
 * whatever state, staff only those that still wait.
 */
export const publications: Publishers = {
  leaveAppsStudent: signedIn((context, _school, student) => [
    records(StudentLeaves, { studentID: studentFollowed(context, student)._id }),
  ]),
  studLvRqsts: staff((context, _school, classId) => {
    // For one class the check lies in classAtWork, and its _id makes the selector. Only "ALL",
    // which spans the classes, needs the office role.
    if (classId !== 'ALL')
      return [records(StudentLeaves, { cls: classAtWork(context, classId)._id, ...waitingLeaves(context.store) })]
    if (!context.is(studentOffice)) throw new Refused()
    return [records(StudentLeaves, waitingLeaves(context.store))]
  }),
}
