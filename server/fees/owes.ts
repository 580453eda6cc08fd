import { className } from '../../contract/classes/classyear.ts'
import type { Doc } from '../../contract/collections.ts'
import { formatDay } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { Repricings, StudentFees } from '../../contract/fees/kinds.ts'
import type { Repricing, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, minus } from '../../contract/money.ts'
import { isFrom } from '../../contract/sources.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import type { Owes } from '../core/wire/outlook.ts'
import { type Charge, Charges, termsIn } from './charges.ts'
import { accountsBy, priceOffices, termsOf } from './repricing.ts'

const openIn = (account: StudentFee | undefined) => sumsOf(account ?? {}).outstanding

/** By how much more an account is open; less than 0 where the family owes less. */
function owing(before: StudentFee | undefined, after: StudentFee | undefined, beside?: string) {
  const { _id: account, studentName: name = '', year } = (after ?? before)!
  const more = before === after ? 0 : minus(openIn(after), openIn(before))
  return more || beside ? [{ account, name, year, more, ...(beside && { beside }) }] : []
}

const listed = (charges: Iterable<Charge>) =>
  [...new Set(charges)]
    .map(
      ({ item, first, last, payIn }) =>
        `${item.title} (${formatDay(first)} to ${formatDay(last)}, ${formatAmount(payIn)})`,
    )
    .join(', ')

/** What a class to which the student is new charges beside the one before: the office decides whether both are owed. */
function besideIn(charges: Charges, { studentKey }: StudentFee, { feePay = [] }: Partial<StudentFee> = {}) {
  const isNew = ({ of }: Charge) => !feePay.some(item => item.classId === of._id)
  const pairs = charges.beside(studentKey).filter(({ old, next }) => isNew(next) && !isNew(old))
  if (!pairs[0]) return undefined
  const [was, is] = [className(pairs[0].old.of), className(pairs[0].next.of)]
  const [known, asked] = [pairs.map(each => each.old), pairs.map(each => each.next)].map(listed)
  return `${is} charges ${asked}, and ${was} has charged ${known} for some of these days. What isn’t owed can be let off under Manage Fee.`
}

interface Changing {
  before?: StudentFee
  after?: StudentFee
}

/** The accounts that a change has touched, with what there is to decide about each. */
function decided(store: Records, changed: readonly Changing[]) {
  const bySchoolYear = groupBy(
    changed,
    ({ before, after }) => `${(after ?? before)!.schoolID} ${(after ?? before)!.year}`,
  )
  return [...bySchoolYear.values()].flatMap(some => {
    const { schoolID, year } = (some[0]!.after ?? some[0]!.before)!
    const keys = new Set(some.flatMap(({ after }) => after?.studentKey ?? []))
    const charges = new Charges(termsIn(store, schoolID, year), id => keys.has(id!))
    return some.map(({ before, after }) => ({ before, after, beside: after && besideIn(charges, after, before) }))
  })
}

const isRepricing = (record: Doc | undefined): record is Repricing => !!record && isFrom(Repricings, record)

/** Whoever answers for prices reads that. A teacher who moves a child doesn't learn what its family owes. */
export const owes: Owes = function* ({ is, everything }, changed) {
  if (!is(priceOffices)) return
  const waiting = changed.flatMap(({ after }) =>
    isRepricing(after) ? { students: after.students, terms: termsOf(everything, after) } : [],
  )
  const accounts = changed.filter(({ cache }) => cache === StudentFees.cache) as Changing[]
  for (const { before, after, beside } of decided(everything, accounts)) yield owing(before, after, beside)
  for (const { students, terms } of waiting)
    for (const [before, after] of accountsBy(everything, terms, students)) yield owing(before, after)
}
