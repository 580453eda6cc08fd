import { isDeepStrictEqual } from 'node:util'
import { management } from '../../contract/access.ts'
import { type Classyear, className, isRoute, type StObj } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import { formatAmount } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { counted } from '../../contract/words.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import type { Item } from './ledger.ts'
import { isNamed } from './prices.ts'
import { feesFor, feesOf, yearsOf } from './recalculation.ts'
import { codesIn } from './templates.ts'

/** What the fees have to say when a class or a student changes: nothing may take away the reason for what is owed. */

function assertCodes(store: Records, aClass: Classyear, before: Classyear | undefined) {
  const known = new Set(before && codesIn(before))
  const templates = store.find(FeeTemplates, { schoolID: aClass.schoolID })
  const unknown = codesIn(aClass).find(code => !known.has(code) && !templates.some(each => isNamed(each, [code])))
  if (unknown) throw wrong(`There is no fee template ${unknown}.`)
}

/** Closing the class today leaves the charges that have begun, and none for places that were only entered today. */
const endedToday = (aClass: Classyear) => ({ ...aClass, closedOn: aClass.closedOn ?? dateOf(today()) })

/** Those of these students whose charges up to today would change if the class became the `other`, or were deleted. */
function repriced(store: Records, one: Classyear, other: Classyear | undefined, lines: readonly StObj[]) {
  const { _id, schoolID = '', year } = one
  if (!year || !lines.length) return []
  const rest = store.find(Classes, { schoolID, year, _id: { $ne: _id } })
  const [now, then] = [one, other].map(aClass => {
    const classes = aClass?.year === year ? [...rest, aClass] : rest
    return feesFor(lines, store, schoolID, year, classes.map(endedToday)).chargesOf
  })
  const amounts = (items: readonly Item[]) =>
    items.map(({ classId, paycd, payIn }) => `${classId} ${paycd} ${payIn}`).sort()
  return lines.filter(({ studentID = '' }) => {
    const [owed, next] = [now!(studentID), then!(studentID)]
    // Who owes nothing in the class yet may come to owe it.
    const isFirst = !owed.some(item => item.classId === _id)
    return !isDeepStrictEqual(amounts(owed), amounts(isFirst ? next.filter(item => item.classId !== _id) : next))
  })
}

/** A class that is deleted, or becomes one of another year or type, would take its charges from under the accounts. */
export function assertNotNeeded(store: Records, aClass: Classyear | undefined, before: Classyear) {
  const { _id, schoolID, year, typeOfClass, studentList = [] } = before
  const staysInYear = !!aClass && aClass.year === year
  if (staysInYear && aClass.typeOfClass === typeOfClass) return
  const payers = staysInYear ? [] : store.find(StudentFees, { schoolID, year, 'feePaid.classId': _id })
  const { size } = new Set([...repriced(store, before, aClass, studentList), ...payers].map(each => each.studentID))
  if (!size) return
  const needed = `The ${year} fees of ${counted(size, 'student')} rest on ${className(before)}`
  throw wrong(
    aClass
      ? `${needed}, so its year and type stay. Add a new one, and promote or move the students.`
      : `${needed}, so it can't be deleted. Set it inactive instead.`,
  )
}

/** Whether the asker keeps what the class or route has charged until now. */
export const mayCorrect = ({ is }: Context, aClass: Classyear) =>
  is(management) || (isRoute(aClass) && is(transportOffice))

/** Teachers keep their rolls, but the correction of what is owed already is the office's. */
export function assertMayCorrect(context: Context, aClass: Classyear, before: Classyear) {
  if (mayCorrect(context, aClass)) return
  const { everything } = context
  const said = ({ doj, dol, feeId }: StObj = {}) => JSON.stringify([doj, dol, feeId])
  const known = new Map(before.studentList?.map(line => [line._id, line]))
  const changed = (aClass.studentList ?? []).filter(line => said(line) !== said(known.get(line._id)))
  const kept = new Set(aClass.studentList?.map(line => line._id))
  const struck = before.studentList?.filter(line => !kept.has(line._id)) ?? []
  // Entered today, they would pass for slips.
  const enteredOn = dateOf(addDays(today(), -1))
  const after = { ...aClass, studentList: changed.map(line => ({ ...line, enteredOn })) }
  const [line] = repriced(everything, { ...aClass, studentList: before.studentList }, after, [...changed, ...struck])
  if (line) throw wrong(`This would change fees that ${studentCalled(line)} owes already. Please ask the office.`)
}

const waysOut =
  'Record the payment or a discount under Manage Fee first, or set the student inactive. For one who never came, remove the student from each class as “was never there”.'

/** The desk opens no account without its student. So what has begun is settled first, and the rest is let off. */
export function closeAccounts(store: Records, student: Student) {
  const { _id: studentKey, schoolID, studentName = student.studentID } = student
  const classes = store.find(Classes, { schoolID, 'studentList._id': studentKey }).map(endedToday)
  for (const year of yearsOf([...classes, ...store.find(StudentFees, { studentKey })])) {
    const ofYear = classes.filter(aClass => aClass.year === year)
    const fees = feesOf(store, schoolID, year, ofYear)
    const account = fees.isBilled(student) && fees.accountOf(student)
    if (!account) continue
    const owed = sumsOf(account).outstanding
    if (owed > 0)
      throw wrong(`${studentCalled({ studentName })} still owes ${formatAmount(owed)} for ${year}. ${waysOut}`)
    if (account.feePay?.length || account.feePaid?.length) store.put(StudentFees, account)
    else store.remove(StudentFees, account._id)
  }
}

export const rules = [
  rule(Classes, {
    check: ({ everything }, aClass, before) => assertCodes(everything, aClass, before),
  }),
]
