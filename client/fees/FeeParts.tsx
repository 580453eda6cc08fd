/*
 * Draws the parts of a fee account: what is owed and why, the items chosen for payment with their
 * buttons, and the payments made. ItemText sets an item's title, reasons, code and dates under
 * each other, and ChosenItems puts it into a table. The paid lines have a table of their own,
 * whose buttons come from the caller. Nothing is stored here: the list to pay is cleared through
 * `clearPayList`, and paying itself is the caller's function.
 */
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../contract/days.ts'
import { amountOf, loweredBy, paidOn } from '../../contract/fees/account.ts'
import type { FeeItem, PaidLine, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount, minus } from '../../contract/money.ts'
import { formatcls, ldate } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { Button } from '../kit/Button.tsx'
import { Table } from '../kit/Table.tsx'
import { clearPayList } from './payList.ts'

/** What the family's screens and the desk show alike. */

/** The head of a column of amounts. */
export const Right = ({ children }: { children: ComponentChildren }) => (
  <span class="block [th_&]:text-right">{children}</span>
)

/**
 * Digits of equal width keep the amounts of a column in line.
 */
export const Amount = ({ of }: { of: number | undefined }) => (
  <span class="block whitespace-nowrap text-right tabular-nums">{formatAmount(of)}</span>
)

/**
 * Long codes may break anywhere, so they do not push a narrow screen wider.
 */
export const Small = ({ children }: { children: ComponentChildren }) => (
  <small class="wrap-anywhere block text-base-content/70">{children}</small>
)

/**
 * Class "C1" with code "7" gives "C1 (code:7)". With neither, the result is an empty text, by
 * which the paid lines know to leave the row out.
 */
export const codeOf = ({ classId = '', paycd }: Pick<PaidLine, 'classId' | 'paycd'>) =>
  paycd ? `${classId} (code:${paycd})` : classId

/** For which class or bus it is owed, and for which days. */
function placeOf({ classId, since, months }: FeeItem) {
  // Only what stands before the first " - " is used; if that is empty, no place is told.
  const [place] = formatcls(classId).split(' - ')
  if (!place) return undefined
  // An item without months is owed for the class or bus as a whole, and the day of joining is
  // added if there is one.
  if (!months) return since ? `For ${place}, joined on ${formatDay(since)}` : `For ${place}`
  // With months, each is named with its own amount, since they can differ: June at 40 and July at
  // 20 are listed as two entries after the place.
  const rides = months.map(({ first, payIn }) => `${formatDay(first, 'MMMM')} ${formatAmount(payIn)}`)
  return `For ${place}: ${rides.join(', ')}`
}

/** Why more or less is open than its price without what was paid on it. */
function balanceOf(item: FeeItem, account: StudentFee) {
  // The credit is what was paid beyond the price, and a price below zero counts as 0. At a price
  // of 100 with 120 paid it is 20; at a price of -50 with nothing paid it is 0, not 50.
  const [lowered, credit] = [loweredBy(account, item), minus(paidOn(item, account.feePaid), Math.max(item.payIn, 0))]
  // At most one reason is told, in this order: a discount or credit that covers part of the item,
  // then an overpayment, then an amount taken off other fees. An item to which none applies gets
  // no text.
  if (lowered) return `${formatAmount(lowered)} of it is covered by a discount or a credit.`
  if (credit > 0) return `${formatAmount(credit)} more was paid for it than is owed. That is a credit for other fees.`
  return item.setOff ? `${formatAmount(item.setOff)} of it is taken off other fees.` : undefined
}

interface ItemProps {
  of: FeeItem
  /**
   * The whole account is needed because payments and reductions are looked up there, not on the
   * item.
   */
  account: StudentFee
}

export const Reasons = ({ of, account }: ItemProps) => (
  <>
    <Small>{placeOf(of)}</Small>
    <Small>{balanceOf(of, account)}</Small>
  </>
)

