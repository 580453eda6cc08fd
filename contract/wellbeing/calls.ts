import {
  day,
  either,
  employeeId,
  longText,
  method,
  number,
  object,
  oneOf,
  optional,
  publication,
  school,
  studentId,
  unheeded,
  yesNo,
} from '../args.ts'
import { type AnswerName, answerNames, places } from './checkIn.ts'

/** What the service heeds of a `CheckIn`. */
const askedAbout = object({
  gdfDt: day,
  gdfFlgType: oneOf('Pre', 'Post'),
  staff: optional(yesNo),
  staffId: optional(employeeId),
  student1: optional(yesNo),
  studentId1: optional(studentId),
  student2: optional(yesNo),
  studentId2: optional(studentId),
  student3: optional(yesNo),
  studentId3: optional(studentId),
})

const answer = optional(either(longText, number))
const checkInAnswers = Object.fromEntries(
  places.flatMap(place => Object.values(answerNames(place)).map(name => [name, answer])),
) as Record<AnswerName, typeof answer>

export const methods = {
  /** Brings the profile's list of campaigns to answer up to date. */
  chkcampPresent: method([unheeded]),
  /** Keeps a check-in, and notes on the profile that this half of the day is answered. */
  gdfUpdate: method([
    object({ ...checkInAnswers, sparm: askedAbout, schoolID: school, creationDate: unheeded, regDate: unheeded }),
  ]),
}

export const publications = {
  /** Campaigns to which the signed-in user has yet to respond. Of their lists of targets only what stands for the user. */
  camplistopen: publication([]),
}
