/*
 * Copies assessments with their entries from class to class, into the school's repository, and
 * from there into classes. Each copy has its own records and carries a sourceId, which is how a
 * repeated copy is noticed. A class takes a given source once, while the repository replaces what
 * it holds for that source.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import { QuizEntries, Quizzes, RepositoryEntries, RepositoryQuizzes } from '../../contract/quizzes/kinds.ts'
import { inOrder, type Quiz, type QuizEntry, type RepositoryQuiz } from '../../contract/quizzes/quiz.ts'
import { ofGrade } from '../../contract/search.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, staff } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import {
  assertMayDiscard,
  assertNotThere,
  authored,
  authorOf,
  onRepositoryCards,
  topicOf,
} from '../homework/content.ts'
import { repositoryTree } from '../homework/views.ts'
import { placedIn, taughtQuiz } from './quizzes.ts'

/** Assessments on their way to other classes, directly or through the school's repository. */

function giveTo(context: Context, classId: string, from: Quiz | RepositoryQuiz, entries: QuizEntry[]) {
  const { store } = context
  const { sourceId } = from
  context.classOf(classId, 'staff')
  // A quiz handed over directly and the same quiz taken from the repository carry the same
  // sourceId, so the second is caught here, before anything is written.
  assertNotThere(context, store.find(Quizzes, { classId, sourceId }))
  const copy = store.put(Quizzes, { ...topicOf(from), ...authored(context), classId, sourceId })
  // Clearing _id makes the store create new entries instead of overwriting the originals, and
  // placedIn comes after the entry so that the copy's placement wins.
  for (const entry of inOrder(entries)) store.put(QuizEntries, { ...entry, ...placedIn(copy), _id: undefined })
}

function emptyOut(store: Records, parentId: string) {
  for (const entry of store.find(RepositoryEntries, { parentId })) store.remove(RepositoryEntries, entry._id)
}

export const rules = [rule(RepositoryQuizzes, { read: staffRoles }), rule(RepositoryEntries, { read: staffRoles })]

export const methods: Handlers = {
  moveclsquiztocls: staff((context, _school, classId, sourceId) => {
    // The quiz's own id replaces any sourceId it already carries. If B was copied from A, a copy
    // of B points to B, not to A.
    const quiz = { ...taughtQuiz(context, sourceId), sourceId }
    giveTo(context, classId, quiz, context.store.find(QuizEntries, { parentId: sourceId }))
  }),

  moveSchlQuizWork: staff((context, _school, classId, parentId) => {
    const { store } = context
    giveTo(context, classId, store.need(RepositoryQuizzes, parentId), store.find(RepositoryEntries, { parentId }))
  }),

  moveclsquiztoschlrepo: staff((context, sourceId) => {
    const { store, asker } = context
    const quiz = taughtQuiz(context, sourceId)
    // Keeping the same quiz again reuses the repository record's _id, so it is replaced and not
    // doubled; the first time it is undefined and a new record is made.
    const _id = store.first(RepositoryQuizzes, { sourceId })?._id
    const entry = { ...topicOf(quiz), ...authorOf(quiz), _id, sourceId, docType: 'Assessment', keptBy: asker.userId! }
    const kept = store.put(RepositoryQuizzes, entry)
    // Old entries must go before the new ones are put in, because both have the same parentId and
    // a later clearing would remove them all.
    emptyOut(store, kept._id)
    for (const entry of inOrder(store.find(QuizEntries, { parentId: sourceId })))
      store.put(RepositoryEntries, { ...entry, ...placedIn(kept), _id: undefined })
  }),

  getSchlQuizRepo: staff(({ store }) => repositoryTree(store.find(RepositoryQuizzes, {}, { sort: { shortDesc: 1 } }))),

  delSchlQuiz: staff((context, _school, id) => {
    // The check comes before both removals, so a refusal leaves the quiz and its entries whole.
    // Copies already in classes are separate records and stay.
    assertMayDiscard(context, context.store.need(RepositoryQuizzes, id))
    context.store.remove(RepositoryQuizzes, id)
    emptyOut(context.store, id)
  }),
}

/**
 * The list sends only the card fields, newest first; the full record and its entries go out only
 * when one quiz is opened.
 */
export const publications: Publishers = {
  schlQuiz: staff((_, _school, gradeId) => [
    records(RepositoryQuizzes, ofGrade({ gradeId }), { fields: onRepositoryCards, sort: { createdDt: -1 } }),
  ]),
  schlQuizMainOne: staff((_, id) => [
    records(RepositoryQuizzes, { _id: id }),
    records(RepositoryEntries, { parentId: id }),
  ]),
}
