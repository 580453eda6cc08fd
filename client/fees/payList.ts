import { isOpen, sameItem } from '../../contract/fees/account.ts'
import type { FeeItem, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, readAmount } from '../../contract/money.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { account as userId } from '../core/service/connection.ts'
import { groundLData } from '../core/service/deviceStore.ts'
import { ask } from '../core/work/notices.ts'

/** The items that somebody has chosen to pay. The device keeps one list, and it is of one account. */

const own = () => ({ type: 'payprocess', userId: userId.value })

/** What is chosen of this account. An item leaves the list as soon as anybody pays something on it. */
export function payListOf({ _id, feePay = [] }: StudentFee): FeeItem[] {
  const entries: FeeItem[] = groundLData.findOne({ ...own(), studentFeeKey: _id })?.paylist ?? []
  return entries.filter(entry =>
    feePay.some(item => sameItem(item, entry) && isOpen(item) && item.outstandingToPay === entry.outstandingToPay),
  )
}

/** An item that is chosen again gets the new amount. */
export function choose(account: StudentFee, item: FeeItem, amtToPay: number) {
  const { _id: studentFeeKey, studentKey, studentName, year } = account
  const paylist = [...payListOf(account).filter(entry => !sameItem(entry, item)), { ...item, amtToPay }]
  const whose = { _id: `payprocess-${userId.value}`, ...own(), studentKey, studentName, year, studentFeeKey }
  return groundLData.insert({ ...whose, paylist })
}

export const clearPayList = () => groundLData.remove(own())

function amountProblem(typed: string, outstanding: number) {
  if (!typed.trim()) return 'You have to enter amount!'
  const amount = readAmount(typed)
  if (amount === undefined || amount <= 0) return 'You have to enter positive amount!'
  if (amount > outstanding) return `Only ${formatAmount(outstanding)} is outstanding.`
}

export async function askAmount(account: StudentFee, item: FeeItem) {
  const { title, outstandingToPay = 0 } = item
  const { amtToPay = outstandingToPay } = payListOf(account).find(entry => sameItem(entry, item)) ?? {}
  const [typed] =
    (await ask({
      title: 'Amount to Pay!',
      text: `${title}: ${formatAmount(outstandingToPay)} outstanding`,
      inputs: [{ label: 'Full or Enter Amount', value: String(amtToPay), inputMode: 'decimal' }],
      cancel: 'Cancel',
      refuse: ([answer = '']) => amountProblem(answer, outstandingToPay),
    })) ?? []
  return typed === undefined ? undefined : readAmount(typed)
}

/** Accounts are asked for by their student, so the address names both. */
export const pageOf = ({ _id, studentKey }: { _id: string; studentKey: string }) =>
  linkTo('/stdFeeInfoOne/:id', _id, { student: studentKey })
