import { randomInt } from 'node:crypto'
import { amountOf, type ItemKey, paymentsOf, sameItem, sumsOf } from '../../contract/fees/account.ts'
import type { SchemaPaid, SchemaPay, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, minus, plus, total } from '../../contract/money.ts'
import type { Student } from '../../contract/people/student.ts'
import { wrong } from '../core/refusals.ts'
import type { Records } from '../core/store.ts'

/** The keeping of an account. Items and payments are the facts; every other figure follows from them, in `balanced`. */

export type Item = Omit<SchemaPay, 'status'>

/** The student's account of that year; an empty one, not yet stored, where there is none. */
export function accountOf(store: Records, student: Student, year: string): StudentFee {
  const { _id: studentKey, schoolID, studentID, studentName = '' } = student
  const stored = store.find('StudentFee', { studentKey }).find(each => each.year === year)
  return { _id: `${studentKey}-${year}`, ...stored, schoolID, studentID, studentKey, studentName, year }
}

export const paidOn = (item: ItemKey, feePaid: readonly SchemaPaid[]) =>
  total(feePaid, line => (line.cref && sameItem(line, item) ? line.amtToPay : 0))

/** The items by their last day, each with what is open of it. Discounts lower those that are to be paid first. */
function settled(items: readonly Item[], feePaid: readonly SchemaPaid[]): SchemaPay[] {
  const discounts = total(items, item => Math.max(0, -item.payIn))
  let unused = discounts
  const feePay = items
    .toSorted((one, other) => one.validEn.getTime() - other.validEn.getTime())
    .map(item => {
      const unpaid = item.payIn < 0 ? 0 : minus(item.payIn, paidOn(item, feePaid))
      const off = Math.min(unused, Math.max(unpaid, 0))
      if (off) unused = minus(unused, off)
      return { ...item, outstandingToPay: off ? minus(unpaid, off) : unpaid, status: item.payIn >= 0 && unpaid <= off }
    })
  let used = minus(discounts, unused)
  return feePay.map(item => {
    if (item.payIn >= 0) return item
    const setOff = Math.min(used, -item.payIn)
    used = minus(used, setOff)
    return { ...item, setOff }
  })
}

export function balanced(account: StudentFee, items: readonly Item[], feePaid = account.feePaid ?? []): StudentFee {
  const times = paymentsOf({ feePaid }).map(line => line.paidDt.getTime())
  return {
    ...account,
    feePay: settled(items, feePaid),
    feePaid,
    payNet: total(items, item => item.payIn),
    paidNet: sumsOf({ feePaid }).paid,
    lastUpdPaid: times.length ? new Date(Math.max(...times)) : undefined,
  }
}

export const withItems = (account: StudentFee, items: readonly Item[], lastUpdPay = new Date()) =>
  balanced({ ...account, lastUpdPay }, items)

export interface Payment {
  pref: string
  payMode: string
  desc: string
  paidDt: Date
}

/** There is a line for the whole, which bears the reference, and one for each item. */
export function withPayment(account: StudentFee, paylist: readonly SchemaPay[], { pref, ...payment }: Payment) {
  const whole = amountOf(paylist)
  return balanced(account, account.feePay ?? [], [
    ...(account.feePaid ?? []),
    { ...payment, pref, payIn: whole, amtToPay: whole },
    ...paylist.map(({ classId, title, uniqueId, paycd, amtToPay = 0 }) => ({
      ...{ classId, title, uniqueId, paycd, payIn: amtToPay, amtToPay },
      ...{ cref: pref, paidDt: payment.paidDt, desc: payment.desc },
    })),
  ])
}

export const isAmount = (amount: number) => Math.abs(amount) < 1e10 && plus(amount) === amount

type Entry = ItemKey & Pick<SchemaPay, 'amtToPay' | 'outstandingToPay'>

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

/**
 * The account's own items with the amounts that somebody chose. A list that was made before the last payment is refused:
 * it may be that very payment, sent again.
 */
export function chosenFrom(account: StudentFee, paylist: readonly Entry[]): SchemaPay[] {
  const problem = paymentProblem(account, paylist)
  if (problem) throw wrong(problem)
  return paylist.map(entry => {
    const item = account.feePay!.find(each => sameItem(each, entry))!
    if (item.outstandingToPay !== entry.outstandingToPay)
      throw wrong(`What is outstanding of ${item.title} has changed meanwhile. Please select it again.`)
    return { ...item, amtToPay: entry.amtToPay }
  })
}

/** Without those that are mistaken for each other when read out. */
const letters = '23456789ABCDEFGHJKMNPQRSTUVWXYZ'

/** Nobody can guess one. */
export const newReference = () => Array.from({ length: 14 }, () => letters[randomInt(letters.length)]).join('')
