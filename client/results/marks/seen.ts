import { unmarkedIn } from '../../../contract/results/marks.ts'
import type { ClassResults, StudentMarks } from '../../../contract/results/records.ts'
import { counted } from '../../../contract/words.ts'
import { Classyear } from '../../core/service/caches.ts'
import type { SheetRows } from '../../kit/sheet/rows.ts'
import { showFirst } from '../../kit/sheet/storing.tsx'
import { changesIn } from './grid.ts'

const namesOf = (rows: readonly StudentMarks[]) => rows.map(each => each.stdName)

type Marks = Pick<ClassResults, 'classId' | 'subId' | 'observationDate' | 'typeOfMark' | 'status' | 'stdMarks'>

/** Rows begin at 0: names who has nothing else. */
export function tellUnmarked(of: Marks) {
  const unmarked = unmarkedIn(Classyear.findOne(of.classId) ?? {}, of, of.stdMarks)
  if (!unmarked.length) return []
  const what = of.typeOfMark === 'Grade' ? 'no grade' : '0'
  return [
    `${counted(unmarked.length, 'student')} with ${what}: ${namesOf(unmarked).join(', ')}. Choose “Exclude” for whoever missed the test.`,
  ]
}

/**
 * What is typed goes as it is. A teacher first sees what she has pasted, which stored marks give way to hers, and who has none
 * in a test that becomes final. Answers whether to go on.
 */
export async function isMeant(grid: SheetRows, before: readonly StudentMarks[], now: Marks) {
  const changes = changesIn(before, now.stdMarks)
  const gone = namesOf(before.filter(({ stdId }) => !now.stdMarks.some(each => each.stdId === stdId)))
  const isNew = !gone.length && changes.every(each => each.before === '')
  const unmarked = tellUnmarked(now)
  const isFinal = now.status === 'Final' && unmarked.length > 0
  if (!isFinal && (!changes.length || (isNew && !grid.isPasted))) return true
  return !!(await showFirst({ changes, added: [], gone }, { beside: unmarked }))
}
