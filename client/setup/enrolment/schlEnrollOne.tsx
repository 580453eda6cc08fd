/*
 * Shows the class selected in state.ssele1 with its descriptions, an enrolment control and one fee
 * card for each fee template found. The subscription is asked for first, then the class and its
 * templates are read from the caches. Until a matching class is there, a page with only the
 * missing state is returned.
 */
import type { FeeTemplate as Template } from '../../../contract/fees/records.ts'
import { formatAmount, total } from '../../../contract/money.ts'
import { Classyear, FeeTemplate } from '../../core/caches.ts'
import { lday } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { Details, Texts } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Enrol } from './Enrol.tsx'

/** One class that is open for enrolment, with what it costs. */
export default function SchlEnrollOne() {
  const asked = useSubscription('enrolloptOne', state.ssele1)
  // Being open for enrolment is part of the search, so a class that is in the cache but closed
  // ends in the missing state below, just like one that is not there.
  const of = Classyear.find({ _id: state.ssele1 ?? '', enroll: true })[0]
  if (!of)
    return (
      <Page title="Details!">
        <Missing of={asked}>Select</Missing>
      </Page>
    )
  // Only an absent long description falls back to the short one; an empty text counts as present
  // and leaves the description out. The summary line above it uses the short one in either case.
  const about = of.classDescriptionLong ?? of.classDescription
  // The class holds only template codes. A code without a record in the cache is dropped and the
  // order of the rest is kept: ['T1', 'T2'] with only T2 found gives one card.
  const templates = (of.feeTemplate ?? []).flatMap(code => FeeTemplate.findOne({ code }) ?? [])
  return (
    <Page title="Details!">
      <Card title={[of.class1, of.section].filter(Boolean).join(' - ')}>
        <div class="grid gap-4">
          <Details
            of={[
              ['ID: ', of._id],
              ['Type: ', of.typeOfClass],
              ['Class Summary: ', of.classDescription],
              ['Year: ', of.year],
            ]}
          />
          <Texts
            of={[
              ['Class Description:', about && <Html of={about} />],
              ['Who should attend', of.whoShouldAttend && <Html of={of.whoShouldAttend} />],
            ]}
          />
          <Enrol into={of} />
        </div>
      </Card>
      {templates.map(template => (
        <Fees key={template._id} of={template} />
      ))}
    </Page>
  )
}

/** Where there is little room, the dates stand under the item. */
const roomy = '@max-lg:hidden whitespace-nowrap'

/**
 * The dates are in the markup twice, as three columns and as lines under the item. The two sets of
 * classes hide at opposite sides of the same container width, so exactly one form shows; change
 * both together. The period runs from paySt to payEn, while validEn is the day to pay by. The last
 * row adds up payIn, so items of 400 and 600 give 1000, whereas the caption shows the template's
 * own payNet, which is not worked out from the items here.
 */
const Fees = ({ of: { code, desc, payNet, feeObj } }: { of: Template }) => (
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
  </Card>
)
