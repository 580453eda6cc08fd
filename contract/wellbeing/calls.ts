import {
  answers,
  classId,
  day,
  either,
  employeeId,
  form,
  id,
  listOf,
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
import { CampaignForm, type CampaignTarget } from './campaign.ts'
import { type AnswerName, answerNames, everybody } from './checkIn.ts'
import type { ChartItem, CommentGroup, HappyRow, HealthRow, HelpGroup, HistoryRow } from './reports.ts'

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
  everybody.flatMap(whom => Object.values(answerNames(whom)).map(name => [name, answer])),
) as Record<AnswerName, typeof answer>

const aCampaign = object({ school, mid: id })
const aPerson = object({ recId: id, name: unheeded, recType: oneOf('Student', 'Staff') })
const ofSchool = object({ schoolId: school, dt: unheeded, rtype: optional(oneOf('Staff')) })
const ofClass = object({ schoolId: school, dt: unheeded, classId })
/** From, to, students, staff. */
const extract = { aa1: day, aa2: day, aa3: yesNo, aa4: yesNo }
/** Those of `moodFlags`, and all. */
const moods = { aa5: yesNo, aa6: yesNo, aa7: yesNo, aa8: yesNo, aa9: yesNo, aaa: yesNo, aab: yesNo, aac: yesNo }

export const methods = {
  addCamp: method([form(CampaignForm)]),
  campLaunch: method([id, oneOf('progress', 'complete', 'abandon')]),
  /** The request or the reminder goes to those who have yet to respond. Says how many it reached. */
  campaignReminder: method([school, id, oneOf('First', 'Remind')], answers<string>()),
  /** With its questions, and without its answers. */
  cloneCampaign: method([aCampaign]),
  /** For services that keep a list of those who are asked: takes in who has joined the campaign's classes. */
  campaignrefresh: method([aCampaign]),
  creport: method([aCampaign], answers<string>()),
  /** As whom the asker may answer a campaign. */
  chkIfAns: method([id], answers<{ chk: boolean; idlist: CampaignTarget[] }>()),
  updAnsNew: method([
    object({
      masterId: id,
      keys: object({ id, type: oneOf('Student', 'Guardian', 'Staff'), name: unheeded }),
      qlist: listOf(object({ id, ans: optional(longText) }), 200),
    }),
    unheeded,
  ]),
  /** For services that keep the profile's list of campaigns: brings it up to date. */
  chkcampPresent: method([unheeded]),
  /** Keeps a check-in, and notes on the profile that this half of the day is answered. */
  gdfUpdate: method([
    object({ ...checkInAnswers, sparm: askedAbout, schoolID: school, creationDate: unheeded, regDate: unheeded }),
  ]),

  /** A person's check-ins, the newest first. */
  getgdfDataOne: method([school, aPerson], answers<HistoryRow[]>()),
  getgdfExcel: method([school, object({ ...extract, ...moods })], answers<{ rlist: HappyRow[] }>()),
  getgdfExcelHealth: method([school, object(extract)], answers<{ rlist: HealthRow[] }>()),
  /** 1 is for the school, 2 for its classes side by side. */
  getgdfChart: method([school, oneOf(1, 2)], answers<ChartItem[]>()),
  getgdfChartCls: method([school, listOf(classId, 500)], answers<ChartItem[]>()),
  gdfReportStaffStd: method(
    [
      object({
        selOpt: oneOf('Staff', 'Student'),
        studentId: optional(listOf(studentId, 100)),
        employeeId: optional(listOf(employeeId, 100)),
        userId: unheeded,
        schoolId: school,
      }),
    ],
    answers<ChartItem[]>(),
  ),
  gdfSchoolData: method([ofSchool], answers<ChartItem>()),
  gdfSchoolData1: method([ofSchool], answers<ChartItem[]>()),
  gdfSchoolData2: method([ofSchool], answers<{ data1: CommentGroup[] }>()),
  gdfSchoolData3: method([object({ schoolId: school, dt: unheeded })], answers<{ data1: HelpGroup[] }>()),
  gdfClassData: method([ofClass], answers<ChartItem>()),
  gdfClassData1: method([ofClass], answers<ChartItem[]>()),
  gdfClassData2: method([ofClass], answers<{ data1: CommentGroup[] }>()),
}

export const publications = {
  /** The school's campaigns, without their targets. */
  camplist: publication([]),
  /** A campaign and its questions. */
  campone: publication([id]),
  /** The same for somebody whom it asks, with that account's answers. */
  camponeu: publication([id]),
  /** The requests for help. */
  gdfhappyhelp: publication([]),
  /** The notes and actions about one person. */
  gdfhappyhelpOne: publication([aPerson]),
  /** Campaigns to which the signed-in user has yet to respond. Of their lists of targets only what stands for the user. */
  camplistopen: publication([]),
}
