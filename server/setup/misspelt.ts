import { AbsenceNotes, AttendanceDays } from '../../contract/attendance/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { subjectNames } from '../../contract/classes/names.ts'
import { canBeSubject } from '../../contract/diary/entries.ts'
import { ClassDays, StudentDays } from '../../contract/diary/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import type { Meant } from '../../contract/meant.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import { TimetablePeriods } from '../../contract/planning/kinds.ts'
import { isGiven, periodDays } from '../../contract/planning/timetable.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import type { GridRow, Remark, TermGrid } from '../../contract/results/resultSheets.ts'
import type { SchlTerm } from '../../contract/results/terms.ts'
import type { SchlCourse } from '../../contract/setup/masters.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'
import { correctNames } from '../people/names.ts'

/** A subject or a term whose name was never right: what has taken the name over since is corrected with it. */

interface Renaming {
  code: string
  from: string
  to: string
}

/** What a subject is called now in a class, by the name that it had there. */
type Called = (classId: string, name: string) => string

/** A name may mean another subject in another class. Where two of one name had to be told apart, both are called otherwise now. */
function namesIn(classes: readonly Classyear[], { code, from, to }: Renaming): Called {
  const renamed = classes.map(({ _id, subList = [] }) => {
    const names = subjectNames(subList.map(each => (each.subId === code ? { ...each, subject: to } : each)))
    const own = new Map([...subjectNames(subList)].map(([subId, name]) => [name, names.get(subId)!]))
    // What was entered by the school's list may bear a name that the class hasn't taken over.
    const isOthers = subList.some(each => each.subId !== code && subjectCalled(each) === from)
    if (!isOthers) own.set(from, names.get(code)!)
    return [_id, own] as const
  })
  const all = new Map(renamed)
  return (classId, name) => all.get(classId)?.get(name) ?? name
}

/** A day of the diary keeps the entries of a subject under its name. */
function correctDiary(store: Records, called: Called) {
  const nameOf = (classId: string, name: string) => {
    const now = canBeSubject(name) ? called(classId, name) : name
    return canBeSubject(now) ? now : name
  }
  for (const kind of [ClassDays, StudentDays])
    for (const day of store.find(kind)) {
      const entries = Object.entries(day).map(([name, block]) => [name, nameOf(day.classId, name), block] as const)
      if (entries.every(([name, now]) => now === name)) continue
      const corrected = Object.fromEntries(entries.map(([, now, block]) => [now, block]))
      // No entry is lost to another that has the name already.
      if (Object.keys(corrected).length === entries.length) store.put<Kind>(kind, corrected as typeof day)
    }
}

/** The names that stand beside these codes. */
const beside = (codes: readonly string[] = [], names: readonly string[] = [], { code, from, to }: Renaming) =>
  names.map((name, index) => (codes[index] === code && name === from ? to : name))

/** Report cards have the names alone, in the lines and at the head of the columns of their grids. */
function correctCards(
  store: Records,
  correct: (grid: TermGrid, classId: string) => TermGrid,
  headOf: (report: ClassResults) => Partial<ClassResults>,
) {
  for (const { loadMarks, ...card } of store.find(ResultSheets, { loadMarks: { $exists: true } }))
    store.withoutRules.put(ResultSheets, { ...card, loadMarks: loadMarks?.map(grid => correct(grid, card.classId)) })
  for (const report of store.find(MarkSheets, { status: 'PrepLoad' }))
    store.withoutRules.put(MarkSheets, {
      ...report,
      ...headOf(report),
      loadMarks: report.loadMarks?.map(block => ({
        ...block,
        resultData: block.resultData.map(grid => correct(grid, report.classId)),
      })),
    })
}

/** The roll calls of a lesson bear its subject's name. The office puts the code before it. */
function correctLessons(store: Records, { code, from, to }: Renaming, called: Called) {
  const nameOf = (classId: string, lesson: string) =>
    lesson === `${code} ${from}` ? `${code} ${to}` : called(classId, lesson)
  for (const rollCall of store.find(AttendanceDays)) {
    const subject = nameOf(rollCall.classId, rollCall.subject)
    if (subject !== rollCall.subject) store.withoutRules.put(AttendanceDays, { ...rollCall, subject })
  }
  for (const { abs, ...note } of store.find(AbsenceNotes, { 'abs.subject': { $exists: true } })) {
    const subject = nameOf(note.classId!, abs!.subject)
    if (subject !== abs!.subject) store.withoutRules.put(AbsenceNotes, { ...note, abs: { ...abs!, subject } })
  }
}

/** So do the lessons in a class's timetable, from which the teachers' own follow. */
function correctTimetable(store: Records, called: Called) {
  for (const period of store.find(TimetablePeriods)) {
    const given = periodDays.filter(({ subject }) => isGiven(period[subject]))
    const names = given.map(({ subject }) => [subject, called(period.eventFor, period[subject]!)] as const)
    if (names.some(([field, name]) => name !== period[field]))
      store.put(TimetablePeriods, { ...period, ...Object.fromEntries(names) })
  }
}

export function correctSubject({ store }: Context, after?: SchlCourse, before?: SchlCourse, meant?: Meant) {
  if (meant !== 'slip' || !after || !before || subjectCalled(after) === subjectCalled(before)) return
  const renaming = { code: after.code, from: subjectCalled(before), to: subjectCalled(after) }
  const { code, to } = renaming
  correctNames(store, after.schoolID, [code], new Map([[renaming.from, to]]))
  changeMembership(store, rolls => {
    const classes = store.find(Classes, { 'subList.subId': code }).map(({ _id }) => rolls.get(_id)!)
    const called = namesIn(classes, renaming)
    correctDiary(store, called)
    correctLessons(store, renaming, called)
    correctTimetable(store, called)
    const named = (classId: string, [name, ...cells]: GridRow['mark']) => [called(classId, String(name)), ...cells]
    const corrected = (remark: Remark) => (remark.subId === code ? { ...remark, subject: to } : remark)
    const correct = (grid: TermGrid, classId: string) => ({
      ...grid,
      data: grid.data.map(({ mark, max, remark }) => ({
        mark: named(classId, mark),
        max: named(classId, max),
        remark: remark.map(corrected),
      })),
    })
    correctCards(store, correct, ({ subIdA, subjectA }) => ({ subjectA: beside(subIdA, subjectA, renaming) }))
    for (const { _id, subList = [] } of classes)
      rolls.change(_id, { subList: subList.map(each => (each.subId === code ? { ...each, subject: to } : each)) })
  })
}

export function correctTerm({ store }: Context, after?: SchlTerm, before?: SchlTerm, meant?: Meant) {
  if (meant !== 'slip' || !after || !before || after.desc === before.desc) return
  const { code, desc: to = code } = after
  const renaming = { code, from: before.desc ?? code, to }
  correctNames(store, after.schoolID, [code], new Map([[renaming.from, to]]))
  const correct = ({ term = [], ...grid }: TermGrid) => ({
    ...grid,
    term,
    termdesc: grid.termdesc.map((name, index) => (term[index] === code ? name.replace(renaming.from, to) : name)),
  })
  correctCards(store, correct, ({ termIdA, termDesc }) => ({
    termDesc: beside(termIdA, termDesc.split(', '), renaming).join(', '),
  }))
  changeMembership(store, rolls => {
    for (const { _id } of store.find(Classes, { 'termList.termId': code })) {
      const { termList = [] } = rolls.get(_id)!
      rolls.change(_id, { termList: termList.map(each => (each.termId === code ? { ...each, desc: to } : each)) })
    }
  })
}
