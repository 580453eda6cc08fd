/*
 * Holds the rights, methods and subscriptions for the assessments of a class and their entries. A
 * write passes the rules, which check and complete the record and then act on what follows from
 * it: telling the class, sealing answers or scoring again. Methods for staff first get their
 * assessment through taughtQuiz and then change the store. Families read by isGivenTo, and the key
 * to the questions is granted separately, once the assessment is revealed.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import { isChoice, optionsOf, positions, tidyChoice } from '../../contract/choices.ts'
import { today } from '../../contract/days.ts'
import { Attempts, QuizAnswers, QuizEntries, Quizzes } from '../../contract/quizzes/kinds.ts'
import {
  inOrder,
  isQuestion,
  isReleased,
  isRevealed,
  type Quiz,
  type QuizEntry,
  questionProblem,
  whyClosed,
} from '../../contract/quizzes/quiz.ts'
import { countBy } from '../../contract/sums.ts'
import { assertMayDelete } from '../classes/classes.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, refuseFor, signedIn, staff, wrong } from '../core/rights/access.ts'
import { rule, servesClassOf } from '../core/rights/rules.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import {
  audienceOf,
  authored,
  dated,
  notifyClass,
  onCards,
  showToggled,
  subjectIn,
  takesPart,
  taught,
  tellingChanges,
} from '../homework/content.ts'
import { viewsOf } from '../homework/views.ts'
import { questionsOf, score } from './scores.ts'

/**
 * Used for the assessment itself and, by way of under, for its entries, so that for a family both
 * appear and disappear together.
 */
export const isGivenTo = (context: Context, quiz: Quiz) => isReleased(quiz) && takesPart(context, quiz, Attempts)

/** An `if` for entries and answers, by the assessment that they belong to. */
export const under =
  (holds: (context: Context, quiz: Quiz) => boolean) =>
  (context: Context, { parentId }: { parentId: string }) => {
    const quiz = context.store.get(Quizzes, parentId)
    // An entry whose assessment is gone gives no rights to anyone by this condition.
    return !!quiz && holds(context, quiz)
  }

/** What an entry repeats of its assessment. */
export function placedIn(quiz: Omit<Quiz, 'classId'> & { classId?: string }) {
  const { _id, schoolID, classId, gradeId, subId, subject, lesson, subtopic, keywords } = quiz
  // The _id of the assessment is handed on as parentId only, so spreading this over an entry
  // leaves the entry's own _id alone.
  return { parentId: _id, schoolID, classId, gradeId, subId, subject, lesson, subtopic, keywords }
}

/**
 * An entry without choices gives false, which spreads to nothing and leaves its answer as typed.
 * For a choice, a key that tidies to nothing is cleared, and the number of options is counted
 * afresh: a, b and c give "3".
 */
const tidied = (entry: QuizEntry) =>
  isChoice(entry) && { answer: tidyChoice(entry.answer) || undefined, numberOfOpt: String(optionsOf(entry).length) }

const listed = [...onCards, 'creationBy', 'close'] as const
/**
 * Families get these fields while the assessment is still open. The key and its explanation must
 * stay out of this list; they have a grant of their own that also asks for isRevealed.
 */
const asked = [
  'parentId',
  'docType',
  'sequence',
  'createdDt',
  'question',
  'answerType',
  'answerMarks',
  'numberOfOpt',
  ...positions.map(position => `option${position}` as const),
] as const

const announced = (quiz: Quiz) =>
  ({
    kind: Quizzes,
    page: 'quiz',
    what: 'assessment',
    opens: quiz.relDt && quiz.relDt > today() ? quiz.relDt : undefined,
    isShut: !!whyClosed(quiz),
  }) as const
const tellChanges = tellingChanges(announced)

export const rules = [
  rule(Quizzes, {
    read: [
      { who: staffRoles, if: servesClassOf },
      { who: 'signedIn', if: isGivenTo, fields: [...listed, 'longDesc', 'qlist', 'qno', 'evaluatedDt'] },
    ],
    insert: [{ who: staffRoles, if: servesClassOf }],
    update: [{ who: staffRoles, if: servesClassOf }],
    derived: {
      // The list takes in placeholders too, in the order of their sequence, while qno is the
      // number of questions that completedBy counts against.
      qlist: ({ store }, { _id: parentId }) => inOrder(store.find(QuizEntries, { parentId })).map(each => each._id),
      qno: ({ store }, { _id }) => questionsOf(store, _id).length,
    },
    fixed: ['classId'],
    stamp(context, quiz, before) {
      const aClass = context.classOf(quiz.classId)
      // The subject is worked out at every write, but author and school only on insert, so that a
      // later editor doesn't become the author.
      return {
        subject: subjectIn(aClass, quiz, before),
        ...(!before && { ...authored(context), schoolID: aClass.schoolID }),
      }
    },
    follow(context, quiz, before) {
      const { store } = context
      tellChanges(context, quiz, before)
      // Goes on only when a revealed assessment stops being so. Inserting, removing and other
      // edits end here.
      if (!quiz || !before || !isRevealed(before) || isRevealed(quiz)) return
      // Opened again, for one who was ill, it isn't for the others to correct by the key that they have seen.
      for (const answer of store.find(QuizAnswers, { parentId: quiz._id }))
        if (answer.ans) store.put(QuizAnswers, { ...answer, sealed: true })
    },
  }),

  rule(QuizEntries, {
    read: [
      { who: staffRoles, if: servesClassOf },
      { who: 'signedIn', if: under(isGivenTo), fields: asked },
      {
        who: 'signedIn',
        if: under((context, quiz) => isGivenTo(context, quiz) && isRevealed(quiz)),
        fields: ['answer', 'answerDescription'],
      },
    ],
    write: [{ who: staffRoles, if: under(servesClassOf) }],
    fixed: ['parentId', 'docType'],
    check(_, entry) {
      if (!isQuestion(entry) && entry.answerType) throw wrong('A placeholder takes no answer.')
      if (isQuestion(entry)) refuseFor(questionProblem(entry))
    },
    // The key is tidied at every write. Place, day and creator are set once, when the entry is
    // inserted.
    stamp: ({ store, asker }, entry, before) => ({
      ...tidied(entry),
      ...(!before && {
        ...placedIn(store.need(Quizzes, entry.parentId)),
        createdDt: new Date(),
        creationUId: asker.userId,
      }),
    }),
    follow({ store }, entry, before) {
      // On removal there is no entry and on insert no before, but one of the two is there.
      const { _id, parentId } = (entry ?? before)!
      // Answers go before the scoring below, which would otherwise run while answers to a removed
      // question are still stored.
      if (!entry)
        for (const answer of store.find(QuizAnswers, { questionId: _id })) store.remove(QuizAnswers, answer._id)
      // When the assessment was removed ahead of its entries, as delquizmainid does, there is
      // nothing left to score.
      if (store.get(Quizzes, parentId)) score(store, parentId)
    },
  }),
]

