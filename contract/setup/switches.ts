import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { hidden, record, required, text, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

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

interface AdmissionOptions {
  admitYear?: string
  admitOpen?: CalendarDate
  admitEnd?: CalendarDate
  /** Names of the classes that take applicants, separated by commas. */
  admitClass?: string
  classVacencies?: { name?: string; vacancy?: string }[]
  /** Which questions the application form asks. */
  transportDetailsOpt?: boolean
  hostelDetailsOpt?: boolean
  medicalDetailsOpt?: boolean
  salaryDetailsOpt?: boolean
  religionDetailsOpt?: boolean
  /** Formatted texts for applicants. */
  aboutSchool?: string
  admitTerms?: string
  admitTermsEligibility?: string
  admitMessageForInterview?: string
}

/** What a school shows. Without such a record a school shows everything; a switch missing in one is off. */
export interface SchoolOpt extends Doc, Partial<Record<Switch, boolean>>, AdmissionOptions {
  schoolId: string
  /** The "Students" list on the school home. */
  optSclStaffStd?: boolean
  /** Leaderboards of reward points. */
  optSchoolBadgeEmp?: boolean
  optSchoolBadgeStd?: boolean
}

const SwitchesForm = record({
  schoolId: required(text('', hidden)),
  ...Object.fromEntries(switches.map(name => [name, yesNo()])),
})

export const SchoolOptions = kind('SchoolOpt', {}, 'schoolId', shaped<SchoolOpt>(SwitchesForm))
