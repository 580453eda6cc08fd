import { unmarkedIn } from '../../../contract/results/marks.ts'
import type { ClassResults as MarkSheet, StudentMarks } from '../../../contract/results/records.ts'
import { counted } from '../../../contract/words.ts'
import { Classyear } from '../../core/service/caches.ts'
import type { SheetRows } from '../../kit/sheet/rows.ts'
import { showFirst } from '../../kit/sheet/storing.tsx'
import { changesIn } from './grid.ts'

const namesOf = (rows: readonly StudentMarks[]) => rows.map(each => each.stdName)

/** Rows begin at 0: names who has nothing else, before that counts. */
export function unmarkedBeforeFinal(sheet: MarkSheet) {
  const unmarked = unmarkedIn(Classyear.findOne(sheet.classId) ?? {}, sheet, sheet.stdMarks)
  if (!unmarked.length) return []
  const what = sheet.typeOfMark === 'Grade' ? 'no grade' : '0'
  return [
    `${counted(unmarked.length, 'student')} with ${what}: ${namesOf(unmarked).join(', ')}. Choose “Exclude” for whoever missed the test.`,
  ]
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
  return !!(await showFirst({ changes, added: [], gone }, { beside: [...others] }))
}
