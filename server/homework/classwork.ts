/*
 * Handles class work together with the comments and responses to it, which share one collection: a
 * post names its work in `parentId`, and `noComments` or `noResponse` tells which of the two it
 * is. The predicates at the top decide who manages a work, takes part in it or reads its posts,
 * and `rules` ties them to reading and writing. The methods check the same predicates themselves
 * before they write to the store. A work goes from draft to active to closed through
 * `clsWorkNotify`, which also tells the families, while later edits and removals reach them
 * through `follow`.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { dayAt, formatDay } from '../../contract/days.ts'
import {
  active,
  type Classwork,
  closed,
  deleted,
  draft,
  editedFields,
  wantsResponses,
} from '../../contract/homework/classwork.ts'
import { ClassworkItems } from '../../contract/homework/kinds.ts'
import { plainText } from '../../contract/markup.ts'
import { assertMayDelete, leads } from '../classes/classes.ts'
import { whyUntold } from '../core/outgoing/finding.ts'
import { notify, notifyFamilies, toldOf } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import { type Context, type Handlers, Refused, signedIn, staff, wrong, wrote } from '../core/rights/access.ts'
import { tellWriter } from '../core/rights/corrections.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Acting, created, writerOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { audienceOf, subjectIn, takersIn, tellThatItIsOff } from './content.ts'
import { viewsOf } from './views.ts'

/**
 * Used by both card publications and by the read rule for those who take part, so a field added
 * here reaches families as well.
 */
const onCards = [
  'classID',
  'workTitle',
  'subId',
  'subject',
  'lesson',
  'subtopic',
  'keywords',
  'status',
  'creationId',
  'creationDate',
  'submissionDate',
] as const
/**
 * `creationId` is missing on purpose: a separate rule shows it to the writer of the post alone.
 */
const postFields = [
  'workDesc',
  'creationBy',
  'creationDate',
  'studentID',
  'studentName',
  'employeeId',
  'teacherName',
] as const

/**
 * Drafts and deleted work both fall outside, which keeps them from everybody who merely takes
 * part.
 */
const isPublished = ({ status }: Classwork) => status === active || status === closed

/** The staff of a class share its work, but for each other's drafts. */
const manages = (context: Context, work: Classwork) =>
  !work.parentId && context.opensClass(work.classID, 'staff') && (work.status !== draft || wrote(context, work))

/** Its writer may have left the class. */
const mayFinish = (context: Context, work: Classwork) =>
  manages(context, work) && (wrote(context, work) || leads(context, context.classOf(work.classID)))

const takesPart = (context: Context, work: Classwork) =>
  !work.parentId && isPublished(work) && context.opensClass(work.classID) && finds(context, 'classwork', work.classID)

/** An `if` for comments and responses, by the work that they belong to. */
const under =
  (holds: (context: Context, work: Classwork, post: Classwork) => boolean | undefined) =>
  (context: Context, post: Classwork) => {
    // Work without a parent fails here, as does a post whose work is gone. So a rule built with
    // `under` never applies to a work itself, just as `manages` and `takesPart` by themselves
    // never apply to a post.
    const work = post.parentId ? context.store.get(ClassworkItems, post.parentId) : undefined
    return !!work && holds(context, work, post)
  }

/** A class reads its comments together. A response is between a family and the teachers. */
const mayRead = (context: Context, work: Classwork, post: Classwork) =>
  takesPart(context, work) && (post.noComments || context.isOwnStudent(post.studentID))

/**
 * Also the measure of change: `tellChange` compares two of these texts, so a new title or another
 * day is news, but another hour on the same day isn't.
 */
const newsOf = ({ workTitle, submissionDate }: Classwork) =>
  `${workTitle}, to be done by ${formatDay(dayAt(submissionDate))}`

/**
 * A reason from `whyUntold` ends it here and becomes the result, and no notice goes out.
 */
