import { exempted, maximaAt, noMark, type TermGrid } from '../../../contract/results/resultSheets.ts'
import { groupBy, rounded, sum } from '../../../contract/sums.ts'

/** A section's lines as they are shown. Where the marks of a column are not all out of the same, each says of what. */
export const linesOf = ({ data }: TermGrid) =>
  data.map(({ mark: cells, max }) =>
    cells.map((cell, place) =>
      typeof cell === 'number' && max[place] && maximaAt(data, place).length > 1 ? `${cell}/${max[place]}` : cell,
    ),
  )

/**
 * The line under the first section. A test that was exempted or never written is left out; any other word leaves its column
 * without a total.
 */
export const totalsOf = ({ term = [], data }: TermGrid) => [
  'Total',
  ...term.map((_, place) => {
    const cells = data.map(row => ({ mark: row.mark[place + 1], max: row.max[place + 1] }))
    const counted = cells.filter(({ mark }) => mark !== exempted && mark !== noMark)
    if (counted.some(({ mark }) => typeof mark !== 'number')) return 'NA'
    // Far finer than any mark: it only takes away what binary fractions add.
    const total = (of: 'mark' | 'max') =>
      rounded(
        sum(counted, cell => Number(cell[of] ?? 0)),
        8,
      )
    return `${total('mark')}/${total('max')}`
  }),
]

/** The teachers' remarks of all sections, each once, under their subjects. */
export function remarksBySubject(grids: readonly TermGrid[] = []) {
  const all = grids.flatMap(grid => grid.data.flatMap(row => row.remark ?? []))
  const once = new Map(all.map(remark => [remark.id, remark]))
  return [...groupBy(once.values(), remark => remark.subId).values()].map(remarks => ({
    subject: remarks[0]!.subject,
    lines: remarks.map(({ termId, teacherName, remark }) => `${termId} - ${teacherName}: ${remark}`),
  }))
}
