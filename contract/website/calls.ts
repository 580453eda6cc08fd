import { answers, anySchool, form, id, method, publication, school } from '../args.ts'
import { Query } from './query.ts'

export const methods = {
  /** Mails a question to the support team, and to the school that it is for. */
  sendEmailQuery: method([form(Query)]),
  /** The telephone number and mail address of a school's office. */
  getsklcontact: method([anySchool], answers<{ ph?: string; mail?: string } | undefined>()),
  /** Whether the school takes applications, and for which classes. */
  chkAdm: method([anySchool], answers<{ open: boolean; openFor?: string }>()),
  /** Sends a news item to everybody of the school as a message. */
  publishNewsSchl: method([id, school]),
}

export const publications = {
  /** The school's web page with all its news and thoughts of the day. */
  sklwebfull: publication([anySchool]),
  /** The groups and courses that the school shows to everyone. */
  course: publication([anySchool]),
  /** The asker's school, with its newsletter. */
  schoolA: publication([]),
}