function tellFamilies(context: Context, { _id: id, schoolID, classID, subId }: Classwork, text: string) {
  const aClass = context.classOf(classID)
  const notice = {
    schoolId: schoolID,
    from: writerOf(context).name,
    text,
    opens: { page: 'classwork', class: classID, record: id },
    about: { cache: ClassworkItems.cache, id },
  } as const
  return (
    whyUntold(context.store, aClass, 'classwork') ??
    toldOf(notifyFamilies(context.store, takersIn(aClass, subId), notice))
  )
}

function tellChange(context: Context, work: Classwork, before: Classwork) {
  const { schoolID: schoolId, creationId: writer, workDesc: was } = before
  if (!work.parentId) tellWriter(context, { schoolId, writer, was, is: work.workDesc })
  // When `clsWorkNotify` makes a draft active, the text stays the same and this stops, so the
  // families hear of it once, from that method.
  if (work.parentId || work.status !== active || newsOf(work) === newsOf(before)) return
  // Whether earlier news could be taken back decides whether the change is told, so that an edit
  // doesn't announce work of which nobody had heard.
  if (takeBackNews(context.store, work._id)) tellFamilies(context, work, `Changed class work: ${newsOf(work)}`)
}

/** What every piece of work begins with. */
export const begun = (acting: Acting, aClass: Classyear, at = new Date()) => ({
  ...created(acting, at),
  createdUserName: writerOf(acting).user.username,
  schoolID: aClass.schoolID!,
  classID: aClass._id,
  classYear: aClass.year,
  status: draft,
  active: true,
  evaluated: false,
  noComments: false,
  noResponse: false,
})

export const rules = [
  rule(ClassworkItems, {
    read: [
      { who: staffRoles, if: manages },
      { who: staffRoles, if: under(manages) },
      { who: 'signedIn', if: takesPart, fields: [...onCards, ...editedFields, 'creationBy'] },
      {
        who: 'signedIn',
        // What is written in summary reaches those who take part only once the work is closed. Its
        // staff can read it before.
        if: (context, work) => work.status === closed && takesPart(context, work),
        fields: ['workSummDesc'],
      },
      // That there is one, for the count.
      { who: 'signedIn', if: under(takesPart), fields: ['parentId', 'noComments', 'noResponse'] },
      { who: 'signedIn', if: under(mayRead), fields: [...postFields, 'rating', 'ratedEarlier'] },
      {
        who: 'signedIn',
        if: under((context, work, post) => wrote(context, post) && mayRead(context, work, post)),
        fields: ['creationId'],
      },
    ],
    insert: [
      {
        who: staffRoles,
        if: ({ opensClass }, work) => opensClass(work.classID, 'staff'),
        fields: [...editedFields, 'classID'],
      },
    ],
    derived: { mayFinish },
    update: [
      { who: staffRoles, if: manages, fields: editedFields },
      { who: staffRoles, if: mayFinish, fields: ['workSummDesc'] },
      {
        who: staffRoles,
        if: under((context, work, post) => post.noResponse && mayFinish(context, work)),
        fields: ['rating'],
      },
    ],
    remove: [
      { who: staffRoles, if: manages },
      // A response is written anew instead.
      { who: staffRoles, if: under((context, work, post) => post.noComments && manages(context, work)) },
      { who: 'signedIn', if: under((context, _, post) => post.noComments && wrote(context, post)) },
    ],
    // A post gets nothing but its `ratedEarlier` cleared, as a rating given now is for the present
    // text. For a work the subject's name is derived again from `subId` at each write, whereas
    // `begun` is added only when there was nothing before: on an update it would turn the work
    // back into a draft and change its writer.
    stamp(context, work, before) {
      if (work.parentId) return { ratedEarlier: undefined }
      const aClass = context.classOf(work.classID)
      return { subject: subjectIn(aClass, work, before), ...(!before && begun(context, aClass)) }
    },
    // No `before` means that the record is new, and then there is nothing to tell. No `work` means
    // that it was removed, and all that follows the first return deals with that case.
    follow(context, work, before) {
      const { store } = context
      if (work) return before && tellChange(context, work, before)
      const { _id, parentId, schoolID: schoolId = '', classID, creationId, submissionDate } = before!
      const posts = store.find(ClassworkItems, { parentId: _id })
      // Stands before the loop, so that a refusal comes while the posts are still there. Whether
      // there are any is part of the question.
      if (!parentId) assertMayDelete(context, classID, creationId, posts.length > 0)
      // Posts are reached through their work, so they go with it.
      for (const post of posts) store.remove(ClassworkItems, post._id)
      // Only active work is still to be done. Taking away a draft, a closed work or a single post
      // is no news for the families.
      if (before!.status !== active || parentId) return
      const of = { _id, classId: classID, last: dayAt(submissionDate) }
      tellThatItIsOff(store, of, { schoolId, text: `class work: ${newsOf(before!)}` })
    },
  }),
]

