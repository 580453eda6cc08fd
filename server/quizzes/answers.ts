/*
 * Takes students' answers to a class assessment, records marks that teachers give by hand, and
 * reports the results. An answer passes the checks on rights, closing and format, then
 * recordAnswer stores it, and score runs for that student. Marks given by hand go through
 * giveMarks and end in the same call to score. Both paths write first and score afterwards,
 * because score is handed only the store and ids. The rules decide which fields of attempts and
 * answers a reader may see.
 */
import { staff as staffRoles, teaching } from '../../contract/access.ts'
import { fitsOptions, isChoice, tidyChoice } from '../../contract/choices.ts'
import { Attempts, QuizAnswers, QuizEntries, Quizzes } from '../../contract/quizzes/kinds.ts'
import {
  inOrder,
  isQuestion,
  isReleased,
  isRevealed,
  marksProblem,
  type Quiz,
  type QuizEntry,
  whyClosed,
} from '../../contract/quizzes/quiz.ts'
import { countBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, signedIn, staff, wrong } from '../core/rights/access.ts'
import { seen } from '../core/rights/reads.ts'
import { isOfOwnStudent, rule, servesClassOf } from '../core/rights/rules.ts'
import { assertStill } from '../core/rights/writes.ts'
import { membershipIn, reportOn } from '../homework/content.ts'
import { isGivenTo, taughtQuiz, under } from './quizzes.ts'
import { markedByHand, questionsOf, score, worthOfAll } from './scores.ts'

interface Given {
  parentId: string
  studentId: string
}

/**
 * Both conditions must hold: an assessment that is released but not yet revealed does not count as
 * known.
 */
const isKnown = under((_, quiz) => isReleased(quiz) && isRevealed(quiz))
const knowsScores = (context: Context, given: Given) => isOfOwnStudent(context, given) && isKnown(context, given)

const whose = ['parentId', 'classId', 'studentId'] as const

/**
 * For a student's own records there are two entries. The one with a field list needs only
 * isOfOwnStudent and leaves marks out; the one without a list also needs the assessment to be
 * released and revealed. A new field that gives away a result must therefore stay out of the
 * lists.
 */
export const rules = [
  rule(Attempts, {
    read: [
      { who: staffRoles, if: servesClassOf },
      { who: 'signedIn', if: isOfOwnStudent, fields: [...whose, 'createdDt'] },
      { who: 'signedIn', if: knowsScores },
    ],
  }),
  rule(QuizAnswers, {
    read: [
      { who: staffRoles, if: servesClassOf },
      { who: 'signedIn', if: isOfOwnStudent, fields: [...whose, 'questionId', 'ans', 'sealed'] },
      { who: 'signedIn', if: knowsScores },
    ],
  }),
]

function questionIn(store: Records, quiz: Quiz, id: string): QuizEntry {
  const question = store.get(QuizEntries, id)
  // A missing id fails here too, since its parentId is undefined. The check also stops a question
  // of another assessment from being used with this one, and entries that are not questions.
  if (question?.parentId !== quiz._id || !isQuestion(question)) throw wrong('The assessment has no such question.')
  return question
}

/** The answer of a student to a question; an empty one where none was given. */
const answerOf = (store: Records, { _id: parentId, schoolID, classId }: Quiz, questionId: string, studentId: string) =>
  store.first(QuizAnswers, { questionId, studentId }) ?? { parentId, schoolID, classId, questionId, studentId, ans: '' }

/** Keeps an answer in place of the earlier one. Marks were for that one, and go with it. */
export function recordAnswer(store: Records, quiz: Quiz, { questionId, studentId, ans }: Answered, at = new Date()) {
  const { _id: parentId, schoolID, classId } = quiz
  // The first answer opens the attempt, so createdDt keeps the time of that answer and later ones
  // leave it alone.
  if (!store.first(Attempts, { parentId, studentId }))
    store.put(Attempts, { parentId, schoolID, classId, studentId, createdDt: at })
  const earlier = store.first(QuizAnswers, { questionId, studentId })
  // An unchanged answer is not written, so its marks survive. With no earlier record the left side
  // is undefined, so even an empty answer is stored once.
  if (earlier?.ans !== ans)
    store.put(QuizAnswers, { _id: earlier?._id, parentId, schoolID, classId, questionId, studentId, ans })
}

interface Answered {
  questionId: string
  studentId: string
  ans: string
}

