/*
 * Completes, guards and hands out what teachers write about students, and keeps the student's
 * other records and the family's news in step. The rules at the end tie it together: their stamp
 * fills a new record from the class and the badges, and their follow passes each change on to
 * points, notes and news. showApprRec turns showHide and tells the family on release, while follow
 * deals with news only for records that were shown already. The msgType picks the path:
 * InternalDiary has a subject, Appreciation has a badge and points, Reco has neither.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import {
  type Appraisal,
  type BadgeOption,
  generalReview,
  internalOnly,
  isInternal,
  ownWords,
} from '../../contract/diary/appraisals.ts'
import type { SchlBadge } from '../../contract/diary/badges.ts'
import { Appraisals, Badges } from '../../contract/diary/kinds.ts'
import { markupOf } from '../../contract/markup.ts'
import { Students } from '../../contract/people/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { leads } from '../classes/classes.ts'
import { familyFinding, whyUntold } from '../core/outgoing/finding.ts'
import { notify, toldOf } from '../core/outgoing/notify.ts'
import { takeBackNews, tellTakenBack } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, isOwn, signedIn, staff, wrong } from '../core/rights/access.ts'
import { tellWriter } from '../core/rights/corrections.ts'
import { finds, ownClassOf } from '../core/rights/features.ts'
import { seen } from '../core/rights/reads.ts'
import { rule } from '../core/rights/rules.ts'
import { createdByEmployee, modifiedByEmployee } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { collectReviews, keepNote } from './notes.ts'
import { creditStudent } from './points.ts'
import { classTaught, familyReads, featureOf, studentKnown, teachesClass, teachesStudent } from './readers.ts'

/** Reviews, appreciations and awards: written by the teachers of a class, and seen by the family once released. */

function subjectOf({ subList = [] }: Classyear, subId: string | undefined) {
  if (!subId) return {}
  // generalReview is put before the class's own subjects, so it is found even where the class has
  // no list of them.
  const found = [generalReview, ...subList].find(each => each.subId === subId)
  if (!found) throw wrong(`This class has no subject ${subId}.`)
  return { subject: subjectCalled(found), subjectCategory: found.subjectCategory }
}

/**
 * The code serves as id and value, because badgeOf looks a badge up by it when it comes back as
 * bid. A badge without a description shows its code instead.
 */
const optionOf = ({ code, desc = code, points, badgeUrl = '' }: SchlBadge): BadgeOption => ({
  id: code,
  value: code,
  label: desc,
  desc,
  points,
  url: badgeUrl,
})

/** The badge is copied: what was given stays as it was when the school changes or deletes it. */
function badgeOf(store: Records, { schoolID, bid = ownWords.id, points }: Appraisal) {
  if (bid === ownWords.id) return { badgeId: bid, badgeUrl: ownWords.url }
  const badge = store.first(Badges, { schoolID, code: bid, applicableFor: 'Student' })
  if (!badge) throw wrong(`The school has no badge ${bid} for students.`)
  // Points of 0 count as not given: 0 with a badge worth 5 gives 5, while 3 stays 3.
  return { badgeId: bid, badgeUrl: badge.badgeUrl, badgeDesc: badge.desc ?? bid, points: points || badge.points }
}

/** What the class and the catalogue say about a new record. */
export function completion(store: Records, given: Appraisal): Partial<Appraisal> {
  const aClass = store.need(Classes, given.classId)
  // Two ids are at play: the record's studentID holds the student's _id, and stdId gets the
  // member's own studentID. Whoever isn't present in the class is refused before anything is
  // copied.
  const member = presentIn(aClass).find(each => each._id === given.studentID)
  if (!member) throw wrong('This student is not in the class.')
  return {
    stdId: member.studentID,
    studentName: member.studentName,
    ...(given.msgType === 'InternalDiary' && subjectOf(aClass, given.subId)),
    ...(given.msgType === 'Appreciation' ? badgeOf(store, given) : { points: undefined }),
  }
}

/** With a deleted student goes all that the student was given. */
export function removeAppraisals(store: Records, student: Student) {
  for (const { _id } of store.find(Appraisals, { studentID: student._id })) store.remove(Appraisals, _id)
}

