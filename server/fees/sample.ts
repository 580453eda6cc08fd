/*
 * Fills the sample school with fee templates, accounts, payments, stock and uniform orders. Prices
 * come first, because the accounts are reckoned from the templates that the classes carry, and the
 * later steps build on those accounts or on the same students. Dates are counted from today or
 * from the start of the year, and chance and pick spread the payments. Most records are put
 * together by the functions that the program itself uses, such as withPayment, move and settle.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, dateOf, dayOf, daysBetween, momentOn } from '../../contract/days.ts'
import {
  FeeTemplates,
  GatewayPayments,
  InventoryCodes,
  Packs,
  PayOrders,
  StudentFees,
  UniformItems,
  UniformOrders,
} from '../../contract/fees/kinds.ts'
import type { FeeItem, StudentFee } from '../../contract/fees/records.ts'
import { measures } from '../../contract/fees/uniform.ts'
import { paiseOf } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { created } from '../core/rights/writer.ts'
import type { Sample } from '../sample/sample.ts'
import { reckoned } from './accounts.ts'
import { Charges, termsIn } from './charges.ts'
import { adhoc, deletePayment } from './desk.ts'
import { itemOf, move } from './inventory.ts'
import { accountOf, type Item, withItems, withPayment } from './ledger.ts'
import { settle } from './online/settling.ts'
import { keepMeasures } from './uniform.ts'

export default function fees(sample: Sample) {
  const students = sample.store.find(Students, { schoolID: 'GRN', status: true })
  templates(sample)
  accounts(sample, students)
  // Needs the account that the step before has stored for the last student.
  pastTrouble(sample, students.at(-1)!)
  stores(sample, students)
  uniforms(sample, students)
}

/** Their families can sign in, and find something to pay. */
const isTried = ({ studentName }: Student) => /Krishnan$|^Kabir Anand$/.test(studentName ?? '')
/**
 * Marks an item to be paid in full, as a payment takes the amount from amtToPay.
 */
const fullAmount = (item: FeeItem) => ({ ...item, amtToPay: item.outstandingToPay })

/** What the junior and the senior classes and the buses cost, in four parts each. */
function templates({ store, as, add, at, year, yearStart }: Sample) {
  // Months count from the start of the year and days from 1, so day 0 is the last day of the month
  // before. If the year starts on 1 April, the first quarter runs from 1 April to 30 June and is
  // payable from 1 March to 30 April.
  const date = (month: number, day: number) => dateOf(addDays(addMonths(yearStart, month), day - 1))
  const prices = [
    ['JUNIOR', 'Classes 1 to 5', 'Tuition', 12_000],
    ['SENIOR', 'Classes 6 to 10', 'Tuition', 15_500],
    ['BUS', 'School bus', 'Transport', 3_600],
  ] as const
  for (const [code, desc, title, payIn] of prices)
    add(FeeTemplates, {
      _id: `GRN-${code}`,
      schoolID: 'GRN',
      ...created(as('principal'), at(-150)),
      code,
      desc,
      payNet: 4 * payIn,
      feeObj: [1, 2, 3, 4].map(quarter => ({
        title: `${title} Fee Quarter ${quarter}`,
        uniqueId: `Q${quarter}`,
        payIn,
        year,
        paySt: date(3 * quarter - 3, 1),
        payEn: date(3 * quarter, 0),
        validSt: date(3 * quarter - 4, 1),
        validEn: date(3 * quarter - 2, 0),
      })),
    })
  // Classes below 6 get JUNIOR and the other main classes SENIOR. This has to be stored before
  // accounts calls termsIn, which reads the classes and templates.
  for (const aClass of store.find(Classes, { schoolID: 'GRN', year, typeOfClass: { $in: ['Main', 'BusRoute'] } })) {
    const code = aClass.typeOfClass === 'BusRoute' ? 'BUS' : Number(aClass.class1) < 6 ? 'JUNIOR' : 'SENIOR'
    store.update(Classes, aClass._id, { set: { feeTemplate: [code] } })
  }
}

const modes = [
  ['Cash', 'Paid at the office'],
  ['Bank', 'Transfer'],
  ['Razorpay', 'Payment by Razorpay'],
] as const

