import type { ComponentChildren } from 'preact'
import { feeOffice } from '../../contract/fees/roles.ts'
import { formatAmount } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { allowed } from '../core/person/session.ts'
import { ldate } from '../core/school/helpers.ts'
import { useAnswer } from '../core/service/answers.ts'
import { Card } from '../kit/Page.tsx'

/** What families say to have paid: of one student, or of all for as long as none is chosen. */
export function Reported({ student }: { student?: string }) {
  const reported = useAnswer('feesReported').value?.filter(each => !student || each.studentKey === student)
  if (!reported?.length) return null
  return (
    <Card title="Reported as paid, and not booked yet">
      <ul class="grid gap-3 text-sm">
        {reported.map(({ _id, studentKey, studentName, year, amount, by, at, text }) => (
          <li key={_id} class="wrap-anywhere">
            <WayToDesk student={studentKey}>
              {studentCalled({ studentName })}, {year}: {formatAmount(amount)}
            </WayToDesk>
            <p class="text-base-content/70">
              {by} on {ldate(at)}: {text}
            </p>
          </li>
        ))}
      </ul>
    </Card>
  )
}

const WayToDesk = ({ student, children }: { student: string; children: ComponentChildren }) =>
  allowed(feeOffice) ? (
    <a class="link font-medium" href={linkTo('/feemgmt', { student })}>
      {children}
    </a>
  ) : (
    <b class="font-medium">{children}</b>
  )