export const ItemText = ({ of, account }: ItemProps) => (
  <>
    <b class="font-medium">{of.title}</b>
    <Reasons of={of} account={account} />
    <Small>{codeOf(of)}</Small>
    <Small>
      {_('stdFee_20', 'valid for')} {formatDay(of.paySt)} - {formatDay(of.payEn)}
    </Small>
    <Small>
      {_('stdFee_21', 'pay by')} {formatDay(of.validEn)}
    </Small>
  </>
)

/**
 * The amount is `amtToPay`, what is to be paid now, which need not be the item's full price.
 */
export const ChosenItems = ({ of, account }: { of: readonly FeeItem[]; account: StudentFee }) => (
  <Table
    rows={of}
    columns={[
      ['Item', entry => <ItemText of={entry} account={account} />],
      [<Right key="amount">Amount</Right>, entry => <Amount of={entry.amtToPay} />],
    ]}
  />
)

/**
 * Button text and check use the same sum, so what is shown is what is tested. At 0 or less, as
 * with an empty list or where credits outweigh the fees, `pay` is not called and a notice appears
 * instead.
 */
export function PayButtons({ paylist, pay }: { paylist: readonly FeeItem[]; pay: () => void }) {
  const amount = amountOf(paylist)
  return (
    <div class="mt-3 flex flex-wrap gap-2">
      <Button
        class="h-auto min-h-10 shrink py-2 max-sm:w-full"
        onClick={() => (amount > 0 ? pay() : toast.error('There is nothing to Pay', 'Error!'))}
      >
        {_('stdFee_24', 'Pay now')}({_('stdFee_25', 'You selected')} {paylist.length}{' '}
        {_('stdFee_26', 'items to pay and the amount is')} {formatAmount(amount)})
      </Button>
      <Button look="soft" class="max-sm:w-full" onClick={clearPayList}>
        {_('stdFee_27', 'Clear - To pay list')}
      </Button>
    </div>
  )
}

/**
 * Lines that carry no name get nothing at all, not an empty row.
 */
export const EnteredBy = ({ of: { by, at } }: { of: Pick<PaidLine, 'by' | 'at'> }) =>
  by ? (
    <Small>
      Entered by {by}, {ldate(at)}
    </Small>
  ) : null

/**
 * `actions` is called just for lines with a `pref`, which head a payment; the lines without one
 * are its items. If it returns nothing, the empty row of buttons is hidden. A line's amount is
 * `amtToPay`, and `payIn` only where that is missing, so an `amtToPay` of 0 is shown as 0.
 */
interface PaidProps {
  of: readonly PaidLine[]
  /** What can be done about a whole payment. */
  actions: (pref: string, line: PaidLine) => ComponentChildren
}

/** The lines of a payment's items stand indented under it. */
export const PaidLines = ({ of, actions }: PaidProps) => (
  <Table
    rows={of}
    called={line => `Payment of ${formatAmount(line.amtToPay ?? line.payIn)} on ${ldate(line.paidDt)}`}
    empty="Nothing has been paid yet."
    columns={[
      [
        _('stdFee_29', 'Item'),
        line => (
          <div class={line.pref ? '' : 'pl-4'}>
            {line.title}
            {codeOf(line) && <Small>{codeOf(line)}</Small>}
            {line.pref && (
              <b class="wrap-anywhere block font-medium">
                {_('stdFee_31', 'Reference')}: {line.pref}
              </b>
            )}
            {line.cref && (
              <Small>
                {_('stdFee_32', 'Reference')}: {line.cref}
              </Small>
            )}
            <Small>
              {_('stdFee_33', 'Paid Date')}: {ldate(line.paidDt)}
            </Small>
            {line.desc && (
              <Small>
                {_('stdFee_34', 'Description')}: {line.desc}
              </Small>
            )}
            <EnteredBy of={line} />
            {line.pref && <div class="mt-1 flex gap-2 empty:hidden">{actions(line.pref, line)}</div>}
          </div>
        ),
      ],
      [
        <Right key="amount">{_('stdFee_30', 'Amount')}</Right>,
        line => (
          <span class={line.pref ? 'font-medium' : 'text-base-content/70'}>
            <Amount of={line.amtToPay ?? line.payIn} />
          </span>
        ),
      ],
    ]}
  />
)