/** Most families have paid what is due, in one go; some are behind. */
function accounts({ store, today, year, yearStart, chance, pick }: Sample, students: Student[]) {
  const charges = new Charges(termsIn(store, 'GRN', year))
  const [opened, laidOut] = [addDays(yearStart, -31), momentOn(addDays(yearStart, -31), '09:00')]
  // Pays the given items in full with one receipt, or returns the account as it is when there are
  // none. The day falls on or after from and before to: with 10 days between them, at most 9 are
  // added. The pref is made of year and student, which is enough because each account is paid only
  // once here.
  const paying = (account: StudentFee, items: FeeItem[], from: string, to: string) => {
    const [payMode, desc] = pick(modes)
    const paidDt = momentOn(addDays(from, Math.floor(chance() * daysBetween(from, to))), '10:30')
    const pref = `R${account.year}${account.studentID}`
    return items.length ? withPayment(account, items.map(fullAmount), { pref, payMode, desc, paidDt }) : account
  }
  for (const student of students) {
    const empty = accountOf(store, student, year)
    const items: Item[] = reckoned(empty, charges).feePay ?? []
    if (student.studentName === 'Ishaan Krishnan')
      items.push(adhoc(empty, 'Sibling discount', addDays(yearStart, 30), -1500, opened))
    if (student.studentName === 'Diya Krishnan')
      items.push(adhoc(empty, 'Library fine', addDays(today, 10), 99.5, addDays(today, -4)))
    const account = withItems(empty, items, laidOut)
    // What can already be paid and isn't settled yet.
    const due = account.feePay!.filter(item => item.outstandingToPay && dayOf(item.validSt) < today)
    // Families that can sign in pay the first quarter only, and so does about one in five of the
    // others. Later quarters that are due remain open.
    const paid = isTried(student) || chance() < 0.2 ? due.filter(item => item.uniqueId === 'Q1') : due
    // The payment can't be older than the day from which its last item was payable. If the second
    // quarter is paid too, the date lies after that quarter opened.
    const since = paid.length ? dayOf(paid.at(-1)!.validSt) : opened
    // One student is stored without any payment, whatever is due.
    store.put(StudentFees, student.studentName === 'Zoya Sheikh' ? account : paying(account, paid, since, today))

    if (!isTried(student)) continue
    const before = accountOf(store, student, String(Number(year) - 1))
    const [from, to] = [addMonths(yearStart, -12), addMonths(yearStart, -11)]
    // The year before has a single fee of 44,000, paid in full within its first month, so these
    // families also have a settled year to look at.
    const last = withItems(before, [adhoc(before, 'Tuition Fee for the year', to, 44_000, from)], momentOn(from))
    store.put(StudentFees, paying(last, last.feePay!, from, to))
  }
}

/** A payment that failed at the gateway, and one that the desk took back. */
function pastTrouble({ store, as, add, at, year }: Sample, student: Student) {
  // This account already has items from accounts, so there is a first one to take a date from, and
  // they are handed on together with the new one.
  const empty = accountOf(store, student, year)
  const account = withItems(empty, [
    ...(empty.feePay ?? []),
    adhoc(empty, 'Picnic', dayOf(empty.feePay![0]!.validEn), 450),
  ])
  const paylist = account.feePay!.filter(item => item.title === 'Picnic').map(fullAmount)
  const payment = { pref: 'R-PICNIC', payMode: 'Cash', desc: '', paidDt: at(-6) }
  // The account with the payment is never stored by itself here: it goes straight to
  // deletePayment, which finds the payment by its pref.
  deletePayment(as('finance'), withPayment(account, paylist, payment), payment.pref, 'Entered for the wrong student')

  const { _id: studentFeeKey, schoolID, studentID, studentName } = account
  // Order and gateway payment share this reference and the amount, 45,000 paise for 450 rupees.
  const [ref, paise] = ['K7M2QX9BTR4WZD', paiseOf(450)]
  add(PayOrders, {
    _id: ref,
    schoolID,
    gateway: 'Razorpay',
    userId: 'user-principal',
    studentFeeKey,
    studentID,
    studentName,
    desc: 'Payment by Razorpay',
    paylist,
    paise,
    attempts: [],
  })
  add(GatewayPayments, { _id: 'pay_H3VN8EJ5CUY6PA', schoolID, ref, paise, at: at(-2, '19:40'), state: 'failed' })
  // Comes last, because the order and the failed payment must both be in the store for it to match
  // them.
  settle(store, ref)
}

