import {
  answers,
  anySchool,
  count,
  form,
  id,
  method,
  number,
  object,
  oneOf,
  optional,
  publication,
  school,
  text,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import type { Doc } from '../collections.ts'
import { type Found, type IndexName, searchIndexes } from '../search.ts'
import type { MessageUsage } from './figures.ts'
import { NewSchool } from './newSchool.ts'
import type { PickEntry } from './pickLists.ts'
import { SchlSmsGateway, SchlSmsTemplate, type SmsSetUp } from './sms.ts'

interface Listed {
  /** Missing when the asker has the list already. */
  a?: PickEntry[]
  /** Changes with the list. */
  version: string
}

/** Whose list, and the version of it that the asker has. */
const listing = [school, optional(text)] as const

const searchProps = object({
  status: optional(yesNo),
  typeOfClass: optional(oneOf('Main', 'Other', 'BusRoute')),
  gradeId: optional(text),
  page: optional(count),
})

export const methods = {
  /** What a search index that runs on the server finds in the asker's school. */
  search: method([oneOf(...(Object.keys(searchIndexes) as IndexName[])), text, searchProps], answers<Found<Doc>>()),
  /** Answers the connection probe with the client's own time. */
  'connectivity.ping': method([number], answers<number>()),
  /** The key of the vendor's web map; empty when the service has none. */
  gapu: method([], answers<string>()),
  /** Makes the school with its administrator, whose sign-in name is the school code followed by "Admin". */
  insScl: method([form(NewSchool)]),
  /** What has not been renewed for that year, in sentences. */
  leftBehind: method([school, text], answers<string[]>()),
  /** Removes the school and everything that belongs to it, for good. */
  deleteSchool: method([object({ schoolId: school })]),
  /** Gathers anew the numbers that get the school's short messages. */
  createNotificationListSklOn: method([school]),

  /** Files the school's newsletter, as it is now, under this title. */
  newsArch: method([text]),
  /** The messages sent lately. It also brings the school's figures up to date. */
  dashList: method([school, unheeded], answers<MessageUsage>()),

  // The school's provider of short messages

  getSMS: method([school], answers<SmsSetUp>()),
  /** A piece that is left empty stays as it is. */
  setSMSConfig: method([form(SchlSmsGateway), was], answers<SmsSetUp>()),
  /** Replaces the id that the school had for this kind of message. */
  setSMSTemplate: method([form(SchlSmsTemplate), was]),
  setSMSTemplateDel: method([id]),

  // The operator's

  schlListNew: method([], answers<{ schllist: PickEntry[] }>()),
  /** Gathers anew the numbers that get short messages, in every school. */
  createNotificationList: method([]),
  /** Forgets the access codes that work no longer. */
  cleanAccessCode: method([]),
  /** Tells everybody who has unread messages how many they are. */
  pushMsg: method([]),
  /** Reminds approvers of the messages that wait for them. */
  pushForApproval: method([]),
  /** Works out anew, from the role records, every account's school, roles and role list. */
  migOnce: method([]),

  // The lists from which a school's forms choose

  /** Students by `studentID`, employees by `teacherID`; with `teachListKey` by the id of their record. */
  stdList: method(listing, answers<Listed>()),
  teachList: method(listing, answers<Listed>()),
  teachListKey: method(listing, answers<Listed>()),
  /** Classes, groups and bus routes; `valuel` is the kind. */
  classList: method(listing, answers<Listed>()),
  subList: method(listing, answers<Listed>()),
  termList: method(listing, answers<Listed>()),
  /** Bus stops by the id of their record. */
  locList: method(listing, answers<Listed>()),
  badgeList: method(listing, answers<Listed>()),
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
  /** The same by its code. */
  schools1: publication([school]),
  /** The school's archived newsletters. */
  newsArch: publication([school]),
  getsmstemplate: publication([]),
  /** What the school has defined of one kind, such as its badges. */
  schoolsother: publication([school, text]),
  /** All schools with their switches, for the service's operator. */
  adminSchool: publication([]),
  /** What the service counts of the school every night, for its management. */
  admindsh: publication([]),
}