/**
 * Posts are refused here too, since `manages` wants a work without a parent.
 */
export function managedWork(context: Context, id: string) {
  const work = context.store.need(ClassworkItems, id)
  if (!manages(context, work)) throw new Refused()
  return work
}

/** As whom somebody writes in a class: for the child that is named, else as staff, else for the own child. */
function signature(context: Context, aClass: Classyear, studentId: string | undefined) {
  const { employee } = writerOf(context)
  if (!studentId && context.opensClass(aClass._id, 'staff'))
    return { employeeId: employee?.key, teacherName: employee?.name }
  // With no child named, `studentId ?? _id` is the line's own id, so the first own child on the
  // list signs, also when two of a family are in the class. With a child named, it must be that
  // one and an own child.
  const child = presentIn(aClass).find(({ _id }) => context.isOwnStudent(_id) && _id === (studentId ?? _id))
  if (!child) throw new Refused('Not able to find id of student')
  return { studentID: child._id, studentName: child.studentName }
}

/** A comment or a response, with what it takes over from its work. */
export function postOn(work: Classwork, is: 'comment' | 'response', workDesc: string) {
  // The status and dates are copied as they stand when the post is written. Later rights don't
  // rest on them, because `under` looks up the work itself.
  const { schoolID, classID, classYear, workTitle, workType, status, active, evaluated, submissionDate } = work
  return {
    schoolID,
    classID,
    classYear,
    workTitle,
    workType,
    status,
    active,
    evaluated,
    submissionDate,
    workDesc,
    parentId: work._id,
    noComments: is === 'comment',
    noResponse: is === 'response',
  }
}

function posted(context: Context, is: 'comment' | 'response', id: string, text: string, studentId?: string) {
  const work = context.store.need(ClassworkItems, id)
  if (!takesPart(context, work)) throw new Refused()
  // `takesPart` lets closed work through, since it may still be read, so writing needs this check
  // of its own.
  if (work.status !== active) throw wrong('This work is closed.')
  if (is === 'response' && !wantsResponses(work)) throw wrong('This work is only to be read.')
  const { user, picture } = writerOf(context)
  return {
    ...postOn(work, is, text),
    ...created(context),
    ...signature(context, context.classOf(work.classID), studentId),
    creationUrl: picture,
    createdUserName: user.username,
  }
}

