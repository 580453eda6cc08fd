import type { StudentResultSheet } from '../../contract/results/resultSheets.ts'
import { average, groupBy, share, sum } from '../../contract/sums.ts'

/** A mark that can be reckoned with. Results that were loaded ready-made seldom say what it is out of. */
export interface Score {
  subject: string
  mark: number
  max: number | undefined
}

export const haveMaxima = (scores: readonly Score[]) => scores.every(score => score.max)

/** Several marks as one figure: in per cent where their maxima are known, else their mean. */
export const figureOf = (scores: readonly Score[]) =>
  (haveMaxima(scores)
    ? share(
        sum(scores, score => score.mark),
        sum(scores, score => score.max),
      )
    : average(scores, score => score.mark)) ?? 0

/** The marks in a sheet's categories that are numbers: "45" or "45/50". */
export const categoryScores = ({ resDetail = [] }: StudentResultSheet) =>
  resDetail.flatMap(({ category, markd }) =>
    markd.flatMap(({ subject, mark: written }) => {
      const [, mark, max] = /^(\d+(?:\.\d+)?)(?:\s*\/\s*(\d+))?$/.exec(written) ?? []
      return mark ? [{ table: category, subject, mark: Number(mark), max: Number(max) || undefined }] : []
    }),
  )

/** A heading without its markup and its small print. */
const asText = (markup: string) =>
  markup
    .replace(/<small>[^<]*<\/small>|<[^<>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()

/** The same of its term grids, where each column is a table. Of a term that shows in several kinds of marks, the first. */
export function gridScores({ loadMarks = [] }: StudentResultSheet) {
  const scores = loadMarks.flatMap(({ section, termdesc, data }) =>
    termdesc.flatMap((heading, column) => {
      const table = [section, asText(heading)].filter(Boolean).join(': ')
      return data.flatMap(({ mark: marks, max }) => {
        const mark = marks[column + 1]
        if (typeof mark !== 'number') return []
        return [{ table, subject: String(marks[0]), mark, max: Number(max[column + 1]) || undefined }]
      })
    }),
  )
  return [...groupBy(scores, ({ table, subject }) => `${table}\n${subject}`).values()].map(same => same[0]!)
}