function stores({ store, add, day, some }: Sample, students: Student[]) {
  const schoolID = 'GRN'
  const goods = [
    ['NOTEBOOK', 'Notebook, 200 pages', 800, 32.5],
    ['GEOMETRY', 'Geometry box', 150, 120],
    ['DIARY', 'School diary', 350, 85],
    ['CRAYONS', 'Crayons, 24 colours', 120, 64.75],
    ['LABCOAT', 'Laboratory coat', 4, 410],
    ['TIE', 'School tie', 200, 95],
  ] as const
  for (const [code, desc, qty, rate] of goods) {
    add(InventoryCodes, { _id: `GRN-invid-${code}`, schoolID, code, desc, applicableFor: 'All classes' })
    move(store, { _id: `GRN-in-${code}`, schoolID, type: 'incoming', code, qty, rate, dt: day(-90) })
  }
  // The goods are handed out in turn, so 24 students take four of each. That uses up the 4
  // laboratory coats and leaves plenty of the rest. The days run from 60 to 37 days ago, after
  // everything came in.
  for (const [index, { studentID: studentId }] of some(students, 24).entries()) {
    const { 0: code } = goods[index % goods.length]!
    move(store, { _id: `GRN-out-${index}`, schoolID, type: 'outgoing', code, qty: 1, dt: day(-60 + index), studentId })
  }
  const packs = [
    ['JUNIOR', 'Start of the year, classes 1 to 5', { NOTEBOOK: 6, DIARY: 1, CRAYONS: 1 }],
    ['SENIOR', 'Start of the year, classes 6 to 10', { NOTEBOOK: 10, DIARY: 1, GEOMETRY: 1 }],
  ] as const
  for (const [packCode, packDesc, content] of packs) {
    // Looks up the goods by code, so the codes must have been added above.
    const packContent = Object.entries(content).map(([code, qty]) => ({ ...itemOf(store, schoolID, code), qty }))
    add(Packs, { _id: `GRN-pack-${packCode}`, schoolID, packCode, packDesc, packContent })
  }
}

/** Of a child of class 5, in the order of the measures. */
const middling = [28, 33, 68, 60, 48, 52, 21, 13, 72, 60, 80, 52, 40, 29]

function uniforms({ store, add, at, day, pick, some }: Sample, students: Student[]) {
  const schoolID = 'GRN'
  const pieces = (
    [
      ['SHIRT', 'White shirt', '24,26,28,30,32,34,36', 'Unisex'],
      ['TROUSERS', 'Green trousers', '22,24,26,28,30,32', 'Boys'],
      ['SKIRT', 'Green skirt', '22,24,26,28,30', 'Girls'],
      ['BLAZER', 'Blazer with the crest', 'S,M,L,XL', 'Unisex'],
      ['SPORTS', 'Sports dress', 'S,M,L', 'Unisex'],
    ] as const
  ).map(([code, desc, sizes, applicableFor]) =>
    add(UniformItems, { _id: `GRN-uniform-${code}`, schoolID, code, desc, sizes, applicableFor }),
  )
  const states = ['Open', 'Confirmed', 'Ready to Deliver', 'Alter', 'Given'] as const
  const tried = students.filter(isTried)
  // Only pieces for everybody, so that an order suits any student it falls to.
  const forAll = pieces.filter(piece => piece.applicableFor === 'Unisex')
  // Those who can sign in come twice and so get two orders each. Three pieces and five states go
  // round at different speeds, so a pair of them comes again only after 15 orders.
  for (const [index, student] of [...tried, ...tried, ...some(students, 12)].entries()) {
    const { code, desc, sizes } = forAll[index % forAll.length]!
    const status = states[index % states.length]!
    // An open order has no day of delivery, one that was given has it two days ago, and the others
    // expect it in a week. Entries are 18 to 10 days old, so none is later than its delivery.
    add(UniformOrders, {
      _id: `GRN-order-${index}`,
      schoolID,
      studentKey: student._id,
      code,
      desc,
      status,
      sizes: pick(sizes!.split(',')),
      nosReq: pick(['1', '2']),
      entryDt: at(-18 + (index % 9)),
      ...(status === 'Given' ? { delvDt: day(-2), compDt: day(-2) } : status !== 'Open' && { delvDt: day(7) }),
    })
  }
  // The set keeps a student who was picked both ways from being measured twice. A third of the
  // students are picked, but at most 200: of 300 it is 100, of 900 it is 200.
  for (const student of new Set([...tried.slice(1), ...some(students, Math.min(students.length / 3, 200))])) {
    // Class 5 gives a factor of 1, class 1 gives 0.88 and class 10 gives 1.15, so a measure of 28
    // becomes 25 in class 1 and 32 in class 10.
    const growth = 0.85 + 0.03 * Number(student.currClasses?.[0]?.class1)
    // Values are matched to measures by place alone, so a measure that is added or moved needs the
    // same change in middling.
    const taken = measures.map((measure, place) => [measure, Math.round(middling[place]! * growth)] as const)
    keepMeasures(store, student, taken, at(-15))
  }
}
