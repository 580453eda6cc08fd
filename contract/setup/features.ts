import { admin, answeringForChildren, management, may, type Role } from '../access.ts'
import { leaveOffice } from '../attendance/roles.ts'
import type { Classyear } from '../classes/classyear.ts'
import { librarians } from '../library/roles.ts'
import type { School } from './school.ts'
import type { allSwitches, SchoolOpt } from './switches.ts'

/**
 * All that can be switched off, and who does so: the operator for a school, the school for its people, a class for its
 * own. Tiles, addresses and the server ask here, so that what is hidden from somebody is closed to them as well.
 */
interface Feature {
  /** The operator's switches, and those of the leaderboards. It takes all of them. */
  operator?: readonly (typeof allSwitches)[number][]
  /** The school's switch for everybody. */
  school?: keyof School
  /** And those for who acts as this. */
  Parent?: keyof School
  Student?: keyof School
  /** The switch of the class that it is about. */
  class?: keyof Classyear
  /** That of the main class of the student whom it is about. */
  ownClass?: keyof Classyear
  /** Who keeps the feature though it is switched off, to answer what has come in or to look after it. */
  keptBy?: readonly Role[]
}

const all = {
  // The school's home. Its public pages stay open to the public.
  website: { operator: ['optSclWeb'] },
  /** The bottom bar leads to it all the same. */
  dashboard: { operator: ['optSclCalendar'] },
  /** Its page stays open: notices of what the school writes all the same lead there. */
  messages: { operator: ['optSclMessages'] },
  groups: { operator: ['optSclGroup'] },
  studentGuide: { operator: ['optSclStudent'] },
  /** Its page stays open: a notice leads the writer of a refused message there. */
  approval: { operator: ['optSclApprove'], keptBy: ['superApprover', 'primaryApprover', 'backupApprover'] },
  requests: { operator: ['optSclRaiseReq'], keptBy: admin },
  staffList: { operator: ['optSclStaff'], keptBy: ['admin', 'superApprover'] },
  studentList: { operator: ['optSclStaffStd'], keptBy: [...management, 'receptionist'] },
  busMap: { operator: ['optSclGps', 'optSchoolManageBus'] },
  newsletter: { operator: ['optSclNews'], school: 'optSklNewsletter' },
  announcements: { operator: ['optSclAnnoun'] },
  schoolDemography: { operator: ['optSclDemo'], school: 'optSklDemography' },
  library: { school: 'optSklLib', keptBy: librarians },
  enrolment: { school: 'optSklEnroll' },
  parentMeetings: { school: 'ptmlink' },
  staffLeave: { operator: ['optSchoolLeave'], keptBy: leaveOffice },

  // A student's home
  achievements: { operator: ['optStdAcheive'], ownClass: 'optStdAcheivements', Student: 'optSklStudentAcheive' },
  reviews: { operator: ['optStdReviews'], ownClass: 'optStdReviews', Student: 'optSklStudentReview' },
  results: { operator: ['optStdResult'], ownClass: 'optStdResults', Student: 'optSklStudentResults' },
  attendance: { operator: ['optStdAttend'], ownClass: 'optStdAttendence', Student: 'optSklStudentAttendence' },
  fees: { operator: ['optStdFee', 'optSchoolFee'], school: 'optSklFee', Student: 'optSklStudentFee' },
  /** Children are handed over by this list, so somebody can always put it right. */
  pickUps: {
    keptBy: admin,
    operator: ['optStdPick', 'optSchoolManageBus'],
    Parent: 'optSklPStudentPickInfo',
    Student: 'optSklStudentPickInfo',
  },
  studentDiary: { operator: ['optStdDiary', 'optDiaryReports'] },
  /** Goes with the diary. */
  uniformOrders: { operator: ['optStdDiary', 'optDiaryReports'] },
  internalReviews: { operator: ['optStdIr'] },
  staffLeaderboard: { operator: ['optSchoolBadgeEmp'] },
  studentLeaderboard: { operator: ['optSchoolBadgeStd'] },
  health: { Student: 'optSklStudentMedical' },
  studentEditing: { Parent: 'optSklPStudentInfo', Student: 'optSklStudentInfo' },
  photoEditing: { school: 'optSklPhotoUpd' },
  classmatePhotos: { school: 'optSklPhoto' },
  /** Despite its name, the switch lets teachers see the numbers when it is on. */
  studentContacts: { school: 'optSklTeachNoInfo', keptBy: [...management, ...answeringForChildren] },

  // A class's home
  classEvents: { operator: ['optClsCal'] },
  /** The class strip at home leads to these all the same. */
  classNotes: { operator: ['optClsHw'], class: 'optClsHomework' },
  classMessages: { operator: ['optClsMsg'] },
  classDemography: { operator: ['optClsDemo'], class: 'optClsDemography' },
  classResources: { operator: ['optClsRes'], class: 'optClsResources' },
  classGallery: { class: 'optClsGallery' },
  studentGallery: { ownClass: 'optStdGallery' },
  homeworkNotes: { class: 'optClsHomework' },
  todayInClass: { class: 'optClsTodayinclass' },
  classNews: { operator: ['optClsNews'], class: 'optClsTitbits' },
  timetable: { operator: ['optClsTime'], class: 'optClsTimetable' },
  classwork: { operator: ['optClsCw'], class: 'optClsClasswork' },
  busTracking: { operator: ['optClsGps'] },

  // Its teachers' part
  classDiary: { operator: ['optClsDiary', 'optDiaryReports'], class: 'optClsDiary' },
  reviewing: { operator: ['optClsIr'] },
  takingAttendance: { operator: ['optClsAbs'] },
  checkUps: { operator: ['optClsMed'] },
  praising: { operator: ['optClsApp'] },
  marksAnalytics: { operator: ['optClassMarksAnalytics'] },
  familyIds: { school: 'optSklAllowTeacherCreateId', keptBy: admin },

  // Writing
  writing: { operator: ['optClsPen'] },
  writingToClass: { Parent: 'optSklMsgParentClass', Student: 'optSklMsgStudentClass' },
  writingToTeachers: { Parent: 'optSklMsgParentTeacher', Student: 'optSklMsgStudentTeacher' },
  writingToManagement: { Parent: 'optSklMsgParentSchool', Student: 'optSklMsgStudentSchool' },
  commenting: { Parent: 'optSklMsgParentComment', Student: 'optSklMsgStudentComment' },
  /** Without it, messages are published as they are sent. */
  approvalFirst: { school: 'msgApprove' },

  // The menus of the top bar. The offices' own menu pages lead to all that is in these, whatever is switched.
  diaryMenu: { operator: ['optDiaryReports'] },
  schoolAnalyticsMenu: { operator: ['optSchoolClassMarksAnalytics'] },
  busMenu: { operator: ['optSchoolManageBus'] },
  feeMenu: { operator: ['optSchoolFee'] },
  admissionsMenu: { operator: ['optSchoolAdmissions'] },
  leaveMenu: { operator: ['optSchoolLeave'] },
  stockMenu: { operator: ['optSchoolInventory'] },
  campaignMenu: { operator: ['optSchoolManageCampaign'] },
} as const satisfies Record<string, Feature>