/** What follows for the student's other records when one of these comes, changes or goes. */
function follow(store: Records, after: Appraisal | undefined, before?: Appraisal) {
  // After a removal only the old record is left to say whose points and notes must be worked out
  // again.
  const changed = after ?? before
  if (!changed) return
  if (changed.msgType === 'Appreciation') creditStudent(store, changed.studentID)
  else keepNote(store, after, before)
  if (changed.msgType === 'InternalDiary') collectReviews(store, changed)
  // What the family couldn't see needs no correcting. A first release ends here too, since
  // showApprRec sends that notice itself.
  if (!before?.showHide) return
  // Hidden and deleted come to the same for the family. A record that stays visible is told anew
  // only if its shortDesc differs and takeBackNews had something to take back; a new description
  // alone sends nothing.
  if (!after?.showHide) tellThatItIsGone(store, before)
  else if (after.shortDesc !== before.shortDesc && takeBackNews(store, after._id)) tellOfAppraisal(store, after)
}

const names = { InternalDiary: 'a review', Appreciation: 'an appreciation', Reco: 'an award' }
/**
 * Gives "an award: Best singer", or just "an award" without a shortDesc. The names carry their
 * article because the text for the family puts them right after "has got".
 */
const newsOf = ({ msgType, shortDesc }: Appraisal) => [names[msgType], shortDesc].filter(Boolean).join(': ')

/** It may have been another child's. With a deleted student all goes, and nobody has to hear of each. */
function tellThatItIsGone(store: Records, given: Appraisal) {
  const { _id, schoolID: schoolId, studentID } = given
  const notice = { schoolId, text: newsOf(given), concerns: { students: [studentID] } }
  // Looks at the store as it is now, so the silence depends on the student's record being gone
  // before this runs.
  if (store.get(Students, studentID)) tellTakenBack(store, _id, notice)
}

/** Only those who find it: whoever has given it learns who doesn't. */
function tellOfAppraisal(store: Records, given: Appraisal) {
  const { _id: id, schoolID, studentID: _id, studentName, msgType, creationBy } = given
  return notify(store, familyFinding(store, featureOf(msgType), schoolID, _id), {
    student: { _id, schoolID, studentName },
    from: creationBy,
    text: child => `${child} has got ${newsOf(given)}`,
    opens: { page: msgType === 'InternalDiary' ? 'review' : 'praise' },
    about: { cache: Appraisals.cache, id },
  })
}

export const methods: Handlers = {
  showApprRec: staff((context, id, _user, _employee, _name, _at, showHide) => {
    const { store } = context
    const before = store.need(Appraisals, id)
    classTaught(context, before.classId)
    if (showHide && isInternal(before)) throw wrong(internalOnly)
    // Asking for the state it has already writes nothing and sends no second notice.
    if (before.showHide === showHide) return ''
    // The date is set once: a record that is hidden and shown again keeps its first releaseDate,
    // though the notice goes out again.
    const isFirst = showHide && !before.releaseDate
    const after = store.update(Appraisals, id, { set: { showHide, ...(isFirst && { releaseDate: new Date() }) } })
    if (!showHide) return ''
    // A reason from whyUntold is the answer, and then tellOfAppraisal isn't called at all. Only
    // without one is the notice sent and its result put into words.
    return (
      whyUntold(store, ownClassOf(store, after.studentID), featureOf(after.msgType)) ??
      toldOf(tellOfAppraisal(store, after))
    )
  }),

  badgeListAppr: staff(({ store }) => [...store.find(Badges, { applicableFor: 'Student' }).map(optionOf), ownWords]),

  rep2: signedIn((context, rtype, studentId, classId) => {
    // What a class has given stays its teachers' to sum up, also of a child who has moved on.
    const roll = rtype === '2' && teachesClass(context, classId) ? context.classOf(classId).studentList : []
    // Whoever isn't on the roll, or is asked for without rtype '2' or by somebody who doesn't
    // teach the class, has to pass studentKnown instead.
    const member = roll?.find(each => each._id === studentId)
    const { studentID = '', studentName = '' } = member ?? studentKnown(context, studentId)
    // Knowing the student isn't enough to read every record, so each one is also put to seen. With
    // rtype '2' only those of the one class are fetched. The newest come first, and the three
    // lists below keep that order.
    const all = context.store
      .find(Appraisals, { studentID: studentId, ...(rtype === '2' && { classId }) }, { sort: { creationDate: -1 } })
      .filter(given => seen(context, 'StudentAppr', given))
    const only = (msgType: Appraisal['msgType']) => all.filter(given => given.msgType === msgType)
    const [bdg, reco, appr] = [only('Appreciation'), only('Reco'), only('InternalDiary')]
    return { studentID, studentName, bdg, reco, appr, bshow: !!bdg.length, rshow: !!reco.length, ashow: !!appr.length }
  }),
}

