/*
 * Turns the stored fee accounts into printable reports: by student, by class, for one class or
 * group, and as lists of what was entered in a period. The first kinds start from accountsOf,
 * which joins each account with the student's classes and its sums as of today. The lists gather
 * their rows from accounts, deletions and payment orders, and share one builder that filters by
 * day, sorts and adds up. The handlers at the end check who asks and choose the report.
 */
import dayjs from 'dayjs'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { dayAt, formatDay, isWithin, momentFormat, today } from '../../contract/days.ts'
import { loweredBy, paidOn, sumsOf } from '../../contract/fees/account.ts'
import { FeeDeletions, PayOrders, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeDeletion } from '../../contract/fees/payments.ts'
import type { FeeItem, PaidLine, StudentFee } from '../../contract/fees/records.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { formatAmount, minus, plus, total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import { type Column, heading, markupOf, subheading, table, unbroken } from '../core/outgoing/markup.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only, Refused, staff, wrong } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { settleAll } from './online/settling.ts'
import { isMain, type Place, placesIn } from './places.ts'

const office = only(feeOffice)

/** A column of amounts with their sum beneath. */
export const amounts = <Row>(title: string, rows: readonly Row[], of: (row: Row) => number): Column<Row> => [
  title,
  row => formatAmount(of(row)),
  { right: true, foot: formatAmount(total(rows, of)) },
]

/**
 * These columns open each table here, so the word Total stands at the left of the row of sums.
 */
export const student: Column<Pick<StudentFee, 'studentID' | 'studentName'>>[] = [
  ['Student Id', row => row.studentID, { foot: 'Total' }],
  ['Name', row => row.studentName],
]

/** The accounts of a year, or those of some classes, by class and name. */
export function accountsOf(store: Records, schoolID: string, year: string, classIds?: readonly string[]) {
  // Worked out once for the whole year and looked up by student key for each account.
  const places = placesIn(store.find(Classes, { schoolID, year }))
  const day = today()
  return store
    .find(StudentFees, { schoolID, year })
    .flatMap(account => {
      const all = places.get(account.studentKey) ?? []
      // A student who has changed the class stands only under the last one that has begun.
      const toCome = ({ from }: Place) => Number(from > day)
      // Places that have begun come before those to come, and among equals the one that ends last
      // wins. With 5A until 30 June and 5B from 1 July, the student stands under 5A on 15 June and
      // under 5B from 1 July. The filter makes a new array, so sorting leaves the one in places as
      // it is.
      const [main] = all
        .filter(({ of }) => isMain(of))
        .sort((one, other) => toCome(one) - toCome(other) || compare(other.until, one.until))
      // Groups and routes all stay, but of the main classes only the chosen one, so asking for a
      // class by classIds doesn't bring back those who have moved on.
      const own = all.filter(place => place === main || !isMain(place.of))
      if (classIds && !own.some(place => classIds.includes(place.of._id))) return []
      const row = { ...account, ...sumsOf(account, day), main: main?.of, cls: main ? className(main.of) : 'No class' }
      if (store.get(Students, account.studentKey)) return row
      // Older records hold debts of students who were deleted. The desk can't collect them, so only what was paid counts.
      const feePay = row.feePay?.map(item => ({ ...item, payIn: paidOn(item, row.feePaid ?? []), outstandingToPay: 0 }))
      // The year's fee becomes what was paid, so that paid and outstanding still add up to it: of
      // 12,000 with 5,000 paid, 5,000 counts as the fee and nothing is owed. An account without
      // any payment drops out.
      return row.paid ? { ...row, feePay, payNet: row.paid, outstanding: 0, due: 0 } : []
    })
    .sort((one, other) => compare(one.cls, other.cls) || compare(one.studentName, other.studentName))
}

type Account = ReturnType<typeof accountsOf>[number]

/**
 * Both the studentwise and the classwise table take their columns from here, so the two show the
 * same figures in the same order.
 */
const figures = [
  ['Fee For the Year', 'payNet'],
  ['Paid', 'paid'],
  ['Outstanding', 'outstanding'],
  ['To Be Paid as of date', 'due'],
] as const

const studentwise = (title: string, rows: Account[]) =>
  markupOf(
    heading(title),
    table(rows, [
      ...student,
      ['Class', row => unbroken(row.cls)],
      ...figures.map(([head, field]) => amounts(head, rows, row => row[field] ?? 0)),
      ['Last Paid', row => row.lastUpdPaid && unbroken(formatDay(dayAt(row.lastUpdPaid)))],
    ]),
  )

function classwise(year: string, accounts: Account[]) {
  // The groups keep the order of the accounts, which accountsOf has sorted by class. Each account
  // has one cls, so nobody is counted twice and the number of accounts is the right sum for the
  // students.
  const rows = [...groupBy(accounts, account => account.cls)]
  return markupOf(
    heading(`Classwise Fee Report ${year}`),
    table(rows, [
      ['Class', ([cls]) => cls, { foot: 'Total' }],
      ['Students', ([, own]) => own.length, { foot: accounts.length }],
      ...figures.map(([head, field]) => amounts(head, rows, ([, own]) => total(own, account => account[field]))),
    ]),
  )
}