export type FeatureName = keyof typeof all
export const features: Record<FeatureName, Feature> = all

/** The switches of a school that are on until somebody switches them off. All others wait to be switched on. */
export const onFromTheStart = {
  optSklNewsletter: true,
  optSklDemography: true,
  optSklStudentMedical: true,
  msgApprove: true,
} as const satisfies Partial<School>

/** The leaderboards, which a school switches on for itself. */
const ownChoice = ['optSchoolBadgeEmp', 'optSchoolBadgeStd']

/** Where the switches stand. A record that isn't there, or isn't known yet, switches nothing else off. */
export interface Around {
  /** The operator's. A switch missing in it is off. */
  options?: SchoolOpt
  school?: School
  /** Switches missing in these two are on. */
  class?: Classyear
  ownClass?: Classyear
  /** As whom the person is there: "Parent", "Student" or one of the school's own. */
  acting?: string
  roles?: readonly Role[]
}

export function isOn(name: FeatureName, { options, school, acting, roles, ...classes }: Around): boolean {
  const { operator = [], keptBy, ...of } = features[name]
  if (keptBy && may(roles, keptBy)) return true
  const ofSchool = [of.school, acting === 'Parent' || acting === 'Student' ? of[acting] : undefined]
  return (
    operator.every(each => (options ? options[each] : !ownChoice.includes(each))) &&
    (!school || ofSchool.every(each => !each || !!(school[each] ?? each in onFromTheStart))) &&
    (['class', 'ownClass'] as const).every(each => !of[each] || classes[each]?.[of[each]] !== false)
  )
}

/**
 * Why the families of a class don't find what is there for them, or this part of it; nothing where they do. What belongs to a
 * student they find with the child, whatever becomes of the class.
 */
export function hiddenFromFamilies(aClass: Classyear, name?: FeatureName, around: Around = {}) {
  const ownClass = aClass.typeOfClass === 'Main' ? aClass : undefined
  const isOff = name && !isOn(name, { ...around, class: aClass, ownClass, acting: 'Parent', roles: [] })
  const isOfClass = !name || !features[name].ownClass
  const why = isOff
    ? 'it is switched off for them'
    : isOfClass && (aClass.hideClass ? 'the class is hidden from them' : !aClass.status && 'the class is inactive')
  return why ? `Families don’t see this while ${why}.` : undefined
}

/** The operator's switches that something goes by. */
export const switchesInUse: ReadonlySet<string> = new Set(Object.values(features).flatMap(each => each.operator ?? []))
