import { dayAt } from '../../contract/days.ts'
import type { StudentResultSheet } from '../../contract/results/resultSheets.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Course } from './gradebook.ts'

/** What the students' own sheets say that can be reckoned with. */

const numberOf = ({ studentID, schoolId }: StudentResultSheet) => studentID.slice(schoolId.length + 1)

/** The marks in a sheet's categories that are numbers: "45" or "45/50". */
export const categoryScores = (sheet: StudentResultSheet) =>
  (sheet.resDetail ?? []).flatMap(({ category: table, markd }) =>
    markd.flatMap(({ subject, mark: written }) => {
      const [, mark, max] = /^(\d+(?:\.\d+)?)(?:\s*\/\s*(\d+))?$/.exec(written) ?? []
      return mark
        ? [{ table, student: numberOf(sheet), subject, mark: Number(mark), max: Number(max) || undefined }]
        : []
    }),
  )

/** A heading without its markup and its small print. */
const asText = (markup: string) =>
  markup
    .replace(/<small>[^<]*<\/small>|<[^<>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()

const wasCalled = (name: string, course: Course) => [course, ...course.tests].some(each => each.subject === name)

/** The same of its term grids, where each column is a table. Of a term that shows in several kinds of marks, the first. */
export function gridScores(sheet: StudentResultSheet, courses: readonly Course[]) {
  const [student, made] = [numberOf(sheet), dayAt(sheet.creationDate)]
  const scores = (sheet.loadMarks ?? []).flatMap(({ section, term = [], termdesc, kinds = [], data }) =>
    termdesc.flatMap((heading, column) => {
      const table = [section, asText(heading)].filter(Boolean).join(': ')
      return data.flatMap(row => {
        const [subject, mark] = [String(row.mark[0]), row.mark[column + 1]]
        if (typeof mark !== 'number') return []
        // Points stand for a grade, and are no share of their highest.
        const max = (kinds[column] !== 'C' && Number(row.max[column + 1])) || undefined
        const course = courses.find(each => each.termId === term[column] && wasCalled(subject, each))
        const tests = course?.outcomes.get(student)?.counted.map(each => each.test)
        return [{ table, student, subject, mark, max, tests: tests?.filter(test => test.observationDate <= made) }]
      })
    }),
  )
  return [...groupBy(scores, ({ table, subject }) => `${table}\n${subject}`).values()].map(same => same[0]!)
}
