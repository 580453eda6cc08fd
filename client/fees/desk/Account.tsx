/*
 * Shows one student's account of one year at the desk: the sums, the items owed, the items
 * selected for payment and the payments made. Selecting an item asks for an amount and puts it on
 * the pay list; from that list the payment is then recorded in a dialog. Items and payments can be
 * deleted with a reason, which goes to the server along with the record. The components keep no
 * copy of the account and draw what they are handed.
 */
import { Download, Trash2 } from 'lucide-preact'
import { type CalendarDate, formatDay } from '../../../contract/days.ts'
import { isAdded, isOpen, sumsOf } from '../../../contract/fees/account.ts'
import type { FeeItem, PaidLine, StudentFee } from '../../../contract/fees/records.ts'
import { formatAmount } from '../../../contract/money.ts'
import { inPhone } from '../../core/device/index.ts'
import { ldate } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Button } from '../../kit/Button.tsx'
import { useOpen } from '../../kit/DialogButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { Amount, ChosenItems, codeOf, EnteredBy, PaidLines, PayButtons, Reasons, Right } from '../FeeParts.tsx'
import { askAmount, choose, payListOf } from '../payList.ts'
import { printReceipt } from '../Receipt.tsx'
import { RecordPayment } from './Forms.tsx'

export function Account({ of }: { of: StudentFee }) {
  // The pay list is read once here and handed to the buttons, the dialog and the list of selected
  // items, so that all three work with the same items and the same sum.
  const paylist = payListOf(of)
  // The dialog is mounted while it is shown and no longer, so each opening begins with an empty
  // form.
  const recording = useOpen()
  return (
    <>
      <Summary of={of} />
      <Card title="Fee Details:(Select fee to pay)">
        <Items of={of} />
        <PayButtons paylist={paylist} pay={recording.open} />
      </Card>
      {recording.shown && <RecordPayment account={of} paylist={paylist} onClose={recording.close} />}
      {paylist.length > 0 && (
        <Card title="Selected for Payment">
          <ChosenItems of={paylist} account={of} />
        </Card>
      )}
      <Card title="Fee Paid">
        <PaidLines
          of={of.feePaid ?? []}
          actions={(pref, line) =>
            !inPhone && (
              <>
                <FaceButton label="Receipt" icon={Download} look="soft" onClick={() => printReceipt(of, pref)} />
                <DeletePayment account={of} line={line} />
              </>
            )
          }
        />
      </Card>
    </>
  )
}

function Summary({ of }: { of: StudentFee }) {
  const { outstanding, due, paid } = sumsOf(of)
  // The keys are the labels on the screen, and their order here is the order of the boxes. The
  // sums come from sumsOf, while the fee for the year and the two dates are read from the account
  // as stored.
  const figures = {
    Year: of.year,
    'Fee For the Year': formatAmount(of.payNet),
    Outstanding: formatAmount(outstanding),
    'To Be Paid as of date': formatAmount(due),
    'Fee Update date': ldate(of.lastUpdPay),
    'Last Paid date': ldate(of.lastUpdPaid),
    'Paid as of date': formatAmount(paid),
  }
  return (
    <dl class="card-box grid grid-cols-[repeat(auto-fit,minmax(8.5rem,1fr))] gap-3">
      {Object.entries(figures).map(([label, figure]) => (
        <div key={label}>
          <dt class="text-base-content/70 text-sm">{label}</dt>
          <dd class="font-semibold text-lg tabular-nums">{figure}</dd>
        </div>
      ))}
    </dl>
  )
}

/**
 * Each date is kept in one piece, so a narrow column can break the period between the two dates
 * and nowhere else.
 */
const Period = ({ from, to }: Record<'from' | 'to', CalendarDate>) => (
  <>
    <span class="whitespace-nowrap">{formatDay(from)} -</span> <span class="whitespace-nowrap">{formatDay(to)}</span>
  </>
)

function Items({ of }: { of: StudentFee }) {
  async function select(item: FeeItem) {
    // No amount, or an amount of 0, leaves the pay list as it is. The amount may differ from what
    // is outstanding, which is why it is handed to choose separately from the item.
    const amount = await askAmount(of, item)
    if (amount) await choose(of, item, amount)
  }
  // The actions depend on the state of an item: with a status it bears the badge Paid, without one
  // it can be selected as long as isOpen allows it. Deletion is offered apart from that, for added
  // items whose amount isn't 0; a discount of -500 can thus be deleted, and so can an item already
  // paid.
  return (
    <Table
      rows={of.feePay ?? []}
      named={1}
      called={item => item.title}
      keyOf={codeOf}
      columns={[
        ['Item', codeOf],
        [
          'Description',
          item => (
            <>
              {item.title}
              <Reasons of={item} account={of} />
              <EnteredBy of={item} />
            </>
          ),
        ],
        ['Valid Period', item => <Period from={item.paySt} to={item.payEn} />],
        ['Payment Open date', item => <Period from={item.validSt} to={item.validEn} />],
        [<Right key="total">Total Amount To Pay</Right>, item => <Amount of={item.payIn} />],
        [<Right key="open">Outstanding Amount To Pay</Right>, item => <Amount of={item.outstandingToPay} />],
        [
          'Action',
          item => (
            <div class="flex items-center gap-1">
              {item.status && <Badge tone="good">Paid</Badge>}
              {!item.status && isOpen(item) && (
                <Button look="soft" class="whitespace-nowrap" onClick={() => select(item)}>
                  Select to Pay
                </Button>
              )}
              {isAdded(item) && item.payIn !== 0 && <DeleteItem account={of} item={item} />}
            </div>
          ),
        ],
      ]}
    />
  )
}

/**
 * Spread into both delete buttons, so they look the same.
 */
const bin = { icon: Trash2, bare: true, class: 'text-error' }
/**
 * Builds the question and leaves the asking to ActionButton, which passes the typed reason on to
 * run.
 */
const askReason = (text: string) =>
  asking.text('Reason for Deletion!', { text, placeholder: 'Write reason', danger: true })
/**
 * Names the account for the two delete calls. They expect schoolId, whereas the account spells it
 * schoolID, so the object can't simply be passed through.
 */
const whose = ({ schoolID, studentKey, year }: StudentFee) => ({ schoolId: schoolID, studentKey, year })

/**
 * Sends the whole item, not just its id, together with the reason. Money paid for the item isn't
 * removed with it, as the question tells the user.
 */
const DeleteItem = ({ account, item }: { account: StudentFee; item: FeeItem }) => (
  <ActionButton
    {...bin}
    label={`Delete ${item.title}`}
    ask={askReason('Audit record will be written. What was paid for it stays as a credit for other fees.')}
    run={reason => call('feeItemdel', { ...whose(account), data: item, reason })}
    done={['Deleted!', 'fee item has been deleted.']}
  />
)

/**
 * Unlike the deletion of an item, this takes back money that was booked, and the reason reaches
 * the parents; the wording of the question has to keep saying so.
 */
const DeletePayment = ({ account, line }: { account: StudentFee; line: PaidLine }) => (
  <ActionButton
    {...bin}
    label={`Delete payment ${line.pref}`}
    ask={askReason(
      'You are deleting a payment already made. Audit record will be written. You will have to manually add this payment back. The parents are told your reason.',
    )}
    run={reason => call('feeRcptdel', { ...whose(account), data: line, reason })}
    done={['Deleted!', 'payment item has been deleted.']}
  />
)
