/*
 * Writes the mails that a school sends to an applicant, and tells whether one already sent still
 * says what it would say now. Each entry of `mails` turns an application and the school's name
 * into a subject and a body; `mailOf` adds the address and the school's code to make the argument
 * for `sendIntMail`. `asSent` reduces that to the text kept in `mailed`, and `isOutdated` writes
 * the mail afresh and compares. Any change of wording here therefore makes copies sent earlier
 * count as outdated.
 */
import { formatAtSchool, formatDay } from '../days.ts'
import { html, type Markup, richText } from '../markup.ts'
import { type Application, studentNameIn } from './application.ts'

/**
 * `school` is the name to print; the code of the school is in `of.schoolId`.
 */
type Writing = (of: Application, school: string) => { subject: string; body: Markup }

/** Strangers write it, and the school mails it: a name leads nowhere, stays on its line and is no letter of its own. */
const wardIn = (of: Application) =>
  studentNameIn(of)
    .replace(/[\s@:/\\]+/g, ' ')
    .replace(/\.(?=\S)/g, '. ')
    .slice(0, 80)
    .trim()

const signed = (school: string) => html`From <br><br>${school} Team.<br><br>`
/**
 * Fits into the middle of a sentence. The name passes through `wardIn`, which turns 'A.B. C' into
 * 'A. B. C'.
 */
const reference = (of: Application, school: string) =>
  html`your application(${of.applicationID}) for Admission to ${school} for your ward ${wardIn(of)}`

/**
 * Kept as a constant so that whatever compares subjects follows a change of wording.
 */
export const interviewSubject = 'Interview for Admission'

/** All that a school writes to an applicant. */
const mails = {
  // The link is built from the school's code, not its name.
  receipt: (of, school) => ({
    subject: 'Admission application receipt',
    body: html`${[
      html`Dear Parent,<br><br>We have received ${reference(of, school)}. We will get back to you soon with next steps in the process.`,
      html`<br><br>You can <a href="/applyadmission/${of.schoolId}?find=1">access the application</a> using the email id or application number along with the password you had entered while creating the form.`,
      html`<br><br>${signed(school)}`,
    ]}`,
  }),

  // Doesn't mention `rejectNote`: the reason the office enters isn't told in this mail.
  rejection: (of, school) => ({
    subject: 'Admission application - rejected',
    body: html`Dear Parent,<br><br>We regret to inform you that we cannot take forward ${reference(of, school)}.<br><br>${signed(school)}`,
  }),

  // `interviewDocs` is taken out with a default because its length is read below, which would
  // throw on a missing value. Texts of up to three characters, such as 'n/a', count as no
  // documents, while 'none' would be printed.
  interview: ({ interviewDocs = '', ...of }, school) => ({
    subject: interviewSubject,
    body: html`${[
      html`Please refer to ${reference(of, school)}. `,
      html`We have scheduled an Interview for your ward on ${formatAtSchool(of.interviewDateTime, 'YYYY-MM-DD h:mm a')}.`,
      of.interviewTeacherName && html` Meet ${of.interviewTeacherName} for the interview.`,
      interviewDocs.length > 3 && html`<br>Please bring the following documents for interview - ${interviewDocs}.`,
      html`<br>Please contact staff for more information or queries.<br><br>${signed(school)}`,
    ]}`,
  }),

  // The due date and the details are each included only when set. `paymentAmount` isn't mentioned,
  // so changing it alone doesn't make this mail outdated.
  selection: (of, school) => ({
    subject: `Selected for Admission - ${of.applicationID}`,
    body: html`${[
      html`Congratulations to your ward ${wardIn(of)} for getting selected for admissions to ${school}, subject to paying of fees. `,
      html`Please pay fees${of.paymentDateTime && ` by ${formatDay(of.paymentDateTime, 'YYYY-MM-DD')}`} to confirm the seat. `,
      html`Please contact school if you need more information.<br><br>`,
      of.paymentDetails && html`<p>${richText(of.paymentDetails)}</p><br><br>`,
      signed(school),
    ]}`,
  }),

  welcome: (of, school) => ({
    subject: `Welcome to ${school} family`,
    body: html`${[
      html`Congratulations to your ward  ${wardIn(of)}. We welcome you to ${school} family. `,
      html`We may require some more steps to be completed on joining school. We will keep you updated on next steps by mail. `,
      html`Please contact school if you need more information.<br><br>${signed(school)}`,
    ]}`,
  }),

  // The body is what the office wrote in `othComm`, after a line of reference and without the
  // usual signature.
  note: (of, school) => ({
    subject: `Communication from ${school}`,
    body: html`Reference Admission Application ${of.applicationID} for ${wardIn(of)}<br>${richText(of.othComm)}`,
  }),
} satisfies Record<string, Writing>

/**
 * `satisfies` checks the entries without widening their keys, so this is a union of the actual
 * names.
 */
export type MailName = keyof typeof mails
export const mailNames = Object.keys(mails) as MailName[]

/** A mail as `sendIntMail` takes it. */
export function mailOf(name: MailName, of: Application, school: string) {
  const { subject, body } = mails[name](of, school)
  // Without a contact address `emailCheck` is empty, and the mail is still built; callers have to
  // look at it before sending.
  return { msg: String(body), emailCheck: of.contactEmail ?? '', schoolId: of.schoolId, msub: subject }
}

/** As the application keeps it. */
export const asSent = ({ emailCheck, msg }: ReturnType<typeof mailOf>) => `${emailCheck}: ${msg}`

/** Whether what the family has in writing isn't what the mail would say now. */
export const isOutdated = (name: MailName, of: Application, school: string) =>
  !!of.mailed?.[name] && of.mailed[name] !== asSent(mailOf(name, of, school))
