import type { ComponentChildren } from 'preact'
import { useState } from 'preact/hooks'
import { isOwnStudent } from '../../contract/access.ts'
import { type Classyear, isRoute, presentIn } from '../../contract/classes/classyear.ts'
import type { FeeTemplate as Template } from '../../contract/fees/records.ts'
import { fareOf, monthsPaidBy } from '../../contract/fees/schedule.ts'
import { formatAmount, times, total } from '../../contract/money.ts'
import { usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { lday } from '../core/school/helpers.ts'
import { FeeTemplate } from '../core/service/caches.ts'
import { Choice } from '../kit/Choice.tsx'
import { Card } from '../kit/Page.tsx'

interface Props<T> {
  of: T
  /** Stands below each table. */
  children?: ComponentChildren
}

/** What a class costs, as its accounts are charged: by a child's own template, and on a route by the stop. */
export function ClassFees({ of, children }: Props<Classyear>) {
  const own = presentIn(of).filter(line => isOwnStudent(usrRole.value, line._id))
  const child = own.find(line => line._id === state.student) ?? own[0]
  const named = (codes: string[]) => codes.flatMap(code => FeeTemplate.findOne({ schoolID: of.schoolID, code }) ?? [])
  const codes = of.feeTemplate ?? []
  const isException = !!child?.feeId && !codes.includes(child.feeId)
  const ownTemplates = named(child?.feeId && (isException || codes.length > 1) ? [child.feeId] : [])
  const templates = ownTemplates.length ? ownTemplates : named(codes)

  const stops =
    isRoute(of) && !(isException && ownTemplates.length)
      ? (of.busStop?.filter(stop => fareOf(stop.chrg) !== undefined) ?? [])
      : []
  const [chosen, choose] = useState<{ code?: string }>()
  const { code } = chosen ?? (child ? { code: child.bstop } : (stops[0] ?? {}))
  const fare = fareOf(stops.find(stop => stop.code === code)?.chrg)
  const months = monthsPaidBy(fare === undefined ? [] : templates.flatMap(each => each.feeObj))

  return (
    <>
      {stops.length > 0 && templates.length > 0 && (
        <Card>
          <Choice
            label="Fee from the stop"
            placeholder="Without a stop"
            options={stops.map(stop => ({ value: stop.code ?? '', label: stop.stopName ?? '' }))}
            value={fare === undefined ? undefined : code}
            onValue={code => choose({ code })}
          />
          {fare !== undefined && (
            <p class="mt-2 text-base-content/70 text-sm">
              {formatAmount(fare)} for each month on the route. Months that have begun keep the fare that they had.
            </p>
          )}
        </Card>
      )}
      {templates.map(template => {
        const feeObj = template.feeObj.map(item =>
          months.get(item)?.length ? { ...item, payIn: times(fare!, months.get(item)!.length) } : item,
        )
        // The stated total is that of the template as it is written.
        const payNet = sumOf(feeObj) === sumOf(template.feeObj) ? template.payNet : sumOf(feeObj)
        return (
          <FeeSchedule key={template._id} of={{ ...template, feeObj, payNet }}>
            {children}
          </FeeSchedule>
        )
      })}
    </>
  )
}

const sumOf = (items: Template['feeObj']) => total(items, item => item.payIn)

/** Where there is little room, the dates stand under the item. */
const roomy = '@max-lg:hidden whitespace-nowrap'

/** What a fee template asks for, and when. */
const FeeSchedule = ({ of: { code, desc, payNet, feeObj }, children }: Props<Template>) => (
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
            <td class="text-right">{formatAmount(sumOf(feeObj))}</td>
          </tr>
        </tbody>
      </table>
    </div>
    {payNet !== sumOf(feeObj) && (
      <p class="mt-2 text-base-content/70 text-sm">
        The fee account charges the schedule. Ask the office before you pay {formatAmount(payNet)} at once.
      </p>
    )}
    {children}
  </Card>
)
