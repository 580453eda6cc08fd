import { dayOf } from '../../contract/days.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import { type Classyear, type StObj, staysOf } from '../../contract/setup/classyear.ts'
import { average, groupBy, rounded, share, sum } from '../../contract/sums.ts'
import { assessed, type Course } from './gradebook.ts'

/** Who is compared with whom, and by what figure: alike for the year's summary, the toppers and a student's standing. */

/** A mark that can be reckoned with. Results that were loaded ready-made seldom say what it is out of. */
export interface Score {
  /** The student's number. */
  student: string
  subject: string
  /** Where two subjects bear one name. */
  subId?: string
  termId?: string
  /** The contribution of that term. */
  weight?: number
  mark: number
  max: number | undefined
  /** Where it was earned, as far as that is known. */
  tests?: readonly ClassResults[]
}

/** Every mark that counts, in the terms and subjects that the class has. */
export function scoresIn(of: Classyear, courses: readonly Course[]) {
  const { terms, subjects } = assessed(of, courses)
  return courses.flatMap(({ termId, subId, outcomes }) => {
    const term = terms.find(each => each.termId === termId)
    if (!term || !subjects.some(each => each.subId === subId)) return []
    return [...outcomes.values()]
      .flatMap(outcome => outcome.counted)
      .map(({ test, row: { stdId: student, stdName: name, mark } }) => {
        const { subject, maxMarks: max } = test
        return { student, name, subject, subId, termId, weight: term.contribution, mark, max, tests: [test] as const }
      })
  })
}

export const haveMaxima = (scores: readonly Score[]) => scores.every(score => score.max)

const groups = (scores: readonly Score[], keyOf: (score: Score) => unknown) => [...groupBy(scores, keyOf).values()]

/** In per cent where the maxima are known, else the mean. */
const inTerm = (scores: readonly Score[]) =>
  haveMaxima(scores)
    ? share(
        sum(scores, score => score.mark),
        sum(scores, score => score.max),
      )
    : average(scores, score => score.mark)

/**
 * The terms that count for the student share the whole weight, so that neither an exemption nor a term that is still to
 * come counts as nothing. Terms without any weight count alike.
 */
function inSubject(scores: readonly Score[]) {
  const terms = groups(scores, score => score.termId).map(own => ({
    figure: inTerm(own)!,
    weight: own[0]!.weight ?? 0,
  }))
  const whole = sum(terms, term => term.weight)
  return whole ? rounded(sum(terms, term => term.figure * term.weight) / whole) : average(terms, term => term.figure)
}

/** A student's marks as one figure, in which all subjects count alike. There is none without marks. */
export const figureOf = (scores: readonly Score[]) =>
  average(
    groups(scores, score => score.subId ?? score.subject),
    inSubject,
  )

/** Whoever leaves on the day of a test could still write it. A mark outweighs a day of joining that was entered late. */
const covers = ({ doj, dol }: StObj, { observationDate: day }: ClassResults, hasMark: boolean) =>
  (hasMark || !doj || dayOf(doj) <= day) && (!dol || day <= dayOf(dol))

function testsOf(scores: readonly Score[]) {
  const all = new Set<ClassResults>()
  for (const { tests = [] } of scores) for (const test of tests) all.add(test)
  return all
}

/**
 * The figures of those who are compared, by their numbers. Who came after one of these tests or left before it keeps the
 * marks, but one good test doesn't outrank the others' whole year.
 */
export function figuresOf(scores: readonly Score[], of: Classyear | undefined): Map<string, number> {
  const tests = [...testsOf(scores)]
  const roll = new Map(of?.studentList?.map(line => [line.studentID, staysOf(line)]))
  const compared = [...groupBy(scores, score => score.student)].filter(([student, own]) => {
    const marked = testsOf(own)
    return tests.every(test => roll.get(student)?.some(stay => covers(stay, test, marked.has(test))))
  })
  return new Map(compared.map(([student, own]) => [student, figureOf(own)!]))
}

/** Equal figures share a rank, and the ranks that they take up stay empty: 1, 2, 2, 4. */
export function rankOf(student: string, figures: ReadonlyMap<string, number>) {
  const figure = figures.get(student)
  return figure === undefined ? undefined : 1 + [...figures.values()].filter(other => other > figure).length
}