export const methods: Handlers = {
  getFlipRepo: signedIn((context, _school, classID, student) => {
    const { store } = context
    // `concerns` leaves out work in an elective that the student didn't take on the day it was
    // due. For the whole class it lets everything through.
    const { only, seesAll, concerns } = audienceOf(context, classID, student)
    const works = store
      .find(ClassworkItems, { classID, parentId: null }, { sort: { creationDate: 1 } })
      .filter(work => (seesAll ? manages(context, work) && work.status !== deleted : isPublished(work)))
      .filter(work => concerns(work, dayAt(work.submissionDate)))
    // The title is handed on as `shortDesc`. The second list has the work's id once for each
    // response, so three responses to a work put its id there three times. It is narrowed to one
    // student unless the asker sees all.
    return viewsOf(
      works.map(work => ({ ...work, shortDesc: work.workTitle })),
      store
        .find(ClassworkItems, { classID, noResponse: true, ...(only.studentId && { studentID: only.studentId }) })
        .map(response => response.parentId),
      wantsResponses,
    )
  }),

  addClassworkComm: signedIn((context, { parentId, workDesc }, studentId) => {
    const { store } = context
    // `posted` throws before anything is stored, so a refused comment leaves no trace and sends no
    // notice.
    const comment = store.put(ClassworkItems, posted(context, 'comment', parentId, workDesc, studentId))
    const { creationId, schoolID: schoolId, classID, workTitle } = store.need(ClassworkItems, parentId)
    // The whole class reads it at once, and nobody approves it.
    if (creationId !== comment.creationId)
      notify(store, [creationId], {
        schoolId: schoolId!,
        text: `${comment.creationBy} has commented on “${workTitle}”: ${plainText(comment.workDesc ?? '')}`,
        opens: { page: 'classworkOfClass', class: classID, record: parentId },
        about: { cache: ClassworkItems.cache, id: comment._id },
      })
  }),

  addClassworkRes: signedIn((context, { parentId, workDesc }, studentId, was) => {
    const response = posted(context, 'response', parentId, workDesc, studentId)
    // A student has one response, whoever of the family writes it.
    const whose = response.studentID
      ? { studentID: response.studentID }
      : { creationId: response.creationId, studentID: null }
    // A response signed by staff has no `studentID`, so it is found by its writer instead, and the
    // null keeps out what the same person wrote for a child.
    const earlier = context.store.first(ClassworkItems, { parentId, noResponse: true, ...whose })
    // Has to come before the write: another member of the family may have changed the response
    // since this one was read, and `put` would replace that text.
    assertStill(context, earlier, was)
    // Compared with undefined so that a rating of 0 is kept as well. The mark says that the rating
    // was given to an earlier text.
    const rated = earlier?.rating !== undefined && { rating: earlier.rating, ratedEarlier: true }
    // The earlier `_id` makes this replace the old response. Without one, a new record is made.
    context.store.put(ClassworkItems, { ...response, ...rated, _id: earlier?._id })
  }),

  clsWorkNotify: staff((context, status, id) => {
    const known = managedWork(context, id)
    // Work is made active from a draft, and closed from active. If it has the wanted status
    // already, nothing is written but the families are told again. A closed work asked to become
    // active matches neither and ends in the error below.
    const isNext = known.status === (status === active ? draft : active)
    const work = isNext ? context.store.update(ClassworkItems, id, { set: { status } }) : known
    if (work.status !== status) throw wrong('The status of this work has changed meanwhile.')
    const text = status === active ? `New class work: ${newsOf(work)}` : `Class work closed: ${work.workTitle}`
    return tellFamilies(context, work, text)
  }),
}

/**
 * The two lists of cards hold only works. Comments and responses come through `classworkchild`, by
 * the id of the work they belong to.
 */
export const publications: Publishers = {
  classwork: staff(({ classOf }, classId) => [
    records(ClassworkItems, { classID: classOf(classId, 'staff')._id, parentId: null }, { fields: onCards }),
  ]),
  classworkstd: signedIn(({ classOf }, classId) => [
    records(
      ClassworkItems,
      { classID: classOf(classId)._id, parentId: null, status: { $in: [active, closed] } },
      { fields: onCards },
    ),
  ]),
  classworkone: signedIn((_, id) => [records(ClassworkItems, { _id: id })]),
  classworkchild: signedIn((_, id) => [records(ClassworkItems, { parentId: id })]),
}
