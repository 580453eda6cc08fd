import type { Doc } from '../../contract/collections.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { Repricings, StudentFees } from '../../contract/fees/kinds.ts'
import type { Repricing, StudentFee } from '../../contract/fees/records.ts'
import { minus } from '../../contract/money.ts'
import { isFrom } from '../../contract/sources.ts'
import type { Owes } from '../core/wire/outlook.ts'
import { accountsBy, priceOffices, termsOf } from './repricing.ts'

const openIn = (account: StudentFee | undefined) => sumsOf(account ?? {}).outstanding

/** By how much more an account is open; less than 0 where the family owes less. */
function owing(before: StudentFee | undefined, after: StudentFee | undefined) {
  const { _id: account, studentName: name = '', year } = (after ?? before)!
  const more = before === after ? 0 : minus(openIn(after), openIn(before))
  return more ? [{ account, name, year, more }] : []
}

const isRepricing = (record: Doc | undefined): record is Repricing => !!record && isFrom(Repricings, record)

/** Whoever answers for prices reads that. A teacher who moves a child doesn't learn what its family owes. */
export const owes: Owes = function* ({ is, everything }, changed) {
  if (!is(priceOffices)) return
  const waiting = changed.flatMap(({ after }) =>
    isRepricing(after) ? { students: after.students, terms: termsOf(everything, after) } : [],
  )
  for (const { cache, before, after } of changed)
    if (cache === StudentFees.cache) yield owing(before as StudentFee, after as StudentFee)
  for (const { students, terms } of waiting)
    for (const [before, after] of accountsBy(everything, terms, students)) yield owing(before, after)
}
