import {
  answers,
  calendarDate,
  classId,
  count,
  day,
  either,
  form,
  id,
  listOf,
  method,
  number,
  object,
  oneOf,
  optional,
  pastDate,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import type { Checkout, HandOff, PayOutcome, ReportedPayment } from './payments.ts'
import { FeeNotifyOpt } from './reminders.ts'
import { measures, wireKey } from './uniform.ts'

/** Copies of an account's items. The service heeds which they are, what was outstanding then, and what is paid on each. */
const paylist = listOf(
  object({ classId: text, paycd: text, outstandingToPay: optional(number), amtToPay: optional(number) }),
  200,
)

/** A remark, the items, the account, the student, the student's name, and the whole in paise. */
const order = [text, paylist, id, studentId, unheeded, count] as const

const atDesk = { fstudent: studentId, fyear: id, fschool: school, ftitle: text, fpayEn: calendarDate, fpayIn: number }
const deletion = { schoolId: school, studentKey: studentId, year: id, reason: text }

const dayOrNone = either(day, oneOf(''))
const report = answers<string>()

const measured = object(
  Object.fromEntries([...measures.map(wireKey), 'measure15'].map(key => [key, either(number, textUpTo(10))])),
)

const issued = object({
  schoolID: school,
  type: oneOf('outgoing'),
  code: id,
  desc: unheeded,
  qty: number,
  dt: pastDate,
  studentId: id,
  studentName: unheeded,
  comment: text,
  /** A line that comes a second time is issued once. */
  lineId: optional(id),
})

export const methods = {
  // Paying online
  addPayRec: method(order, answers<Checkout>()),
  addPayRecCCA: method(order, answers<HandOff>()),
  addPayRecBILL: method(order, answers<HandOff>()),
  /** The order, the user, the gateway's payment id and the amount. The service asks the gateway, and books once. */
  addPayUpdRec: method([id, unheeded, id, unheeded, unheeded]),
  /** For the pages to a gateway and back, whose address proves nothing. */
  payOutcome: method([text], answers<PayOutcome>()),
  /** Reports a payment made elsewhere to the office. */
  addPayManual: method([textUpTo(2000), paylist, id, studentId, unheeded]),
  /** What families have reported so and nobody has booked or answered yet, the oldest first. */
  feesReported: method([], answers<ReportedPayment[]>()),
  /** Answers such a report whose money hasn't come, in words for the family. */
  feesNotReceived: method([id, text]),
  /** Books the payment that such a request reports, once. */
  addPayUpd: method([id, unheeded]),

  // The desk
  /** Opens the fees of the running years: works out what every student owes who isn't charged yet. */
  createFeeList: method([school, unheeded]),
  /** How many students wait in the running year for that. */
  feesUnopened: method([school], answers<number>()),
  recreateFee: method([studentId, unheeded, id]),
  /** "Defined": the template and the ids of its items. "Adhoc": title, last day and amount. */
  addStdFee: method([
    object({ ...atDesk, filter1: text, filter2: oneOf('Defined', 'Adhoc'), filter3: listOf(text, 200) }),
  ]),
  /** The mode, the items, and remark, day and amount; then the families' reports that it answers. */
  addStdFeePay: method([
    object({
      ...atDesk,
      fpayEn: pastDate,
      filter1: unheeded,
      filter2: oneOf('Bank', 'Cash', 'Other'),
      filter3: paylist,
    }),
    optional(listOf(id, 20)),
  ]),
  feeItemdel: method([object({ ...deletion, data: object({ classId: text, paycd: text }) })]),
  feeRcptdel: method([object({ ...deletion, data: object({ pref: optional(text) }) })]),

  // Reports, as markup
  feesumm: method([object({ school, year: id })], report),
  feesummcls: method([object({ school, year: id, cls: classId })], report),
  feesummclsnew: method([object({ school, cls: classId })], report),
  /** `k1` asks for the payments that succeeded, `k2` for those that failed; neither for both. */
  feesummDate: method(
    [object({ schoolId: school, startDate: dayOrNone, endDate: dayOrNone, k1: yesNo, k2: yesNo })],
    report,
  ),
  feeNotifyRepRun: method([form(FeeNotifyOpt)], report),
  dresssumm: method([object({ school })], report),
  measuresumm: method([object({ school })], report),
  invMaster: method([object({ school })], report),

  // Uniforms
  getUniformDet: method([], report),
  getMeasure: method([studentId, school], answers<{ measure?: Record<string, number | string>; dt?: Date }>()),
  /** With `was`, only the measures that it names were changed, and the others stay as they are. */
  addMeasure: method([measured, studentId, unheeded, school, was]),

  // The store
  /** Works out what the school's store holds, from what came in and went out. */
  calcInventory: method([school]),
  invOutEntry: method([listOf(issued, 500)]),
}

export const publications = {
  feetemplate: publication([]),
  feedetails: publication([studentId]),
  /** Tells that the answer of the same name is another now. */
  feesReported: publication([]),
  studentextra: publication([school, studentId]),
  studentmeasure: publication([school]),
  invMaster: publication([school]),
}
