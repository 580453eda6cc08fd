import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import { kind, shaped } from '../kind.ts'

/** What a row of a sheet said until somebody changed the record behind it, by the names of its columns. It stays with the server. */
interface FormerRow extends Doc {
  type: 'formerCells'
  schoolID: string
  cells: { column: string; was: string; until: Day }[]
}
export const FormerRows = kind('SchoolOther', { type: 'formerCells' }, 'schoolID', shaped<FormerRow>())
