import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import { kind, shaped } from '../kind.ts'

/** What a class or route charged by before it was changed, the oldest first. Each held up to the day before `until`. */
export interface FormerTerms extends Doc {
  type: 'formerTerms'
  schoolID: string
  templates: { until: Day; codes: string[] }[]
  /** The times for which it was inactive. */
  closings: { from: Day; until: Day }[]
  /** What a month from a stop cost; no amount where it had none. */
  rates?: { stop: string; until: Day; fare?: number }[]
  /** Where a passenger got on before, in the stay that began on `from`. */
  stops?: { studentID: string; from: Day; until: Day; stop?: string }[]
  /** What a month cost a passenger, in older records. */
  fares: { studentID: string; from: Day; until: Day; fare?: number }[]
}
export const Pasts = kind('SchoolOther', { type: 'formerTerms' }, 'schoolID', shaped<FormerTerms>())
