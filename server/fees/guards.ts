/*
 * Refuses changes to classes, accounts and students that would pull charges from under what
 * families owe or have paid. Each refusal is thrown through `wrong`, worded for the person who
 * asked. The rule at the end checks a class as it is written, while the exported functions take
 * the class, the account before and after, or the student. Several of them turn on how much of an
 * item has begun by today. Closing accounts is the one step here that also writes to the store.
 */
import { management } from '../../contract/access.ts'
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { dayOf, today } from '../../contract/days.ts'
import { isAdded, sameItem, sumsOf } from '../../contract/fees/account.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeItem, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, total } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { counted } from '../../contract/words.ts'
import { isEnteredOn } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { reckoned } from './accounts.ts'
import { Charges, codesIn, isNamed, termsIn } from './charges.ts'

/** What the fees have to say when a class or a student changes. */

function assertCodes(store: Records, aClass: Classyear, before: Classyear | undefined) {
  // Codes that the class had before pass unchecked, so it can still be saved when a template
  // behind one of them is gone. For a new class the set is empty, and each code needs a template
  // of the school.
  const known = new Set(before && codesIn(before))
  const templates = store.find(FeeTemplates, { schoolID: aClass.schoolID })
  const unknown = codesIn(aClass).find(code => !known.has(code) && !templates.some(each => isNamed(each, [code])))
  if (unknown) throw wrong(`There is no fee template ${unknown}.`)
}

/** How much of an item has begun. */
const begunOf = ({ paySt, payIn, months }: FeeItem) =>
  months
    ? total(months, month => (dayOf(month.first) <= today() ? month.payIn : 0))
    : dayOf(paySt) <= today()
      ? payIn
      : 0

/** A class that is deleted, or becomes one of another year or type, would take its charges from under the accounts. */
export function assertNotNeeded(store: Records, aClass: Classyear | undefined, before: Classyear) {
  const { _id, schoolID, year, typeOfClass } = before
  if (aClass?.year === year && aClass?.typeOfClass === typeOfClass) return
  // Whoever was entered today is still being entered.
  const fresh = new Set(before.studentList?.flatMap(line => (isEnteredOn(today(), line) ? line._id : [])))
  // A payment made for the class counts even for a student who was entered today. A charge counts
  // only for the others.
  const size = store.find(StudentFees, { schoolID, year }).filter(({ studentKey, feePay = [], feePaid = [] }) => {
    // A discount comes out below 0 and an item that starts tomorrow at 0, so neither of them holds
    // the class back.
    const isCharged = (item: FeeItem) => item.classId === _id && !isAdded(item) && begunOf(item) > 0
    return feePaid.some(line => line.classId === _id) || (!fresh.has(studentKey) && feePay.some(isCharged))
  }).length
  if (!size) return
  const needed = `The ${year} fees of ${counted(size, 'student')} rest on ${className(before)}`
  throw wrong(
    aClass
      ? `${needed}, so its year and type stay. Add a new one, and promote or move the students.`
      : `${needed}, so it can't be deleted. Set it inactive instead.`,
  )
}

/** Whether the asker keeps what the class or route charges. */
const keepsFees = ({ is }: Context, aClass: Classyear | undefined) =>
  is(management) || (!!aClass && isRoute(aClass) && is(transportOffice))

/** Teachers keep their rolls, but what has begun is the office's, and what is over. */
export function assertMayCorrect(context: Context | undefined, before: StudentFee, after: StudentFee) {
  const { feePay = [] } = before
  const isTaken = (old: FeeItem) =>
    begunOf(after.feePay?.find(item => sameItem(item, old)) ?? { ...old, payIn: 0 }) < begunOf(old)
  // An item that ends today is not late yet. One that the account had before is no addition,
  // whatever its days.
  const isLate = (item: FeeItem) => dayOf(item.payEn) < today() && !feePay.some(old => sameItem(old, item))
  const changed = [...feePay.filter(isTaken), ...(after.feePay?.filter(isLate) ?? [])]
  // Without a context nothing is refused. Otherwise the asker has to keep the fees of the class
  // behind each changed item, so the transport office may change what a route charges but not the
  // tuition on the same account. Where the class is no longer found, only management passes.
  if (!context || changed.every(item => keepsFees(context, context.everything.get(Classes, item.classId)))) return
  throw wrong(`This would change fees that ${studentCalled(after)} owes already. Please ask the office.`)
}

/** The desk opens no account without its student. So what has begun is settled first, and the rest is let off. */
export function closeAccounts(store: Records, { _id: studentKey, schoolID, studentName, studentID }: Student) {
  for (const account of store.find(StudentFees, { studentKey })) {
    // The terms are fetched for each account's own year. The student is away from today, so the
    // account is reckoned anew with that day as the end.
    const leaving = { ...termsIn(store, schoolID, account.year), awayFrom: new Map([[studentKey, today()]]) }
    const closed = reckoned(account, new Charges(leaving, id => id === studentKey))
    const { outstanding } = sumsOf(closed)
    if (outstanding > 0)
      throw wrong(
        `${studentCalled({ studentName, studentID })} still owes ${formatAmount(outstanding)} for ${account.year}. ${waysOut}`,
      )
    // An account that still has an item or a payment is kept as it was reckoned. Only an empty one
    // goes.
    if (closed.feePay?.length || closed.feePaid?.length) store.put(StudentFees, closed)
    else store.remove(StudentFees, account._id)
  }
}

/**
 * Declared below its use, which works because `closeAccounts` reads it when it is called, after
 * the module has loaded.
 */
const waysOut =
  'Record the payment or a discount under Manage Fee first, or set the student inactive. For one who never came, remove the student from each class as “was never there”.'

export const rules = [
  rule(Classes, {
    check(context, aClass, before) {
      assertCodes(context.everything, aClass, before)
      // Only students who were on the roll before are compared, so a new line may bring any
      // `feeId`. Setting one where there was none counts as a change, and so does clearing it.
      const known = new Map(before?.studentList?.map(line => [line._id, line]))
      const other = aClass.studentList?.find(line => known.has(line._id) && known.get(line._id)!.feeId !== line.feeId)
      if (other && !keepsFees(context, aClass))
        throw wrong(`What ${studentCalled(other)} owes is the office’s to say. Please ask the office.`)
    },
  }),
]
