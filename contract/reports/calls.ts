import { answers, classId, method, object, school, unheeded, yesNo } from '../args.ts'
import type { IdCards } from './idCards.ts'
import type { ClassRow, EmployeeRow, List, SmsRow, StudentRow } from './lists.ts'

const ofSchool = method([object({ school })], answers<string>())
const ofClass = method([object({ school, cls: classId })], answers<string>())
const list = <Row>() => method([school], answers<List<Row>>())

export const methods = {
  // Records with data missing. These and the next two groups answer markup.
  empstatus: ofSchool,
  clsstatus: ofSchool,
  stdstatus: ofSchool,

  // Summaries
  empsumm: ofSchool,
  /** With `all`, the inactive classes too. */
  clssumm: method([object({ school, all: yesNo })], answers<string>()),
  stdsumm: ofSchool,
  splStdsumm: ofSchool,
  stdParentSameSumm: ofSchool,

  // Of one class, or of "ALL"
  clsStudentlist: ofClass,
  clsTeacherlist: ofClass,
  clsStudentHealth: ofClass,

  // Rows for tables
  repTabularStudent1Data: list<StudentRow>(),
  repTabularStudentLeftData: list<StudentRow>(),
  repTabularStudentAddData: list<StudentRow>(),
  repTabularteacher1Data: list<EmployeeRow>(),
  repTabularSMSData: list<SmsRow>(),
  repTabularClassStdData: list<ClassRow>(),
  repTabularClassTeachData: list<ClassRow>(),

  // Identity cards
  getDataId: method([school, unheeded], answers<IdCards>()),
  /** The `ticket` without which their workbook's address gives nothing. It works once, within a minute. */
  getDataIdTicket: method([school], answers<string>()),
}

export const publications = {}
