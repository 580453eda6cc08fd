/*
 * Shows how far an application has come as a list of stage blocks, and offers each reader the
 * forms and steps that fit. StagePanel receives one record, the reader's party and an `open`
 * callback, and passes all three unchanged to five sections. Each section reads its own stage
 * fields from the record, so finished and pending blocks can stand in the list together. The code
 * here writes nothing itself: step and mail buttons do the sending, and `open` reports the name of
 * a form for the caller to show. A withdrawn or rejected application replaces the whole list with
 * a short notice.
 */
import { CircleCheck, CircleDot } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Application } from '../../contract/admissions/application.ts'
import { asksForFee, isDraft, mayHandIn, type Party, takesDocuments } from '../../contract/admissions/stages.ts'
import { formatAtSchool, formatDay } from '../../contract/days.ts'
import { formatAmount } from '../../contract/money.ts'
import { takesApplications } from '../../contract/setup/switches.ts'
import { Button } from '../kit/Button.tsx'
import { Details, Texts } from '../kit/Details.tsx'
import { StoredFiles } from '../kit/files/StoredFiles.tsx'
import { Html } from '../kit/Html.tsx'
import type { FormName } from './ApplicationForms.tsx'
import { optionsOf } from './application.ts'
import { SubmitBy } from './Parts.tsx'
import { Buttons, MailButton, roomy, StepButton, Steps } from './StepButtons.tsx'

/**
 * The props that every stage section shares, which is why StagePanel can spread them without
 * picking.
 */
export interface Reading {
  of: Application
  /**
   * Decided by the caller. The sections compare it with 'office' and 'applicant' and don't check
   * roles themselves.
   */
  party: Party
  /**
   * Asks the caller to show a form. The form is rendered outside this panel, so it isn't tied to
   * the block whose button was pressed.
   */
  open: (form: FormName) => void
}

/** Each stage that the application has come to, with what this reader can do there. */
export function StagePanel(reading: Reading) {
  const { of } = reading
  // This has to come before the list. The stage fields are separate from applicationStatus, so
  // values left from earlier stages would otherwise still bring up their blocks and buttons.
  if (of.applicationStatus === 'Withdrawn')
    return (
      <>
        <p class="font-semibold">Application has been Withdrawn</p>
        <Details of={[['Reason for Withdrawing :', of.withdrawNote]]} />
      </>
    )
  // Ends the list early for the same reason as a withdrawal. Both the name and the reason are
  // shown to whichever party is reading.
  if (of.applicationStatus === 'Rejected')
    return (
      <>
        <p class="font-semibold">Application has been Rejected</p>
        <Details
          of={[
            ['Rejected by : ', of.rejectedBy],
            ['Reason for Rejecting : ', of.rejectNote],
          ]}
        />
      </>
    )
  // The sections give list items or nothing at all, so they sit directly in this list, and their
  // order here is the order in which a reader sees the stages.
  return (
    <ol class="grid gap-4">
      <Screening {...reading} />
      <Scheduling {...reading} />
      <Interview {...reading} />
      <Verification {...reading} />
      <Admission {...reading} />
    </ol>
  )
}

/**
 * One entry of the list. `done` changes just the icon and its colour; left out, it counts as not
 * done. It renders a list item, so it belongs inside the list of StagePanel.
 */
function Block({ done, children }: { done?: boolean; children: ComponentChildren }) {
  const Icon = done ? CircleCheck : CircleDot
  return (
    <li class="flex gap-3">
      <Icon size={20} class={`mt-0.5 shrink-0 ${done ? 'text-success' : 'text-primary'}`} />
      <div class="grid min-w-0 grow grid-cols-1 gap-2">{children}</div>
    </li>
  )
}

/**
 * Unlike StepButton, this makes no check of its own on who may use it. Each place that renders it
 * puts it behind a test of the party or of mayHandIn, and a new use needs the same.
 */
export const Opens = ({ form, open, label }: Pick<Reading, 'open'> & { form: FormName; label: string }) => (
  <Button look="soft" class={`${roomy} justify-self-start`} onClick={() => open(form)}>
    {label}
  </Button>
)

/**
 * Covers submission and the school's first decision. A draft returns early with a single block;
 * after that the submitted block stays for good, and the office's decision or the result is added
 * below it.
 */
