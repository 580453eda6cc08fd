import { isDeepStrictEqual } from 'node:util'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dayOf, today } from '../../contract/days.ts'
import { isAdded, others, sameItem } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { charges } from './charges.ts'
import { accountOf, type Item, paidOn, withItems } from './ledger.ts'
import { placesIn, seriesOf } from './places.ts'
import { Prices } from './prices.ts'

/** Brings accounts up to the charges. No payment is touched, nor what the office added. */

/** The fees of one year, by its classes as they are, or as they would be. */
export function feesOf(
  store: Records,
  schoolID: string,
  year: string,
  classes = store.find(Classes, { schoolID, year }),
) {
  const [places, prices] = [placesIn(store, classes), new Prices(store, schoolID)]
  const series = new Map(classes.map(aClass => [aClass._id, seriesOf(aClass)]))
  const isRunning = classes.some(aClass => aClass.status)
  const chargesOf = (studentID: string) => charges(places.get(studentID) ?? [], prices)
  return {
    series,
    chargesOf,
    /**
     * Whether the student is to be charged in this year. Old rolls, whose places have no day of entry, also hold years and
     * leavers that were never billed here.
     */
    isBilled: (student: Student) =>
      (isRunning && student.status) ||
      !!accountOf(store, student, year).feePay ||
      !!places.get(student.studentID)?.some(place => place.stay.enteredOn),
    /** Nothing where there is nothing to charge, nor ever was. */
    accountOf(student: Student) {
      const [account, charged] = [accountOf(store, student, year), chargesOf(student.studentID)]
      return charged.length || account.feePay ? recalculated(account, charged, series) : undefined
    },
  }
}

/** The same to ask about these students alone, which takes no longer in a large school. */
export function feesFor(
  students: readonly { _id?: string }[],
  store: Records,
  schoolID: string,
  year: string,
  classes = store.find(Classes, { schoolID, year }),
) {
  const keys = new Set(students.map(student => student._id))
  const linesOf = ({ studentList }: Classyear) => studentList?.filter(line => keys.has(line._id))
  return feesOf(
    store,
    schoolID,
    year,
    classes.map(aClass => ({ ...aClass, studentList: linesOf(aClass) })),
  )
}

export const yearsOf = (records: readonly { year?: string }[]) => new Set(records.flatMap(each => each.year ?? []))

/** Accounts as they have to be by now, where they aren't so yet. */
function outdated(store: Records, schoolID: string, years: Iterable<string>) {
  const students = store.find(Students, { schoolID })
  return [...years].flatMap(year => {
    const fees = feesOf(store, schoolID, year)
    return students.filter(fees.isBilled).flatMap(student => {
      const account = fees.accountOf(student)
      return account && !isDeepStrictEqual(account.feePay, store.get(StudentFees, account._id)?.feePay) ? account : []
    })
  })
}

export function recalculateAll(store: Records, schoolID: string) {
  const years = yearsOf([...store.find(Classes, { schoolID }), ...store.find(StudentFees, { schoolID })])
  for (const account of outdated(store, schoolID, years)) store.put(StudentFees, account)
}

/** How many students owe something else than their accounts say, in years whose fees the office has worked out. */
export const countOutdated = (store: Records, schoolID: string) =>
  new Set(outdated(store, schoolID, yearsOf(store.find(StudentFees, { schoolID }))).map(account => account.studentKey))
    .size

/**
 * Adds what the class charges a new member, and leaves the rest of the account as it is. Who enrols sees the price and may pay
 * at once, also before the office has opened the fees of that year.
 */
export function chargeEnrolment(store: Records, student: Student, { _id: classId, year }: Classyear) {
  if (!year) return
  const account = accountOf(store, student, year)
  const { feePay: anew = [] } = feesFor([student], store, student.schoolID, year).accountOf(student) ?? {}
  const own = anew.filter(item => item.classId === classId)
  const rest = account.feePay?.filter(item => item.classId !== classId) ?? []
  if (own.length) store.put(StudentFees, withItems(account, [...rest, ...own]))
}

/**
 * The account with these charges in place of those before. What was paid on an item that is charged no longer stays with it
 * as a credit. `series` is that of each class of the year, by its id.
 */
export function recalculated(account: StudentFee, charged: readonly Item[], series: ReadonlyMap<string, string>) {
  const { feePay: before = [], feePaid = [] } = account
  const added = before.filter(isAdded)
  // What is left of a deleted one charges nothing.
  const byHand = (item: Item) => added.some(each => each.classId === others && each.payIn && each.paycd === item.paycd)
  const items = charged.filter(item => !byHand(item))
  const gone = before
    .filter(old => !isAdded(old) && !items.some(item => sameItem(item, old)))
    .map(old => (isUnexplained(old, charged, series) ? old : { ...old, payIn: 0 }))
    .filter(old => old.payIn || paidOn(old, feePaid))
  return withItems(account, [...gone, ...items, ...added])
}

/**
 * Whether the records no longer show why this was charged. Old items, which have no series, may be from before rolls and
 * prices kept their past: what has begun of them is still owed.
 */
const isUnexplained = (old: Item, charged: readonly Item[], series: ReadonlyMap<string, string>) =>
  !old.series && dayOf(old.paySt) <= today() && !charged.some(item => item.series === series.get(old.classId))
