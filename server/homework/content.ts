import { canAccessClass, management } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { takersOf } from '../../contract/classes/electives.ts'
import { hasLeft, presentOn, wasThereOn } from '../../contract/classes/stays.ts'
import type { Doc } from '../../contract/collections.ts'
import { type AnyDay, type CalendarDate, type Day, dayAt, dayOf, formatDay, today } from '../../contract/days.ts'
import type { ReportLine } from '../../contract/homework/calls.ts'
import {
  type Assigned,
  type Authored,
  datesProblem,
  isPastDue,
  type Topic,
  wholeClass,
} from '../../contract/homework/content.ts'
import type { HomeWork, RepositoryHomeWork } from '../../contract/homework/homework.ts'
import type { Kind } from '../../contract/kind.ts'
import type { NoticePage } from '../../contract/messages/notice.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled, subjectCalled } from '../../contract/people/names.ts'
import type { Quiz, RepositoryQuiz } from '../../contract/quizzes/quiz.ts'
import { counted } from '../../contract/words.ts'
import { whyUntold } from '../core/outgoing/finding.ts'
import { notifyFamilies } from '../core/outgoing/notify.ts'
import { newsOn, takeBackNews, tellTakenBack } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, Refused, wrong } from '../core/rights/access.ts'
import { tellWriter } from '../core/rights/corrections.ts'
import { seen } from '../core/rights/reads.ts'
import { isOfOwnStudent, servesClassOf } from '../core/rights/rules.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'

/** What homework and assessments do alike: who writes them and for whom, their dates, their notices and their reports. */

type Item = Topic & Assigned & Pick<Authored, 'creationUId'> & { schoolID: string; classId: string; longDesc: string }

/** The students to whom something in this subject is set today. */
export const takersIn = (aClass: Classyear, subId: string | undefined) =>
  presentOn(aClass, today()).flatMap(line => (line._id && takersOf(aClass, subId)(line, today()) ? line._id : []))

export function authored(acting: Acting, at = new Date()): Authored {
  const { user, name, employee } = writerOf(acting)
  return { createdDt: at, creationUId: user._id, creationId: employee?.id, creationBy: name }
}

/** What an item is about, and who wrote it: this goes along to other classes and into the repository. */
export function topicOf(item: HomeWork | RepositoryHomeWork | Quiz | RepositoryQuiz) {
  const { schoolID, shortDesc, longDesc, gradeId, subId, subject, lesson, subtopic, keywords } = item
  return { schoolID, shortDesc, longDesc, gradeId, subId, subject, lesson, subtopic, keywords }
}

export function authorOf({ createdDt, creationId, creationBy, creationUId }: Authored) {
  return { createdDt, creationId, creationBy, creationUId }
}

/** Two teachers may find the same for a class. Whoever has copied it knows that, and may want another one. */
export function assertNotThere({ asker }: Context, copies: readonly (Authored & Assigned)[]) {
  const other = copies.find(each => each.creationUId !== asker.userId && !isPastDue(each))
  if (!other) return
  throw wrong(`The class has it already: ${other.creationBy} copied it on ${formatDay(dayAt(other.createdDt!))}.`)
}

/** The item, for the staff of its class only. */
export function taught<T extends { classId?: string }>(context: Context, item: T): T {
  if (!servesClassOf(context, item)) throw new Refused()
  return item
}

/** Who has changed the class since keeps the sight of what was answered there, and of what the teacher says about it. */
export const takesPart = (context: Context, { _id: parentId, classId }: Item, answers: Kind<Answer>) =>
  context.opensClass(classId) ||
  context.store.find(answers, { parentId }).some(answer => isOfOwnStudent(context, answer))

interface Subject {
  subId?: string
  subject?: string
}

/** The name of the chosen subject. One that the class has dropped since stays with its items. */
export function subjectIn(aClass: Classyear, { subId }: Subject, before?: Subject) {
  if (!subId) return undefined
  const known = aClass.subList?.find(each => each.subId === subId)
  if (known) return subjectCalled(known)
  if (subId !== before?.subId) throw wrong('The class has no such subject.')
  return before.subject
}

