import { isDeepStrictEqual } from 'node:util'
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { addDays, type Day, dateOf, dayOf, daysBetween, today } from '../../contract/days.ts'
import { isAdded, isOpen, others, paidOn, sameItem } from '../../contract/fees/account.ts'
import type { FeeItem, StudentFee } from '../../contract/fees/records.ts'
import { monthsOf, overlap } from '../../contract/fees/schedule.ts'
import { minus, times, total } from '../../contract/money.ts'
import { groupBy } from '../../contract/sums.ts'
import { isEnteredOn } from '../classes/members/stays.ts'
import { type Charge, type Charges, isSameItem } from './charges.ts'
import { type Item, withItems } from './ledger.ts'
import { daysOf, hasDayIn, type Place, seriesOf } from './places.ts'

/**
 * An account is kept as an office keeps its books. What has begun and stands there is a fact: it stays until somebody says that
 * it was entered wrongly, or that the student wasn't there. What has yet to begin follows the records. Diya's year begins in June:
 *
 *     1 June       Diya joins 5 A         5 A: Q1 12,000   Q2 12,000   Q3 12,000   Q4 12,000
 *     4 January    she moves to 6 A       5 A: Q1 12,000   Q2 12,000   Q3 12,000
 *                                         6 A:                                     Q4 15,500
 *     12 January   6 A gets a course      6 A:                         Pottery 600
 *                  from December on
 *     20 January   Q3 gets dearer in 5 A  nothing, for it has begun
 *                  or was always wrong    5 A:                         Q3 13,000
 *
 * 6 A doesn't ask her for its own Q3, because 5 A has asked for the same. The course is another thing, so she owes it whole.
 */

/** What the records asked before somebody changed them. */
export interface Former {
  charges: Charges
  /** Whether what a class asked was entered wrongly. */
  isWrong(of: Classyear): boolean
  /** When they were changed. */
  day: Day
}

/** The account with what is charged by now; the very same where that is what it holds. */
export const reckoned = (account: StudentFee, charges: Charges, former?: Former) =>
  withCharges(account, new Reckoning(account, charges, former).items())

/** No payment is touched, nor what the office added. What was paid on an item that is charged no longer stays with it as a credit. */
export function withCharges(account: StudentFee, charged: readonly Item[]): StudentFee {
  const { feePay = [], feePaid = [] } = account
  // What is left of a deleted one charges nothing.
  const isByHand = ({ paycd }: Item) =>
    feePay.some(each => each.classId === others && each.payIn && each.paycd === paycd)
  const items = charged.filter(item => !isByHand(item))
  const isMeant = ({ classId, lowers }: Item) =>
    !lowers || items.some(item => sameItem(item, { classId, paycd: lowers }))
  const added = feePay.filter(item => isAdded(item) && isMeant(item))
  const gone = feePay
    .filter(old => !isAdded(old) && !items.some(item => sameItem(item, old)) && paidOn(old, feePaid))
    .map(old => (old.payIn ? { ...old, payIn: 0 } : old))
  const next: Item[] = [...gone, ...items, ...added]
  const isAsBefore = next.length === feePay.length && next.every(item => (feePay as Item[]).includes(item))
  return isAsBefore ? account : withItems(account, next)
}

class Reckoning {
  readonly #day: Day
  readonly #places: readonly Place[]
  readonly #asked: readonly Charge[]
  #askedBefore: readonly Charge[] | undefined
  readonly #booked: readonly FeeItem[]
  /** What was booked of what has begun, and what stays of that. */
  readonly #settled: readonly Charge[]
  readonly #kept: readonly Charge[]

  constructor(
    readonly account: StudentFee,
    readonly charges: Charges,
    readonly former: Former | undefined,
  ) {
    const { studentKey, feePay = [], feePaid = [] } = account
    this.#day = former?.day ?? today()
    this.#places = charges.placesOf(studentKey)
    this.#asked = charges.of(studentKey)
    // What is left of one that was taken out charges nothing.
    this.#booked = feePay.filter(item => !isAdded(item) && (item.payIn || !paidOn(item, feePaid)))
    this.#settled = this.#booked.flatMap(item => this.#chargesOf(item)).filter(charge => this.#isSettled(charge))
    this.#kept = this.#settled.flatMap(charge => this.#staying(charge) ?? [])
  }

