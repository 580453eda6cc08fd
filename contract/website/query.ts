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
