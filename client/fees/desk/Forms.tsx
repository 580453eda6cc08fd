/*
 * Holds the desk's two forms: one adds a fee to a student's account, the other records a payment
 * for the items on the pay list. Each has a record schema that sets its fields, and a save that
 * turns the entries into the shape the server call takes. Both guard against a slip before
 * anything is sent: the first asks when the same fee is there already, the second refuses an
 * amount that differs from the selection. The account isn't changed here; that is left to the
 * server.
 */
import { Plus } from 'lucide-preact'
import { dateOf, dayOf, today } from '../../../contract/days.ts'
import { amountOf, isFine } from '../../../contract/fees/account.ts'
import { type StudentFee as Account, type FeeItem, itemsIn } from '../../../contract/fees/records.ts'
import { amount, choice, day, hidden, list, type RecordOf, record, required, text } from '../../../contract/fields.ts'
import { formatAmount, readAmount } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { FeeTemplate, StudentFee } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { useOpen } from '../../kit/DialogButton.tsx'
import { useDraft } from '../../kit/form/draft.ts'
import { FormDialog } from '../../kit/form/FormDialog.tsx'
import { clearPayList } from '../payList.ts'
import { reportCalled } from '../Reported.tsx'

/**
 * Shared by both dialogs and spread first, so a form can override a text by naming it afterwards.
 */
const said = {
  submit: 'Add',
  reset: undefined,
  done: 'Fee has been updated',
  failed: 'Some problem with Data entered or System ',
}

/**
 * Ties a field to the option Defined: it applies when filter2 has that value and must then be
 * filled in. The next constant does the same for Adhoc.
 */
const defined = { when: { filter2: 'Defined' }, input: 'search', missing: true } as const
const adhoc = { when: { filter2: 'Adhoc' }, missing: true } as const

/**
 * One schema serves both options, so a saved record has either the template fields or the adhoc
 * ones, depending on filter2.
 */
const NewFee = record({
  filter2: required(choice('Options', ['Defined', 'Adhoc'])),
  filter1: text('Fee Template', defined),
  filter3: list(text(), 'Select Fee Items', defined),
  ftitle: text('Description', adhoc),
  fpayEn: day('Pay by', adhoc),
  fpayIn: amount('Amount', adhoc),
})

/**
 * Until a template is chosen, none is found and the list stays empty. The value of a choice is the
 * uniqueId of the item, and that is what filter3 sends; the label is for reading.
 */
function itemChoices(templateId: unknown, year: string) {
  const template = FeeTemplate.findOne({ _id: String(templateId) })
  return (template ? itemsIn(template, year) : []).map(({ uniqueId, title, payIn, paySt, payEn, validEn }) => ({
    value: uniqueId,
    label: `${title}(Amount:${formatAmount(payIn)} for period:${dayOf(paySt)}-${dayOf(payEn)} Pay By:${dayOf(validEn)})`,
  }))
}

/** A colleague may have added it already. */
function mayAddTwice(account: Account | undefined, { ftitle = '', fpayEn, fpayIn = 0 }: RecordOf<typeof NewFee>) {
  // A fee from a template has no fpayEn, so it passes without a question, and so does a student
  // without an account. An adhoc fee is held against title, pay-by date and amount together.
  const isThere = !!fpayEn && account?.feePay?.some(isFine({ title: ftitle, payBy: fpayEn, amount: fpayIn }))
  // Gives either true at once or the promise of an answer, so the caller has to await it.
  return !isThere || asking.sure(`${ftitle}, ${formatAmount(fpayIn)}, is there already.`, 'Yes, charge it again')()
}

/** What the amount does, as it is typed. */
function amountHint(name: string, typed: unknown) {
  const amount = readAmount(String(typed ?? ''))
  // Stands for an empty field, for 0 and for whatever can't be read as an amount.
  if (!amount) return 'A discount is a negative amount.'
  // The sign goes into the wording: -500 reads as 500 less, 500 as 500 more.
  return `${name} owes ${formatAmount(Math.abs(amount))} ${amount < 0 ? 'less' : 'more'}.`
}

