import { type AnyDay, type Day, dayOf, today } from '../days.ts'
import { isSameId } from '../ids.ts'
import { plus, total } from '../money.ts'
import type { School } from '../setup/school.ts'
import type { FeeItem, PaidLine, StudentFee } from './records.ts'

/** What a fee account comes to, and what may be paid of it. Family, desk, server and reports all ask here. */

/** Stands in place of the class in items that come from none. */
export const others = 'others'

export const isAdded = (item: FeeItem) => item.classId === others || !!item.added

/** A child may lose two books on one day: only the same amount makes it the same fine. */
export const isFine =
  ({ title, payBy, amount }: { title: string; payBy: AnyDay; amount: number }) =>
  (item: FeeItem) =>
    isAdded(item) && isSameId(item.title, title) && dayOf(item.validEn) === dayOf(payBy) && item.payIn === amount

/** Payments name their item by these two. */
export type ItemKey = Partial<Pick<FeeItem, 'classId' | 'paycd'>>
export const sameItem = (one: ItemKey, other: ItemKey) => one.classId === other.classId && one.paycd === other.paycd

export const paidOn = (item: ItemKey, feePaid: readonly PaidLine[] = []) =>
  total(feePaid, line => (line.cref && sameItem(line, item) ? line.amtToPay : 0))

/** How much of an item a discount has settled, or what was paid on another one beyond its price. */
export const loweredBy = ({ feePaid }: Pick<StudentFee, 'feePaid'>, item: FeeItem) =>
  Math.max(0, plus(item.payIn, -paidOn(item, feePaid), -(item.outstandingToPay ?? 0)))

export const isOpen = (item: FeeItem) => (item.outstandingToPay ?? 0) > 0

/** A discount counts once: by what of it hasn't lowered other items. */
const owedOn = (item: FeeItem) => (item.payIn < 0 ? plus(item.payIn, item.setOff) : item.outstandingToPay)

const isDue = (item: FeeItem, day: Day) =>
  (owedOn(item) ?? 0) < 0 || dayOf(item.validSt) <= day || dayOf(item.validEn) < day

export const paymentsOf = ({ feePaid = [] }: Pick<StudentFee, 'feePaid'>) => feePaid.filter(line => line.pref)

export const sumsOf = ({ feePay = [], feePaid }: Pick<StudentFee, 'feePay' | 'feePaid'>, day = today()) => ({
  outstanding: total(feePay, owedOn),
  due: total(feePay, item => (isDue(item, day) ? owedOn(item) : 0)),
  paid: total(paymentsOf({ feePaid }), line => line.amtToPay ?? line.payIn),
})

export const amountOf = (paylist: readonly { amtToPay?: number }[]) => total(paylist, entry => entry.amtToPay)

/** The kinds of fee that a school wants paid separately. */
export const payTypes = (setting = '') => setting.split(',').flatMap(entry => entry.split(':')[0]!.trim() || [])

const payTypeOf = ({ title }: FeeItem, setting: string | undefined) =>
  payTypes(setting).findLast(type => title.toUpperCase().includes(type.toUpperCase()))

export const mixedTypes =
  'Should add same Pay type only. Like Tuition Fee, Computer Fee, etc. You will need to pay each pay type separately'

/** Why a family can't choose this item next. */
export function choiceProblem(
  { pcloudadd, optSklFeePartial }: Pick<School, 'pcloudadd' | 'optSklFeePartial'>,
  { feePay = [] }: Pick<StudentFee, 'feePay'>,
  chosen: readonly FeeItem[],
  item: FeeItem,
) {
  const goesAlong = (each: FeeItem) => !chosen[0] || payTypeOf(chosen[0], pcloudadd) === payTypeOf(each, pcloudadd)
  if (!goesAlong(item)) return mixedTypes
  if (optSklFeePartial) return undefined
  const next = feePay.find(each => isOpen(each) && goesAlong(each) && !chosen.some(entry => sameItem(entry, each)))
  if (!next) return `${item.title} is selected already.`
  if (!sameItem(next, item))
    return `You have to select the first outstanding first to pay. You Should select - ${next.paycd}`
}
