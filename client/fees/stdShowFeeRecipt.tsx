/*
 * Shows a receipt that was handed over for printing, with a button that opens the browser's print
 * dialog. The button itself is kept off the paper.
 */
import { Printer } from 'lucide-preact'
import type { Receipt as ReceiptContent } from '../../contract/fees/payments.ts'
import { toPrint } from '../core/navigation/printing.ts'
import { Button } from '../kit/Button.tsx'
import { Receipt } from './Receipt.tsx'

/** The receipt of one payment, for paper. */
export default function StdShowFeeRecipt() {
  const receipt = toPrint<ReceiptContent>()
  // Without a receipt handed over, the page stays empty.
  if (!receipt) return null
  return (
    <div class="mx-auto grid w-full max-w-2xl gap-6 p-5">
      <Receipt of={receipt} />
      <Button class="justify-self-end print:hidden" onClick={() => print()}>
        <Printer size={18} /> Print
      </Button>
    </div>
  )
}
