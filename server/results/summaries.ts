import { isDeepStrictEqual } from 'node:util'
import { dayAt, dayOf } from '../../contract/days.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import type { ClassResults, StudentMarks } from '../../contract/results/records.ts'
import type { Classyear, StObj, termTObj } from '../../contract/setup/classyear.ts'
import { average, rounded, sum } from '../../contract/sums.ts'
import type { Acting } from '../core/writer.ts'
import {
  assessed,
  type Course,
  courseIn,
  coursesOf,
  examined,
  headOf,
  inWords,
  noMark,
  type Outcome,
  spanning,
} from './gradebook.ts'
import { gradeOf, rankOf } from './grades.ts'

/** What a summary says, without whose it is and when it was made. */
type Content = Omit<ClassResults, '_id' | 'observationDate' | keyof ReturnType<typeof headOf>>

/** Brings the summaries of a class up to date with its final sheets. Those that say the same as before stay untouched. */
export function consolidate(acting: Acting, of: Classyear, at = new Date()) {
  const { store } = acting
  const courses = coursesOf(store, of)
  const keyOf = ({ status, termId, subId }: Content) => (status === 'Summary' ? `${termId} ${subId}` : status)
  const stored = store.find(MarkSheets, { classId: of._id, status: { $in: ['Summary', 'FinalSummary'] } })
  const outdated = new Map(stored.map(sheet => [keyOf(sheet), sheet]))

  for (const content of [...courses.map(course => summaryOf(of, course)), ...finalSummaryOf(of, courses)]) {
    const before = outdated.get(keyOf(content))
    outdated.delete(keyOf(content))
    if (before && isDeepStrictEqual(before, { ...before, ...content })) continue
    store.put(MarkSheets, { _id: before?._id, ...headOf(acting, of, at), observationDate: dayAt(at), ...content })
  }
  for (const { _id } of outdated.values()) store.remove(MarkSheets, _id)
}

// A subject in a term

function summaryOf({ termList }: Classyear, { termId, subId, tests, outcomes }: Course): Content {
  const { termDesc, subject, subjectCategory } = tests.at(-1)!
  const weight = termList?.find(each => each.termId === termId)?.contribution ?? 0
  return {
    ...{ status: 'Summary', termId, termDesc, termIdC: weight, subId, subject, subjectCategory },
    description: 'Summary',
    descriptionLong: `${subject} in ${termDesc}`,
    descriptionA: tests.map(test => test.description),
    maxMarks: sum(tests, test => test.maxMarks),
    maxMarksA: tests.map(test => test.maxMarks),
    stdMarks: [...outcomes.values()].map(outcome => summaryRow(tests, outcome, weight)),
  }
}

function summaryRow(tests: ClassResults[], outcome: Outcome, weight: number): StudentMarks {
  const { taken, counted, mark, percent, grade } = outcome
  const { stdId, stdANo, stdRNo, stdName } = taken.at(-1)!.row
  const rows = tests.map(test => counted.find(each => each.test === test)?.row)
  return {
    stdId,
    stdName,
    mark: rounded(mark),
    mark100: percent ?? 0,
    markA: rows.map(row => row?.mark ?? 0),
    maxmarkA: rows.map((row, place) => (row ? tests[place]!.maxMarks : 0)),
    mark100A: rows.map(row => row?.mark100 ?? 0),
    avg: counted.length,
    ...(stdANo && { stdANo }),
    ...(stdRNo && { stdRNo }),
    ...(grade && { grade }),
    ...(percent !== undefined && {
      final: percent,
      contribution: rounded((percent * weight) / 100),
      contributionPercent: weight,
    }),
  }
}

// The year

/**
 * A subject's result out of 100. The terms that count for the student share the whole weight, so that neither an
 * exemption nor a term that is still to come counts as nothing. Terms without any weight count alike.
 */
function weighted(terms: readonly termTObj[], outcomes: readonly (Outcome | undefined)[]) {
  const parts = terms.flatMap(({ contribution }, place) => {
    const percent = outcomes[place]?.percent
    return percent === undefined ? [] : [{ percent, contribution }]
  })
  const whole = sum(parts, part => part.contribution)
  if (!whole) return average(parts, part => part.percent)
  return rounded(sum(parts, part => part.percent * part.contribution) / whole)
}

function yearOf(stdId: string, courses: Course[], { terms, subjects }: ReturnType<typeof assessed>) {
  const lines = subjects.map(({ subId, subject }) => {
    const outcomes = terms.map(({ termId }) => courseIn(courses, termId, subId)?.outcomes.get(stdId))
    const final = weighted(terms, outcomes)
    const grade = final === undefined ? inWords(outcomes.findLast(each => each)) : gradeOf(final).grade
    const cells = [subject, ...outcomes.map(each => each?.percent ?? inWords(each)), final ?? noMark, grade]
    return { final, grade, cells, isTaken: outcomes.some(each => each) }
  })
  return { lines, overall: average(lines, line => line.final) }
}

/** Who left before the last test keeps the marks, but one good term doesn't outrank the others' whole year. */
function stayedThrough(courses: Course[]) {
  const days = courses.flatMap(course => course.tests.map(test => test.observationDate))
  return ({ dol }: StObj) => !dol || days.every(day => day <= dayOf(dol))
}

function finalSummaryOf(of: Classyear, courses: Course[]): Content[] {
  const scope = assessed(of, courses)
  if (!scope.terms.length || !scope.subjects.length) return []
  const hasStayed = stayedThrough(courses)
  const years = examined(of, courses)
    .map(student => {
      const { lines, overall } = yearOf(student.studentID!, courses, scope)
      return { student, lines, overall, ranked: hasStayed(student) ? overall : undefined }
    })
    .sort((one, other) => (other.ranked ?? -1) - (one.ranked ?? -1))
  const all = years.flatMap(each => each.ranked ?? [])
  const header = ['Subject', ...scope.terms.map(term => `${term.desc}<br>(${term.contribution}%)`), 'Final', 'Grade']

  const m2 = years.map(({ student, lines, overall, ranked }) => ({
    studentName: student.studentName ?? '',
    studentID: student.studentID!,
    stdANo: student.admissionNo ?? '',
    stdRNo: student.rollNo ?? '',
    final: overall === undefined ? 'No marks' : `${overall}% (${gradeOf(overall).grade})`,
    ...(ranked !== undefined && { rank: rankOf(ranked, all) }),
    header,
    rows: lines.filter(line => line.isTaken).map(line => line.cells),
  }))
  const m1 = {
    header: ['Rank', 'Student', ...scope.subjects.map(each => each.subject), 'Final'],
    data: m2.map(({ rank = noMark, studentName, final }, place) => [
      ...[rank, studentName],
      ...years[place]!.lines.map(line => line.final ?? line.grade),
      final,
    ]),
  }
  const descriptionLong = 'All terms by their contributions'
  return [
    { status: 'FinalSummary', ...spanning(scope), description: 'Final Summary', descriptionLong, othMarks: { m1, m2 } },
  ]
}