/** A student’s membership of a class: for the family while the student is in it, and for the staff of the class. */
export function membershipIn({ isOwnStudent, opensClass }: Context, aClass: Classyear, studentId: string): RollLine {
  const membership = aClass.studentList?.find(each => each._id === studentId)
  if (!membership || !((isOwnStudent(studentId) && !hasLeft(membership)) || opensClass(aClass._id, 'staff')))
    throw new Refused()
  return membership
}

/** For whom a view of a class is made: one student or all, and whether it holds what students don't see. */
export function audienceOf(context: Context, classId: string, student: string) {
  const aClass = context.classOf(classId)
  if (student !== wholeClass) {
    const membership = membershipIn(context, aClass, student)
    const concerns = ({ subId }: Subject, day: AnyDay = today()) => takersOf(aClass, subId)(membership, day)
    return { only: { studentId: membership._id! }, seesAll: false, concerns }
  }
  const seesAll = context.opensClass(classId, 'staff')
  // Of the class as a whole, a family learns what there is to do and not who has done it.
  return { only: seesAll ? {} : { studentId: wholeClass }, seesAll, concerns: () => true }
}

export function dated(relDt: Day, submitDt: Day) {
  const problem = datesProblem(relDt, submitDt)
  if (problem) throw wrong(problem)
  return { change: { set: { relDt, submitDt } }, said: `${formatDay(relDt)} to ${formatDay(submitDt)}` }
}

export function showToggled({ show, relDt, submitDt }: Assigned, wasShown = show) {
  if (!relDt || !submitDt) throw wrong('Set Dates first')
  return { set: { show: !wasShown } }
}

/** How an item shows in notices. */
interface Announced {
  kind: Kind
  page: NoticePage['page']
  what: string
  /** It takes no more answers. */
  isShut: boolean
  /** The day before which students won't find it, while that is still to come. */
  opens?: Day
}

interface Notice extends Announced {
  type: keyof typeof beginnings
  /** The students who have answered. */
  answered?: string[]
}

const beginnings = { '1': 'New', '2': 'Please complete the', changed: 'Changed' }

const partsOf = ({ shortDesc, submitDt }: Item, { opens }: Pick<Announced, 'opens'>) => [
  shortDesc,
  ...(opens ? [`open from ${formatDay(opens)}`] : []),
  `to be submitted by ${formatDay(submitDt)}`,
]
const newsOf = (item: Item, announced: Pick<Announced, 'opens'>) => partsOf(item, announced).join(', ')

/** Informs all families of the class, or reminds those whose child hasn't answered and still can. */
export function notifyClass(context: Context, item: Item, { type, answered, ...announced }: Notice) {
  const { kind, page, what, isShut, opens } = announced
  const of = context.classOf(item.classId)
  if (!item.show) throw wrong('First set Flag to show for Class before Notifying')
  if (type === '2' && (isShut || opens || !of.status))
    throw wrong('Students can’t answer it now, so nobody was reminded.')
  const untold = whyUntold(context.store, of)
  if (untold) throw wrong(untold)
  const done = new Set(answered)
  const concerned = takersIn(of, item.subId).filter(id => type !== '2' || !done.has(id))
  const told = notifyFamilies(context.store, concerned, {
    schoolId: item.schoolID,
    from: writerOf(context).name,
    text: `${beginnings[type]} ${what} in ${subjectCalled(item)}: ${newsOf(item, announced)}`,
    opens: { page, class: item.classId, record: item._id },
    // Students don't see yet what opens later, but may know of it.
    about: opens ? undefined : { cache: kind.cache, id: item._id },
  })
  return `(${counted(told, 'person', 'people')})`
}

/** Who is in its class and was told of what is deleted before its last day is over hears that nobody has to do it any more. */
export function tellThatItIsOff(
  store: Records,
  { _id, classId, last }: { _id: string; classId: string; last: Day | undefined },
  notice: Parameters<typeof tellTakenBack>[2],
) {
  const isDue = !!last && last >= today()
  const isThere = (userId: string) => canAccessClass(store.first(RoleRecords, { userId }), classId)
  tellTakenBack(store, _id, { ...notice, concerns: { classes: [classId] } }, userId => isDue && isThere(userId))
}

