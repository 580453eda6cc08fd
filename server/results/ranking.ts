import { type Classyear, isFinished, type RollLine } from '../../contract/classes/classyear.ts'
import { isOverBy, staysOf } from '../../contract/classes/stays.ts'
import { type Day, dayOf, today } from '../../contract/days.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { average, groupBy, rounded, share, sum } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { assessed, type Course, standsFor } from './gradebook.ts'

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
  /** Who has no mark where the others have one: exempted, or absent. All marks of a subject in a term share the set. */
  missedBy: ReadonlySet<string>
}

/** Every mark that counts, in the terms and subjects that the class has. */
export function scoresIn(aClass: Classyear, courses: readonly Course[]) {
  const { terms, subjects } = assessed(aClass, courses)
  return courses.flatMap(course => {
    const { termId, subId, subject, outcomes } = course
    const term = terms.find(each => each.termId === termId)
    const known = subjects.find(each => each.subId === subId)
    if (!term || !known) return []
    // Who has nothing at all in an elective takes another.
    const takes = (student: string) =>
      !known.elective || courses.some(each => each.subId === subId && each.outcomes.get(student)?.grade)
    const missedBy = new Set(
      [...outcomes].flatMap(([student, { counted }]) => (!counted.length && takes(student) ? student : [])),
    )
    return [...outcomes.values()]
      .flatMap(outcome => outcome.counted)
      .map(taken => ({
        student: taken.row.stdId,
        subject,
        subId,
        termId,
        weight: term.contribution,
        mark: taken.row.mark,
        max: taken.test.maxMarks,
        tests: standsFor(taken, course),
        missedBy,
      }))
  })
}

export const haveMaxima = (scores: readonly Score[]) => scores.every(score => score.max)

const subjectOf = ({ subId, subject }: Score) => subId ?? subject

/** Most often there is only one, and a school's analysis asks a hundred thousand times. */
const groups = (scores: readonly Score[], keyOf: (score: Score) => unknown) =>
  scores.length && scores.every(score => keyOf(score) === keyOf(scores[0]!))
    ? [scores]
    : [...groupBy(scores, keyOf).values()]

/** Decimals on the way. Only the outcome is rounded: else of students with equal marks one would rank before the other. */
const exact = 10

/** In per cent where the maxima are known, else the mean. */
const inTerm = (scores: readonly Score[]) =>
  haveMaxima(scores)
    ? share(
        sum(scores, score => score.mark),
        sum(scores, score => score.max),
        exact,
      )
    : average(scores, score => score.mark, exact)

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
  return whole
    ? rounded(sum(terms, term => term.figure * term.weight) / whole, exact)
    : average(terms, term => term.figure, exact)
}

/** A student's marks as one figure, in which all subjects count alike. There is none without marks. */
export const figureOf = (scores: readonly Score[]) => average(groups(scores, subjectOf), inSubject)

interface Stay {
  from: Day | undefined
  to: Day | undefined
}

/** The stays of a class's students by their numbers. Who is no longer to be ranked has none. */
export type Roll = ReadonlyMap<string | undefined, readonly Stay[]>

/** While a year runs, who has left by the day is out. Once it is finished everybody moves on, and that costs no rank. */
export function rollOf(store: Records, aClass: Classyear | undefined, day = today()): Roll {
  const runs = aClass && !isFinished(aClass, store.get(Schools, aClass.schoolID)?.currYear)
  const daysOf = ({ doj, dol }: RollLine) => ({ from: doj && dayOf(doj), to: dol && dayOf(dol) })
  return new Map(
    aClass?.studentList?.map(line => [line.studentID, runs && isOverBy(line, day) ? [] : staysOf(line).map(daysOf)]),
  )
}

function testsOf(scores: readonly Score[]) {
  const all = new Set<ClassResults>()
  for (const { tests = [] } of scores) for (const test of tests) all.add(test)
  return [...all]
}

/** Whoever leaves on the day of a test could still write it. A mark outweighs a day of joining that was entered late. */
const covers = ({ from, to }: Stay, test: ClassResults, own: readonly Score[]) =>
  (!to || test.observationDate <= to) && (!from || from <= test.observationDate || testsOf(own).includes(test))

/** One of the marks of each subject and term. */
const partsOf = (scores: readonly Score[]) => [...new Map(scores.map(score => [score.missedBy, score])).values()]

/** Terms without any weight count alike. */
const weighed = (parts: readonly Score[]) => sum(parts, part => part.weight) || parts.length

/** Whether the student has more of these marks than were missed. */
const hasMost = (student: string, own: readonly Score[], parts: readonly Score[]) =>
  weighed(partsOf(own)) > weighed(parts.filter(part => part.missedBy.has(student)))

/**
 * The figures of those who are compared, by their numbers. Who came after one of these tests, left before it or was ill for
 * most of them keeps the marks, but one good test doesn't outrank the others' whole year. Results of earlier years may come
 * without a roll.
 */
export function figuresOf(scores: readonly Score[], roll: Roll): Map<string, number> {
  const [tests, parts] = [testsOf(scores), partsOf(scores)]
  const compared = [...groupBy(scores, score => score.student)].filter(([student, own]) => {
    if (!hasMost(student, own, parts)) return false
    const stays = roll.get(student)
    if (!stays) return !tests.length
    return stays.length && tests.every(test => stays.some(stay => covers(stay, test, own)))
  })
  return new Map(compared.map(([student, own]) => [student, figureOf(own)!]))
}

/** Equal figures share a rank, and the ranks that they take up stay empty: 1, 2, 2, 4. */
export function rankOf(student: string, figures: ReadonlyMap<string, number>) {
  const figure = figures.get(student)
  return figure === undefined ? undefined : 1 + [...figures.values()].filter(other => other > figure).length
}
