import { className } from '../../contract/classes/names.ts'
import { formatDay } from '../../contract/days.ts'
import { sameItem } from '../../contract/fees/account.ts'
import type { FeeItem, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, minus, total } from '../../contract/money.ts'
import type { Charge, Charges } from './charges.ts'
import { withItems } from './ledger.ts'

/**
 * A child that moves from quarters to a fee for the year has charges of both for the same days. No record tells whether one pays
 * for the other. The office decides that at the move, and it is stored as a discount, which goes with the charge that it lowers.
 */

/** What is new to an account, and what it stands beside. */
function besideIn(
  charges: Charges,
  { feePay: known = [] }: Partial<StudentFee>,
  { studentKey, feePay = [] }: StudentFee,
) {
  const bookedIn = (items: readonly FeeItem[], { of, item }: Charge) =>
    items.find(each => sameItem(each, { classId: of._id, paycd: item.paycd }))
  const pairs = charges.beside(studentKey).flatMap(({ old, next }) => {
    const [before, now] = [bookedIn(known, old), bookedIn(feePay, next)]
    return before && now && !bookedIn(known, next) ? { before, now } : []
  })
  return { before: [...new Set(pairs.map(each => each.before))], now: [...new Set(pairs.map(each => each.now))] }
}

/** What the office has to decide. */
export function openQuestion(charges: Charges, account: Partial<StudentFee>, next: StudentFee) {
  const listed = (items: readonly FeeItem[]) =>
    items
      .map(({ title, classId, paySt, payEn, payIn }) => {
        const days = `${formatDay(paySt)} to ${formatDay(payEn)}`
        return `${title} of ${className(charges.classes.get(classId)!)} (${days}, ${formatAmount(payIn)})`
      })
      .join(', ')
  const { before, now } = besideIn(charges, account, next)
  return now.length ? `For some of the same days there are ${listed(before)} and now ${listed(now)}.` : undefined
}

/** The account where what stood there counts towards what is new beside it. */
export function countedBefore(
  charges: Charges,
  account: StudentFee,
  next: StudentFee,
  decided: Pick<FeeItem, 'by' | 'at'>,
) {
  const { before, now } = besideIn(charges, account, next)
  const title = `Charged before: ${before.map(item => item.title).join(', ')}`
  // Some of that was lowered in the same way.
  const isBefore = ({ classId, paycd, lowers = paycd }: FeeItem) =>
    before.some(each => sameItem(each, { classId, paycd: lowers }))
  let left = total(account.feePay ?? [], item => (isBefore(item) ? item.payIn : 0))
  const discounts = now.map(item => {
    const off = Math.min(left, item.payIn)
    left = minus(left, off)
    const { paycd } = item
    return { ...item, ...decided, title, paycd: `LESS-${paycd}`, lowers: paycd, payIn: -off, added: true }
  })
  return now.length ? withItems(next, [...next.feePay!, ...discounts.filter(item => item.payIn < 0)]) : next
}
