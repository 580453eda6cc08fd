import {
  answers,
  calendarDate,
  day,
  id,
  method,
  object,
  oneOf,
  optional,
  pair,
  publication,
  school,
  text,
  textUpTo,
  unheeded,
} from '../args.ts'
import { meant } from '../meant.ts'
import type {
  IdTag,
  Movement,
  PushOutcome,
  SwipeReport,
  SwipingEmployee,
  SwipingStudent,
  TrackingChoices,
} from './tags.ts'

const holderKind = oneOf('Student', 'Staff')
/** An end that is left out is the other one; without both it is today. */
const range = object({ school, dt: pair(optional(calendarDate), optional(calendarDate)) })

export const methods = {
  tagList: method([school, holderKind], answers<IdTag[]>()),
  /** Binds a tag to a student or an employee, from that day on. */
  addTagToStudent: method([school, id, unheeded, textUpTo(100), day, holderKind]),
  disableTag: method([school, id, day, optional(meant)]),
  idreport1: method([range], answers<SwipeReport<SwipingStudent>>()),
  idreport2: method([range], answers<SwipeReport<SwipingEmployee>>()),
  getDataTracking: method([school], answers<TrackingChoices>()),
  tagTimeLine: method([school, oneOf('std', 'emp'), text, day], answers<{ res: Movement[] }>()),
  /** Send the holders of tags to the provider. */
  tagStdUpd: method([school], answers<{ res: PushOutcome }>()),
  tagEmpUpd: method([school], answers<{ res: PushOutcome }>()),
}

export const publications = {
  /** The tags that one person holds and has held. */
  getTag: publication([id, holderKind]),
}
