import {
  answers,
  anySchool,
  day,
  either,
  form,
  id,
  longText,
  markup,
  method,
  object,
  oneOf,
  optional,
  publication,
  school,
  text,
} from '../args.ts'
import type { SchoolOpt } from '../setup/switches.ts'
import { type Application, NewApplication, type Status } from './application.ts'

export interface Retrieved {
  _id: string
  /** The application's number, and when it was made. */
  aId: string
  adata?: Date
  status: Status
}

const dayOrNone = either(day, oneOf(''))

export const methods = {
  /** Whether the school takes applications, and what it then tells applicants. */
  chkAdmOpt: method(
    [anySchool],
    answers<{ open: boolean } & Pick<SchoolOpt, 'admitEnd' | 'aboutSchool' | 'admitTerms' | 'admitTermsEligibility'>>(),
  ),
  /** Stores a draft. The number that counts is the one in the answer. */
  stage1Insert: method([form(NewApplication)], answers<{ appid: string; id: string; email?: string }>()),
  /** The applications with this number or this mail address that the password opens. */
  accessCodeAdm: method(
    [object({ accessCode: text, appid: text, email: text, schoolId: anySchool })],
    answers<{ open: 'yes' | 'no'; data: Retrieved[] }>(),
  ),
  /**
   * Takes a step: the application's number and id, then the step's pairs of field and value; at the end, the step that follows at
   * once, and the mail that tells the applicant. Answers what became of that mail.
   */
  updateStageStatus: method(
    [
      text,
      id,
      text,
      text,
      optional(text),
      optional(longText),
      optional(text),
      optional(text),
      optional(
        object({
          next: optional(oneOf('selectStudent', 'acceptPayment')),
          mail: optional(oneOf('receipt', 'rejection', 'welcome')),
        }),
      ),
    ],
    answers<string | undefined>(),
  ),
  /** Mails an applicant of the school. Others than the office can have only the receipt sent. */
  sendIntMail: method([object({ msg: markup, emailCheck: text, schoolId: anySchool, msub: text })]),
  /** The applications for a year that were made within these days. What is empty sets no limit. */
  getAdmissionData: method(
    [object({ schoolId: school, startDate: dayOrNone, endDate: dayOrNone, year: text })],
    answers<Application[]>(),
  ),
}

export const publications = {
  schoolAdmitOpts: publication([anySchool]),
  admissionStuentRecord: publication([school]),
  /** One application, for whoever knows its id. A saved address doesn't tell the school, so the id alone decides. */
  admissionStuentRecordOne: publication([anySchool, id]),
}
