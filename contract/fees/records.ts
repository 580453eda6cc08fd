import type { Classyear, RollLine } from '../classes/classyear.ts'
import type { Doc } from '../collections.ts'
import { type Day, far, past } from '../days.ts'
import { amount, day, hidden, list, moment, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'

/** A bus is charged for each month that the items span. */
const near = { yearsBack: 10, yearsAhead: 10, ...far }

/** The days that an item of the fees covers, "pay", and those on which it can be paid, "valid": the names are the service's. */
const periods = {
  paySt: required(
    day('Fee validity Start Date', { ...near, hint: 'Whoever is there on one of these days owes the whole item.' }),
  ),
  payEn: required(day('Fee validity End Date', { ...near, notBefore: 'paySt' })),
  validSt: required(day('Payment Window Start Date', near)),
  validEn: required(day('Payment Window End Date', { ...near, notBefore: 'validSt' })),
}

export const SchemaFee1 = record({
  title: required(text()),
  uniqueId: required(text('Unique Id')),
  payIn: required(amount('Each Payment Instalment')),
  year: required(
    text('School Year', {
      input: 'select',
      choices: { pick: 'years' },
      asAbove: true,
      hint: 'The classes of this year are charged.',
    }),
  ),
  ...periods,
})
export type TemplateItem = RecordOf<typeof SchemaFee1>

export const SchemaFee = record({
  _id: required(text('', hidden)),
  schoolID: required(text('School Id', hidden)),
  creationId: required(text('User ID', hidden)),
  creationBy: required(text('User Name', hidden)),
  creationDate: required(moment('Creation Date', hidden)),
  code: required(text('Code(no spaces between letters)')),
  desc: required(text('Description')),
  payNet: required(amount('Total Payment')),
  feeObj: required(list(SchemaFee1, 'Fee Details Breakdown', { max: 200 })),
  /** What its items asked of former years, before they were written over for the next. The server's to say. */
  earlier: list(SchemaFee1, '', hidden),
})

/** A fee schedule; the id joins school code and `code`. */
export type FeeTemplate = RecordOf<typeof SchemaFee>
export const FeeTemplates = kind('FeeTemplate', {}, 'schoolID', shaped<FeeTemplate>(SchemaFee))

export const templateId = (school: string, code: string) => `${school}-${code.trim().replace(' ', '_')}`

/** By which an account knows an item of a template. */
export const payCode = ({ code }: FeeTemplate, { uniqueId }: TemplateItem) => `${code}-${uniqueId}`

/** What a template asks in that school year. */
export const itemsIn = (template: FeeTemplate, year: string | undefined) =>
  [...template.feeObj, ...(template.earlier ?? [])].flatMap(item =>
    item.year === year ? { ...item, paycd: payCode(template, item) } : [],
  )

/**
 * The template that was chosen for a student, who is charged by no other of the class. To name the only one that the class has is
 * no choice: what it asks later is asked of everybody.
 */
export const feeChosen = ({ feeTemplate = [] }: Classyear, { feeId }: RollLine) =>
  feeTemplate.join() === feeId ? undefined : feeId

/** The office picks a template's items by their ids, and payments are booked against them. */
export const idsRepeated = ({ feeObj }: Pick<FeeTemplate, 'feeObj'>) =>
  new Set(feeObj.map(item => item.uniqueId)).size < feeObj.length ? 'You have not entered Unique Ids' : undefined

/** Who entered it at the school, and when. Online payments and charges enter themselves. */
const entry = { by: text(), at: moment() }

export const SchemaPay = record({
  classId: required(text()),
  title: required(text()),
  uniqueId: required(text()),
  paycd: required(text()),
  payIn: required(amount('Each Payment Instalment')),
  outstandingToPay: amount('Outstanding'),
  status: required(yesNo()),
  ...periods,
  amtToPay: amount('Amount to Pay'),
  /** The office added it by hand: working the fees out anew leaves it alone. */
  added: yesNo(),
  /** The student's first day, where the time had begun by then. */
  since: day(),
  /** Of a bus: what each month costs, and where it was boarded. */
  months: list(record({ first: required(day()), last: required(day()), payIn: required(amount()), stop: text() })),
  /** Of a discount: how much of it is taken off the outstanding amounts of other items already. */
  setOff: amount(),
  /** Of a discount: the item of its class that it lowers, and goes with. */
  lowers: text(),
  ...entry,
})
export type FeeItem = RecordOf<typeof SchemaPay>

/** A payment, which `pref` names, or one of its lines, whose `cref` is the payment's `pref`. */
export const SchemaPaid = record({
  classId: text(),
  title: text(),
  uniqueId: text(),
  paycd: text(),
  payIn: required(amount('Payment')),
  desc: text(),
  cref: text(),
  pref: text(),
  paidDt: required(moment('Paid Date', past)),
  amtToPay: amount('Amount to Pay'),
  payMode: text('Mode to payment'),
  ...entry,
})
export type PaidLine = RecordOf<typeof SchemaPaid>

const SchemaStudentFeeCalc = record({
  _id: required(text()),
  studentID: required(text('Student Id')),
  schoolID: required(text('School Id')),
  studentKey: required(text('Student Key')),
  studentName: required(text('Student Name')),
  year: required(text('Year')),
  payNet: amount('Total to be paid'),
  lastUpdPay: moment(),
  lastUpdPaid: moment(),
  paidNet: amount('Total paid'),
  feePay: list(SchemaPay, 'Fee Details Breakdown'),
  feePaid: list(SchemaPaid, 'Fee Paid Details'),
  /** The newest note to the family: its day, which one it was, and how much it asked for. */
  reminder: text(),
})

/** What one student owes and has paid in one year. */
export const StudentFees = kind('StudentFee', {}, 'schoolID', SchemaStudentFeeCalc)
export type StudentFee = RecordOfKind<typeof StudentFees>

/** What the records asked before somebody changed them. */
export interface FormerTerms {
  /** The classes that were changed; a new one wasn't there. */
  classes: { _id: string; before?: Classyear | undefined }[]
  templates: FeeTemplate[]
  /** What a month on the bus cost, by the code of the stop; nothing where no rate was changed. */
  rates?: (readonly [stop: string | undefined, rate: string | undefined])[] | undefined
  /** The classes whose terms were entered wrongly. */
  wrong: string[]
}

/** A change of prices that some accounts have yet to follow. Only the server reads it. */
export interface Repricing extends Doc {
  type: 'repricing'
  schoolID: string
  day: Day
  years: string[]
  /** The keys of the students. */
  students: string[]
  /** Nothing where the office works the fees out anew. That opens the years too. */
  former?: FormerTerms | undefined
  /** Who has decided that what a child was charged before counts towards what comes beside it. */
  countedBy?: Pick<FeeItem, 'by' | 'at'>
}
export const Repricings = kind('AuditLog', { type: 'repricing' }, 'schoolID', shaped<Repricing>())