/** The items without what discounts have taken off them, and of a discount what is left. Those to be paid first are lowered first. */
function discounted(account: Account) {
  const { feePay = [] } = account
  // The pool of what discounts have already taken off other items. A fee of 12,000 and a discount
  // of -1,500 that is wholly set off become 10,500 and 0, so the sum stays 10,500.
  let discount = total(feePay, item => (item.payIn < 0 ? item.setOff : 0))
  return feePay.map(item => {
    if (item.payIn < 0) return { ...item, payIn: plus(item.payIn, item.setOff), setOff: 0 }
    // The pool shrinks from item to item, so the order of feePay matters. With 1,500 in it and
    // 1,000 to be lowered on each of two items, the first loses 1,000, the second 500, and later
    // ones nothing.
    const off = Math.min(discount, loweredBy(account, item))
    discount = minus(discount, off)
    return { ...item, payIn: minus(item.payIn, off) }
  })
}

/** Of a class the accounts of its students, as the report of all classes adds them up. */
function ofClass(store: Records, aClass: Classyear) {
  const { _id, schoolID = '', year = '' } = aClass
  const accounts = accountsOf(store, schoolID, year)
  // A main class shows the whole account of each student, with what groups and routes charge. Only
  // students whose current main class this is appear, which makes its sums equal its row in the
  // classwise report.
  const rows = isMain(aClass) ? accounts.filter(({ main }) => main?._id === _id) : chargedBy(aClass, accounts)
  return studentwise(`Fee Report ${className(aClass)} ${year}`, rows)
}

/** Only what the group or the route charges. What isn't open of it was paid, maybe for the one before. */
function chargedBy({ _id, studentList }: Classyear, accounts: readonly Account[]) {
  const members = new Set(presentIn({ studentList }).map(line => line._id))
  return accounts.flatMap(account => {
    const feePay = discounted(account).filter(item => item.classId === _id && (item.payIn || item.outstandingToPay))
    // Members stay in the list even when nothing is charged, with zeros. Someone who has left
    // stays as long as an item of this class remains.
    if (!feePay.length && !members.has(account.studentKey)) return []
    // Paid is derived from the items and not from the payment lines: 3,600 charged with 1,600
    // outstanding makes 2,000 paid.
    const [payNet, { outstanding, due }] = [total(feePay, item => item.payIn), sumsOf({ feePay })]
    const days = account.feePaid?.flatMap(line => (line.classId === _id ? line.paidDt : [])) ?? []
    // The latest payment for this class, or undefined if there is none, which replaces the date of
    // the whole account and leaves the cell empty.
    const lastUpdPaid = days.sort((one, other) => +other - +one)[0]
    return { ...account, payNet, paid: minus(payNet, outstanding), outstanding, due, lastUpdPaid }
  })
}

type Happening = Pick<StudentFee, 'studentID' | 'studentName'> & { at: Date; amount: number }

/** What happened in a period, the newest first. Charges and payments together come to nothing: such a list has no sum. */
const list =
  <Row extends Happening>(
    title: string,
    allIn: (store: Records, schoolID: string) => Row[],
    columnsOf: (rows: Row[]) => Column<Row>[],
    isSummed = true,
  ) =>
  (store: Records, schoolID: string, [from, to]: readonly string[]) => {
    // Days are compared, not moments, so the whole of the last day belongs to the period. Without
    // either bound everything is listed.
    const rows = allIn(store, schoolID)
      .filter(row => (!from && !to) || isWithin(dayAt(row.at), from, to))
      .sort((one, other) => other.at.getTime() - one.at.getTime())
    const when: Column<Row> = ['Date', row => unbroken(dayjs(row.at).format(momentFormat))]
    const amount = amounts('Amount', rows, row => row.amount)
    const columns = [...student, when, amount, ...columnsOf(rows)]
    // Drops the sums beneath the columns but keeps amounts aligned to the right.
    const plain = columns.map(([head, cell, more]): Column<Row> => [head, cell, more?.right ? { right: true } : {}])
    return [subheading(title), table(rows, isSummed ? columns : plain)]
  }

/**
 * Charges and payments pass through the same code, so any field may be absent, and isMeant has to
 * pick out the lines whose fields the columns then rely on.
 */
type Line = Partial<FeeItem & PaidLine>

/**
 * By the day on which it was entered: a day's list stays as it was, and all of them add up to the accounts. So what was taken back
 * stands there still, and with a minus on the day when that was done.
 */
