import { isDeepStrictEqual } from 'node:util'
import { isChoice, tidyChoice } from '../../contract/choices.ts'
import { Attempts, QuizAnswers, QuizEntries, Quizzes } from '../../contract/quizzes/kinds.ts'
import { isQuestion, type QuizAnswer, type QuizEntry, type Totals, worthOf } from '../../contract/quizzes/quiz.ts'
import { groupBy, rounded, sum } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'

/** What follows from the entries and the answers of an assessment. */

export const questionsOf = (store: Records, parentId: string) =>
  store.find(QuizEntries, { parentId }).filter(isQuestion)

export const worthOfAll = (questions: QuizEntry[]) => rounded(sum(questions, worthOf))

/**
 * Only all that a question is worth makes an answer correct. What was given stays, however little the question is worth for
 * a while.
 */
export function markedByHand(question: QuizEntry, given: number) {
  const worth = worthOf(question)
  return { byHand: true as const, given, emark: Math.min(given, worth), ecorrect: given > 0 && given >= worth }
}

/** A choice is right when it is the key, no more and no less. What has no key waits for a teacher. */
function scored({ ecorrect, emark, byHand, given = emark, ...answer }: QuizAnswer, question: QuizEntry): QuizAnswer {
  if (!isChoice(question)) return byHand ? { ...answer, ...markedByHand(question, given!) } : answer
  if (!answer.ans || !question.answer) return answer
  const right = tidyChoice(answer.ans) === tidyChoice(question.answer)
  return { ...answer, ecorrect: right, emark: right ? worthOf(question) : 0 }
}

function totalsOf(questions: QuizEntry[], answers: QuizAnswer[]): Totals {
  const given = answers.filter(answer => answer.ans)
  const qAssessed = given.filter(answer => answer.emark !== undefined).length
  return {
    tQuestions: questions.length,
    maxmark: worthOfAll(questions),
    answered: given.length,
    marks: rounded(sum(answers, answer => answer.emark)),
    qAssessed,
    qNotAssessed: given.length - qAssessed,
  }
}

/** Scores the answers of the class, or of one student, once the assessment has been evaluated. */
export function score(store: Records, parentId: string, only: { studentId?: string } = {}) {
  if (!store.need(Quizzes, parentId).evaluatedDt) return
  const questions = questionsOf(store, parentId)
  const byId = new Map(questions.map(question => [question._id, question]))
  const byStudent = groupBy(store.find(QuizAnswers, { parentId, ...only }), answer => answer.studentId)
  for (const attempt of store.find(Attempts, { parentId, ...only })) {
    const answers = (byStudent.get(attempt.studentId) ?? []).map(before => {
      const answer = scored(before, byId.get(before.questionId)!)
      return isDeepStrictEqual(answer, before) ? before : store.put(QuizAnswers, answer)
    })
    store.update(Attempts, attempt._id, { set: totalsOf(questions, answers) })
  }
}
