import type { Records } from '../core/records/records.ts'

/** What rows had said before somebody changed them was kept here until 2026, telephone numbers among it. Nobody reads that any more. */
export function daily(store: Records) {
  const old = store.find('SchoolOther', { type: 'formerCells' as never }) as { _id: string }[]
  for (const { _id } of old) store.withoutRules.remove('SchoolOther', _id)
}