  items(): Item[] {
    const fresh = this.#asked.filter(
      charge => !this.#isPaidFor(charge) && (!this.#isSettled(charge) || this.#isDue(charge)),
    )
    const charged = groupBy([...this.#kept, ...fresh], ({ of, item }) => `${of._id} ${item.paycd}`)
    // Of a class that nobody knows any more nothing is worked out.
    const loose = this.#booked.filter(({ classId }) => !this.#classOf(classId))
    return [...loose, ...[...charged.values()].map(charges => this.#itemOf(charges))]
  }

  #classOf = (id: string) => this.charges.classes.get(id) ?? this.former?.charges.classes.get(id)

  #before(charge: Charge) {
    this.#askedBefore ??= this.former?.charges.of(this.account.studentKey) ?? []
    return this.#askedBefore.find(each => isSame(each, charge))
  }
  #now = (charge: Charge) => this.#asked.find(each => isSame(each, charge))

  /** It has begun, and the student was there. Whoever was entered today is still being entered. */
  #isSettled(charge: Charge) {
    const place = this.#placeFor(charge)
    return !!place && charge.first <= this.#day && !isEnteredOn(this.#day, place.stay)
  }

  /** An item as it was booked, by the month on a bus. */
  #chargesOf(item: FeeItem): Charge[] {
    const of = this.#classOf(item.classId)
    if (!of) return []
    const whole = { of, item, first: dayOf(item.paySt), last: dayOf(item.payEn), payIn: item.payIn }
    if (!item.months) return isRoute(of) && whole.first <= this.#day ? this.#monthsIn(whole) : [whole]
    return item.months.map(({ first, last, ...month }) => {
      return { ...whole, ...month, first: dayOf(first), last: dayOf(last), isMonth: true }
    })
  }

