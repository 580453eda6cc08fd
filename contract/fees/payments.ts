import type { Doc } from '../collections.ts'
import { kind, shaped } from '../kind.ts'
import type { FeeItem, PaidLine } from './records.ts'

/** As a school's record names it. */
export const gateways = ['Razorpay', 'CCAVENUE', 'BILLDESK'] as const
export type Gateway = (typeof gateways)[number]

/** What became of one payment at the gateway. */
interface Attempt {
  paymentId: string
  at: Date
  paise: number
  /** Why it isn't booked. */
  problem?: string
}

/** What somebody set out to pay online. Its id is the reference that the receipt bears. Only the server reads these. */
export interface PayOrder extends Doc {
  schoolID: string
  gateway: Gateway
  userId: string
  studentFeeKey: string
  studentID: string
  studentName: string
  desc: string
  paylist: FeeItem[]
  paise: number
  attempts: Attempt[]
}
export const PayOrders = kind('PayRec', {}, 'schoolID', shaped<PayOrder>())

/** A line in the books of the trial gateway. */
export interface GatewayPayment extends Doc {
  schoolID: string
  ref: string
  paise: number
  at: Date
  state: 'paid' | 'failed' | 'cancelled' | 'refunded'
}
export const GatewayPayments = kind('PayRecGateway', {}, 'schoolID', shaped<GatewayPayment>())

/** What the gateway's checkout is opened with. `newrec` goes back to the service as it came. */
export interface Checkout {
  acc: string
  name: string
  logo: string
  ref: string
  newrec: string
}

/** What the hand-off page posts. The amount is in rupees. */
export interface HandOff {
  order_id: string
  currency: string
  amount: string
}

/** What is on record under the reference of an order. */
export interface PayOutcome {
  /** What was booked, or why nothing is. */
  amount?: number
  problem?: string
  order?: {
    amount: string
    currency: string
    student: string
    items: string[]
    /** Who has ordered it. */
    by: string
    /** Somebody else than whoever asks. */
    isOthers: boolean
    /** What the gateway calls the last payment, and when that was. */
    payment?: { id: string; at: Date }
  }
}

/** A payment that a family says to have made elsewhere. */
export interface ReportedPayment {
  _id: string
  studentKey: string
  studentName: string
  year: string
  amount: number
  by: string
  at: Date
  text: string
}

/** Who took an item or a payment out of an account, and why. */
export interface FeeDeletion extends Doc {
  type: 'feeDeletion'
  schoolId: string
  at: Date
  userId: string
  by: string
  reason: string
  studentID: string
  studentName: string
  year: string
  what: string
  amount: number
  /** All that was taken out, as it stood. */
  lines: (FeeItem | PaidLine)[]
}
export const FeeDeletions = kind('AuditLog', { type: 'feeDeletion' }, 'schoolId', shaped<FeeDeletion>())

/** What a receipt says, all as it is printed. */
export interface Receipt {
  imageData: string
  schoolName: string
  schoolAddress: string
  studentName: string
  studentID: string
  transactionID: string
  totalAmount: string
  remarks: string
  dateOfPayment: string
  modeOfPayment: string
  feePay: { linedesc: string; lineamt: string }[]
}
