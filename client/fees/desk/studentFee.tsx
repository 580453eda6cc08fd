/*
 * Puts together the fee office's page: a year and a student are chosen at the top, and the
 * matching account is shown below. The chosen year lives in a signal of the page, while the
 * student comes from the shared chooser. Until a student is chosen, the reports of all families
 * take the place of the account. Buttons for other years with something outstanding set the same
 * signal as the year's list.
 */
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
  // The school's current year applies until another is chosen. It can still be undefined while no
  // school is at hand, so everything below has to cope with a missing year.
  const year = chosen.value ?? school()?.currYear
  // Reads the other years from the same cache that the subscription in Desk fills. An account that
  // comes to 0 gets no button. The sums are spread last and win over fields of the same name in
  // the account.
  const others = StudentFee.find({ studentKey: student?._id ?? '', year: { $ne: year } })
    .map(account => ({ ...account, ...sumsOf(account) }))
    .filter(account => account.outstanding)
  // Desk is keyed by student and year, so changing either mounts it afresh; an open dialog or a
  // half-typed fee can't carry over to another account.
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
        <div class="mt-3 flex flex-wrap items-center gap-3 text-sm">
          <p>
            Working Year is : <b>{year ?? 'Please select Year first'}</b>
          </p>
          {others.map(({ year, outstanding }) => (
            <Button key={year} look="soft" onClick={() => (chosen.value = year)}>
              Outstanding for {year}: {formatAmount(outstanding)}
            </Button>
          ))}
        </div>
      </Card>
      {student ? (
        <Desk key={student._id + year} student={student} year={year} />
      ) : (
        <>
          <Reported />
          <ToChoose>Choose a year and a student to see the fees.</ToChoose>
        </>
      )}
    </Page>
  )
}

function Desk({ student, year }: { student: Student; year: string | undefined }) {
  // Asks by student alone, without the year, which is why accounts of other years can be in the
  // cache too.
  const asked = useSubscription('feedetails', student._id)
  // A missing year is searched for as an empty text, so the account of some other year isn't shown
  // by mistake.
  const fees = StudentFee.findOne({ studentKey: student._id, year: year ?? '' })
  // Recalculate is refused while there is no year, and the year! in its call relies on that.
  // Without an account, Missing is given the subscription, so it can tell one that is still
  // loading from one that isn't there.
  return (
    <>
      <Card title={studentCalled(student)}>
        <StudentFacts of={student} />
        <div class="mt-3 flex flex-wrap gap-2">
          <AddFee student={student} year={year} />
          <ActionButton
            label="Recalculate"
            icon={RefreshCw}
            look="soft"
            toast
            isShownFirst
            refused={!year && 'Please select Year first'}
            run={() => call('recreateFee', student._id, account.value, year!)}
            done={['success', 'Recreated the Fee Record for the student']}
            failed={['error', 'Problem ']}
          />
        </div>
      </Card>
      <Reported student={student._id} />
      {fees ? <Account of={fees} /> : <Missing of={asked}>No Fee Details</Missing>}
    </>
  )
}