const entered = (isMeant: (line: Line) => unknown) => (store: Records, schoolID: string) => {
  const entriesOf = ({ studentID, studentName, year }: StudentFee | FeeDeletion, lines: readonly Line[]) =>
    lines.filter(isMeant).map(line => {
      // A line without a moment of entry counts on the day it was paid.
      const { at = line.paidDt!, payIn: amount = 0, by } = line
      return { studentID, studentName, year, line, at, amount, by, fate: '' }
    })
  const standing = store
    .find(StudentFees, { schoolID })
    .flatMap(account => entriesOf(account, [...(account.feePay ?? []), ...(account.feePaid ?? [])]))
  // What is taken back has left the account, so both of its entries come from the deletion. A
  // payment of 11,750 entered on 10 June and taken back on 19 June gives 11,750 on the first day
  // and -11,750 on the second, together 0. The second entry bears the name of whoever took it
  // back.
  const takenBack = store.find(FeeDeletions, { schoolId: schoolID }).flatMap(deletion => {
    const { at, by, reason, lines } = deletion
    return entriesOf(deletion, lines).flatMap(entry => [
      { ...entry, fate: `Taken back on ${formatDay(dayAt(at))}: ${reason}` },
      { ...entry, at, by, amount: -entry.amount, fate: `Taken back: ${reason}` },
    ])
  })
  return [...standing, ...takenBack]
}

/** To be counted against the drawer and the statement of the bank. */
const byMode = (rows: readonly { line: Line; amount: number }[]) =>
  [...groupBy(rows, row => row.line.payMode ?? 'Other')]
    .map(([mode, own]) => `${mode}: ${formatAmount(total(own, row => row.amount))}`)
    .sort()
    .join(', ')

/**
 * A line counts as a payment if it has a pref. The sums by mode use the signed amount, so cash
 * that was taken back lowers the cash of that day.
 */
const payments = list(
  'Successful payments',
  entered(line => line.pref),
  rows => [
    ['Paid Date', row => unbroken(formatDay(dayAt(row.line.paidDt!)))],
    ['Year', row => row.year],
    ['Mode', row => row.line.payMode, { foot: byMode(rows) }],
    ['Reference', row => unbroken(row.line.pref)],
    ['Remarks', row => [row.line.desc, row.fate].filter(Boolean).join('. ')],
    ['By', row => row.by],
  ],
)

/** What the office has taken off somebody's fees. */
const discounts = list(
  'Discounts',
  entered(line => line.at && line.payIn! < 0),
  () => [
    ['Year', row => row.year],
    ['Discount', row => row.line.title],
    ['Remarks', row => row.fate],
    ['By', row => row.by],
  ],
)

/**
 * One row for each failed attempt, so an order that failed twice stands here twice. The fields of
 * the attempt override those of the order, and paise become rupees: 45,000 is shown as 450.
 */
const failures = list(
  'Failed payments',
  (store, schoolID) =>
    store
      .find(PayOrders, { schoolID })
      .flatMap(order =>
        order.attempts.flatMap(each => (each.problem ? { ...order, ...each, amount: each.paise / 100 } : [])),
      ),
  () => [
    ['Gateway', row => row.gateway],
    ['Reference', row => unbroken(row._id)],
    ['Reason', row => row.problem],
  ],
)

/**
 * The last argument turns the sums off, because these rows mix charges with payments.
 */
const deletions = list(
  'Audit of deletions',
  (store, schoolId) => store.find(FeeDeletions, { schoolId }),
  () => [
    ['Deleted', row => row.what],
    ['By', row => row.by],
    ['Reason', row => row.reason],
  ],
  false,
)

export const methods: Handlers = {
  feesumm: office(({ store }, { school, year }) =>
    studentwise(`Studentwise Fee Report ${year}`, accountsOf(store, school, year)),
  ),

  feesummcls: office(({ store }, { school, year, cls }) =>
    cls === 'ALL' ? classwise(year, accountsOf(store, school, year)) : ofClass(store, store.need(Classes, cls)),
  ),

  feesummclsnew: staff((context, { cls }) => {
    const { store, is, classOf } = context
    // The office is answered first, so neither the check of roles nor the familyIds feature
    // applies to it. For the others classOf finds the class, in place of a plain lookup.
    if (is(feeOffice)) return ofClass(store, store.need(Classes, cls))
    if (!is(['teacher', 'schoolmgmt'])) throw new Refused()
    assertOn(context, 'familyIds')
    return ofClass(store, classOf(cls, 'staff'))
  }),

  feesummDate: office(({ store }, { schoolId, startDate, endDate, k1, k2 }) => {
    // Days are strings that sort by date, so they can be compared directly. One bound alone is
    // allowed.
    if (startDate && endDate && startDate > endDate) throw wrong('Date To lies before Date From.')
    // Has to come before the lists are built, since they read the payments and attempts from the
    // store.
    settleAll(store)
    // With both boxes ticked or neither, all four lists appear. With k1 alone the failures are
    // left out, and with k2 alone they are all there is.
    const lists = [...(k1 || !k2 ? [payments, discounts, deletions] : []), ...(k2 || !k1 ? [failures] : [])]
    const period = [startDate && `from ${formatDay(startDate)}`, endDate && `to ${formatDay(endDate)}`].join(' ')
    return markupOf(
      heading(`Payment List by day of entry ${period}`),
      lists.map(listIn => listIn(store, schoolId, [startDate, endDate])),
    )
  }),
}
