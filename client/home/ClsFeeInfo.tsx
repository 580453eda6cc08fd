import type { FeeTemplate as Template } from '../../contract/fees/records.ts'
import { formatAmount, total } from '../../contract/money.ts'
import type { Classyear } from '../../contract/setup/classyear.ts'
import { FeeTemplate } from '../core/caches.ts'
import { chekms, lday } from '../core/helpers.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { Html } from '../kit/Html.tsx'
import { Card } from '../kit/Page.tsx'
import { Table } from '../kit/Table.tsx'

const descriptions = [
  ['Class Description:', 'classDescriptionLong'],
  ['Class/Course Content:', 'content'],
  ['Who should attend?', 'whoShouldAttend'],
  ['Class Head/Directors:', 'pgmDir'],
] as const

/** What a class says of itself, and what it costs. */
export function ClsFeeInfo({ of }: { of: Classyear }) {
  useSubscription('feetemplate')
  const templates = of.feeTemplate?.flatMap(code => FeeTemplate.findOne({ schoolID: of.schoolID, code }) ?? [])
  return (
    <>
      {descriptions.map(
        ([title, field]) =>
          of[field] && (
            <Card key={field} title={title}>
              <Html of={of[field]} />
            </Card>
          ),
      )}
      {templates?.map(template => (
        <Schedule key={template._id} of={template} />
      ))}
    </>
  )
}

/** In full where there is room, and compact on a phone. */
function Schedule({ of: { desc, code, payNet, feeObj } }: { of: Template }) {
  const amount = ({ payIn }: (typeof feeObj)[number]) => <p class="text-right tabular-nums">{formatAmount(payIn)}</p>
  const amounts = <p class="text-right">Amount</p>
  return (
    <Card title={`Fee Details: ${desc} (${code})`}>
      <p class="mb-2 text-sm">
        You can pay full payment of <b>{formatAmount(payNet)}</b> immediately or as per schedule given below
      </p>
      <div class="max-sm:hidden">
        <Table
          rows={feeObj}
          columns={[
            ['Item', item => item.title],
            ['For Date', item => lday(item.paySt)],
            ['To Date', item => lday(item.payEn)],
            ['Pay By', item => lday(item.validEn)],
            [amounts, amount],
          ]}
        />
      </div>
      <div class="sm:hidden">
        <Table
          rows={feeObj}
          columns={[
            [
              'Item',
              ({ title, paySt, payEn, validEn }) => (
                <>
                  {title}
                  <small class="block text-base-content/70">
                    valid for {lday(paySt)} - {lday(payEn)}
                    <br />
                    pay by {lday(validEn)}
                  </small>
                </>
              ),
            ],
            [amounts, amount],
          ]}
        />
      </div>
      <p class="flex justify-between border-base-300 border-t p-2 font-semibold text-sm">
        Total to be Paid <span class="tabular-nums">{formatAmount(total(feeObj, item => item.payIn))}</span>
      </p>
      {chekms('enroll') && (
        <div class="text-right">
          <a class="btn btn-soft" href="/enrollreq">
            Enroll
          </a>
        </div>
      )}
    </Card>
  )
}
