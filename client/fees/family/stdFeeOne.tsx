/*
 * Shows one student's fee account and lets its open items be put on the pay list; no money moves
 * here. The account is looked up from the record and student in the shared state, and the sections
 * below are drawn from that one object. Pressing Pay on an item runs pay, which checks the choice,
 * settles an amount and hands it to choose. The buttons under the list then lead to the payment
 * page with the same record id, by which that page finds the account again.
 */
import { Wallet } from 'lucide-preact'
import { choiceProblem, isOpen, mixedTypes, paymentsOf, sameItem, sumsOf } from '../../../contract/fees/account.ts'
import type { StudentFee as Account, FeeItem } from '../../../contract/fees/records.ts'
import { formatAmount } from '../../../contract/money.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentFee } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { dismiss, toast } from '../../core/work/notices.ts'
import { Badge } from '../../kit/Badge.tsx'
import { Button } from '../../kit/Button.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card } from '../../kit/Page.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Missing } from '../../kit/states.tsx'
import { Named } from '../../kit/whose.tsx'
import { Amount, ItemText, PaidLines, PayButtons } from '../FeeParts.tsx'
import { Unconfirmed } from '../online/Unconfirmed.tsx'
import { askAmount, choose, payListOf } from '../payList.ts'
import { ReceiptButton } from '../ReceiptButton.tsx'
import { Reported } from '../Reported.tsx'

/** One fee account: what it costs, what is chosen to pay, and what has been paid. */
export default function StdFeeOne() {
  const asked = useSubscription('feedetails', state.student)
  // Both keys have to match, so a record id that belongs to another student finds nothing. Missing
  // is then shown with the state of the subscription.
  const account = StudentFee.findOne({ _id: state.record, studentKey: state.student })
  return (
    <StudentPage title={_('stdFee_5', 'Fee Detail')} icon={Wallet}>
      {account ? (
        <>
          <Unconfirmed of={account} />
          <Reported student={state.student} />
          <Summary of={account} />
          <Items of={account} />
          <Card title={`${_('stdFee_28', 'Fee Paid')}:`}>
            <PaidLines
              of={paymentsOf(account)}
              actions={pref => <ReceiptButton of={account} pref={pref} label={_('stdFee_35', 'View')} />}
            />
          </Card>
        </>
      ) : (
        <Missing of={asked} />
      )}
    </StudentPage>
  )
}

/**
 * Mixes two sources: the year, the net total and both dates are read from the account as stored,
 * while outstanding, due and paid are worked out by sumsOf at each render.
 */
function Summary({ of }: { of: Account }) {
  const { outstanding, due, paid } = sumsOf(of)
  return (
    <Card>
      <Details
        of={[
          [_('stdFee_6', 'Year'), of.year],
          [_('stdFee_7', 'Total Fee to be Paid for the year'), formatAmount(of.payNet)],
          [_('stdFee_8', 'Total Fee Outstanding'), formatAmount(outstanding)],
          [_('stdFee_9', 'Total Fee to be Paid as of date'), formatAmount(due)],
          [_('stdFee_10', 'Fee updated on'), ldate(of.lastUpdPay)],
          [_('stdFee_11', 'Fee paid as of Date'), formatAmount(paid)],
          [_('stdFee_12', 'Last Payment'), ldate(of.lastUpdPaid)],
        ]}
      />
    </Card>
  )
}

/** The last one that tells of a choice: the next takes its place, and covers none of the items. */
let told = 0

/**
 * Puts one item on the pay list. Each early return leaves the list and the last notice as they
 * were.
 */
async function pay(account: Account, item: FeeItem) {
  // Without a school the rules are an empty object, so the check below still gets something to
  // read its options from.
  const rules = school() ?? {}
  // The list is read anew at the click, so the item is judged against what is chosen by then.
  const problem = choiceProblem(rules, account, payListOf(account), item)
  // Mixing types is told as an error, any other problem as information. Either way the item isn't
  // added.
  if (problem) return problem === mixedTypes ? toast.error(problem, 'Error!') : toast.info(problem, 'info')
  // With optSklFeePartial the family is asked for the amount, otherwise the whole outstanding sum
  // is taken. For an item with 5000 outstanding, an answer of 2000 adds 2000; without the option
  // 5000 is added and nothing is asked.
  const amount = school()?.optSklFeePartial ? await askAmount(account, item) : item.outstandingToPay
  // No amount, or zero, ends it here: nothing is chosen and nothing is told.
  if (!amount) return
  await choose(account, item, amount)
  // The earlier notice goes only after choose has succeeded, so a refused or abandoned choice
  // doesn't take away the word about the one before.
  dismiss(told)
  told = toast.info(`Added ${formatAmount(amount)} - ${item.title} for payment`, 'Info')
}

/**
 * Lists the items of the account, or an empty list when it has no feePay. Only an open item gets a
 * badge and a Pay button; a closed one shows just its amounts.
 */
function Items({ of }: { of: Account }) {
  const paylist = payListOf(of)
  return (
    <Card title={_('stdFee_13', 'Fee Details:(select fee to pay)')}>
      <ul class="divide-y divide-base-300 text-sm">
        {of.feePay?.map((item, place) => {
          // Matched by sameItem and not by identity, because the entry on the pay list carries its
          // own amtToPay. The badge shows that amount, which for a part payment is less than what
          // is outstanding.
          const chosen = paylist.find(entry => sameItem(entry, item))
          return (
            <Named as="li" key={place} name={item.title} class="flex flex-wrap items-center gap-x-6 gap-y-2 py-3">
              <div class="grow-[9] basis-56">
                <ItemText of={item} account={of} />
              </div>
              <div class="grid grow basis-56 grid-cols-[1fr_auto] gap-x-4 gap-y-1">
                {_('stdFee_15', 'Total')} {_('stdFee_16', 'to Pay')}
                <Amount of={item.payIn} />
                {_('stdFee_17', 'Outstanding')} {_('stdFee_18', 'to Pay')}
                <b>
                  <Amount of={item.outstandingToPay} />
                </b>
                {isOpen(item) && (
                  <div class="col-span-2 flex items-center justify-between gap-2">
                    {chosen ? (
                      <Badge tone="info">Selected: {formatAmount(chosen.amtToPay)}</Badge>
                    ) : (
                      <Badge tone="waiting">{_('stdFee_23', 'To be Paid')}</Badge>
                    )}
                    <Button look="soft" onClick={() => pay(of, item)}>
                      {_('stdFee_22', 'Pay')}
                    </Button>
                  </div>
                )}
              </div>
            </Named>
          )
        })}
      </ul>
      <PayButtons paylist={paylist} pay={() => go(linkTo('/stdFeeInfoOnePay', { record: of._id }))} />
    </Card>
  )
}
