/*
 * Turns one payment of a student's account into a receipt, and shows or prints it. receiptOf picks
 * the payment out of feePaid and formats it into plain display data; from there it goes either to
 * the Receipt component or, through printReceipt, to a print page. Both ways share the same data,
 * so a change in receiptOf shows in each of them.
 */
import dayjs from 'dayjs'
import type { Receipt as ReceiptData } from '../../contract/fees/payments.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { formatAmount } from '../../contract/money.ts'
import type { School } from '../../contract/setup/school.ts'
import { openPrintPage } from '../core/navigation/printing.ts'
import { school } from '../core/person/session.ts'
import { aurl } from '../core/school/helpers.ts'
import { toast } from '../core/work/notices.ts'
import { orPlaceholder } from '../kit/Photo.tsx'

/**
 * Takes a partial school, so a receipt can still be drawn from an empty object: the logo falls
 * back to a standard picture, name and address to blanks.
 */
export function receiptOf(
  of: Partial<School>,
  { studentName, studentID, feePaid = [] }: StudentFee,
  pref: string,
): ReceiptData {
  // The payment itself is the line whose pref matches; the items it covered are the lines whose
  // cref points to it. With an unknown pref, head is undefined and the texts taken from it stay
  // blank.
  const head = feePaid.find(line => line.pref === pref)
  // The date is left blank without a head, because dayjs(undefined) would give the present moment.
  // An amtToPay of 0 is kept as the total, since ?? moves on to payIn for null and undefined
  // alone.
  return {
    imageData: of.pcloudlogo || '/std.png',
    schoolName: of.schoolName ?? '',
    schoolAddress: of.address ?? '',
    studentName,
    studentID,
    transactionID: pref,
    totalAmount: formatAmount(head?.amtToPay ?? head?.payIn),
    remarks: head?.desc ?? '',
    dateOfPayment: head ? dayjs(head.paidDt).format('DD/MM/YYYY hh:mm A') : '',
    modeOfPayment: head?.payMode ?? '',
    feePay: feePaid
      .filter(line => line.cref === pref)
      .map(line => ({ linedesc: `${line.paycd ?? ''}\n${line.title ?? ''}`, lineamt: formatAmount(line.amtToPay) })),
  }
}

export function printReceipt(account: StudentFee, pref: string) {
  // Without a school there is no letterhead to print, so a notice appears and no page opens.
  const of = school()
  if (of) openPrintPage('/stdShowFeeRecipt', receiptOf(of, account, pref))
  else toast.error('Error', 'error')
}

/**
 * Labels are the keys of the object, so they must differ within one block, and they appear in the
 * order they are written.
 */
const Lines = ({ of }: { of: Record<string, string> }) => (
  <div class="grid gap-1">
    {Object.entries(of).map(([label, value]) => (
      <p key={label} class="wrap-anywhere">
        <b class="font-semibold">{label} : </b>
        {value}
      </p>
    ))}
  </div>
)

/**
 * Item rows are keyed by position, as two lines of a receipt may carry the same text and amount.
 */
export const Receipt = ({ of }: { of: ReceiptData }) => (
  <article class="grid gap-5 text-sm">
    <header class="flex items-center gap-3 border-base-300 border-b pb-4">
      <img src={aurl(of.imageData) || '/no-pic.jpg'} alt="" width={50} onError={orPlaceholder} />
      <div>
        <h1 class="font-semibold text-lg">{of.schoolName}</h1>
        <p>{of.schoolAddress}</p>
      </div>
    </header>
    <h2 class="text-center font-semibold text-xl">Receipt</h2>
    <Lines of={{ 'Student Name': of.studentName, 'Student ID': of.studentID, 'Transaction ID': of.transactionID }} />
    <table class="w-full text-left tabular-nums [&_:is(td,th)]:border [&_:is(td,th)]:border-base-content/30 [&_:is(td,th)]:p-2 [&_tr>:last-child]:text-right">
      <thead>
        <tr>
          <th scope="col">Item Description</th>
          <th scope="col">Amount</th>
        </tr>
      </thead>
      <tbody>
        {of.feePay.map(({ linedesc, lineamt }, place) => (
          <tr key={place} class="break-inside-avoid">
            <td>{linedesc}</td>
            <td>{lineamt}</td>
          </tr>
        ))}
        <tr class="font-bold">
          <th scope="row">Total</th>
          <td>{of.totalAmount}</td>
        </tr>
      </tbody>
    </table>
    <Lines of={{ 'Mode of Payment': of.modeOfPayment, 'Date of Payment': of.dateOfPayment, Remarks: of.remarks }} />
  </article>
)
