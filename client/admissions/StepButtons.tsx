/*
 * Turns the name of a step or a mail into a button that asks first, then sends, then says what
 * happened. The wording lives in two tables, `offers` for steps and `letters` for mails; the
 * components look up an entry and pass its parts to ActionButton. A step goes out through sendStep
 * and may bring a following step and a mail with it, whereas a mail button changes no stage and
 * goes through sendMail. Whether a step appears is decided by mayTake, not by the tables.
 */
import { Mail } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Application } from '../../contract/admissions/application.ts'
import { isOutdated, type MailName } from '../../contract/admissions/mails.ts'
import { mayTake, type Party, type StepName, stageSteps } from '../../contract/admissions/stages.ts'
import { formatAtSchool } from '../../contract/days.ts'
import { type Asking, asking } from '../core/work/actions.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { schoolOf, sendMail, sendStep } from './application.ts'

/**
 * Everything a step button says and sends along, apart from the step's own name, which is the key
 * in `offers`.
 */
interface Offer {
  label: string
  /**
   * A text question answers with the reason that was typed, a plain confirmation with true.
   * StepButton tells the two apart before sending.
   */
  ask: Asking<string | true>
  /** The title of what is said afterwards, and its text. */
  done: string
  /**
   * Shown under the title when sending the step brought back no text of its own.
   */
  hint?: string
  /** The step that follows at once, and the mail that tells of it. */
  next?: 'selectStudent' | 'acceptPayment'
  mail?: 'receipt' | 'rejection' | 'welcome'
}

/**
 * Shared by three offers. It has no label, so each must add its own; two of them also add the
 * 'rejection' mail, and rejecting the documents does not.
 */
const rejecting = {
  ask: asking.text('Reject Reason', {
    label: 'Reason',
    text: 'The family reads it in its application, with your name. This can’t be taken back.',
  }),
  done: 'Application Rejected!',
}
/**
 * Shared by the ordinary withdrawal and the one for an unpaid fee, which differ just in their
 * labels.
 */
const withdrawing = {
  ask: asking.text('Are you sure?', { label: 'Please leave us a reason' }),
  done: 'Application Withdrawn!',
}
/**
 * A complete offer that acceptPayment uses as it is. The verify step adds `next`, so one
 * confirmation runs both steps; when the second is left over, its button asks the same question
 * again.
 */
const paying = {
  label: 'Documents and Payments Verified Successfully',
  ask: asking.sure('You want to verify payments for this application!', 'Yes, Verify Payments!'),
  done: 'Payment Accepted!',
}

/**
 * Keyed by step name: `satisfies` rejects an unknown step or a missing label, yet keeps the exact
 * keys for the Step type below. selectStudent has no entry because it is sent just as the follower
 * of endInterview and has no button.
 */
const offers = {
  submit: {
    label: 'Make it final and submit',
    ask: asking.sure('You will not be able to do any changes on this application!', 'Yes, Submit Application!'),
    done: 'Application Submitted!',
    mail: 'receipt',
  },
  select: {
    label: 'Select Application',
    ask: asking.sure('You want to select this application!', 'Yes, Select Application!'),
    done: 'Application Selected!',
  },
  rejectApplication: { ...rejecting, label: 'Reject Application', mail: 'rejection' },
  withdraw: { ...withdrawing, label: 'Withdraw Application' },
  beginInterview: {
    label: 'Begin Interview',
    ask: asking.sure('You want to begin this interview!', 'Yes, begin interview!'),
    done: 'Success!',
    hint: 'Please fill in interview result.',
  },
  endInterview: {
    label: 'Select Student',
    ask: asking.sure('You want to select this student!', 'Yes, Select Student!'),
    done: 'Student Selected!',
    next: 'selectStudent',
  },
  rejectStudent: { ...rejecting, label: 'Reject Student', mail: 'rejection' },
  verify: { ...paying, next: 'acceptPayment' },
  acceptPayment: paying,
  rejectDocuments: { ...rejecting, label: 'Rejected' },
  withdrawUnpaid: { ...withdrawing, label: 'Withdraw' },
  admit: {
    label: 'Select Student and send note to parent',
    ask: asking.sure(
      'All the documents are provided and payments are completed. Send a note to parents. !',
      'Yes, Admit Student!',
    ),
    done: 'Admission Successful!',
    mail: 'welcome',
  },
} satisfies Partial<Record<StepName, Offer>>

/**
 * Narrower than StepName on purpose of lookup: a step without an entry in `offers` fails to
 * compile instead of giving undefined at run time.
 */
type Step = keyof typeof offers

/** Long words take a second line on a phone. */
export const roomy = 'h-auto min-h-10 max-w-full py-1.5 *:shrink-0'

