import { className } from '../../contract/classes/classyear.ts'
import type { Doc } from '../../contract/collections.ts'
import { formatDay, today } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { Repricings, StudentFees } from '../../contract/fees/kinds.ts'
import type { Repricing, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, minus } from '../../contract/money.ts'
import { isFrom } from '../../contract/sources.ts'
import type { Owes } from '../core/wire/outlook.ts'
import type { Charge, Charges } from './charges.ts'
import { accountsBy, priceOffices, termsOf } from './repricing.ts'

const openIn = (account: StudentFee | undefined) => sumsOf(account ?? {}).outstanding

/** By how much more an account is open; less than 0 where the family owes less. */
function owing(before: StudentFee | undefined, after: StudentFee | undefined, beside?: string) {
  const { _id: account, studentName: name = '', year } = (after ?? before)!
  const more = before === after ? 0 : minus(openIn(after), openIn(before))
  return more || beside ? [{ account, name, year, more, ...(beside && { beside }) }] : []
}

const listed = (charges: readonly Charge[]) =>
  [...new Set(charges)].map(({ of, item, first, last, payIn }) => {
    return `${item.title} of ${className(of)} (${formatDay(first)} to ${formatDay(last)}, ${formatAmount(payIn)})`
  })

/** What a class to which the student is new charges beside the one before: the office decides whether both are owed. */
function besideIn(charges: Charges, { studentKey }: StudentFee, { feePay = [] }: Partial<StudentFee> = {}) {
  const isNew = ({ of }: Charge) => !feePay.some(item => item.classId === of._id)
  const pairs = charges.beside(studentKey).filter(({ old, next }) => isNew(next) && !isNew(old))
  const [known, asked] = [pairs.map(({ old }) => old), pairs.map(({ next }) => next)].map(listed) as [
    string[],
    string[],
  ]
  return known.length
    ? `For some of the same days there are ${known.join(', ')} and now ${asked.join(', ')}. What isn’t owed can be let off under Manage Fee.`
    : undefined
}

interface Changing {
  before?: StudentFee
  after?: StudentFee
}

const isRepricing = (record: Doc | undefined): record is Repricing => !!record && isFrom(Repricings, record)

/** Whoever answers for prices reads that. A teacher who moves a child doesn't learn what its family owes. */
export const owes: Owes = function* ({ is, everything }, changed) {
  if (!is(priceOffices)) return
  const waiting = changed.flatMap(({ after }) =>
    isRepricing(after) ? { students: after.students, terms: termsOf(everything, after) } : [],
  )
  const accounts = changed.filter(({ cache }) => cache === StudentFees.cache) as Changing[]
  const held = accounts.flatMap(({ after }) => after ?? [])
  const [years, students] = [held.map(({ year }) => year), held.map(({ studentKey }) => studentKey)]
  const [schoolID = ''] = held.map(account => account.schoolID)
  const terms = termsOf(everything, { schoolID, day: today(), years: [...new Set(years)], students })
  const chargesIn = (year: string) => terms.find(each => each.year === year)!.charges
  yield* accounts.map(({ before, after }) =>
    owing(before, after, after && besideIn(chargesIn(after.year), after, before)),
  )
  for (const { students, terms } of waiting)
    for (const [before, after] of accountsBy(everything, terms, students)) yield owing(before, after)
}
