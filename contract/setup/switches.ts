/*
 * Defines what a school can switch on or off and how it takes admissions, as fields of one record
 * per school. The switches are written once, in `switchGroups`; their type, their list, the values
 * of a first record and the yes-or-no fields are all derived from it. `whyClosed` judges the
 * admission fields of such a record against the school's current day, and `takesApplications`
 * turns its answer into a yes or no.
 */
import { formatDay, isWithin, schoolDay } from '../days.ts'
import { day, hidden, list, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/** What a school's users see: each switch by what it shows or hides, in the order in which the operator sets it. */
export const switchGroups = {
  'School home': {
    optSclWeb: 'Website',
    optSclCalendar: 'Dashboard',
    optSclMessages: 'Messages',
    optSclStudent: 'Students, in the help guide',
    optSclMprofile: 'My profile',
    optSclGroup: 'Groups/class and Write',
    optSclApprove: 'Approve messages',
    optSclRaiseReq: 'Request',
    optSclNews: 'Newsletter',
    optSclAnnoun: 'Announcement',
    optSclDemo: 'Demography',
    optSclStaff: 'Teacher/Staff',
    optSclStaffStd: 'Student list for all employees',
    optSclEnroll: 'Enrolment',
    optSclEprofile: 'Employee profile',
    optSclStdL: 'Student list',
    optSclGroupL: 'Group list',
    optSclPen: 'Write a message',
    optSclPenT: 'Write to teachers',
    optSclDash: 'School dashboard',
    optSclGps: 'Track Bus',
    optSclCamp: 'Campaigns',
  },
  'Student home': {
    optStdReviews: 'Reviews',
    optStdAcheive: 'Achievements',
    optStdResult: 'Results',
    optStdAttend: 'Attendance',
    optStdGal: 'Gallery',
    optStdIr: 'Internal reviews',
    optStdInfo: 'Information',
    optStdFee: 'Fees',
    optStdMed: 'Medical',
    optStdPick: 'Pickup',
    optStdSelf: 'About myself',
  },
  'Class home': {
    optClsSlist: 'Student list',
    optClsTlist: 'Teacher list',
    optClsCal: 'Future Event',
    optClsHw: 'Homework, Today in Class',
    optClsToday: 'Today in Class alone',
    optClsDemo: 'Demography',
    optClsRes: 'Resources',
    optClsNews: 'News',
    optClsTime: 'TimeTable',
    optClsCw: 'VaziDudez',
    optClsGal: 'Gallery',
    optClsIr: 'Reviews',
    optClsGps: 'Bus tracking',
    optClsAbs: 'Take Attendance',
    optClsMed: 'Medical',
    optClsApp: 'Appreciate',
    optClsMsg: 'Messages',
    optClsPen: 'Write Msg!',
  },
  'Whole areas': {
    optSclRes: 'School resources',
    optClsInfo: 'Class information',
    optSclSendNoti: 'Sending notifications',
    optClsDiary: 'Diary on the class home',
    optStdDiary: 'Diary and uniform orders on the student home',
    optSchoolClassMarksAnalytics: 'Marks analytics of the school',
    optSchoolManageBus: 'Bus routes',
    optSchoolFee: 'Fees',
    optSchoolAdmissions: 'Admissions',
    optSchoolLeave: 'Leave of employees',
    optSchoolInventory: 'Inventory',
    optSchoolManageCampaign: 'Campaigns',
    optDiaryReports: 'Diary and its reports',
    optClassMarksAnalytics: 'Class Marks Analytics',
  },
} as const
type Groups = typeof switchGroups
/**
 * The union of the names in all groups. `keyof Groups[keyof Groups]` would not do: it gives only
 * names common to every group, and there are none.
 */
export type Switch = { [G in keyof Groups]: keyof Groups[G] }[keyof Groups]
/**
 * Drops the headings and keeps the order of the groups. A name has to stand in one group only, or
 * it would be listed twice here and keep just its later label in `onOff`.
 */
const switches = Object.values(switchGroups).flatMap(names => Object.keys(names) as Switch[])

/** With the leaderboards, which a school switches on for itself. */
export const allSwitches = [...switches, 'optSchoolBadgeEmp', 'optSchoolBadgeStd'] as const

/** A school without a record shows everything: its first record has to say so. */
export const allShown = Object.fromEntries(switches.map(name => [name, true]))

/**
 * Flattens the groups into one field per switch, labelled with its text: `optSclWeb` becomes
 * `yesNo('Website')`. The cast gives back the names, which `Object.fromEntries` loses from the
 * type.
 */
const onOff = Object.fromEntries(
  Object.values(switchGroups).flatMap(names => Object.entries(names).map(([name, label]) => [name, yesNo(label)])),
) as Record<Switch, ReturnType<typeof yesNo>>

/**
 * Kept apart from the switches so that `admissionFields` can be taken from its keys. The pattern
 * of the year accepts "2027" but neither "27" nor "2027-28". `notBefore` names another field by
 * its key, so renaming `admitOpen` means changing it there too. Only `admitClass` decides which
 * classes are open; `classVacencies` has no part in that.
 */
const admissionOptions = {
  admitYear: text('Admission for Academic Year(in YYYY format)', {
    like: /^\d{4}$/,
    message: 'must be a year of four digits, such as 2027',
  }),
  admitOpen: day('Admission Application Open Date'),
  admitEnd: day('Admission Application Close Date', {
    notBefore: 'admitOpen',
    hint: 'After this day the admission page is closed. Families still reach their application by the mail that confirmed it.',
  }),
  admitClass: text('Class list admissions open for (separated by comma)'),
  classVacencies: list(
    record({ name: text('Enter the name of the class'), vacancy: text('Enter the number of seat available') }),
    'Admission Class List',
    { hint: 'For the office’s own notes. Families choose from the classes above.' },
  ),
  transportDetailsOpt: yesNo(
    'Do you want queries to be asked with respect to Transport? Select yes if you have transport facility',
  ),
  hostelDetailsOpt: yesNo(
    'Do you want queries to be asked with respect to Hostel? Select yes if you have hostel facility',
  ),
  medicalDetailsOpt: yesNo('Do you want queries to be asked with respect to Medical Details?'),
  salaryDetailsOpt: yesNo('Do you want parent salary details to be asked?'),
  religionDetailsOpt: yesNo('Do you want Religion/caste details to be asked?'),
  aboutSchool: rich('About School', 300),
  admitTerms: rich('Admission Terms and Conditions', 300),
  admitTermsEligibility: rich('Admission Eligibility Criteria', 300),
  admitMessageForInterview: rich(
    'Enter Message to be attached with the email before Interview ex: Documents to be carried',
    300,
  ),
}
/**
 * Follows the object above, so a field added there is listed here too. The switch
 * `optSchoolAdmissions` is not in it, as it belongs to `switchGroups`.
 */
export const admissionFields = Object.keys(admissionOptions) as (keyof typeof admissionOptions)[]

/**
 * A switch added to `switchGroups` becomes a field here by itself. The leaderboards are written
 * out because they are in no group, which also keeps them out of `allShown`.
 */
export const OptionFields = record({
  schoolId: required(text('', hidden)),
  ...onOff,
  ...admissionOptions,
  /** Leaderboards of reward points. */
  optSchoolBadgeEmp: yesNo(),
  optSchoolBadgeStd: yesNo(),
})

/** What a school shows. Without such a record a school shows everything; a switch missing in one is off. */
export const SchoolOptions = kind('SchoolOpt', {}, 'schoolId', OptionFields)
export type SchoolOpt = RecordOfKind<typeof SchoolOptions>

/**
 * Splits the list at its commas, trims each name, drops empty ones and keeps the first of equal
 * ones: "LKG, UKG,,LKG" gives LKG and UKG. Without a record or a list the result is empty.
 */
export const classesOpenIn = (of: SchoolOpt | undefined) => [
  ...new Set(of?.admitClass?.split(',').flatMap(name => name.trim() || [])),
]

/** Why nobody can apply today: a school takes applications for some class, from the opening day up to and including the last. */
export function whyClosed(of: SchoolOpt | undefined) {
  // The first reason that applies is the answer, and undefined means open. The opening day is
  // tested first because the next line needs it; a school without a record ends here. The two
  // bounds are asked about separately to tell too early from too late: with 1 May to 31 May, 30
  // April names the opening day and 1 June the last one.
  if (!of?.admitOpen) return 'there is no opening day'
  if (!isWithin(schoolDay(), of.admitOpen, undefined)) return `they open on ${formatDay(of.admitOpen)}`
  if (!isWithin(schoolDay(), undefined, of.admitEnd)) return `the last day was ${formatDay(of.admitEnd)}`
  if (!classesOpenIn(of).length) return 'they are open for no class'
}
/**
 * Depends on the current day, so an answer kept from yesterday may no longer hold.
 */
export const takesApplications = (of: SchoolOpt | undefined) => !whyClosed(of)
