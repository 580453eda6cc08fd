import {
  answers,
  classId,
  form,
  id,
  listOf,
  method,
  object,
  oneOf,
  publication,
  school,
  studentId,
  text,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import { AnalysisRequest, type ClassAnalytics, type ClassAnalyticsChoices, type ClassStanding } from './analytics.ts'
import { SchemaResultFilter } from './job.ts'
import { NewMarkSheet } from './records.ts'
import { SheetRemark } from './resultSheets.ts'

const sheetOfClass = object({ classId, id })

export const methods = {
  /** Stores the marks of a test, always as a draft. */
  internalR2: method([form(NewMarkSheet)]),
  finalStdMarks: method([sheetOfClass, school]),
  /** Deletes a sheet that isn't final; a final one is removed directly. */
  delResult: method([object({ _id: id }), school]),
  /** Follows the removal of a final sheet, of which the teachers of its class are to hear. */
  intResNotify: method([id, oneOf('FinalDel')]),

  /** Prepares a report from the final sheets. */
  intResJob2: method([form(SchemaResultFilter)]),
  /** Gives each student the own part of a prepared report, hidden from the family. */
  loadStdMarks: method([sheetOfClass, school]),
  /** These two show, and delete, what was loaded from a prepared report. */
  statusStdMarks: method([sheetOfClass, school]),
  delStdMarks: method([sheetOfClass, school]),
  /** The same for the marks that these three texts name: class and section, year, reference. */
  statusMarks: method([listOf(text, 3), school]),
  delMarks: method([listOf(text, 3), school]),

  /** Deletes a student's sheet, or turns over the status that the asker sees. Answers what became of it. */
  chgStatus: method([id, school, oneOf('hide', 'del'), yesNo], answers<string>()),
  /** What isn't sent stays as it is. */
  updateComment: method([form(SheetRemark), was]),
  stdAnalytics: method(
    [object({ resCls: unheeded, reference: text, stdId: studentId, schoolId: school, classId, msgFrom: unheeded })],
    answers<ClassStanding>(),
  ),

  /** What there is to analyse: in the whole school, or for the route "classanalyticssingle" in the one class. */
  getRepAParm: method([school, text, text], answers<ClassAnalyticsChoices>()),
  getRepAParmA: method([form(AnalysisRequest)], answers<ClassAnalytics>()),
}

export const publications = {
  /** All marks sheets of a class. */
  intResList: publication([school, classId]),
  intResListOne: publication([school, classId, id]),
}
