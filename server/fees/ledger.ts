import { randomInt } from 'node:crypto'
import { amountOf, type ItemKey, loweredBy, paidOn, paymentsOf, sameItem, sumsOf } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeItem, PaidLine, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, minus, plus, total } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/refusals.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'

/** The keeping of an account. Items and payments are the facts; every other figure follows from them, in `balanced`. */

/** Who keeps it signs each entry. */
export const enteredBy = (acting: Acting) => ({ by: writerOf(acting).name, at: new Date() })

export type Item = Omit<FeeItem, 'status'>

/** The student's account of that year; an empty one, not yet stored, where there is none. */
export function accountOf(store: Records, student: Student, year: string): StudentFee {
  const { _id: studentKey, schoolID, studentID } = student
  const stored = store.find(StudentFees, { studentKey }).find(each => each.year === year)
  const whose = { schoolID, studentID, studentKey, studentName: studentCalled(student) }
  return { _id: `${studentKey}-${year}`, ...stored, ...whose, year }
}

/**
 * The items by their last day, each with what is open of it. Discounts lower those that are to be paid first, and so does
 * what was paid on an item beyond the price that it has now. Once used, they stay where they are.
 */
function settled(account: StudentFee, items: readonly Item[], feePaid: readonly PaidLine[]): FeeItem[] {
  const lines = items
    .toSorted((one, other) => one.validEn.getTime() - other.validEn.getTime())
    .map(item => ({ item, rest: minus(item.payIn, paidOn(item, feePaid)), setOff: 0 }))
  const [debts, credits] = [lines.filter(line => line.rest > 0), lines.filter(line => line.rest < 0)]
  type Line = (typeof lines)[number]
  const whole = (line: Line) => Math.abs(line.rest)
  /** Answers what is left of the amount. */
  const spread = (amount: number, over: Line[], limit: typeof whole) =>
    over.reduce((left, line) => {
      const part = left && Math.min(left, minus(limit(line), line.setOff))
      line.setOff = plus(line.setOff, part)
      return minus(left, part)
    }, amount)
  const usable = Math.min(total(debts, whole), total(credits, whole))
  if (usable) {
    const unused = spread(usable, debts, ({ item, rest }) => {
      const before = account.feePay?.find(each => sameItem(each, item))
      return before ? Math.min(rest, loweredBy(account, before)) : 0
    })
    spread(unused, debts, whole)
    spread(usable, credits, whole)
  }
  return lines.map(({ item, rest, setOff }) => {
    // What was paid on it while it was a charge is as good as more discount.
    if (item.payIn < 0)
      return { ...item, outstandingToPay: 0, status: false, setOff: minus(setOff, paidOn(item, feePaid)) }
    const outstandingToPay = setOff ? plus(rest, rest < 0 ? setOff : -setOff) : rest
    return { ...item, outstandingToPay, status: outstandingToPay <= 0 }
  })
}

export function balanced(account: StudentFee, items: readonly Item[], feePaid = account.feePaid ?? []): StudentFee {
  const times = paymentsOf({ feePaid }).map(line => line.paidDt.getTime())
  return {
    ...account,
    feePay: settled(account, items, feePaid),
    feePaid,
    payNet: total(items, item => item.payIn),
    paidNet: sumsOf({ feePaid }).paid,
    lastUpdPaid: times.length ? new Date(Math.max(...times)) : undefined,
  }
}

export const withItems = (account: StudentFee, items: readonly Item[], lastUpdPay = new Date()) =>
  balanced({ ...account, lastUpdPay }, items)

interface Payment extends Pick<PaidLine, 'by' | 'at'> {
  pref: string
  payMode: string
  desc: string
  paidDt: Date
}

/** There is a line for the whole, which bears the reference, and one for each item. */
export function withPayment(account: StudentFee, paylist: readonly FeeItem[], { pref, ...payment }: Payment) {
  const [whole, { paidDt, desc }] = [amountOf(paylist), payment]
  return balanced(account, account.feePay ?? [], [
    ...(account.feePaid ?? []),
    { ...payment, pref, payIn: whole, amtToPay: whole },
    ...paylist.map(({ classId, title, uniqueId, paycd, amtToPay = 0 }) => {
      return { classId, title, uniqueId, paycd, payIn: amtToPay, amtToPay, cref: pref, paidDt, desc }
    }),
  ])
}

export const isAmount = (amount: number) => Math.abs(amount) < 1e10 && plus(amount) === amount

type Entry = ItemKey & Pick<FeeItem, 'amtToPay' | 'outstandingToPay'>

/** Why the account can't take these amounts as it stands now. */
export function paymentProblem({ feePay = [] }: Pick<StudentFee, 'feePay'>, paylist: readonly Entry[]) {
  if (!paylist.length) return 'There is nothing to Pay'
  for (const entry of paylist) {
    const { title, outstandingToPay = 0 } = feePay.find(item => sameItem(item, entry)) ?? {}
    const { amtToPay = 0 } = entry
    if (title === undefined) return `${entry.paycd} is no longer among the fees.`
    if (amtToPay <= 0 || !isAmount(amtToPay)) return 'You have to enter positive amount!'
    if (outstandingToPay <= 0) return `${title} has been paid already.`
    if (amountOf(paylist.filter(other => sameItem(other, entry))) > outstandingToPay)
      return `Only ${formatAmount(outstandingToPay)} is outstanding of ${title}.`
  }
}

/** An item of which more or less is open than when it was chosen. The list may be that very payment, sent again. */
export const changedSince = ({ feePay = [] }: StudentFee, paylist: readonly Entry[]) =>
  feePay.find(item => paylist.some(entry => sameItem(item, entry) && item.outstandingToPay !== entry.outstandingToPay))

/** The account's own items with the amounts that somebody chose. */
export function chosenFrom(account: StudentFee, paylist: readonly Entry[]): FeeItem[] {
  const problem = paymentProblem(account, paylist)
  if (problem) throw wrong(problem)
  const changed = changedSince(account, paylist)
  if (changed) throw wrong(`What is outstanding of ${changed.title} has changed meanwhile. Please select it again.`)
  return paylist.map(entry => ({ ...account.feePay!.find(item => sameItem(item, entry))!, amtToPay: entry.amtToPay }))
}

/** Without those that are mistaken for each other when read out. */
const letters = '23456789ABCDEFGHJKMNPQRSTUVWXYZ'

/** Nobody can guess one. */
export const newReference = () => Array.from({ length: 14 }, () => letters[randomInt(letters.length)]).join('')
