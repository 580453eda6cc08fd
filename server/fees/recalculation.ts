import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { today } from '../../contract/days.ts'
import { isAdded } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { reckoned } from './accounts.ts'
import { Charges, termsIn } from './charges.ts'
import { accountOf } from './ledger.ts'
import { reprice } from './repricing.ts'

/** Opens the fees of a year, and of whoever has no account yet. What stands in the books stays. */

/** Those in which something goes on. */
export const runningYears = (store: Records, schoolID: string) => [
  ...new Set(store.find(Classes, { schoolID, status: true }).flatMap(aClass => aClass.year ?? [])),
]

/** For a student or for all. */
export function recalculate(store: Records, schoolID: string, student?: Student, year?: string) {
  const students = student ? [student] : store.find(Students, { schoolID })
  const years = year ? [year] : runningYears(store, schoolID)
  reprice(store, { schoolID, day: today(), years, students: students.map(each => each._id) })
}

/** The students of a year whom a template charges and whose account has none of that: the office hasn't worked it out yet. */
export function unopened(store: Records, schoolID: string, year: string) {
  const opened = store
    .find(StudentFees, { schoolID, year })
    .filter(({ feePay = [] }) => feePay.some(item => !isAdded(item)))
  const known = new Set(opened.map(account => account.studentKey))
  const classes = store.find(Classes, { schoolID, year, status: true })
  const others = new Set(classes.flatMap(presentIn).flatMap(({ _id = '' }) => (known.has(_id) ? [] : _id)))
  if (!others.size) return 0
  const charges = new Charges(termsIn(store, schoolID, year), id => others.has(id!))
  return [...others].filter(id => charges.of(id).length).length
}

/** Who enrols sees the price and may pay at once, also before the office has opened the fees of that year. */
export function chargeEnrolment(store: Records, student: Student, aClass: Classyear) {
  const { schoolID, year } = aClass
  if (!schoolID || !year) return
  const terms = { ...termsIn(store, schoolID, year), classes: [store.need(Classes, aClass._id)] }
  const charges = new Charges(terms, id => id === student._id)
  const next = reckoned(accountOf(store, student, year), charges)
  if (next.feePay?.length) store.put(StudentFees, next)
}
