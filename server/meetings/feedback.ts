/*
 * Runs the feedback campaigns of a class. Staff set up a round and launch it with `ptmins`; from
 * then on one status for each student and kind waits for an answer. An answer is checked against
 * the round and its questionnaire, stamped, and then marks its status as given. The `follow` steps
 * of the rules keep statuses in line with rounds and answers, so whoever writes a round need not
 * touch them.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { dateOf, dayOf, today, todayAnywhere } from '../../contract/days.ts'
import { type ClassFeedback, type FeedbackAnswer, studentsAsked } from '../../contract/meetings/feedback.ts'
import { FeedbackAnswers, FeedbackRounds, FeedbackStatuses, TeacherAnswers } from '../../contract/meetings/kinds.ts'
import { askedOf, feedbackFrom } from '../../contract/meetings/open.ts'
import { periodProblem } from '../../contract/meetings/period.ts'
import {
  answerProblem,
  type FormName,
  isFormName,
  launchForms,
  questionnaires,
  type SubType,
} from '../../contract/meetings/questionnaires.ts'
import { assertMayDelete } from '../classes/classes.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, Refused, refuseFor, signedIn, staff, wrong } from '../core/rights/access.ts'
import { rule, type Terms } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/**
 * Round, student and kind make the id, so a second answer of the same kind replaces the status and
 * adds none.
 */
const statusOf = (round: ClassFeedback, studentId: string, subType: SubType) => ({
  _id: `${round._id}-${studentId}-${subType}`,
  schoolID: round.schoolId!,
  feedbackRef: round._id,
  studentId,
  subType,
})

/** A launched campaign waits for each kind that it asks for, of each student. What has been given stays. */
function awaitFeedback(store: Records, round: ClassFeedback) {
  // A hidden campaign leaves here before the removal below, so its statuses stay as they are.
  if (!round.launch) return
  // The waiting ones go first and are made anew, which drops students and kinds no longer asked.
  for (const { _id, feedback } of store.find(FeedbackStatuses, { feedbackRef: round._id }))
    if (!feedback) store.remove(FeedbackStatuses, _id)
  const kinds = Object.values(launchForms).flatMap(({ flag, subType }) => (round[flag!] && subType) || [])
  const students = studentsAsked(round, store.get(Classes, round.classId))
  // Putting without this look would overwrite a status that is marked as given.
  for (const status of students.flatMap(each => kinds.map(kind => statusOf(round, each.studentID!, kind))))
    if (!store.get(FeedbackStatuses, status._id)) store.put(FeedbackStatuses, status)
}

function markAsGiven(store: Records, { feedbackRef, studentId, subType }: FeedbackAnswer) {
  if (!studentId || !subType) return
  const round = store.need(FeedbackRounds, feedbackRef)
  // Works without a waiting status too, as for a teacher's answer that no launch asked for.
  store.put(FeedbackStatuses, { ...statusOf(round, studentId, subType), feedback: true })
}

function forget(context: Context, round: ClassFeedback) {
  const { store } = context
  // Stands before the removals, because it may refuse, and is told whether there are answers.
  assertMayDelete(context, round.classId, round.createdId, !!store.first(FeedbackAnswers, { feedbackRef: round._id }))
  for (const kind of [FeedbackStatuses, FeedbackAnswers, TeacherAnswers])
    for (const { _id } of store.find(kind, { feedbackRef: round._id })) store.remove(kind, _id)
}

export const classFacts = ({ class1, section, year }: Classyear) => ({
  class1: class1!,
  year: year!,
  ...(section && { section }),
})

const runs = ({ opensClass }: Context, round: ClassFeedback | undefined) => opensClass(round?.classId, 'staff')
/**
 * Who runs the class sees a campaign before its launch, others with access to the class only after
 * it.
 */
const reads = (context: Context, round: ClassFeedback) =>
  runs(context, round) || (round.launch && context.opensClass(round.classId))

