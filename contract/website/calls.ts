import { lines, type RecordOf, record, required, text, yesNo } from '../fields.ts'

/** A question that anybody may send, signed in or not. */
export const Query = record({
  name: text('Name'),
  address: text('Contact Address'),
  mobileNo: text('Mobile No'),
  mailID: text('Email Id'),
  message: required(lines('Message', 6, { max: 5000 })),
  /** Stands ticked until a person unticks it. */
  check: required(yesNo('Uncheck if you are human')),
  schoolId: text(),
})
export type Query = RecordOf<typeof Query>

export interface WebsiteMethods {
  /** Mails a question to the support team, and to the school that it is for. */
  sendEmailQuery(query: Query): void
  /** The telephone number and mail address of a school's office. */
  getsklcontact(school: string): { ph?: string; mail?: string } | undefined
  /** Whether the school takes applications, and for which classes. */
  chkAdm(school: string): { open: boolean; openFor?: string }
}

export interface WebsitePublications {
  /** The school's web page with all its news and thoughts of the day. */
  sklwebfull(school: string): void
  /** The groups and courses that the school shows to everyone. */
  course(school: string): void
}
