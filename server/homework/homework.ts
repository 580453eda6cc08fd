/*
 * Serves the homework of a class and the answers to it: who may read or change which fields, the
 * calls that list, move, show, announce, answer, evaluate and delete, and the live queries for
 * clients. Staff calls on one item get it through taughtItem, calls by families through readable,
 * and the writes come after that. Removing an answer also sets off the follow step in rules, so
 * the deleting method and that step depend on each other's order. A new item starts hidden and
 * open, and its dates, closed and show then steer what families see.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { dayAt } from '../../contract/days.ts'
import { isPastDue } from '../../contract/homework/content.ts'
import {
  creditsProblem,
  type HomeWork,
  type HomeWorkAnswer,
  isSolved,
  takesAnswers,
} from '../../contract/homework/homework.ts'
import { HomeWorkAnswers, HomeWorks } from '../../contract/homework/kinds.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { yesOrNo } from '../../contract/words.ts'
import { assertMayDelete } from '../classes/classes.ts'
import { type Context, type Handlers, Refused, refuseFor, signedIn, staff, wrong } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { seen } from '../core/rights/reads.ts'
import { isOfOwnStudent, rule, servesClassOf } from '../core/rights/rules.ts'
import { writerOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { assertStored } from '../core/wire/files.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import {
  audienceOf,
  authored,
  dated,
  membershipIn,
  notifyClass,
  onCards,
  reportOn,
  showToggled,
  subjectIn,
  takesPart,
  taught,
  tellingChanges,
} from './content.ts'
import { viewsOf } from './views.ts'

const listed = [...onCards, 'docType', 'evaluated', 'maxCredits'] as const
/**
 * Families read these fields of a shown item. The solution, ansDesc with attachURL3 and
 * attachURL4, is not added here because getansclshomework decides when to hand it out.
 */
const task = [...listed, 'subtopic', 'keywords', 'longDesc', 'attachURL1', 'attachURL2', 'closed'] as const
const written = [
  'parentId',
  'classId',
  'studentId',
  'studentName',
  'createdDt',
  'creationBy',
  'ansDesc',
  'attachURL1',
  'attachURL2',
  'attachURLMulti',
] as const

/** Hiding an item ends no answering: it may be shown again. */
function isOver({ store }: Context, { parentId }: HomeWorkAnswer) {
  // A missing item counts as not over: `!!item` turns it into false, so the rule that opens the
  // teacher's remarks stays shut for an answer without homework.
  const item = store.get(HomeWorks, parentId)
  return !!item && (item.closed || isPastDue(item))
}

/**
 * Shared by the follow step and notifyclshomeworkid, so both describe an item alike. isShut is
 * worked out anew at each call, from the item as it is then.
 */
const announced = (item: HomeWork) =>
  ({ kind: HomeWorks, page: 'homework', what: 'assignment', isShut: !takesAnswers(item) }) as const

export const rules = [
  rule(HomeWorks, {
    // The solution reaches families by a method, once its day has come.
    read: [
      { who: staffRoles, if: servesClassOf },
      {
        who: 'signedIn',
        // Both halves are needed: a hidden item stays unread even by those who take part, and a
        // shown one is read only by those who do.
        if: (context, item) => item.show && takesPart(context, item, HomeWorkAnswers),
        fields: task,
      },
    ],
    insert: [{ who: staffRoles, if: servesClassOf }],
    update: [{ who: staffRoles, if: servesClassOf }],
    fixed: ['classId'],
    // `before` is missing on an insert only. So setting homework needs an employee, while a later
    // change needs just the staff rule above; the credits are checked both times.
    check(context, item, before) {
      if (!before && !writerOf(context).employee) throw wrong('Only an employee of the school can set homework.')
      refuseFor(creditsProblem(item))
    },
    // The subject is derived again on every write. Author, school, show and closed are stamped on
    // an insert alone: with `before` present the spread adds nothing, and a change keeps what is
    // stored.
    stamp(context, item, before) {
      const aClass = context.classOf(item.classId)
      return {
        subject: subjectIn(aClass, item, before),
        ...(!before && { ...authored(context), schoolID: aClass.schoolID, show: false, closed: false }),
      }
    },
    follow: tellingChanges(announced),
  }),

  rule(HomeWorkAnswers, {
    read: [
      { who: staffRoles, if: servesClassOf },
      { who: 'signedIn', if: isOfOwnStudent, fields: written },
      {
        who: 'signedIn',
        // Kept apart from the entry above because it asks for more: the answer has to be to
        // homework that is closed or past due before this entry opens the teacher's fields.
        if: (context, answer) => isOfOwnStudent(context, answer) && isOver(context, answer),
        fields: ['tcomment', 'tmark', 'tId', 'tBy', 'tDt'],
      },
    ],
    // It may have been written for a brother or sister.
    remove: [{ who: 'signedIn', if: isOfOwnStudent }],
    // Only a removal gets past the first line, since `answer` is set on an insert or update. It
    // also returns early when the homework is already gone, which is what lets delclshomeworkid
    // clear away the answers.
    follow(context, answer, before) {
      // With its homework goes every answer, also to a teacher's own child.
      if (answer || !isOfOwnStudent(context, before!) || !context.store.get(HomeWorks, before!.parentId)) return
      if (isOver(context, before!)) throw wrong('Answers are no longer taken, so this one stays.')
      if (before!.tDt)
        throw wrong('The teacher has evaluated this answer already, so it stays. You can still change it.')
    },
  }),
]