/**
 * The query uses the _id of the class that classTaught returns, so that check runs before any
 * record is looked for.
 */
const ofClass = (...types: Appraisal['msgType'][]) =>
  staff((context, classId: string) => [
    records(Appraisals, { classId: classTaught(context, classId)._id, msgType: { $in: types } }),
  ])

const newest = (msgType: Appraisal['msgType']) =>
  signedIn((context, id: string) => [
    records(
      Appraisals,
      { studentID: studentKnown(context, id)._id, msgType },
      { sort: { creationDate: -1 }, limit: 10 },
    ),
  ])

export const publications: Publishers = {
  clsstudentotherReview: ofClass('InternalDiary'),
  clsstudentotherAppr: ofClass('Appreciation', 'Reco'),
  studentapprS: staff((_, _id) => [records(Appraisals, { _id })]),
  awardsStd: newest('Reco'),
  studentotherApprA: newest('Appreciation'),
  studentotherApprB: newest('InternalDiary'),
  studentotherApprR: newest('InternalDiary'),
}

/** The 0 of a negative review goes with its correction to a positive one. */
function ratingOf({ status, rating }: Appraisal, before: Appraisal | undefined) {
  // A negative review has 0 whatever was sent. Once corrected, a 0 left over becomes undefined and
  // a new 4 stays 4; a 0 on a record that wasn't negative is kept.
  if (status === 'Negative') return 0
  return before?.status === 'Negative' ? rating || undefined : rating
}

/** A record that is being entered has no writer yet. */
const wroteIt = (context: Context, { creationUId }: Appraisal) => !creationUId || isOwn(context, creationUId)

/** About her own child, a teacher reads what she has written herself, and otherwise only what the family does. */
const readsAsTeacher = (context: Context, given: Appraisal) =>
  teachesClass(context, given.classId) && (!context.isOwnStudent(given.studentID) || wroteIt(context, given))

const mayWrite = (context: Context, given: Appraisal) =>
  finds(context, given.msgType === 'InternalDiary' ? 'reviewing' : 'praising') && readsAsTeacher(context, given)
const writers = { who: staffRoles, if: mayWrite }

export const rules = [
  rule(Appraisals, {
    read: [
      { who: staffRoles, if: readsAsTeacher },
      { who: staffRoles, if: (context, given) => teachesStudent(context, given.studentID) },
      { who: 'signedIn', if: (context, given) => given.showHide && familyReads(context, given) },
    ],
    insert: [writers],
    update: [writers],
    // Points and the year's record go with it.
    remove: [
      {
        who: staffRoles,
        // Removing asks for more than correcting: besides mayWrite, one must have written the
        // record or lead its class.
        if: (context, given) =>
          mayWrite(context, given) && (wroteIt(context, given) || leads(context, context.classOf(given.classId))),
      },
    ],
    fixed: ['classId', 'studentID', 'subId', 'bid', 'points'],
    // Completion runs for new records only, which is enough because the fields it starts from are
    // fixed afterwards. The order of the spreads matters: showHide comes last, so an internal
    // record is hidden even if the client sent it as shown.
    stamp: (context, given, before) => ({
      ...(before
        ? modifiedByEmployee(context)
        : {
            ...createdByEmployee(context),
            modiDate: undefined,
            ...completion(context.store, given),
          }),
      rating: ratingOf(given, before),
      ...(isInternal(given) && { showHide: false }),
    }),
    // The call inside reaches the function follow above, not this method, whose name isn't in
    // scope in its own body.
    follow(context, after, before) {
      follow(context.store, after, before)
      // Only a correction has both states. A new or removed record has no earlier and later
      // wording to compare for its writer.
      if (!after || !before) return
      const said = ({ shortDesc, description }: Appraisal) =>
        [markupOf(shortDesc), description].filter(Boolean).join(': ')
      // Taken from the record as it was, so the one who hears of the correction is the writer it
      // had before.
      const { schoolID: schoolId, creationUId: writer } = before
      tellWriter(context, { schoolId, writer, was: said(before), is: said(after) })
    },
  }),
]
