import { AbsenceNotes, AttendanceDays } from '../../contract/attendance/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { canBeSubject } from '../../contract/diary/entries.ts'
import { Appraisals, ClassDays, StudentDays } from '../../contract/diary/kinds.ts'
import { ClassworkItems, HomeWorks, RepositoryHomeWorks } from '../../contract/homework/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import { QuizEntries, Quizzes, RepositoryEntries, RepositoryQuizzes } from '../../contract/quizzes/kinds.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { GridRow, Remark, TermGrid } from '../../contract/results/resultSheets.ts'
import type { SchlTerm } from '../../contract/results/terms.ts'
import type { SchlCourse } from '../../contract/setup/masters.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'

/** A subject or a term whose name was never right: what has taken the name over since is corrected with it. */

const taught: Kind[] = [
  HomeWorks,
  RepositoryHomeWorks,
  ClassworkItems,
  Quizzes,
  QuizEntries,
  RepositoryQuizzes,
  RepositoryEntries,
  MarkSheets,
  Appraisals,
]

interface Renaming {
  code: string
  from: string
  to: string
}

/** In the records that name the code in the one field and its name in the other. */
function correctIn(store: Records, kind: Kind, [id, name]: [string, string], { code, from, to }: Renaming) {
  // A student's reviews are collected once more from these.
  for (const record of store.find<Kind>(kind, { [id]: code, [name]: from }))
    (kind === Appraisals ? store : store.withoutRules).put<Kind>(kind, { ...record, [name]: to })
}

/** A day of the diary keeps the entries of a subject under its name. */
function correctDiary(store: Records, { from, to }: Renaming) {
  if (!canBeSubject(from) || !canBeSubject(to)) return
  for (const kind of [ClassDays, StudentDays])
    for (const { [from as 'score']: block, ...day } of store.find(kind, { [from]: { $exists: true } }))
      if (!(to in day)) store.put<Kind>(kind, { ...day, [to]: block })
}

/** Report cards have the names alone, in the lines and at the head of the columns of their grids. */
function correctCards(store: Records, { from, to }: Renaming, correct: (grid: TermGrid) => TermGrid) {
  for (const { loadMarks, ...card } of store.find(ResultSheets, { loadMarks: { $exists: true } }))
    store.withoutRules.put(ResultSheets, { ...card, loadMarks: loadMarks?.map(correct) })
  for (const { loadMarks, ...report } of store.find(MarkSheets, { status: 'PrepLoad' }))
    store.withoutRules.put(MarkSheets, {
      ...report,
      termDesc: report.termDesc.replace(from, to),
      subjectA: report.subjectA?.map(name => (name === from ? to : name)),
      loadMarks: loadMarks?.map(block => ({ ...block, resultData: block.resultData.map(correct) })),
    })
}

/** So has the attendance of a lesson. The office puts the code before the name. */
function correctLessons(store: Records, { code, from, to }: Renaming) {
  for (const [lesson, subject] of [
    [from, to],
    [`${code} ${from}`, `${code} ${to}`],
  ] as const) {
    for (const sheet of store.find(AttendanceDays, { subject: lesson }))
      store.withoutRules.put(AttendanceDays, { ...sheet, subject })
    for (const note of store.find(AbsenceNotes, { 'abs.subject': lesson }))
      store.withoutRules.put(AbsenceNotes, { ...note, abs: { ...note.abs!, subject } })
  }
}

export function correctSubject({ store, isSlip }: Context, after?: SchlCourse, before?: SchlCourse) {
  if (!isSlip || !after || !before || subjectCalled(after) === subjectCalled(before)) return
  const renaming = { code: after.code, from: subjectCalled(before), to: subjectCalled(after) }
  for (const kind of taught) correctIn(store, kind, ['subId', 'subject'], renaming)
  correctDiary(store, renaming)
  correctLessons(store, renaming)
  const named = (cells: GridRow['mark']) => (cells[0] === renaming.from ? [renaming.to, ...cells.slice(1)] : cells)
  const corrected = (remark: Remark) => (remark.subId === after.code ? { ...remark, subject: renaming.to } : remark)
  correctCards(store, renaming, grid => ({
    ...grid,
    data: grid.data.map(row => ({ mark: named(row.mark), max: named(row.max), remark: row.remark.map(corrected) })),
  }))
  changeMembership(store, rolls => {
    for (const { _id, subList = [] } of store.find(Classes, { 'subList.subId': after.code }))
      rolls.change(_id, {
        subList: subList.map(each => (each.subId === after.code ? { ...each, subject: renaming.to } : each)),
      })
  })
}

export function correctTerm({ store, isSlip }: Context, after?: SchlTerm, before?: SchlTerm) {
  if (!isSlip || !after || !before || after.desc === before.desc) return
  const { code, desc: to = code } = after
  const renaming = { code, from: before.desc ?? code, to }
  correctIn(store, MarkSheets, ['termId', 'termDesc'], renaming)
  correctCards(store, renaming, ({ term = [], ...grid }) => ({
    ...grid,
    term,
    termdesc: grid.termdesc.map((name, place) => (term[place] === code ? name.replace(renaming.from, to) : name)),
  }))
  changeMembership(store, rolls => {
    for (const { _id, termList = [] } of store.find(Classes, { 'termList.termId': code }))
      rolls.change(_id, { termList: termList.map(each => (each.termId === code ? { ...each, desc: to } : each)) })
  })
}
