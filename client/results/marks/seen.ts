import type { StudentMarks } from '../../../contract/results/records.ts'
import { counted } from '../../../contract/words.ts'
import type { SheetRows } from '../../kit/sheet/rows.ts'
import { showFirst } from '../../kit/sheet/storing.tsx'
import { changesIn } from './grid.ts'

const namesOf = (rows: readonly StudentMarks[]) => rows.map(each => each.stdName)

/** Rows begin at 0, and a list from the exam room has no line for whoever wasn't there. */
function zerosIn(rows: readonly StudentMarks[]) {
  const zeros = rows.filter(({ mark, markGrade, stdInEx = 'Include' }) => !mark && !markGrade && stdInEx === 'Include')
  return zeros.length ? [`${counted(zeros.length, 'student')} with 0: ${namesOf(zeros).join(', ')}.`] : []
}

/**
 * What is typed goes as it is. A teacher first sees what she has pasted, which stored marks give way to hers, and what `others`
 * tell. Answers whether to go on.
 */
export async function isMeant(
  grid: SheetRows,
  before: readonly StudentMarks[],
  after: readonly StudentMarks[],
  others: readonly string[] = [],
) {
  const changes = changesIn(before, after)
  const gone = namesOf(before.filter(({ stdId }) => !after.some(each => each.stdId === stdId)))
  const isNew = !gone.length && changes.every(each => each.before === '')
  if (!others.length && (!changes.length || (isNew && !grid.isPasted))) return true
  const beside = [...others, ...(grid.isPasted ? zerosIn(after) : [])]
  return !!(await showFirst({ changes, added: [], gone }, { beside }))
}
