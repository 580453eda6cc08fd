import { management } from '../../contract/access.ts'
import { type Day, dateOf, dayOf, today } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { Pasts } from '../../contract/fees/past.ts'
import { formatAmount, total } from '../../contract/money.ts'
import { type Student, Students } from '../../contract/people/student.ts'
import { Classes, type Classyear, className, isRoute, type StObj } from '../../contract/setup/classyear.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { counted } from '../../contract/words.ts'
import { type Context, wrong } from '../core/access.ts'
import { rule } from '../core/rules.ts'
import type { Records } from '../core/store.ts'
import { accountOf, type Item } from './ledger.ts'
import { keepTerms } from './past.ts'
import { pastOf, placesIn } from './places.ts'
import { isNamed } from './prices.ts'
import { feesOf, yearsOf } from './recalculation.ts'
import { codesIn } from './templates.ts'

/** What the fees have to say when a class or a student changes: nothing may take away the reason for what is owed. */

function assertCodes(store: Records, of: Classyear, before: Classyear | undefined) {
  const known = new Set(before && codesIn(before))
  const templates = store.find('FeeTemplate', { schoolID: of.schoolID })
  const unknown = codesIn(of).find(code => !known.has(code) && !templates.some(each => isNamed(each, [code])))
  if (unknown) throw wrong(`There is no fee template ${unknown}.`)
}

const hasBegun = (item: Item, day: Day) => dayOf(item.paySt) <= day
const isOver = (item: Item, day: Day) => dayOf(item.payEn) < day

/** Those of the lines whose students would owe something else for these periods, were the class the other one, or gone. */
function repriced(
  store: Records,
  [one, other]: [Classyear, Classyear | undefined],
  lines: readonly StObj[],
  counts: typeof isOver,
) {
  const { _id, schoolID = '', year } = one
  if (!year || !lines.length) return []
  const [rest, day] = [store.find('Classyear', { schoolID, year, _id: { $ne: _id } }), today()]
  const [now, then] = [[one], other?.year === year ? [other] : []].map(own =>
    feesOf(store, schoolID, year, [...rest, ...own]),
  )
  const owed = (items: Item[]) => total(items, item => (counts(item, day) ? item.payIn : 0))
  const own = (items: Item[]) => items.filter(item => item.classId === _id)
  return lines.filter(({ studentID = '' }) => {
    const [before, after] = [now!.chargesOf(studentID), then!.chargesOf(studentID)]
    return owed(before) !== owed(after) || owed(own(before)) !== owed(own(after))
  })
}

/** A class that is deleted, or becomes one of another year or type, would take its charges along. */
function assertNotNeeded(store: Records, of: Classyear | undefined, before: Classyear) {
  if (of && of.year === before.year && of.typeOfClass === before.typeOfClass) return
  const { length } = repriced(store, [before, of], before.studentList ?? [], hasBegun)
  if (!length) return
  const needed = `The ${before.year} fees of ${counted(length, 'student')} rest on ${className(before)}`
  throw wrong(
    of
      ? `${needed}, so its year and type stay. Add a new one, and promote or move the students.`
      : `${needed}, so it can't be deleted. Set it inactive instead.`,
  )
}

/** Teachers keep their rolls, but the correction of a period that is over is the office's. */
function assertMayCorrect({ everything, is }: Context, of: Classyear, before: Classyear) {
  if (is(management) || (isRoute(of) && is(transportOffice))) return
  const said = ({ doj, dol, feeId }: StObj = {}) => JSON.stringify([doj, dol, feeId])
  const lines = new Map(of.studentList?.map(line => [line._id, line]))
  const isNew = ({ enteredOn }: StObj) => !!enteredOn && dayOf(enteredOn) === today()
  const changed = (before.studentList ?? []).filter(line => {
    const now = lines.get(line._id)
    return now && !(isNew(line) && !line.earlier) && said(line) !== said(now)
  })
  if (!changed.length) return
  const places = placesIn(everything, [before])
  const placed = changed.filter(line => places.has(line.studentID!))
  const [line] = repriced(everything, [{ ...of, studentList: before.studentList }, of], placed, isOver)
  if (line) throw wrong(`This would change past fees of ${line.studentName}. Please ask the office.`)
}

/** The desk opens no account without its student. So what has begun is settled first, and the rest is let off. */
function closeAccounts(store: Records, student: Student) {
  const { _id: studentKey, schoolID, studentName = student.studentID } = student
  const classes = store.find('Classyear', { schoolID, 'studentList._id': studentKey })
  const ended = classes.map(of => ({ ...of, closedOn: of.closedOn ?? dateOf(today()) }))
  for (const year of yearsOf([...classes, ...store.find('StudentFee', { studentKey })])) {
    const ofYear = ended.filter(of => of.year === year)
    const fees = feesOf(store, schoolID, year, ofYear)
    const account = fees.isBilled(student) && fees.accountOf(student)
    const owed = account ? sumsOf(account).outstanding : 0
    if (owed > 0)
      throw wrong(
        `${studentName} still owes ${formatAmount(owed)} for ${year}. Record the payment or a discount under Manage Fee first, or set the student inactive.`,
      )
    if (account && accountOf(store, student, year).feePay) store.put('StudentFee', account)
  }
}

export const rules = [
  rule(Classes, {
    check: ({ everything }, of, before) => assertCodes(everything, of, before),
    follow(context, of, before) {
      if (!before) return
      const { everything } = context
      assertNotNeeded(everything, of, before)
      if (!of) return everything.remove(Pasts, pastOf(everything, before)._id)
      keepTerms(everything, of, before)
      assertMayCorrect(context, of, before)
    },
  }),
  rule(Students, { follow: ({ everything }, student, before) => student || closeAccounts(everything, before!) }),
]
