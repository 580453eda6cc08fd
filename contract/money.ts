import { rounded, sum } from './sums.ts'

/**
 * Records and the wire hold amounts in rupees. Fractions of those don't add up in a computer, so all reckoning goes through
 * these functions, which do it in whole paise: family, desk and report come to the same sum.
 */

export const paiseOf = (amount: number) => rounded(amount * 100, 0)

export const total = <T>(list: readonly T[], amountOf: (each: T) => number | undefined) =>
  sum(list, each => paiseOf(amountOf(each) ?? 0)) / 100

export const plus = (...amounts: (number | undefined)[]) => total(amounts, each => each)
export const minus = (amount: number, taken: number) => plus(amount, -taken)

/** For a number of pieces or a share, to the nearest paisa. */
export const times = (amount: number, factor: number) => paiseOf(amount * factor) / 100

/** Commas stand where 1,50,000 or 150,000 has them: in "99,5" somebody may have meant a point. */
const written = /^-?(?=\.?\d)(\d*|\d{1,3}(,\d\d\d?)*,\d{3})(\.\d{0,2})?$/

/** What stands around an amount on bills: "₹ 1,500", "Rs. 1,500/-". */
const around = /^(-?)\s*(?:₹|rs\.?|inr)\s*|\s*\/-$/gi

/** What somebody typed: "1,500", "99.5", "₹ 1,500/-". Nothing where that is no amount. */
export function readAmount(text: string): number | undefined {
  const bare = text.length < 100 ? text.trim().replace(around, '$1') : ''
  const amount = written.test(bare) ? Number(bare.replaceAll(',', '')) : Number.NaN
  return Number.isSafeInteger(Math.round(amount * 100)) ? amount : undefined
}

const wholes = new Intl.NumberFormat('en-IN')
const withPaise = new Intl.NumberFormat('en-IN', { minimumFractionDigits: 2 })

/** "1,50,000", "99.50"; empty where there is none. */
export function formatAmount(amount: number | undefined) {
  if (amount === undefined) return ''
  const paise = paiseOf(amount)
  return (paise % 100 ? withPaise : wholes).format(paise / 100)
}
