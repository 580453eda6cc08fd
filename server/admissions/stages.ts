/*
 * Moves an application from stage to stage and mails the applicant about it. updateStageStatus
 * matches the words it is sent to one step of the stageSteps table, has advance check and store
 * that step, may take a second step on the result, and then lets tellApplicant try the letter.
 * That path and sendIntMail both end in mailApplicant, which sends the letter and marks it on the
 * applications it fits.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Application } from '../../contract/admissions/application.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { asSent, interviewSubject, type MailName, mailNames, mailOf } from '../../contract/admissions/mails.ts'
import { type Party, pairsOf, type StepName, stageSteps } from '../../contract/admissions/stages.ts'
import { html, richText } from '../../contract/markup.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { limitLettersTo, send } from '../core/outgoing/outbox.ts'
import type { Records } from '../core/records/records.ts'
import { anyone, type Context, type Handlers, Refused, wrong } from '../core/rights/access.ts'
import { takeStep } from '../core/rights/steps.ts'
import { writerOf } from '../core/rights/writer.ts'
import { attemptFrom } from '../core/signIn/limits.ts'
import { assertOpen, hasAddress } from './applications.ts'
import { partyTo } from './rules.ts'

/** `by` is the name of who rejects. */
export function advance(store: Records, of: Application, name: StepName, party: Party, note = '', by?: string) {
  const { sets, reason, ready } = stageSteps[name]
  // Gives the status that follows from the present one for this party. It goes into the update
  // below, after the step's own checks for readiness and reason.
  const applicationStatus = takeStep(stageSteps, name, of.applicationStatus, [party])
  if (ready && !ready(of)) throw wrong('The application is not ready for this step.')
  if (reason && !note.trim()) throw wrong('Please give a reason.')
  // `reason` holds the name of the field that takes the note, hence the computed key. The name of
  // who rejects is stored only beside a rejectNote.
  const said = { ...(reason && { [reason]: note.trim() }), ...(reason === 'rejectNote' && { rejectedBy: by }) }
  // The new status comes last in the spread, so neither `sets` nor a reason field can override it.
  // The stored application is returned because a following step has to start from it.
  return store.update(Applications, of._id, { set: { ...sets, ...said, applicationStatus } })
}

/** Nothing is set but by a step of the table. Its reason and the name beside it are the only free words. */
function stepIn(pairs: (string | undefined)[]) {
  // The two free words sit at index 3 and index 5. They are put back into each candidate step
  // below, so that the comparison covers everything else.
  const [, , , note, , userName] = pairs
  // Shorter steps leave later places undefined. Without this filter their pairs would not equal
  // those of the table.
  const told = pairs.filter(each => each !== undefined)
  const names = Object.keys(stageSteps) as StepName[]
  const name = names.find(each => isDeepStrictEqual(pairsOf(each, note, userName), told))
  if (!name) throw new Refused()
  return { name, note }
}

function mailApplicant(context: Context, mail: ReturnType<typeof mailOf>) {
  const { everything, connection } = context
  const { schoolId, emailCheck } = mail
  // One address may have several applications at the same school, so the letter is checked against
  // each of them and may be marked on more than one.
  const theirs = everything.find(Applications, { schoolId }).filter(each => hasAddress(each, emailCheck))
  const schoolName = everything.get(Schools, schoolId)?.schoolName ?? ''
  // Builds the letter anew from the application and compares it whole. A text with even one word
  // changed is no longer the named mail.
  const is = (name: MailName, of: Application) => isDeepStrictEqual(mailOf(name, of, schoolName), mail)
  if (partyTo(context, schoolId) === 'applicant') {
    // An applicant can ask for nothing but the unaltered receipt of an application that stands at
    // Submitted. Other parties may send their own wording, as long as the address belongs to an
    // application.
    if (!theirs.some(of => of.applicationStatus === 'Submitted' && is('receipt', of))) throw new Refused()
    attemptFrom(connection.address, 'receipt')
    limitLettersTo(emailCheck)
  } else if (!theirs.length) throw wrong('No application has this e-mail address.')
  // The school's extra text for interviews is recognised by the subject line and added after the
  // message. It is not part of `mail`, so the comparison by `is` still holds.
  const options = mail.msub === interviewSubject ? everything.first(SchoolOptions, { schoolId }) : undefined
  const body = html`${richText(mail.msg)}${richText(options?.admitMessageForInterview)}`
  send(everything, { by: 'mail', to: emailCheck, subject: mail.msub, body })
  // A letter in free wording matches no name here. It is sent all the same, but leaves no mark.
  for (const of of theirs)
    for (const name of mailNames)
      if (is(name, of)) everything.update(Applications, of._id, { set: { [`mailed.${name}`]: asSent(mail) } })
}

/** The step stands whatever becomes of its mail. Answers what to say of that. */
function tellApplicant(context: Context, id: string, name: MailName) {
  const { everything } = context
  // Read again after the step, so that the letter is built from the application as it now stands.
  const of = everything.need(Applications, id)
  if (!of.contactEmail) return 'No mail was sent. The application has no contact e-mail.'
  try {
    everything.attempt(() =>
      mailApplicant(context, mailOf(name, of, everything.get(Schools, of.schoolId)?.schoolName ?? '')),
    )
    return 'Mail Sent!'
  } catch (error) {
    // A refusal becomes part of the answer. Any other error is thrown on and fails the call.
    if (!(error instanceof Refused)) throw error
    return `No mail was sent. ${error.message}`
  }
}

export const methods: Handlers = {
  updateStageStatus: anyone((context, applicationID, _id, ...rest) => {
    // The last argument is taken off as the options, so a caller has to fill that place. Otherwise
    // the last word of the step would be lost from the pairs.
    const also = rest.pop() as { next?: StepName; mail?: MailName } | undefined
    const pairs = rest as (string | undefined)[]
    const { everything } = context
    const application = everything.first(Applications, { _id, applicationID })
    if (!application) throw new Refused()
    const { name, note } = stepIn(pairs)
    const party = partyTo(context, application.schoolId)
    if (name === 'submit' && party === 'applicant') assertOpen(everything, application.schoolId)
    const by = party === 'office' ? writerOf({ ...context, store: everything }).name : undefined
    const after = advance(everything, application, name, party, note, by)
    // The second step starts from `after` and gets no note, so a step that needs a reason is
    // refused here.
    if (also?.next) advance(everything, after, also.next, party)
    return also?.mail && tellApplicant(context, _id, also.mail)
  }),

  sendIntMail: anyone(mailApplicant),
}
