import { Printer } from 'lucide-preact'
import { state } from '../core/person/state.ts'
import { Button } from '../kit/Button.tsx'
import { Receipt } from './Receipt.tsx'

/** The receipt of one payment, for paper. */
export default function StdShowFeeRecipt() {
  if (!state.printfee) return null
  return (
    <div class="mx-auto grid w-full max-w-2xl gap-6 p-5">
      <Receipt of={state.printfee} />
      <Button class="justify-self-end print:hidden" onClick={() => print()}>
        <Printer size={18} /> Print
      </Button>
    </div>
  )
}