/** Families that were told of an item are told when its name or its dates are no longer those, or nobody has to do it any more. */
export const tellingChanges =
  <T extends Item>(announced: (item: T) => Announced) =>
  (context: Context, item: T | undefined, before: T | undefined) => {
    if (!before) return
    const { schoolID: schoolId, creationUId: writer, longDesc: was } = before
    if (!item) {
      const gone = announced(before)
      const text = `${gone.what} in ${subjectCalled(before)}: ${newsOf(before, gone)}`
      return tellThatItIsOff(context.store, { ...before, last: before.submitDt }, { schoolId, text })
    }
    tellWriter(context, { schoolId, writer, was, is: item.longDesc })
    if (!item.show) return
    // What changed while it was hidden is news once it shows again.
    const isNews = before.show
      ? newsOf(item, announced(item)) !== newsOf(before, announced(before))
      : newsOn(context.store, item._id).some(({ data }) =>
          partsOf(item, announced(item)).some(part => !data.post?.msg.includes(part)),
        )
    if (isNews && takeBackNews(context.store, item._id) && !whyUntold(context.store, context.classOf(item.classId)))
      notifyClass(context, item, { ...announced(item), type: 'changed' })
  }

type Answer = Doc & Record<'parentId' | 'classId' | 'studentId', string>

/**
 * A line for each item and student, the latest first: for the whole class to its staff, or for one student. Nobody owes
 * what fell due before coming to the class or after leaving it, nor what is set in an elective of others. What a student
 * has answered in an earlier class stays on the own report.
 */
export function reportOn<T extends Item, A extends Answer, L>(
  context: Context,
  [whole, classId, studentId, from]: [whole: boolean, classId: string, studentId: string, from?: CalendarDate],
  { items, answers, isShown }: { items: Kind<T>; answers: Kind<A>; isShown: (item: T) => boolean | undefined },
  detailsOf: (item: T) => (student: RollLine, answer: A | undefined) => L,
): (ReportLine & L)[] {
  const { store, classOf } = context
  const aClass = classOf(classId, whole ? 'staff' : undefined)
  const students = whole ? (aClass.studentList ?? []) : [membershipIn(context, aClass, studentId)]
  const answersWith = (of: Partial<Answer>) => store.find(answers as Kind, of) as A[]
  const classes = store.get(Students, studentId)?.currClasses?.map(each => each.classId)
  const earlier = whole ? [] : answersWith({ studentId }).filter(each => !classes?.includes(each.classId))
  return [
    ...(store.find(items as Kind, { classId }) as T[]).filter(item => whole || isShown(item)),
    ...earlier.flatMap(({ parentId }) => store.get(items, parentId) ?? []).filter(isShown),
  ]
    .filter(({ submitDt }) => submitDt && (!from || submitDt >= dayOf(from)))
    .sort((a, b) => b.submitDt!.localeCompare(a.submitDt!))
    .flatMap(item => {
      const { _id, shortDesc, subject, subId, relDt: sdt, submitDt: edt = '' } = item
      const given = new Map(answersWith({ parentId: _id }).map(each => [each.studentId, each]))
      const [takes, details] = [takersOf(aClass, subId), detailsOf(item)]
      return students
        .filter(each => given.has(each._id!) || (wasThereOn(edt, each) && takes(each, edt)))
        .map(student => {
          const answer = given.get(student._id!)
          const who = { studentId: student.studentID, studentName: studentCalled(student) }
          const line = { _id, shortDesc, subject, sdt, edt, ...who }
          return { ...line, ...details(student, answer && seen(context, answers.cache, answer)) }
        })
    })
}

/** What the school keeps is taken away by who wrote it or put it there, and by the management. */
export function assertMayDiscard({ asker, is }: Context, { creationUId, keptBy }: Authored & { keptBy: string }) {
  if (!is(management) && ![creationUId, keptBy].includes(asker.userId))
    throw new Refused('Only its author or an administrator can delete it.')
}

/** What the cards of a class show. */
export const onCards = [
  'classId',
  'shortDesc',
  'subId',
  'subject',
  'lesson',
  'createdDt',
  'show',
  'relDt',
  'submitDt',
] as const

/** What the cards of a repository show. */
export const onRepositoryCards = [
  'schoolID',
  'shortDesc',
  'subject',
  'lesson',
  'subtopic',
  'docType',
  'gradeId',
  'creationBy',
  'createdDt',
] as const