export function giveMarks(store: Records, quiz: Quiz, question: QuizEntry, studentId: string, emark: number) {
  // The order of the spreads matters: the new marks override those on the stored answer. For a
  // question left unanswered this creates a record with an empty ans that carries the marks.
  store.put(QuizAnswers, { ...answerOf(store, quiz, question._id, studentId), ...markedByHand(question, emark) })
}

export const methods: Handlers = {
  clsUpdAnsNew: signedIn((context, { questionId, parentId, studentId, ans }, _now, _user, _class, was) => {
    const { store } = context
    const quiz = store.need(Quizzes, parentId)
    if (!isGivenTo(context, quiz) || !context.isOwnStudent(studentId)) throw new Refused()
    // Called only for its check that the student belongs to the class; the result is not used.
    membershipIn(context, context.classOf(quiz.classId), studentId)
    const given = answerOf(store, quiz, questionId, studentId)
    // The answer is passed along with the quiz, so a single answer can be closed while others stay
    // open.
    const closed = whyClosed(quiz, given)
    if (closed) throw wrong(closed)
    const question = questionIn(store, quiz, questionId)
    if (isChoice(question) && !fitsOptions(question, ans)) throw wrong('This is none of the options.')
    assertStill(context, { ans: given.ans }, was)
    // Choices are tidied before recordAnswer compares them, so one that tidies to the stored text
    // changes nothing and keeps its marks.
    recordAnswer(store, quiz, { questionId, studentId, ans: isChoice(question) ? tidyChoice(ans) : ans })
    score(store, parentId, { studentId })
  }),

  clsquizevaluate: staff((context, id) => {
    context.store.update(Quizzes, taughtQuiz(context, id)._id, { set: { evaluatedDt: new Date() } })
    // Without a studentId the scoring is not narrowed to one student, unlike after a single answer
    // or mark.
    score(context.store, id)
  }),

  clsUpdMarksOpenEnded: only(teaching)((context, marks, _now, { questionId, parentId, studentId }, was) => {
    const { store } = context
    const quiz = taughtQuiz(context, parentId)
    const question = questionIn(store, quiz, questionId)
    if (isChoice(question)) throw wrong('A choice is scored by its key.')
    // Marking does not open an attempt; only recordAnswer does. A student who skipped this
    // question but answered another can still be marked.
    if (!store.first(Attempts, { parentId, studentId })) throw wrong('This student has not taken the assessment.')
    const problem = marksProblem(marks.trim(), question)
    if (problem) throw wrong(problem)
    // The whole answer is compared here, marks included, whereas a student's change compares only
    // the text.
    assertStill(context, answerOf(store, quiz, questionId, studentId), was)
    // Number ignores surrounding spaces just as trim does, so " 3 " is checked as "3" and stored
    // as 3.
    giveMarks(store, quiz, question, studentId, Number(marks))
    score(store, parentId, { studentId })
  }),

  getStdQuizDets: signedIn((context, { parentId, studentId }) => {
    const { store } = context
    const quiz = store.need(Quizzes, parentId)
    if (!seen(context, Quizzes.cache, quiz)) throw new Refused('Not allowed')
    const isOwn = context.isOwnStudent(studentId)
    // A student's own side reads the name from the student record; other readers get it through
    // membership of the quiz's class.
    const { studentName, studentID } = isOwn
      ? context.studentOf(studentId)
      : membershipIn(context, context.classOf(quiz.classId), studentId)
    return {
      det: inOrder(store.find(QuizEntries, { parentId })),
      detStd: store.find(QuizAnswers, { studentId, parentId }),
      std: { studentName, studentId: studentID },
    }
  }),

  reportstdansclsquiz: signedIn((context, ...asked) => {
    const { store } = context
    return reportOn(
      context,
      asked,
      { items: Quizzes, answers: Attempts, isShown: isReleased },
      ({ _id: parentId, classId }) => {
        const questions = questionsOf(store, parentId)
        // Empty answers are stored too, either sent blank or created by giveMarks, and must not
        // count as answered.
        const given = store.find(QuizAnswers, { parentId }).filter(answer => answer.ans)
        const answered = countBy(given, answer => answer.studentId)
        // Questions and counts are worked out once outside this function and shared by its calls.
        // With 5 questions and 3 filled answers, a student gets credits 5 and answered 3; one
        // without answers gets 0, and one without an attempt has undefined marks.
        return ({ _id: stdId = '' }, attempt) => ({
          classId,
          stdId,
          marks: attempt?.marks,
          qAssessed: attempt?.qAssessed,
          qNotAssessed: attempt?.qNotAssessed,
          eval: worthOfAll(questions),
          credits: questions.length,
          answered: answered.get(stdId) ?? 0,
        })
      },
    )
  }),
}
