import {
  answers,
  anySchool,
  classId,
  count,
  either,
  form,
  listOf,
  longText,
  method,
  number,
  object,
  oneOf,
  optional,
  publication,
  school,
  text,
  unheeded,
  yesNo,
} from '../args.ts'
import type { Doc } from '../collections.ts'
import { type Found, type IndexName, searchIndexes } from '../search.ts'
import type { HeldRows, LoadOutcome } from './load.ts'
import { NewSchool } from './newSchool.ts'
import type { PickEntry } from './pickLists.ts'

interface Listed {
  a: PickEntry[]
}

const searchProps = object({
  status: optional(yesNo),
  typeOfClass: optional(oneOf('Main', 'Other', 'BusRoute')),
  gradeId: optional(text),
  page: optional(count),
})

const data = listOf(listOf(optional(either(longText, number, yesNo)), 100), 20_000)
const batch = { type: optional(unheeded), schl: school, data }

export const methods = {
  /** What a search index that runs on the server finds in the asker's school. */
  search: method([oneOf(...(Object.keys(searchIndexes) as IndexName[])), text, searchProps], answers<Found<Doc>>()),
  /** Answers the connection probe with the client's own time. */
  'connectivity.ping': method([number], answers<number>()),
  /** The key of the vendor's web map; empty when the service has none. */
  gapu: method([], answers<string>()),
  /** Makes the school with its administrator, whose sign-in name is the school code followed by "Admin". */
  insScl: method([form(NewSchool)]),
  /** Removes the school and everything that belongs to it, for good. */
  deleteSchool: method([object({ schoolId: school })]),
  /** Lists on every student's record the classes, groups and bus routes that have the student. */
  updStdCurrCls: method([school]),
  /** Gathers anew the numbers that get the school's short messages. */
  createNotificationListSklOn: method([school]),

  // Sheets. Good rows are stored even where others are refused.

  load: method([object({ ...batch, dtype: text, cls: optional(classId) })], answers<LoadOutcome>()),
  loadmarks: method(
    [object({ ...batch, dtype: oneOf('Results'), msgFrom: optional(unheeded) })],
    answers<LoadOutcome>(),
  ),
  loadevents: method(
    [object({ ...batch, dtype: oneOf('Events'), msgFrom: optional(unheeded) })],
    answers<LoadOutcome>(),
  ),
  returnData: method([object({ schl: school, dtype: text, cls: optional(classId) })], answers<HeldRows>()),
  returnData1: method([object({ schl: school, dtype: oneOf('Events') })], answers<HeldRows>()),

  // The lists from which a school's forms choose

  /** Students by `studentID`, employees by `teacherID`; with `teachListKey` by the id of their record. */
  stdList: method([school], answers<Listed>()),
  teachList: method([school], answers<Listed>()),
  teachListKey: method([school], answers<Listed>()),
  /** Classes, groups and bus routes; `valuel` is the kind. */
  classList: method([school], answers<Listed>()),
  subList: method([school], answers<Listed>()),
  termList: method([school], answers<Listed>()),
  /** Bus stops by the id of their record. */
  locList: method([school], answers<Listed>()),
  badgeList: method([school], answers<Listed>()),
  /** Kinds of classes and groups: value to label. */
  getClsCat: method([], answers<Record<string, string>>()),
  /** What employees are, and the groups that they belong to. */
  getEmpCat: method([], answers<{ empDsg: PickEntry[]; empCat: PickEntry[] }>()),
  getSchlDept: method([], answers<{ dept: PickEntry[] }>()),
  getSchlLoc: method([], answers<{ loc: PickEntry[] }>()),
}

export const publications = {
  /** What everyone may know of a school: its record without secrets, its switches, web page and news. */
  sklweb: publication([anySchool]),
  /** The same without the news. */
  sklwebmini: publication([anySchool]),
  /** The signed-in user's own school. */
  schools: publication([]),
  /** The classes, groups and bus routes that the signed-in user may open. */
  classes1: publication([optional(unheeded)]),
  /** One class, group or bus route. */
  classesone: publication([classId]),
  /** What the school has defined of one kind, such as its badges. */
  schoolsother: publication([school, text]),
  /** All schools with their switches, for the service's operator. */
  adminSchool: publication([]),
  /** What the service counts of the school every night, for its management. */
  admindsh: publication([]),
}
