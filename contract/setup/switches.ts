import { day, hidden, list, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/** What a school's users see, in the order in which the operator sets it. */
export const switches = [
  'optSclWeb',
  'optSclCalendar',
  'optSclMessages',
  'optSclStudent',
  'optSclMprofile',
  'optSclGroup',
  'optSclApprove',
  'optSclRaiseReq',
  'optSclNews',
  'optSclAnnoun',
  'optSclDemo',
  'optSclStaff',
  'optSclEnroll',
  'optSclEprofile',
  'optSclStdL',
  'optSclGroupL',
  'optSclPen',
  'optSclPenT',
  'optSclDash',
  'optSclGps',
  'optSclCamp',
  'optStdReviews',
  'optStdAcheive',
  'optStdResult',
  'optStdAttend',
  'optStdGal',
  'optStdIr',
  'optStdInfo',
  'optStdFee',
  'optStdMed',
  'optStdPick',
  'optStdSelf',
  'optClsSlist',
  'optClsTlist',
  'optClsCal',
  'optClsHw',
  'optClsToday',
  'optClsDemo',
  'optClsRes',
  'optClsNews',
  'optClsTime',
  'optClsCw',
  'optClsGal',
  'optClsIr',
  'optClsGps',
  'optClsAbs',
  'optClsMed',
  'optClsApp',
  'optClsMsg',
  'optClsPen',
  'optSclRes',
  'optClsInfo',
  'optSclSendNoti',
  'optClsDiary',
  'optStdDiary',
  'optSchoolClassMarksAnalytics',
  'optSchoolManageBus',
  'optSchoolFee',
  'optSchoolAdmissions',
  'optSchoolLeave',
  'optSchoolInventory',
  'optSchoolManageCampaign',
  'optDiaryReports',
  'optClassMarksAnalytics',
] as const
export type Switch = (typeof switches)[number]

const onOff = Object.fromEntries(switches.map(name => [name, yesNo()])) as Record<Switch, ReturnType<typeof yesNo>>

const admissionOptions = {
  admitYear: text(),
  admitOpen: day(),
  admitEnd: day(),
  /** Names of the classes that take applicants, separated by commas. */
  admitClass: text(),
  classVacencies: list(record({ name: text(), vacancy: text() })),
  /** Which questions the application form asks. */
  transportDetailsOpt: yesNo(),
  hostelDetailsOpt: yesNo(),
  medicalDetailsOpt: yesNo(),
  salaryDetailsOpt: yesNo(),
  religionDetailsOpt: yesNo(),
  /** Texts for applicants. */
  aboutSchool: rich(),
  admitTerms: rich(),
  admitTermsEligibility: rich(),
  admitMessageForInterview: rich(),
}

/** What a school shows. Without such a record a school shows everything; a switch missing in one is off. */
export const SchoolOptions = kind(
  'SchoolOpt',
  {},
  'schoolId',
  record({
    schoolId: required(text('', hidden)),
    ...onOff,
    ...admissionOptions,
    /** The "Students" list on the school home. */
    optSclStaffStd: yesNo(),
    /** Leaderboards of reward points. */
    optSchoolBadgeEmp: yesNo(),
    optSchoolBadgeStd: yesNo(),
  }),
)
export type SchoolOpt = RecordOfKind<typeof SchoolOptions>
