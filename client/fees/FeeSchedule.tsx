/*
 * Draws a fee template as a card, with one table row for each item, a total, and whatever the
 * caller passes as children underneath. The dates are rendered twice, once in columns of their own
 * and once under the item's title, and the width of the surrounding container decides which of the
 * two is seen. A date added or changed in one place therefore has to be changed in the other as
 * well.
 */
import type { ComponentChildren } from 'preact'
import type { FeeTemplate } from '../../contract/fees/records.ts'
import { formatAmount, total } from '../../contract/money.ts'
import { lday } from '../core/helpers.ts'
import { Card } from '../kit/Page.tsx'

interface Props {
  /**
   * The sum in the caption is the template's own payNet, while the total row adds up payIn over
   * feeObj; the two agree as long as payNet is kept equal to that sum. The uniqueId of an item
   * serves as its row's key, so it must not occur twice in one template.
   */
  of: FeeTemplate
  /** Stands below the table. */
  children?: ComponentChildren
}

/** Where there is little room, the dates stand under the item. */
const roomy = '@max-lg:hidden whitespace-nowrap'

/** What a fee template asks for, and when. */
export const FeeSchedule = ({ of: { code, desc, payNet, feeObj }, children }: Props) => (
  <Card title={`Fee Details: ${desc} (${code})`}>
    <div class="@container">
      <table class="table-sm table">
        <caption class="pb-2 text-left text-sm">
          You can pay full payment of {formatAmount(payNet)} immediately or as per schedule given below
        </caption>
        <thead>
          <tr class="text-base-content/70">
            <th>Item</th>
            <th class={roomy}>For Date</th>
            <th class={roomy}>To Date</th>
            <th class={roomy}>Pay By</th>
            <th class="text-right">Amount</th>
          </tr>
        </thead>
        <tbody>
          {feeObj.map(({ uniqueId, title, paySt, payEn, validEn, payIn }) => (
            <tr key={uniqueId}>
              <td>
                {title}
                <div class="@lg:hidden text-base-content/70">
                  valid for {lday(paySt)} - {lday(payEn)}
                  <br />
                  pay by {lday(validEn)}
                </div>
              </td>
              <td class={roomy}>{lday(paySt)}</td>
              <td class={roomy}>{lday(payEn)}</td>
              <td class={roomy}>{lday(validEn)}</td>
              <td class="text-right">{formatAmount(payIn)}</td>
            </tr>
          ))}
          <tr class="font-semibold">
            <td>Total to be Paid</td>
            <td class={roomy} colSpan={3} />
            <td class="text-right">{formatAmount(total(feeObj, item => item.payIn))}</td>
          </tr>
        </tbody>
      </table>
    </div>
    {children}
  </Card>
)
