/*
 * Shows one application with its answers, its status and its messages. The outer component
 * subscribes to the record and finds it in the local cache; the inner one works out whether the
 * reader counts as office or applicant and hands that to every part below. The parts don't open
 * forms themselves: they call `open` with a name, and a single signal decides which form is on the
 * page.
 */
import { useSignal } from '@preact/signals'
import { ArrowDown, GraduationCap } from 'lucide-preact'
import { useEffect, useRef } from 'preact/hooks'
import type { Application } from '../../contract/admissions/application.ts'
import { office } from '../../contract/admissions/roles.ts'
import { formatAtSchool } from '../../contract/days.ts'
import { address, choose } from '../core/navigation/router.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { ldate } from '../core/school/helpers.ts'
import { Admissions } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Button } from '../kit/Button.tsx'
import { Html } from '../kit/Html.tsx'
import { Page } from '../kit/Page.tsx'
import { Missing } from '../kit/states.tsx'
import { ApplicationForm, type FormName } from './ApplicationForms.tsx'
import { addressOf } from './application.ts'
import { StatusBadge } from './Parts.tsx'
import { Sections } from './Sections.tsx'
import { Opens, type Reading, StagePanel } from './StagePanel.tsx'
import { Buttons, MailButton } from './StepButtons.tsx'

/** One application in full, for its family and for the office: on a page of its own, or in the side panel. */
export default function AdmissionOne({ number = address.value.params.number, id = state.record }) {
  // The number and id come from the side panel when it passes them, otherwise from the address and
  // the current record. A visitor with a saved address may have no school yet, and an empty string
  // is sent in its place.
  const subscription = useSubscription('admissionStuentRecordOne', state.school ?? '', id)
  // Both the id and the number have to match, so a correct id with another application's number
  // finds nothing.
  const application = Admissions.findOne({ _id: id, applicationID: number })
  // The key makes a change of application build the inner part anew. Without it, a form left open
  // for one application would carry over to the next.
  return (
    <Page title="Admission Form" icon={GraduationCap}>
      {application ? (
        <Whole key={application._id} of={application} />
      ) : (
        <Missing of={subscription}>There is no application at this address.</Missing>
      )}
    </Page>
  )
}

/**
 * A component of its own because its hooks need a found application and hooks can't be called
 * conditionally.
 */
function Whole({ of }: { of: Application }) {
  // Goes by the application's school, not the reader's. StagePanel looks up the same school's
  // options to tell whether a draft can still be submitted.
  useSubscription('schoolAdmitOpts', of.schoolId)
  useSubscription('sklwebmini', of.schoolId)
  // A saved address doesn't name the school, whose colours and pages a visitor is to find around it.
  useEffect(() => {
    // Someone with an account keeps the school already chosen, which the test for the office below
    // compares with the application's.
    if (!account.value) choose({ school: of.schoolId })
  }, [of.schoolId])

  // Holds one name, so opening a second form replaces the first.
  const form = useSignal<FormName | undefined>(undefined)
  // Called without a name it closes the form, which is how onClose uses it.
  const open = (name?: FormName) => {
    form.value = name
  }
  // Takes both the role and the right school. Staff of school A who open an application to school
  // B are treated as applicants and see none of the office's controls.
  const party = allowed(office) && state.school === of.schoolId ? 'office' : 'applicant'
  // Lets the button at the top scroll down to the status, which comes after all the answers.
  const status = useRef<HTMLElement>(null)
  // The form exists just while a name is set and gets the same live record as the rest of the
  // page.
  return (
    <>
      <div class="card-box grid justify-items-center gap-1.5 text-center">
        <Title of={of} />
        <p class="text-sm">
          {party === 'applicant' ? (
            'Keep the address of this page: it leads here even after admissions have closed.'
          ) : (
            <>
              A family that has forgotten its password can be sent{' '}
              <a class="link" href={addressOf(of.applicationID, of._id)}>
                the address of its application
              </a>
              , which asks for none.
            </>
          )}
        </p>
        <Button
          look="ghost"
          class="text-primary"
          onClick={() => status.current?.scrollIntoView({ behavior: 'smooth' })}
        >
          <ArrowDown size={18} /> What comes next
        </Button>
      </div>
      <Sections of={of} party={party} open={open} />
      <section ref={status} class="card-box grid scroll-mt-16 grid-cols-1 gap-4">
        <h2 class="font-semibold">Application Status</h2>
        <StagePanel of={of} party={party} open={open} />
        <Communication of={of} party={party} open={open} />
      </section>
      {form.value && <ApplicationForm name={form.value} of={of} onClose={() => open()} />}
    </>
  )
}

/**
 * The interview line is limited to 'Submitted', so a draft, withdrawn or rejected application
 * doesn't promise an interview that is still to be scheduled.
 */
const Title = ({ of }: { of: Application }) => (
  <>
    <h2 class="wrap-anywhere font-semibold text-lg">
      {of.applicationID} for {of.studentFirstName}
    </h2>
    <p>
      Status : <StatusBadge of={of.applicationStatus} /> {of.applicationStatus === 'Draft' && 'Not submitted yet'}
    </p>
    <p class="text-base-content/70 text-sm">Saved On : {ldate(of.createdAT)}</p>
    {of.applicationStatus === 'Submitted' && (
      <p class="text-sm">
        {of.interviewDateTime
          ? `Scheduled Interview : ${formatAtSchool(of.interviewDateTime)}`
          : 'Interview to be scheduled'}
      </p>
    )}
  </>
)

/**
 * A note is shown to both parties, the buttons to the office. With no note an applicant leaves
 * this empty, and it hides so that its top border doesn't stand alone. The office sees the mail
 * button even then, but it refuses until a note is added.
 */
const Communication = ({ of, party, open }: Reading) => (
  <div class="grid gap-2 border-base-300 border-t pt-4 empty:hidden">
    {of.othComm && (
      <>
        <h3 class="font-semibold">Other Communication</h3>
        <p class="text-base-content/70 text-sm">Added on: {ldate(of.othCommDt)}</p>
        <Html of={of.othComm} />
      </>
    )}
    {party === 'office' && (
      <Buttons>
        <Opens form="note" label="Add other Comm Note" open={open} />
        <MailButton mail="note" of={of} />
      </Buttons>
    )}
  </div>
)
