/*
 * Shows what a class costs, by one of two paths. If the reader's own student has an account with
 * items charged for this class, what is open of those is shown. Otherwise the class's fee
 * templates are, cut to the class's year and, for readers who are not staff, to items that have
 * not ended yet, followed by the bus fares. Both paths end in FeeSchedule, which lists the items
 * with their sum and adds a note where the price for paying at once differs from that sum.
 */
import type { ComponentChildren } from 'preact'
import { isOwnStudent, staff } from '../../contract/access.ts'
import { type Classyear, presentIn } from '../../contract/classes/classyear.ts'
import { dayOf, formatDay, today } from '../../contract/days.ts'
import { isOpen } from '../../contract/fees/account.ts'
import { itemsIn, type FeeTemplate as Template } from '../../contract/fees/records.ts'
import { formatAmount, total } from '../../contract/money.ts'
import { allowed, usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { FeeTemplate, StudentFee } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Card } from '../kit/Page.tsx'

interface Props<T> {
  of: T
  /** Stands below each table. */
  children?: ComponentChildren
}

/** What a class costs; to the family of one of its students, what is still to be paid of it. */
export function ClassFees({ of, children }: Props<Classyear>) {
  const own = presentIn(of).filter(line => isOwnStudent(usrRole.value, line._id))
  // A family can have several children in the class. The one in context wins; if that one is not
  // in this class, the first of their own is taken, and without any the value stays undefined.
  const student = (own.find(line => line._id === state.student) ?? own[0])?._id
  // The account is asked for only if there is such a student and the fees feature is shown for
  // them.
  useSubscription('feedetails', student && shows('fees', { student }) ? student : undefined)
  const account = StudentFee.findOne({ studentKey: student ?? '', year: of.year })
  // The account covers the whole year and may hold items of other classes or a bus, so only this
  // class's are kept.
  const charged = account?.feePay?.filter(item => item.classId === of._id)
  // The test comes before the paid items are dropped. A family that has paid everything thus sees
  // an empty schedule with a total of nothing, not the templates as if it still owed them.
  if (charged?.length) {
    // The open amount takes the place of the price: of an item at 500 with 300 outstanding, 300 is
    // listed. `payNet` is the sum of the same items, so no note about a different price appears.
    // The card's heading gets the student's id and name where a template has its code and
    // description.
    const feeObj = charged.filter(isOpen).map(item => ({ ...item, payIn: item.outstandingToPay! }))
    const { studentID: code, studentName: desc } = account!
    return <FeeSchedule of={{ code, desc, payNet: sumOf(feeObj), feeObj }}>{children}</FeeSchedule>
  }

  // A code whose template is not in the cache is passed over.
  const templates = (of.feeTemplate ?? []).flatMap(code => FeeTemplate.findOne({ schoolID: of.schoolID, code }) ?? [])
  const schedules = templates.flatMap(template => {
    // Who thinks of joining reads what is still to come.
    const feeObj = itemsIn(template, of.year).filter(item => allowed(staff) || dayOf(item.payEn) >= today())
    // The template's own price holds for all its items together. Three items of 100 with a
    // `payNet` of 270 show 270 while all are listed; once one has ended, the other two show their
    // sum of 200, as 270 would be too much for them. An item of another year also makes the
    // schedule count as incomplete.
    const isWhole = feeObj.length === template.feeObj.length && template.feeObj.every(({ year }) => year === of.year)
    // A template with no items left gets no card.
    return feeObj.length ? { ...template, feeObj, payNet: isWhole ? template.payNet : sumOf(feeObj) } : []
  })
  // Stops without a charge, or with a charge of 0, are not named.
  const fares = of.busStop?.flatMap(({ stopName, chrg }) => (chrg ? `${stopName} ${chrg}` : [])) ?? []
  // The fares replace the amounts above them, so the sentence begins differently when no schedule
  // stands there to be replaced.
  return (
    <>
      {schedules.map(schedule => (
        <FeeSchedule key={schedule.code} of={schedule}>
          {children}
        </FeeSchedule>
      ))}
      {fares.length > 0 && (
        <p class="text-sm">
          {schedules.length ? 'In place of these amounts, each' : 'Each'} month costs what the stop does:{' '}
          {fares.join(', ')}.
        </p>
      )}
    </>
  )
}

/**
 * Without the year, which the table does not show, both the items of a template and those charged
 * to an account fit.
 */
type Listed = Omit<Template['feeObj'][number], 'year'>[]

const sumOf = (items: Listed) => total(items, item => item.payIn)

/** Where there is little room, the dates stand under the item. */
const roomy = '@max-lg:hidden whitespace-nowrap'

/** What a fee template asks for, and when. */
const FeeSchedule = ({
  of: { code, desc, payNet, feeObj },
  children,
}: Props<Pick<Template, 'code' | 'desc' | 'payNet'> & { feeObj: Listed }>) => (
  <Card title={`Fee Details: ${desc} (${code})`}>
    <div class="@container">
      <table class="table-sm table">
        {feeObj.length > 0 && (
          <caption class="pb-2 text-left text-sm">
            You can pay full payment of {formatAmount(payNet)} immediately or as per schedule given below
          </caption>
        )}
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
                  valid for {formatDay(paySt)} - {formatDay(payEn)}
                  <br />
                  pay by {formatDay(validEn)}
                </div>
              </td>
              <td class={roomy}>{formatDay(paySt)}</td>
              <td class={roomy}>{formatDay(payEn)}</td>
              <td class={roomy}>{formatDay(validEn)}</td>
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