function Screening({ of, party }: Reading) {
  // Can be missing, so the test for closed admissions below first asks whether there are options
  // at all. Without them a draft gets the ordinary block with the submit step.
  const options = optionsOf(of.schoolId)
  // Just the applicant is told that admissions have closed. The office, looking at the same draft,
  // falls through to the next branch, where mayTake decides whether a submit button appears.
  if (isDraft(of) && party === 'applicant' && options && !takesApplications(options))
    return (
      <Block>
        <p>
          Application is in draft state, and admissions have closed. Please contact the school if it is still to be
          submitted.
        </p>
      </Block>
    )
  // Reached by the office, and by an applicant while applications are taken or the options are
  // unknown. The return matters: the text below it says that the application has been submitted.
  if (isDraft(of))
    return (
      <Block>
        <p>
          Application is in draft state and it has to be made final by clicking button below and submitting for it to be
          processed further by the school
        </p>
        <SubmitBy of={options} />
        <Steps take={['submit']} of={of} party={party} />
      </Block>
    )
  // Controls both the first withdraw button and the office's decision block. The withdraw button
  // then moves: at 'To be viewed' it stands in the submitted block, at 'Selected' with the
  // interview at 'No Action Taken' it stands in the selected block, and once the interview is
  // 'Assigned' neither block offers it.
  const waits = of.stageCompletedApplication === 'To be viewed'
  return (
    <>
      <Block done>
        <p>
          Application has been Successfully Submitted. You can come back to the application anytime to check status.
        </p>
        {waits && <Steps take={['withdraw']} of={of} party={party} />}
      </Block>
      {waits && party === 'office' && (
        <Block>
          <p>
            Application has to be viewed and status has to be updated to either <b>Selected</b> or <b>Rejected</b> for
            further filtering
          </p>
          <Steps take={['select', 'rejectApplication']} of={of} party={party} />
        </Block>
      )}
      {of.stageCompletedApplication === 'Selected' && (
        <Block done>
          <p>
            Application has been viewed and has been <b>Selected</b> for further process.
          </p>
          {of.stageScheduleInterview === 'No Action Taken' && <Steps take={['withdraw']} of={of} party={party} />}
        </Block>
      )}
    </>
  )
}

/**
 * The first two blocks exclude each other, as they test one field for two values; at 'No Action
 * Taken' an applicant sees neither. The documents block depends on takesDocuments instead and can
 * stand beside either. It counts as done with one stored file or with a successful verification.
 * The double negation matters in the markup: with an empty file list, a bare length would be
 * printed as 0.
 */
const Scheduling = ({ of, party, open }: Reading) => (
  <>
    {of.stageScheduleInterview === 'No Action Taken' && party === 'office' && (
      <Block>
        <p>Please schedule the interview to proceed further</p>
        <Opens form="schedule" label="Schedule and Assign Interview" open={open} />
      </Block>
    )}
    {of.stageScheduleInterview === 'Assigned' && (
      <Block>
        {of.interviewDateTime ? (
          <>
            <Details
              of={[
                ['Scheduled interview on : ', formatAtSchool(of.interviewDateTime)],
                ['Contact person for interview : ', of.interviewTeacherName],
              ]}
            />
            <h3 class="font-semibold">Documents required for Interview: </h3>
            <p class="text-sm">{of.interviewDocs}</p>
          </>
        ) : (
          <p>Interview to be scheduled</p>
        )}
      </Block>
    )}
    {takesDocuments(of) && (
      <Block done={!!of.attachURLMulti?.length || of.stageDocumentVerification === 'Successful'}>
        <p>Supporting documents that the school has asked for</p>
        {mayHandIn(of, party) && <Opens form="documents" label="Load Documents" open={open} />}
        {!!of.attachURLMulti?.length && <h3 class="font-semibold">Supporting Documents Loaded for Student</h3>}
        <StoredFiles files={of.attachURLMulti} />
      </Block>
    )}
  </>
)

/**
 * Gives at most one block, chosen by stageInterview. The checks run in order, and whatever matches
 * none of them ends in null.
 */
function Interview({ of, party, open }: Reading) {
  const isOffice = party === 'office'
  // Built once because two of the branches below show it. The markup element is made only when
  // there are notes, so Texts gets the empty value itself otherwise.
  const notes = (
    <Texts
      of={[['Internal Notes of the interview', of.interviewInternalNotes && <Html of={of.interviewInternalNotes} />]]}
    />
  )
  // The party is part of the condition, so an applicant at this stage passes on to the later
  // checks and gets no block. Until the interview is begun, the office can reopen the same
  // 'schedule' form that Scheduling offers.
  if (of.stageInterview === 'Interview yet to happen' && isOffice)
    return (
      <Block>
        <Buttons>
          <Opens form="schedule" label="Change Interview Date" open={open} />
          <StepButton step="beginInterview" of={of} party={party} />
          <MailButton mail="interview" of={of} />
        </Buttons>
      </Block>
    )
  // The office gets the form and anyone else the bare stage name. The hint disappears as soon as
  // internal notes exist. All three steps are listed whatever the state, because StepButton leaves
  // out those that mayTake refuses.
  if (of.stageInterview === 'Interview in Progress')
    return (
      <Block>
        {isOffice ? (
          <Opens form="interview" label="Update Interview Details" open={open} />
        ) : (
          <p>{of.stageInterview}</p>
        )}
        {isOffice && !of.interviewInternalNotes && (
          <p class="text-sm">Once it has internal notes, the student can be selected or rejected.</p>
        )}
        {notes}
        {of.interviewInternalNotes && asksForFee(of) && <Demand title="Note to sent to the parent" of={of} />}
        <Steps take={['endInterview', 'rejectStudent', 'withdraw']} of={of} party={party} />
      </Block>
    )
  // Catches every remaining stage, among them 'Interview yet to happen' for an applicant, so the
  // code below can assume a selected student.
  if (of.stageInterview !== 'Selected') return null
  // The office can correct the fee and mail the demand again until the documents are verified.
  // After that, and for an applicant, Buttons has no children and hides itself.
  return (
    <Block done>
      <p>
        Student has cleared the interview and has been <b>Selected</b> for further process.
      </p>
      {isOffice && notes}
      <Demand title="Note sent to the parent" of={of} />
      <Buttons>
        {isOffice && of.stageDocumentVerification !== 'Successful' && (
          <>
            {/* A slip in the fee would otherwise be asked for, and stay. */}
            <Opens form="interview" label="Update Interview Details" open={open} />
            <MailButton mail="selection" of={of} />
          </>
        )}
      </Buttons>
    </Block>
  )
}

