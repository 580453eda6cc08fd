import { dayAt } from '../../contract/days.ts'
import { noMark, type StudentResultSheet } from '../../contract/results/resultSheets.ts'
import { groupBy } from '../../contract/sums.ts'
import { type Course, standsFor } from './gradebook.ts'
import type { Score } from './ranking.ts'

/** What the students' own sheets say that can be reckoned with. */

export const numberOf = ({ studentID, schoolId }: Pick<StudentResultSheet, 'studentID' | 'schoolId'>) =>
  studentID.slice(schoolId.length + 1)

/** A line of such a sheet. What is no number, such as "AB", is no mark. */
interface Entry extends Omit<Score, 'mark' | 'missedBy'> {
  table: string
  mark: number | undefined
}

/** Where it stands on a report card. */
export const placeIn = ({ table, subject }: Entry) => `${table}\n${subject}`

/** The marks among the entries of a class. Who has something else where others have a mark has missed it. */
export const scored = <T extends Entry>(entries: readonly T[], placeOf: (entry: T) => string) =>
  [...groupBy(entries, placeOf).values()].flatMap(alike => {
    const missedBy = new Set(alike.flatMap(({ student, mark }) => (mark === undefined ? student : [])))
    return alike.flatMap(entry => (entry.mark === undefined ? [] : { ...entry, mark: entry.mark, missedBy }))
  })

/** What stands in a sheet's categories: "45" or "45/50" is a mark. */
export const categoryEntries = (sheet: StudentResultSheet): Entry[] =>
  (sheet.resDetail ?? []).flatMap(({ category: table, markd }) =>
    markd.flatMap(({ subject, mark: written }) => {
      if (written === noMark) return []
      const [, mark, max] = /^(\d+(?:\.\d+)?)(?:\s*\/\s*(\d+(?:\.\d+)?))?$/.exec(written) ?? []
      return {
        table,
        student: numberOf(sheet),
        subject,
        mark: mark ? Number(mark) : undefined,
        max: Number(max) || undefined,
      }
    }),
  )

/** A heading without its markup and its small print. */
const asText = (markup: string) =>
  markup
    .replace(/<small>[^<]*<\/small>|<[^<>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()

const wasCalled = (name: string, course: Course) => [course, ...course.tests].some(each => each.subject === name)

/** What stands in a sheet's term grids, where each column is a table. A term that shows in several kinds of marks counts once. */
export function gridEntries(sheet: StudentResultSheet, courses: readonly Course[]): Entry[] {
  const [student, made] = [numberOf(sheet), dayAt(sheet.creationDate)]
  const entries = (sheet.loadMarks ?? []).flatMap(({ section, term = [], termdesc, kinds = [], data }) =>
    termdesc.flatMap((heading, column) => {
      const table = [section, asText(heading)].filter(Boolean).join(': ')
      return data.flatMap(row => {
        const [subject, written] = [String(row.mark[0]), row.mark[column + 1]]
        if (written === noMark) return []
        const mark = typeof written === 'number' ? written : undefined
        // Points stand for a grade, and are no share of their highest.
        const max = (kinds[column] !== 'C' && Number(row.max[column + 1])) || undefined
        const course = courses.find(each => each.termId === term[column] && wasCalled(subject, each))
        const tests = course?.outcomes.get(student)?.counted.flatMap(each => standsFor(each, course))
        return [{ table, student, subject, mark, max, tests: tests?.filter(test => test.observationDate <= made) }]
      })
    }),
  )
  return [...groupBy(entries, placeIn).values()].map(same => same.find(each => each.mark !== undefined) ?? same[0]!)
}
