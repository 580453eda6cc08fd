import { sumsOf } from '../../contract/fees/account.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { minus, paiseOf } from '../../contract/money.ts'

/** By how much more an account is open after a change, in paise; less than 0 where the family owes less. */
export const owedMore = (before: StudentFee | undefined, after: StudentFee | undefined) =>
  paiseOf(minus(sumsOf(after ?? {}).outstanding, sumsOf(before ?? {}).outstanding))
