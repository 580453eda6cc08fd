import {
  answers,
  classId,
  id,
  method,
  moment,
  object,
  oneOf,
  optional,
  publication,
  school,
  studentId,
  text,
  unheeded,
  yesNo,
} from '../args.ts'
import { batch } from '../sheets/calls.ts'
import type { LoadOutcome } from '../sheets/load.ts'
import type { MedicalSummary } from './summary.ts'

/** The record; the account, number and name of who asks, and when. */
const signed = [id, unheeded, unheeded, unheeded, unheeded] as const

const sender = { uUId: optional(unheeded), uId: optional(unheeded), uName: optional(unheeded), uDt: optional(unheeded) }

export const methods = {
  // Each hands an event on. Where it goes next is read from the record, whatever flag the call repeats.
  // The answer says how many were notified of that.
  infirmSendNurse: method([...signed, optional(unheeded)], answers<string>()),
  infirmSentByNurse: method([...signed, optional(unheeded)], answers<string>()),
  infirmSentByDr: method(signed, answers<string>()),
  infirmSendToParent: method(signed, answers<string>()),

  /** Shows a check-up to the family, or hides it. Answers how many were notified of that. */
  showMedicalRec: method([...signed, yesNo], answers<string>()),
  loadmedi: method([object({ ...batch, dtype: oneOf('Medical'), ...sender })], answers<LoadOutcome>()),
  /** A student's growth, observations and events. */
  rep1: method([studentId], answers<MedicalSummary>()),
}

export const publications = {
  infirmClass: publication([school, classId]),
  infirmSchool: publication([school]),
  infirmone: publication([school, id]),
  /** Those created between two moments. */
  infirmSchoolAdmin: publication([school, moment, moment]),
  infirmStd: publication([school, studentId]),
  /** The records of one kind about the students of a class. */
  clsstudentother: publication([classId, text]),
  studentotherMed: publication([studentId]),
}
