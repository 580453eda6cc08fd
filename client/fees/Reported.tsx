/*
 * Lists the payments families have reported that are still waiting to be booked, and lets the fee
 * office answer that one was not received. The list comes from the server as an answer, and the
 * feesReported subscription and the open fee workflows tell when it has news. Those outside the
 * fee office see the same entries, without the link to the desk and without the button.
 */
import type { ComponentChildren } from 'preact'
import type { ReportedPayment } from '../../contract/fees/payments.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { formatAmount } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { allowed } from '../core/person/session.ts'
import { ldate } from '../core/school/helpers.ts'
import { useAnswer, useNews } from '../core/service/answers.ts'
import { WrkFlw } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { asking } from '../core/work/actions.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Card } from '../kit/Page.tsx'
import { Named } from '../kit/whose.tsx'

/**
 * Also labels the reports offered in the form that records a payment, so both places word a report
 * alike.
 */
export const reportCalled = ({ by, at, text }: ReportedPayment) => `${by} on ${ldate(at)}: ${text}`

/** What families say to have paid: of one student, or of all for as long as none is chosen. */
export function Reported({ student }: { student?: string }) {
  const answer = useAnswer('feesReported')
  const { ready } = useSubscription('feesReported')
  const waiting = WrkFlw.find({ wrkType: 'Fee', rst: { $ne: 'Completed' } })
  // The joined ids make one string that differs as soon as a workflow record joins or leaves the
  // open ones, which gives useNews a plain value to compare.
  useNews(answer, ready, waiting.map(each => each._id).join())
  const reported = answer.value?.filter(each => !student || each.studentKey === student)
  // Covers an answer that hasn't arrived as well as an empty one. It has to stand below the hooks,
  // which must run in the same order at every render.
  if (!reported?.length) return null
  return (
    <Card title="Reported as paid, and not booked yet">
      <ul class="grid gap-3 text-sm">
        {reported.map(report => (
          <Named as="li" key={report._id} name={studentCalled(report)} class="wrap-anywhere">
            <WayToDesk student={report.studentKey}>
              {studentCalled(report)}, {report.year}: {formatAmount(report.amount)}
            </WayToDesk>
            <p class="text-base-content/70">{reportCalled(report)}</p>
            {allowed(feeOffice) && (
              <ActionButton
                label="Not received"
                look="soft"
                class="mt-1"
                ask={asking.text('Not received', {
                  text: 'The family reads your answer, and is asked for the fees again.',
                  placeholder: 'Write answer',
                })}
                run={words => call('feesNotReceived', report._id, words)}
                toast
                done="The family has your answer."
                after={answer.again}
              />
            )}
          </Named>
        ))}
      </ul>
    </Card>
  )
}

/**
 * The link carries the student but no year, so the desk settles the year by itself.
 */
const WayToDesk = ({ student, children }: { student: string; children: ComponentChildren }) =>
  allowed(feeOffice) ? (
    <a class="link font-medium" href={linkTo('/feemgmt', { student })}>
      {children}
    </a>
  ) : (
    <b class="font-medium">{children}</b>
  )
