import { useSignal } from '@preact/signals'
import { RefreshCw, Wallet } from 'lucide-preact'
import { sumsOf } from '../../../contract/fees/account.ts'
import { formatAmount } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { school } from '../../core/person/session.ts'
import { StudentFee } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Choice } from '../../kit/Choice.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing, ToChoose } from '../../kit/states.tsx'
import { chosenStudent, StudentChooser, StudentFacts, workingYears } from '../Choosers.tsx'
import { Reported } from '../Reported.tsx'
import { Account } from './Account.tsx'
import { AddFee } from './Forms.tsx'

/** The finance office's desk: one student's account of one year. */
export default function StudentFeeDesk() {
  const student = chosenStudent()
  const chosen = useSignal<string | undefined>(undefined)
  const year = chosen.value ?? school()?.currYear
  return (
    <Page title="Student Fee Management" icon={Wallet} wide>
      <Card>
        <div class="flex flex-wrap gap-3">
          <div class="max-sm:grow sm:w-56">
            <Choice
              label="Select Year"
              placeholder="Select year"
              options={workingYears()}
              value={year}
              onValue={other => (chosen.value = other)}
            />
          </div>
          <StudentChooser />
        </div>
        <p class="mt-3 text-sm">
          Working Year is : <b>{year ?? 'Please select Year first'}</b>
        </p>
      </Card>
      {student ? (
        <Desk key={student._id + year} student={student} year={year} turnTo={other => (chosen.value = other)} />
      ) : (
        <>
          <Reported />
          <ToChoose>Choose a year and a student to see the fees.</ToChoose>
        </>
      )}
    </Page>
  )
}

interface Props {
  student: Student
  year: string | undefined
  turnTo: (year: string) => void
}

function Desk({ student, year, turnTo }: Props) {
  const asked = useSubscription('feedetails', student._id)
  const accounts = StudentFee.find({ studentKey: student._id }, { sort: { year: 1 } })
  const fees = accounts.find(each => each.year === year)
  return (
    <>
      <Card title={studentCalled(student)}>
        <StudentFacts of={student} />
        <div class="mt-3 flex flex-wrap gap-2">
          <AddFee student={student._id} year={year} />
          <ActionButton
            label="Recalculate"
            icon={RefreshCw}
            look="soft"
            toast
            refused={!year && 'Please select Year first'}
            run={() => call('recreateFee', student._id, account.value, year!)}
            done={['success', 'Recreated the Fee Record for the student']}
            failed={['error', 'Problem ']}
          />
        </div>
      </Card>
      {accounts
        .filter(each => each !== fees && sumsOf(each).outstanding)
        .map(other => (
          <Button key={other.year} look="soft" class="justify-self-start" onClick={() => turnTo(other.year)}>
            Outstanding for {other.year}: {formatAmount(sumsOf(other).outstanding)}
          </Button>
        ))}
      {/* One that is booked goes from the list. */}
      <Reported key={String(fees?.lastUpdPaid)} student={student._id} />
      {fees ? <Account of={fees} /> : <Missing of={asked}>No Fee Details</Missing>}
    </>
  )
}
