/*
 * Works out how much more or less families would owe through a set of changed records. Fee
 * accounts among the changes are compared directly, before and after; for a repricing, accountsBy
 * supplies the accounts that its terms lead to. Both go through owing, which gives a row only
 * where the sum moves or a question is open.
 */
import type { Doc } from '../../contract/collections.ts'
import { today } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { Repricings, StudentFees } from '../../contract/fees/kinds.ts'
import type { Repricing, StudentFee } from '../../contract/fees/records.ts'
import { minus } from '../../contract/money.ts'
import { isFrom } from '../../contract/sources.ts'
import type { Owes } from '../core/wire/outlook.ts'
import { openQuestion } from './beside.ts'
import type { Charges } from './charges.ts'
import { accountsBy, priceOffices, termsOf } from './repricing.ts'

/**
 * No account counts as nothing outstanding, so a new one with 500 open gives 500 more, and its
 * removal 500 less.
 */
const openIn = (account: StudentFee | undefined) => sumsOf(account ?? {}).outstanding

/** By how much more an account is open; less than 0 where the family owes less. */
function owing(before: StudentFee | undefined, after: StudentFee | undefined, charges?: Charges) {
  // This also covers the case that both are missing, so one of them exists on the next line.
  if (before === after) return []
  const { _id: account, studentName: name, year } = (after ?? before)!
  const more = minus(openIn(after), openIn(before))
  const beside = after && charges && openQuestion(charges, before ?? {}, after)
  // An open question earns a row even where the difference is 0.
  return more || beside ? [{ account, name, year, more, ...(beside && { beside }) }] : []
}

interface Changing {
  before?: StudentFee
  after?: StudentFee
}

const isRepricing = (record: Doc | undefined): record is Repricing => !!record && isFrom(Repricings, record)

/** Whoever answers for prices reads that. A teacher who moves a child doesn't learn what its family owes. */
export const owes: Owes = function* ({ is, everything, connection }, changed) {
  if (!is(priceOffices)) return
  const waiting = changed.flatMap(({ after }) =>
    isRepricing(after) ? { students: after.students, terms: termsOf(everything, after) } : [],
  )
  const accounts = changed.filter(({ cache }) => cache === StudentFees.cache) as Changing[]
  // Removed accounts drop out here, so terms are sought only for accounts that remain.
  const held = accounts.flatMap(({ after }) => after ?? [])
  const [years, students] = [held.map(({ year }) => year), held.map(({ studentKey }) => studentKey)]
  const [schoolID = ''] = held.map(account => account.schoolID)
  const terms = termsOf(everything, { schoolID, day: today(), years: [...new Set(years)], students })
  // Once this is set, no charges are passed on, and owing then raises no questions, only
  // differences.
  const isDecided = connection.countsBefore
  yield* accounts.map(({ before, after }) =>
    owing(before, after, isDecided ? undefined : terms.find(({ year }) => year === after?.year)?.charges),
  )
  for (const { students, terms } of waiting)
    for (const [before, after, charges] of accountsBy(everything, terms, students))
      yield owing(before, after, isDecided ? undefined : charges)
}