export function AddFee({ student, year }: { student: Student; year: string | undefined }) {
  useSubscription('feetemplate')
  const dialog = useOpen()
  // The draft is kept out here instead of inside the dialog, because the hint under the amount
  // needs the value while it is being typed.
  const draft = useDraft()
  const [name, running] = [studentCalled(student), school()?.currYear]
  const templates = FeeTemplate.find({ schoolID: state.school }).map(({ _id, desc }) => ({ value: _id, label: desc }))
  // Without a year there is no account to charge, so a notice takes the place of the dialog.
  const open = () => (year ? dialog.open() : toast.error('Please select Year first', 'Error!'))
  return (
    <>
      <FaceButton label="Add/Adhoc Fee" icon={Plus} onClick={open} />
      {year && dialog.shown && (
        <FormDialog
          {...said}
          title="Adhoc Fee"
          schema={NewFee}
          stays
          draft={draft}
          looks={{
            filter1: { choices: templates },
            filter3: { choices: values => itemChoices(values.filter1, year) },
            fpayIn: { hint: amountHint(name, draft.values.fpayIn) },
          }}
          save={async fee => {
            // Looked up at the moment of saving, not when the dialog opens, so that a fee added in
            // the meantime is noticed.
            const account = StudentFee.findOne({ studentKey: student._id, year })
            // Returning false stops before the call, so nothing is charged.
            if (!(await mayAddTwice(account, fee))) return false
            // Gives a value to each field the chosen option left out. The entries are spread over
            // it, and student, year and school come last, so no entry can replace them.
            const none = { filter1: '', filter3: [], ftitle: '', fpayEn: dateOf(today()), fpayIn: 0 }
            await call('addStdFee', { ...none, ...fee, fstudent: student._id, fyear: year, fschool: state.school! })
          }}
          onClose={dialog.close}
        >
          {/* The reports and reminders of the running year have nothing of what is owed for another. */}
          <p>
            For {name}, <b>{year}</b>
            {year !== running && `: the school is in ${running}`}
          </p>
        </FormDialog>
      )}
    </>
  )
}

const Received = record({
  filter2: required(choice('Options', ['Bank', 'Cash', 'Other'])),
  ftitle: text('Description'),
  fpayEn: required(day('Paid Date')),
  fpayIn: required(amount('Amount')),
  reports: list(text(), 'Is it what a family has reported?', { input: 'checks', missing: 'Please choose one' }),
})
/**
 * Choosing this is an answer too: a report can't be passed over unnoticed, as the field asks for a
 * choice whenever it is shown.
 */
const noReport = { value: '', label: 'No, another payment' }

interface Props {
  account: Account
  paylist: FeeItem[]
  onClose: () => void
}

/** The amount is typed a second time, as it was counted. */
export function RecordPayment({ account: { studentKey, studentName, year, schoolID }, paylist, onClose }: Props) {
  const { value, error } = useAnswer('feesReported')
  // Waits until the reports have come or failed. After a failure the form still opens, with the
  // question about reports hidden, so a payment can be recorded all the same.
  if (!value && !error) return null
  // Reports of the same student for another year are left out, as the payment is booked to this
  // year.
  const reported = value?.filter(each => each.studentKey === studentKey && each.year === year) ?? []
  const choices = [
    ...reported.map(each => ({ value: each._id, label: `${formatAmount(each.amount)}: ${reportCalled(each)}` })),
    noReport,
  ]
  // The typed amount must equal the sum of the selection exactly: with 500 selected, 450 is
  // refused at the field. To book a smaller sum, the amount has to be changed on the pay list
  // first.
  return (
    <FormDialog
      {...said}
      title="Fee Paid Details"
      schema={Received}
      looks={{ reports: reported.length ? { choices } : hidden }}
      start={day => ({ fpayEn: dateOf(day) })}
      refuse={({ fpayIn }) => (fpayIn === amountOf(paylist) ? undefined : { fpayIn: 'Amount does not match' })}
      save={async ({ ftitle = '', reports = [], ...payment }) => {
        const about = { fstudent: studentKey, fyear: year, fschool: schoolID }
        // The entry for another payment has no report behind it, so it is taken out before the ids
        // are sent.
        const answered = reports.filter(id => id !== noReport.value)
        // Here filter3 carries the selected items themselves, not their ids as in the form for a
        // new fee.
        await call('addStdFeePay', { ...payment, ...about, ftitle, filter1: '', filter3: paylist }, answered)
        // Comes after the call, so a failed call leaves the selection in place for another try.
        await clearPayList()
      }}
      onClose={onClose}
    >
      <p>
        Selected for {studentName}: <b>{formatAmount(amountOf(paylist))}</b>
      </p>
    </FormDialog>
  )
}