/**
 * Staff methods that change or announce an item fetch it here, so that taught can object before
 * anything is written.
 */
const taughtItem = (context: Context, id: string) => taught(context, context.store.need(HomeWorks, id))

/**
 * Fetching by id doesn't ask who is asking. Methods open to everyone signed in therefore take a
 * single item from here, where one that the asker may not see ends in Refused.
 */
function readable(context: Context, id: string): HomeWork {
  const item = context.store.need(HomeWorks, id)
  if (!seen(context, HomeWorks.cache, item)) throw new Refused()
  return item
}

/**
 * Counts on one answer per student and item; insStdHomeWork keeps it so by writing over the answer
 * found here.
 */
const answerTo = ({ store }: Context, parentId: string, studentId: string) =>
  store.first(HomeWorkAnswers, { parentId, studentId })

export const methods: Handlers = {
  getClslRepo: signedIn((context, _school, classId, student) => {
    const { store } = context
    // `only` narrows the answers to the audience, so the ticks are about them. No third argument
    // goes to viewsOf, hence every item counts as wanting an answer: three items in a lesson with
    // two answered give totcnt 3 and anscnt 2.
    const { only, seesAll, concerns } = audienceOf(context, classId, student)
    const items = store.find(HomeWorks, { classId }, { sort: { createdDt: 1 } })
    return viewsOf(
      items.filter(item => (seesAll || item.show) && concerns(item, item.submitDt)),
      store.find(HomeWorkAnswers, { classId, ...only }).map(answer => answer.parentId),
    )
  }),

  reportstdansclshomework: signedIn((context, ...asked) => {
    const about = { items: HomeWorks, answers: HomeWorkAnswers, isShown: (item: HomeWork) => item.show }
    return reportOn(context, asked, about, ({ evaluated, maxCredits }) => (_, answer) => ({
      eval: yesOrNo(evaluated),
      credits: evaluated ? maxCredits : undefined,
      stdAns: yesOrNo(answer),
      stdAnsDt: answer && dayAt(answer.createdDt),
      stdTeachComment: answer?.tcomment,
      stdScore: answer?.tmark,
    }))
  }),

  chgdtclshomeworkid: staff((context, id, relDt, submitDt, was) => {
    const { change, said } = dated(relDt, submitDt)
    const item = taughtItem(context, id)
    assertStill(context, item, was)
    // Read from the item before the update replaces its date, and a value once set wins. If
    // isSolved holds for an item due on the 10th that moves to the 20th, solvedAfter becomes the
    // 10th; moving on to the 30th leaves it there.
    const solvedAfter = item.solvedAfter ?? (isSolved(item) ? item.submitDt : undefined)
    context.store.update(HomeWorks, item._id, { set: { ...change.set, solvedAfter } })
    return said
  }),

  showclshomeworkid: staff((context, id, wasShown) => {
    context.store.update(HomeWorks, id, showToggled(taughtItem(context, id), wasShown))
  }),

  notifyclshomeworkid: staff((context, { _id, type }) => {
    const answered = context.store.find(HomeWorkAnswers, { parentId: _id }).map(answer => answer.studentId)
    const item = taughtItem(context, _id)
    return notifyClass(context, item, { ...announced(item), type, answered })
  }),

  delclshomeworkid: staff((context, id) => {
    const { store } = context
    const { _id, classId, creationUId } = taughtItem(context, id)
    // Collected before the removal, because whether there are answers bears on the right to
    // delete.
    const answers = store.find(HomeWorkAnswers, { parentId: _id })
    assertMayDelete(context, classId, creationUId, answers.length > 0)
    // The homework has to go first. While it still exists, the follow step for answers would
    // refuse to drop one of the asker's own child once it is over or evaluated.
    store.remove(HomeWorks, _id)
    for (const answer of answers) store.remove(HomeWorkAnswers, answer._id)
  }),

  chkstdansclshomework: signedIn((context, id, studentId) => {
    const { store } = context
    const item = readable(context, id)
    // Everything about the student hangs on isOwn; for anyone else's child the result has std,
    // anschk, open and eval false. A child who answered and then left the class still has std
    // true, but open false.
    const isOwn = context.isOwnStudent(studentId)
    const inClass = isOwn && presentIn(store.get(Classes, item.classId)).some(each => each._id === studentId)
    const ansdet = isOwn ? answerTo(context, id, studentId) : undefined
    const open = takesAnswers(item)
    return {
      std: inClass || !!ansdet,
      anschk: !!ansdet,
      ansdet,
      open: open && inClass,
      eval: !open && !!ansdet?.tId,
    }
  }),

  insStdHomeWork: signedIn((context, given, was) => {
    const { store, asker } = context
    const { parentId, studentId, ansDesc, attachURL1, attachURL2, attachURLMulti } = given
    // Asked before the item is looked up, so nobody answers in the name of another's child.
    if (!context.isOwnStudent(studentId)) throw new Refused('Not able to find id of student')
    const item = readable(context, parentId)
    const { studentName = '' } = membershipIn(context, context.classOf(item.classId), studentId)
    if (!takesAnswers(item)) throw wrong('Date over for submission')
    // Undefined for a first answer. Otherwise its fields, `_id` included, are spread into the new
    // record, which then replaces it, while createdDt moves to now.
    const before = answerTo(context, parentId, studentId)
    assertStill(context, before, was)
    assertStored([attachURL1, attachURL2, ...(attachURLMulti ?? []).map(each => each.src)])
    // What the teacher has said stays; its date tells that it was about an earlier answer.
    return store.put(HomeWorkAnswers, {
      ...before,
      parentId,
      studentId,
      studentName,
      ansDesc,
      attachURL1,
      attachURL2,
      attachURLMulti,
      schoolID: item.schoolID,
      classId: item.classId,
      createdDt: new Date(),
      creationId: studentId,
      creationUId: asker.userId!,
      creationBy: asker.role?.student ? studentName : `Parent of ${studentCalled({ studentName })}`,
    })
  }),

  insTeachHomeWork: staff((context, { parentId, tcomment, tmark }, was) => {
    // Here parentId is the id of the answer itself, not of its homework as in insStdHomeWork.
    const answer = taught(context, context.store.need(HomeWorkAnswers, parentId))
    assertStill(context, answer, was)
    const { user, employee } = writerOf(context)
    if (!employee) throw wrong('Only an employee of the school can evaluate an answer.')
    context.store.update(HomeWorkAnswers, answer._id, {
      set: { tcomment, tmark, tId: employee.id, tBy: employee.name, tDt: new Date(), tUId: user._id },
    })
  }),

  getansclshomework: signedIn((context, id) => {
    // Null means that the item may be read but its solution is not out yet. Staff of the class
    // needn't wait, and closing an item early doesn't release it: closed is not asked here.
    const item = readable(context, id)
    const { ansDesc, attachURL3, attachURL4 } = item
    return isPastDue(item) || servesClassOf(context, item) ? { ansDesc, attachURL3, attachURL4 } : null
  }),
}

