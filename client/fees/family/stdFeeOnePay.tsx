/*
 * Settles the pay list of one account in either of two ways: through the online way that the
 * school has, or by a message to the office about a payment made elsewhere. While the list holds
 * something, both are offered. Once it is empty, the page shows the payment that it was following,
 * if that is now among the paid lines, or else says that nothing is selected. A ref carries the id
 * of that payment from the time it is unconfirmed until its line arrives.
 */
import { Wallet } from 'lucide-preact'
import { useId, useRef } from 'preact/hooks'
import { amountOf, paymentsOf } from '../../../contract/fees/account.ts'
import type { StudentFee as Account, FeeItem, PaidLine } from '../../../contract/fees/records.ts'
import { formatAmount } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { StudentFee } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { useKept } from '../../core/work/entry.ts'
import { useTask } from '../../core/work/tasks.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Card } from '../../kit/Page.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Missing } from '../../kit/states.tsx'
import { ChosenItems } from '../FeeParts.tsx'
import { unconfirmed, wayToPay } from '../online/paying.ts'
import { Unconfirmed } from '../online/Unconfirmed.tsx'
import { clearPayList, pageOf, payListOf } from '../payList.ts'
import { ReceiptButton } from '../ReceiptButton.tsx'

/**
 * Both ways to pay take these. They are rendered only when the account is found and the list has
 * at least one item.
 */
interface Props {
  account: Account
  paylist: FeeItem[]
}

/** Pays what was chosen through the school's gateway, or tells the office that it was paid elsewhere. */
export default function StdFeeOnePay() {
  const asked = useSubscription('feedetails', state.student)
  const account = StudentFee.findOne({ _id: state.record, studentKey: state.student })
  // Until the account is found the list counts as empty, so neither way to pay is offered.
  const paylist = account ? payListOf(account) : []
  // A ref and not state: it is written during rendering, which mustn't start another render, and
  // its value has to outlast the unconfirmed payment.
  const ordered = useRef<string>(undefined)
  // While a payment is unconfirmed its newrec is noted. Afterwards unconfirmed returns undefined
  // and the noted id stays: with R7 noted, undefined ?? R7 is still R7, and the paid line whose
  // pref is R7 can be found.
  if (account) ordered.current = unconfirmed(account)?.newrec ?? ordered.current
  const paid = account && paymentsOf(account).find(line => line.pref === ordered.current)
  return (
    <StudentPage title="Pay" icon={Wallet}>
      {account && <Unconfirmed of={account} />}
      {account && paylist.length ? (
        <>
          <Online account={account} paylist={paylist} />
          <PaidElsewhere account={account} paylist={paylist} onSent={() => (ordered.current = undefined)} />
        </>
      ) : (
        <>
          {paid ? (
            <Paid account={account} payment={paid} />
          ) : (
            <Missing of={asked}>Nothing is selected for payment.</Missing>
          )}
          <a class="btn btn-soft justify-self-center" href={account ? pageOf(account) : '/stdFeeInfo'}>
            Fees and receipts
          </a>
        </>
      )}
    </StudentPage>
  )
}

/**
 * Prefers the amount chosen for payment to the item's full price: with amtToPay 2000 and payIn
 * 5000 it shows 2000. Only a missing amtToPay falls back to payIn; a zero would be shown as it is.
 */
const Paid = ({ account, payment }: { account: Account; payment: PaidLine }) => (
  <Card title="Paid">
    <div class="grid justify-items-start gap-3" role="status">
      <p>
        <b>{formatAmount(payment.amtToPay ?? payment.payIn)}</b> was paid today for {studentCalled(account)}.
      </p>
      <ReceiptButton of={account} pref={payment.pref!} label={_('stdFee_36', 'Receipt')} />
    </div>
  </Card>
)

/**
 * Shows the chosen items with their total and starts the school's online way. The button stays
 * disabled while a payment for this account is unconfirmed, so that the same fees aren't paid
 * twice.
 */
function Online({ account, paylist }: Props) {
  const way = wayToPay()
  // The hook has to run at every render, even when the school has no online way. The assertion on
  // way holds because the button that starts the task is rendered only when there is one.
  const pay = useTask(() => way!(account, paylist), { name: 'payOnline', failed: 'Some problem ' })
  return (
    <Card title="Fee Details to Pay:">
      <p class="mb-2 text-sm">
        Year: <b>{account.year}</b>
      </p>
      <ChosenItems of={paylist} account={account} />
      <p class="flex justify-between border-base-300 border-t px-2 py-3 font-semibold">
        Total <span>{formatAmount(amountOf(paylist))}</span>
      </p>
      {way ? (
        <div class="grid justify-items-center gap-2 text-center text-sm">
          <p>Clicking Pay Now will take you to a third party site</p>
          <p>
            Please read the Payment terms and conditions, refund policy at{' '}
            <a class="link" href="/schlonboardlist">
              School Handbook
            </a>
          </p>
          <Button class="max-sm:w-full" busy={pay.busy} disabled={!!unconfirmed(account)} onClick={pay}>
            OK Pay Now
          </Button>
        </div>
      ) : (
        <p class="text-center text-sm">The school takes no online payments. Please pay at its office.</p>
      )}
    </Card>
  )
}

/**
 * Sends the office a description of a payment made outside the application, together with the
 * chosen items and the account they belong to.
 */
function PaidElsewhere({ account: { _id, studentKey, studentName }, paylist, onSent }: Props & { onSent: () => void }) {
  const id = useId()
  // Kept under the account's id, so that what is typed for one account doesn't turn up in the form
  // of another.
  const details = useKept(['paid elsewhere', _id], '')
  return (
    <Card>
      <div class="grid gap-3">
        <label for={id} class="text-sm">
          If you have already paid, please enter the payment details with as much information as possible. This will be
          reviewed by our team and records updated.
        </label>
        <textarea
          id={id}
          class="textarea w-full text-base"
          rows={3}
          maxLength={2000}
          placeholder="Enter Amount paid, the payment reference, date and bank details ..."
          value={details.value}
          onInput={event => (details.value = event.currentTarget.value)}
        />
        <ActionButton
          label="Send Request!"
          look="soft"
          class="sm:justify-self-start"
          entry={details}
          run={async () => {
            // Taken once at the start, since the text can still be edited while the call is under
            // way. The same text is then sent and reported as stored.
            const sent = details.value
            // If this fails, the steps below don't run: the text isn't marked as stored and the
            // chosen items stay on the list.
            await call('addPayManual', sent, paylist, _id, studentKey, studentName)
            details.stored(sent)
            // Has to come before the list is emptied. The page would otherwise turn to its paid
            // view with a gateway payment noted earlier, as if this request had led to it.
            onSent()
            // Not awaited: the request has already gone through, so its success doesn't depend on
            // clearing the list.
            void clearPayList()
          }}
          done='Request sent for update. Please check "Raise Request" to see progress/status!'
        />
      </div>
    </Card>
  )
}