  /** Older accounts don't say what each month on a bus costs. Those to come cost what is asked, and the others the rest. */
  #monthsIn(whole: Charge): Charge[] {
    const asked = (charge: Charge) => (this.former ? this.#before(charge) : this.#now(charge))
    const places = (this.former?.charges ?? this.charges).placesOf(this.account.studentKey)
    const ridden = monthsOf(whole.first, whole.last)
      .map(month => ({ ...whole, ...month, isMonth: true }))
      .filter(month => places.some(place => place.of._id === whole.of._id && hasDayIn(month, place)))
    const begun = ridden.filter(month => month.first <= this.#day)
    if (asked(whole) || !begun.length) return [whole]
    const rest = minus(
      whole.payIn,
      total(ridden, month => (month.first > this.#day ? asked(month)?.payIn : 0)),
    )
    const upTo = (count: number) => times(rest, count / begun.length)
    return begun.map((month, at) => ({ ...month, payIn: minus(upTo(at + 1), upTo(at)) }))
  }

  /** The charge as it stays; nothing where it was wrong. */
  #staying(charge: Charge): Charge | undefined {
    const { former } = this
    const still = this.#now(charge)
    if (charge.isMonth && !charge.stop && still?.stop) {
      const asked = this.#before(charge)
      // The first stop completes the entry.
      if (asked && !asked.stop) return { ...charge, payIn: still.payIn, stop: still.stop }
    }
    if (!former?.isWrong(charge.of)) return charge
    // The charge of a stop was wrong for all who boarded there, also for who boards elsewhere by now.
    const [then, now] = [former.charges, this.charges].map(each => each.fareAt(charge.of._id, charge.stop))
    if (charge.isMonth && then === charge.payIn && now && now !== then) return { ...charge, payIn: now }
    const asked = this.#before(charge)
    if (!asked || (charge.stop ?? asked.stop) !== asked.stop || isAlike(asked, still)) return charge
    // Another price puts right what was charged at the wrong one. What should never have been asked goes at any price.
    return still && still.stop === asked.stop && asked.payIn !== charge.payIn ? charge : undefined
  }

  #placeFor = (charge: Charge) => this.#places.find(place => place.of._id === charge.of._id && hasDayIn(charge, place))

  /** A month on the bus is paid for once, whoever drives it. */
  #isPaidFor = (charge: Charge) =>
    this.#kept.some(old => isSame(old, charge) || (old.isMonth && charge.isMonth && overlap(old, charge)))

  /** Whether something is booked though it has begun. */
  #isDue(charge: Charge) {
    const { former, account } = this
    const wasThere = former?.charges
      .placesOf(account.studentKey)
      .some(({ of, stay }) => of._id === charge.of._id && hasDayIn(charge, daysOf(stay)))
    // What was booked wrongly, and is taken out, is booked as it is asked now.
    if ((former && !wasThere) || this.#settled.some(old => isSame(old, charge))) return true
    // What is new isn't for those who have left.
    if (!this.charges.isAskedSince(this.#day, account.studentKey, charge)) return false
    if (!this.#booked.some(item => item.classId === charge.of._id)) return true
    if (this.#before(charge)) return false
    // An item that is new in its template is for its whole time, another template from the running time on, unless it was missing.
    const isNewItem = !!former && !former.charges.isListed(charge)
    const isReplaced = (old: Charge) =>
      seriesOf(old.of) === seriesOf(charge.of) && !this.#now(old) && isSameItem(old, charge, this.#asked)
    return (isNewItem || former?.isWrong(charge.of) || charge.last >= this.#day) && !this.#kept.some(isReplaced)
  }

  #itemOf(charges: readonly Charge[]): Item {
    const [charge] = charges as [Charge]
    const { of, item, isMonth } = charge
    const { title, uniqueId, paycd, paySt, payEn } = item
    const months = charges
      .map(({ first, last, payIn, stop }) => ({
        first: dateOf(first),
        last: dateOf(last),
        payIn,
        ...(stop && { stop }),
      }))
      .sort((one, other) => daysBetween(other.first, one.first))
    const payIn = total(charges, each => each.payIn)
    const old = this.#booked.find(each => each.classId === of._id && each.paycd === paycd)
    const { from, stay } = this.#placeFor(charge)!
    const joined = from > dayOf(paySt) ? from : undefined
    // Who has longer to pay has it for what has begun too.
    const now = this.#now(charge)?.item ?? item
    const isRaised = !!old && !isOpen(old) && old.payIn < payIn && charge.first <= this.#day
    const asked = [isRaised && this.#day, joined, stay.enteredOn && dayOf(stay.enteredOn)]
    const next = {
      ...{ classId: of._id, title, uniqueId, paycd, payIn, paySt, payEn },
      ...payable(now.validEn > item.validEn ? now : item, asked),
      ...(joined && !isMonth && { since: dateOf(joined) }),
      ...(isMonth && { months }),
    }
    return old && isDeepStrictEqual({ ...old, ...next }, old) ? old : { ...old, ...next }
  }
}

/** Who is asked for it only when the days to pay are over has as many as the others had. */
export function payable({ validSt, validEn }: Charge['item'], asked: (Day | false | undefined)[]) {
  const day = asked
    .flatMap(each => each || [])
    .sort()
    .at(-1)
  return !day || day <= dayOf(validEn)
    ? { validSt, validEn }
    : { validSt: dateOf(day), validEn: dateOf(addDays(day, daysBetween(validSt, validEn))) }
}

const isSame = (one: Charge, other: Charge) =>
  one.of._id === other.of._id &&
  one.item.paycd === other.item.paycd &&
  !!one.isMonth === !!other.isMonth &&
  (!one.isMonth || one.first === other.first)

const isAlike = (one: Charge | undefined, other: Charge | undefined) =>
  JSON.stringify([one?.payIn, one?.item]) === JSON.stringify([other?.payIn, other?.item])
