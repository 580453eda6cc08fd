import type { StudentFee } from '../../contract/fees/records.ts'
import { inPhone } from '../core/device/index.ts'
import { school } from '../core/person/session.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { DialogButton } from '../kit/DialogButton.tsx'
import { printReceipt, Receipt, receiptOf } from './Receipt.tsx'

/** Opens the receipt of a payment: in a window of its own, which a phone doesn't have. */
export const ReceiptButton = ({ of, pref, label }: { of: StudentFee; pref: string; label: string }) =>
  inPhone ? (
    <DialogButton look="soft" label={label} title={_('stdFee_36', 'Receipt')} light>
      {() => <Receipt of={receiptOf(school() ?? {}, of, pref)} />}
    </DialogButton>
  ) : (
    <Button look="soft" onClick={() => printReceipt(of, pref)}>
      {label}
    </Button>
  )