/** The students for whom the asker may fill a questionnaire. Refuses whom the campaign doesn't ask for it. */
function studentsFor(context: Context, round: ClassFeedback, form: FormName) {
  const { role } = context.asker
  const { flag } = questionnaires[form]
  // A questionnaire with a flag belongs to whoever the campaign asks by that flag. One without is
  // the teacher's, for those who run the class.
  const giver = flag
    ? askedOf(round, role?.alist?.addInfo).find(({ flags }) => flags.includes(flag))?.giver
    : runs(context, round) && 'teacher'
  if (!giver || !reads(context, round)) throw new Refused()
  const students = presentIn(context.classOf(round.classId))
  // A teacher answers about the whole class, others only about their own.
  return giver === 'teacher' ? students : students.filter(each => context.isOwnStudent(each._id))
}

const answering: Terms<FeedbackAnswer> = {
  insert: 'signedIn',
  stamp(context, answer) {
    // Has to come first: the name is used as a key into `questionnaires` below.
    if (!isFormName(answer.form)) throw wrong('There is no such questionnaire.')
    const round = context.store.need(FeedbackRounds, answer.feedbackRef)
    const students = studentsFor(context, round, answer.form)
    const questionnaire = questionnaires[answer.form]
    const { subType } = questionnaire
    refuseFor(answerProblem(questionnaire, answer))
    // Only a form with a `subType` is about one student. A wrong student is refused, a missing one
    // asked for.
    if (subType && !students.some(each => each.studentID === answer.studentId))
      throw answer.studentId ? new Refused() : wrong('Please choose the student.')
    return { classId: round.classId, ...(subType && { subType }), ...created(context) }
  },
  follow: ({ store }, answer) => answer && markAsGiven(store, answer),
}

export const rules = [
  rule(FeedbackRounds, {
    read: [{ who: 'signedIn', if: reads }],
    write: [{ who: staffRoles, if: runs }],
    fixed: ['code', 'classId'],
    check({ store }, round, before) {
      // Checking at the insert is enough, since `code` and `classId` are fixed afterwards.
      if (!before && store.first(FeedbackRounds, { classId: round.classId, code: round.code }))
        throw wrong('Code already exists!')
      refuseFor(periodProblem(round))
    },
    stamp: ({ classOf, asker }, round, before) =>
      before ? {} : { ...classFacts(classOf(round.classId)), createdDt: new Date(), createdId: asker.userId },
    // No round means that it was deleted; what hangs on it goes too.
    follow: (context, round, before) => (round ? awaitFeedback(context.store, round) : forget(context, before!)),
  }),
  rule(FeedbackStatuses, {
    read: [
      {
        who: staffRoles,
        if: (context, status) => runs(context, context.store.get(FeedbackRounds, status.feedbackRef)),
      },
    ],
  }),
  rule(FeedbackAnswers, answering),
  rule(TeacherAnswers, answering),
]

export const methods: Handlers = {
  ptmins: staff(({ store, classOf }, id, wasLaunched) => {
    const round = store.need(FeedbackRounds, id)
    classOf(round.classId, 'staff')
    // Turns over what the caller saw, if that was sent, so the same call repeated gives the same
    // result. The two checks below hold up a launch, never hiding.
    const launch = !(wasLaunched ?? round.launch)
    if (launch && !Object.values(launchForms).some(({ flag }) => round[flag!]))
      throw wrong('Nobody may give feedback yet. Choose with “Edit” who gives it, and about what.')
    if (launch && dayOf(round.endDate) < today()) throw wrong('The end date has passed. Choose a later one first.')
    store.update(FeedbackRounds, id, { set: { launch } })
  }),
}

/** Whoever has joined the class since the launch is awaited too. */
export function daily(store: Records) {
  // Campaigns that end today still count; `awaitFeedback` itself passes over those not launched.
  for (const round of store.find(FeedbackRounds, { endDate: { $gte: dateOf(today()) } })) awaitFeedback(store, round)
}

/**
 * The open list goes by the earliest date that it is anywhere, so a campaign isn't dropped while
 * its last day still runs in some time zone.
 */
export const publications: Publishers = {
  ptmlistopen: signedIn(({ asker }) => [
    records(FeedbackRounds, {
      ...feedbackFrom(asker.role?.alist?.addInfo),
      endDate: { $gte: dateOf(todayAnywhere().earliest) },
    }),
  ]),
  clsptm: staff(({ classOf }, classId) => [records(FeedbackRounds, { classId: classOf(classId, 'staff')._id })]),
  clsptmdetail: signedIn((_, _id) => [
    records(FeedbackRounds, { _id }),
    records(FeedbackStatuses, { feedbackRef: _id }),
  ]),
}
