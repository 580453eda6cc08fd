import {
  answers,
  classId,
  employeeId,
  id,
  listOf,
  method,
  moment,
  object,
  publication,
  school,
  studentId,
  unheeded,
  wasOn,
  yesNo,
} from '../args.ts'
import type { StaffRow } from './oneOnOne.ts'
import type { PtmHistoryEntry, PtmReport } from './ptm.ts'

export const methods = {
  /** Launches a feedback campaign, or hides one that is launched. */
  ptmins: method([id, wasOn]),

  /** Gives each student a record for the meeting. What was entered in one stays. */
  prepareSklPtm: method([id]),
  showSklPtm: method([id, unheeded, unheeded, unheeded, unheeded, yesNo]),
  ptmrep: method([id], answers<PtmReport>()),
  /** The student goes by the id of the record, or by the number in the school. */
  ptmStdDet: method([school, studentId], answers<PtmHistoryEntry[]>()),

  /** Histories as markup: of a student in one class, in all classes, and of an employee. */
  oneMainsumm: method([object({ skl: school, classId, id: studentId })], answers<string>()),
  oneMainStdsumm: method([object({ skl: school, id: studentId })], answers<string>()),
  oneMainStaffsumm: method([object({ skl: school, id: employeeId })], answers<string>()),
  onemainstafflist: method([school, moment], answers<{ staffl: StaffRow[]; stafflkey: string[] }>()),
}

export const publications = {
  /** Feedback campaigns that ask the asker, up to their last day. */
  ptmlistopen: publication([]),
  clsptm: publication([classId]),
  /** A campaign; for the staff of its class, with who has answered. */
  clsptmdetail: publication([id, school, unheeded]),

  ptmSchoolList: publication([]),
  ptmSchoolListActive: publication([]),
  /** The students' records of a meeting, and one of them. */
  ptmSchoolListOne: publication([id]),
  ptmSchoolUpdAns: publication([id]),

  /** Meetings to come: with the asker's students or led by the asker, and those of employees. */
  oneononeOpen: publication([moment, unheeded, unheeded]),
  oneononeStaffOpen: publication([moment, unheeded]),
  oneononecls: publication([school, classId]),
  oneononeRec: publication([school, id]),
  /** Of these employees, from that moment on. */
  oneononestaff: publication([school, moment, listOf(employeeId)]),
  oneononeStaffRec: publication([school, id]),
}