/**
 * A step that isn't allowed renders nothing, so a row can end up without children. It then hides,
 * and leaves no gap in the block around it.
 */
export const Buttons = ({ children }: { children: ComponentChildren }) => (
  <div class="flex flex-wrap gap-2 empty:hidden">{children}</div>
)

/** Shows only while this party can take the step. */
export function StepButton({ step, of, party }: { step: Step; of: Application; party: Party }) {
  // This check lets callers list every step that could fit a stage without testing each one. Take
  // it out and StagePanel would show buttons for steps that the party can't take.
  if (!mayTake(step, of, party)) return null
  // The wider type is needed because the entries differ: reading `hint`, `next` or `mail` from
  // their exact types wouldn't compile where an entry lacks them.
  const offer: Offer = offers[step]
  // Steps for which stageSteps names a reason get the soft look and red text. The question itself
  // comes from the offer, so the two tables have to agree.
  const ends = !!stageSteps[step].reason
  // A confirmation's true becomes undefined and a typed reason is passed on unchanged, so sendStep
  // never gets a boolean. Afterwards the text it returned wins over the hint: beginInterview
  // without a returned text says 'Please fill in interview result.', submit without one says
  // nothing more.
  return (
    <ActionButton<string | true, string | undefined>
      label={offer.label}
      look={ends ? 'soft' : 'primary'}
      class={`${roomy} ${ends ? 'text-error' : ''}`}
      ask={offer.ask}
      run={answer => sendStep(of, step, answer === true ? undefined : answer, { next: offer.next, mail: offer.mail })}
      done={said => [offer.done, said ?? offer.hint ?? '']}
    />
  )
}

/**
 * The buttons follow the order of `take`. Each step is its own key, so a step must not be listed
 * twice.
 */
export const Steps = ({ take, of, party }: { take: Step[]; of: Application; party: Party }) => (
  <Buttons>
    {take.map(step => (
      <StepButton key={step} step={step} of={of} party={party} />
    ))}
  </Buttons>
)

/**
 * Takes the text when the table is built and the application when the button is rendered, so the
 * question names the address the record holds at that moment.
 */
const toRecipient = (text: string) => (of: Application) =>
  asking.sure(text + of.contactEmail, 'Yes, send.', 'Send Mail')

/**
 * The counterpart of Offer for mails. It needs no closing text, since MailButton says the same
 * after each one.
 */
interface Letter {
  label: string
  /**
   * A function, unlike the question in Offer, because it can name the recipient of this
   * application.
   */
  ask: (of: Application) => Asking<true>
  /** What has to be entered before it says anything. */
  lacks?: (of: Application) => string | false
}

/**
 * An entry without `lacks`, such as 'selection', is held back just by a missing contact e-mail.
 */
const letters = {
  interview: {
    label: 'Send Email for Interview',
    ask: toRecipient('You will send Email note for this interview to '),
    // The checks run in order: no date gives the first text, a date in the past the second, and a
    // date ahead gives false, which means no objection. At 11:00 an interview set for 10:00 the
    // same day is refused and one for 12:00 is not. The second check can rely on the date because
    // a missing one has already returned its text.
    lacks: ({ interviewDateTime: at }) =>
      (!at && 'Please enter the date of the interview first.') ||
      (at! < new Date() && `${formatAtSchool(at)} is over. Please correct the date of the interview first.`),
  },
  selection: {
    label: 'Send Email Confirmation and Payment demand',
    ask: toRecipient('You will send Email note for paying admission fee as the student is selected '),
  },
  note: {
    label: 'Send other Comm note to parent',
    ask: () => asking.sure('Other communication note will be sent to the parents. !', 'Yes, send it!'),
    lacks: of => !of.othComm && 'Please add the note first.',
  },
} satisfies Partial<Record<MailName, Letter>>

/**
 * Doesn't look at the party, so callers show it to the office alone. The warning about an outdated
 * mail stands above the button and doesn't block it, as sending again is the remedy.
 */
export function MailButton({ mail, of }: { mail: keyof typeof letters; of: Application }) {
  const { label, ask, lacks }: Letter = letters[mail]
  // A missing address is reported before anything that `lacks` finds, so the reader gets one
  // reason at a time.
  return (
    <>
      {isOutdated(mail, of, schoolOf(of)) && (
        <p class="alert alert-warning alert-soft w-full" role="status">
          This has changed since it was mailed. The family has the old mail: please send it again.
        </p>
      )}
      <ActionButton
        label={label}
        icon={Mail}
        look="soft"
        class={roomy}
        refused={of.contactEmail ? lacks?.(of) : 'The application has no contact e-mail.'}
        ask={ask(of)}
        run={() => sendMail(of, mail)}
        done={['Mail Sent!', '']}
      />
    </>
  )
}