/**
 * The role of staff alone isn't enough for the methods below: each has the assessment pass taught
 * before it writes or sends anything.
 */
export const taughtQuiz = (context: Context, id: string) => taught(context, context.store.need(Quizzes, id))

/** Who has answered all its questions. */
function completedBy(store: Records, { _id: parentId }: Quiz, only: { studentId?: string } = {}) {
  // An answer that was emptied again doesn't count. With three questions, two filled answers give
  // 2 >= 3, which is not complete. A student without answers isn't counted at all, so an
  // assessment without questions is completed by nobody.
  const given = store.find(QuizAnswers, { parentId, ...only }).filter(answer => answer.ans)
  const { length } = questionsOf(store, parentId)
  return [...countBy(given, answer => answer.studentId)].flatMap(([id, count]) => (count >= length ? id : []))
}

export const methods: Handlers = {
  getClsQuiz: signedIn((context, _school, classId, student) => {
    const { store } = context
    const { only, seesAll, concerns } = audienceOf(context, classId, student)
    const quizzes = store.find(Quizzes, { classId }, { sort: { createdDt: 1 } })
    return viewsOf(
      quizzes.filter(quiz => (seesAll || isReleased(quiz)) && concerns(quiz, quiz.submitDt)),
      quizzes.flatMap(quiz => (completedBy(store, quiz, only).length ? quiz._id : [])),
    )
  }),

  chgdtquizmainid: staff((context, id, relDt, submitDt, was) => {
    const { change, said } = dated(relDt, submitDt)
    const quiz = taughtQuiz(context, id)
    // Comes before the update, so that a refusal leaves the days as they were.
    assertStill(context, quiz, was)
    context.store.update(Quizzes, quiz._id, change)
    return said
  }),

  showquizmain: staff((context, id, wasShown) => {
    context.store.update(Quizzes, id, showToggled(taughtQuiz(context, id), wasShown))
  }),

  showquizmainClose: staff((context, id, wasClosed) => {
    const { show, close } = taughtQuiz(context, id)
    if (!show) throw wrong('Set Show first')
    // Turns over what the asker saw, and the stored value only if that wasn't sent. Two people who
    // both saw it open send false, and both calls store true.
    context.store.update(Quizzes, id, { set: { close: !(wasClosed ?? close) } })
  }),

  notifyclsquiz: staff((context, { _id, type }) => {
    const quiz = taughtQuiz(context, _id)
    return notifyClass(context, quiz, { ...announced(quiz), type, answered: completedBy(context.store, quiz) })
  }),

  delquizmainid: staff((context, parentId) => {
    const { store } = context
    const quiz = taughtQuiz(context, parentId)
    // The last argument tells whether anyone has an attempt yet, so it has to be looked up before
    // the attempts are removed below.
    assertMayDelete(context, quiz.classId, quiz.creationUId, !!store.first(Attempts, { parentId }))
    store.remove(Quizzes, quiz._id)
    for (const cache of [QuizEntries.cache, Attempts.cache])
      for (const { _id } of store.find(cache, { parentId })) store.remove(cache, _id)
  }),
}

/**
 * Selects by id alone. Which of these records and fields a person gets is left to the read rules.
 */
const withEntries = (id: string) => [records(Quizzes, { _id: id }), records(QuizEntries, { parentId: id })]

export const publications: Publishers = {
  classQuizMain: staff(({ classOf }, classId) => [
    records(Quizzes, { classId: classOf(classId, 'staff')._id }, { fields: listed }),
  ]),
  classQuizMainStd: signedIn(({ classOf }, classId) => [
    records(Quizzes, { classId: classOf(classId)._id, show: true, relDt: { $lte: today() } }, { fields: listed }),
  ]),
  classQuizMainOne: staff((_, classId, id) => [...withEntries(id), records(Attempts, { parentId: id, classId })]),
  classQuizMainOneStd: signedIn((_, classId, id, studentId) => [
    ...withEntries(id),
    records(Attempts.cache, { parentId: id, studentId, classId }),
  ]),
}