export const publications: Publishers = {
  classHomeWork: staff(({ classOf }, classId) => [
    records(HomeWorks, { classId: classOf(classId, 'staff')._id }, { fields: listed }),
  ]),
  classHomeWorkStd: signedIn(({ classOf }, classId) => [
    records(HomeWorks, { classId: classOf(classId)._id, show: true }, { fields: listed }),
  ]),
  classHomeWorkOne: signedIn((_, _school, id) => [
    records(HomeWorks, { _id: id }),
    records(
      HomeWorkAnswers,
      { parentId: id },
      { fields: ['parentId', 'classId', 'studentId', 'createdDt', 'tmark', 'tcomment', 'tDt'] },
    ),
  ]),
  classHomeWorkOneTeach: staff((_, _school, id, answer) => [
    records(HomeWorks, { _id: id }),
    records(HomeWorkAnswers, { _id: answer, parentId: id }),
  ]),
  msgscls: signedIn((context, { cls, type, limit }) => {
    const msgClass = context.classOf(cls)._id
    // Only the type 'HomeWork' falls under homeworkNotes; any other type needs todayInClass. In
    // the query below, a limit that is missing or 0 becomes 30, and 50,000 is cut to 20,000.
    assertOn(context, type === 'HomeWork' ? 'homeworkNotes' : 'todayInClass', cls)
    return [
      records(
        PublishedMessages,
        { msgClass, msgType: type, parent: null },
        { sort: { creationDate: -1 }, limit: Math.min(limit || 30, 20_000) },
      ),
    ]
  }),
}