/**
 * The fee note, the amount and the due date. The title comes from the caller because the same box
 * serves twice: as the note still to be sent while the interview is in progress, and as the note
 * sent once the student is selected.
 */
const Demand = ({ title, of }: { title: string; of: Application }) => (
  <div class="grid gap-2 rounded-field bg-base-200 p-3 text-sm">
    <h3 class="font-semibold text-base">{title}</h3>
    <Html of={of.paymentDetails} />
    <Details
      of={[
        ['Net Amount to pay for Admission : ', formatAmount(of.paymentAmount)],
        ['Due date for payment of admission fee is : ', formatDay(of.paymentDateTime)],
      ]}
    />
  </div>
)

/**
 * The fee block depends on asksForFee and is for both parties; the verification blocks below it
 * are for the office. Two receipt fields are in play: paymentReceiptNoParent marks the fee block
 * as done, while paymentReceiptNo belongs to the verification and appears in Findings.
 */
function Verification({ of, party, open }: Reading) {
  // False for an applicant, so both comparisons with a stage name fail. With 'Successful' in the
  // record, the office gets 'Successful' here and an applicant gets false and no verification
  // block.
  const stage = party === 'office' && of.stageDocumentVerification
  // At 'To be verified' the hint stays until both the notes and the receipt number are there:
  // notes alone don't remove it. The two steps below it still go through mayTake one by one.
  return (
    <>
      {asksForFee(of) && (
        <Block done={!!of.paymentReceiptNoParent || of.stagePayment === 'Successful'}>
          {mayHandIn(of, party) ? (
            <>
              <p>Enter payment details if done</p>
              <Opens form="payment" label="Enter Payment details" open={open} />
            </>
          ) : (
            <p>The school has verified the documents and the payment.</p>
          )}
          <Details sparse of={[['Fee Paid details: ', of.paymentReceiptNoParent]]} />
        </Block>
      )}
      {stage === 'To be verified' && (
        <Block>
          <h3 class="font-semibold">Documents and Payments Verification</h3>
          <Opens form="verification" label="Update Documents Verification Details" open={open} />
          {!(of.notesForDocs && of.paymentReceiptNo) && (
            <p class="text-sm">Once it has notes and a receipt number, the documents can be verified or rejected.</p>
          )}
          <Steps take={['verify', 'rejectDocuments']} of={of} party={party} />
          <Findings of={of} />
        </Block>
      )}
      {stage === 'Successful' && (
        <Block done>
          <p>
            All the documents and payments have been verified and validated and has been <b>Selected</b> for further
            process.
          </p>
          <Findings of={of} />
          {/* Only where the connection broke between verifying and accepting. */}
          <Steps take={['acceptPayment']} of={of} party={party} />
        </Block>
      )}
    </>
  )
}

/**
 * What the office recorded while verifying, shown both before and after the decision. The payment
 * time is written in the time zone of the reader's browser, with the zone named, and is left
 * undefined when no date was recorded.
 */
const Findings = ({ of }: { of: Application }) => (
  <>
    {of.notesForDocs && <Html class="text-sm" of={of.notesForDocs} />}
    <Details
      sparse
      of={[
        ['Receipt number', of.paymentReceiptNo],
        ['Fees paid on', of.feePaidDateTime?.toLocaleString('en', { dateStyle: 'full', timeStyle: 'long' })],
      ]}
    />
  </>
)

/**
 * Reads two independent fields, so blocks can add up. With the payment 'Successful' and the
 * admission 'To be admitted', the office sees the completed payment and the admit step, while an
 * applicant sees the payment alone.
 */
const Admission = ({ of, party }: Reading) => (
  <>
    {of.stagePayment === 'Payment Due' && (
      <Block>
        <p>
          <b>Payments due</b> Please pay within the stipulated time to complete Admissions
        </p>
        <Steps take={['withdrawUnpaid']} of={of} party={party} />
      </Block>
    )}
    {of.stagePayment === 'Successful' && (
      <Block done>
        <p>Verification and Payment completed</p>
      </Block>
    )}
    {of.stageAdmission === 'To be admitted' && party === 'office' && (
      <Block>
        <h3 class="font-semibold">Admission Details</h3>
        <p>Admission process completed - Select to Notify Parents</p>
        <Steps take={['admit']} of={of} party={party} />
      </Block>
    )}
    {of.stageAdmission === 'Admitted Successfully' && (
      <Block done>
        <h3 class="font-semibold">Admission Successfully Complete</h3>
      </Block>
    )}
  </>
)
