import { admin, holds, type Role } from '../../contract/access.ts'
import { office as admissionsOffice } from '../../contract/admissions/roles.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { librarians } from '../../contract/library/roles.ts'
import type { FeatureName } from '../../contract/setup/features.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { acting } from '../core/person/acting.ts'
import { mayRunClass, roles } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { formatcls } from '../core/school/helpers.ts'
import type { Job } from '../core/work/jobs.ts'
import { feeJob, stockJob } from '../fees/index.ts'
import { classListJob, notificationJob } from '../setup/index.ts'
import { classPages } from './classPages.ts'

type Entry = readonly [text: string, to: string | Job, shownBy?: FeatureName, heldBy?: readonly Role[]]

export interface Group {
  title?: string
  /** Who finds it in the menu: the administrators, unless it says more. */
  heldBy?: readonly Role[]
  shownBy?: FeatureName
  entries: readonly Entry[]
}

interface Menu {
  name: string
  groups: readonly Group[]
}

const reports: Group[] = [
  {
    entries: [
      ['App Usage Dashboard', '/repAdminDash'],
      ['Absence Dashboard', '/repAdminAbs'],
      ['Gate Register Report', '/gateRegisterReport'],
      ['Message Rejection Report', '/repAdminMsgsRejection'],
      ['Application Data Report', '/apprep'],
      ['SMS/VoiceSMS Report', '/repSMSDash'],
      ['Class Marks Analytics', '/classanalytics', 'schoolAnalyticsMenu'],
    ],
  },
  {
    title: 'Student',
    entries: [
      ['Student List', '/repStudent'],
      ['Student Address List', '/repStudentAdd'],
      ['Left Student List', '/repStudentLeft'],
      ['Student Summary', '/repStudentSumm'],
      ['Student Search', '/studentSearch'],
    ],
  },
  {
    title: 'Class',
    entries: [
      ['Class-Student List', '/repClassStd'],
      ['Class-Teacher List', '/repClassTeach'],
      ['Class Summary', '/repClassSumm'],
      ['Class Reports', '/repClassReps'],
    ],
  },
  {
    title: 'Teacher',
    entries: [
      ['Staff List', '/repTeacher'],
      ['Staff Summary', '/repTeacherSumm'],
      ['Employee Search', '/empSearch'],
    ],
  },
]

const office = (): Group[] => [
  {
    title: 'Library',
    heldBy: librarians,
    entries: [
      ['Library', '/libBookLibrary'],
      ['Library Books Report', '/libBookListExcel'],
      ['Load Books', '/libBookLoad'],
      ['Aging Report', '/libBookAge'],
      ['Reserve/Request Report', '/libBookReq'],
      ['Library Jobs', '/libBookJobs'],
    ],
  },
  {
    title: 'Adhoc Jobs',
    entries: [
      ['Recreate Student Class List', classListJob],
      ['Recreate Notification List', notificationJob],
    ],
  },
  {
    title: 'Attendance',
    entries: [
      ['Take Attendance', '/admAttendence'],
      ['Dashboard', '/repAdminAbs'],
      ['Reports', '/repAdminAbsReport'],
    ],
  },
  {
    title: 'Happy/Covid',
    heldBy: counsellors,
    entries: [
      ['Happy Report Data', '/gdfexcelRep'],
      ['Happy Report Std', '/gdfhappyreport1'],
      ['Happy Report Staff', '/gdfhappyreport2'],
      ['Happy Report Help', '/gdfhappyreport3'],
      ['Happy Dashboard', '/gdfexcelDash'],
      ['Manage Happiness', '/gdffeedback'],
      ['Health Report', '/gdfexcelHealthRep'],
    ],
  },
  {
    entries: [
      ['Doc Resources', '/schlresSearch'],
      ['Quiz Resources', '/schlQuizSearch'],
    ],
  },
  {
    title: 'Website',
    entries: [
      ['School Main', '/sklWebUpd1'],
      ['Main Description', '/sklWebUpd11'],
      ['Thght/News of the day', '/sklWebUpd12'],
      ['Carousel', '/sklWebUpd2'],
      ['Card 1', '/sklWebUpdC1'],
      ['Card 2', '/sklWebUpdC2'],
      ['Card 3', '/sklWebUpdC3'],
      ['Card 4', '/sklWebUpdC4'],
      ['Video Gallery', '/sklWebUpdC5'],
      ['Image Gallery', '/sklWebUpdC6'],
      ['Footer', '/sklWebUpd5'],
      ['Go to Site', linkTo('/a/:id', state.school!)],
    ],
  },
  { entries: [['Manage Bus', '/gpsaAdmin', 'busMenu']] },
  {
    title: 'Access',
    entries: [
      ['Manage UserIds', '/usersmgmt'],
      ['User Id-Report', '/usrrep'],
    ],
  },
  {
    title: 'Fee',
    heldBy: feeOffice,
    shownBy: 'feeMenu',
    entries: [
      ['Fee Template', '/feetemplate'],
      ['Manage Fee', '/feemgmt'],
      ['Recalc Fee All', feeJob],
      ['Other Fee Details', '/inputdata/11'],
      ['Fee-Template', '/inputdata/5', 'feeMenu', admin],
      ['Fee-Report', '/feeRep'],
    ],
  },
  {
    title: 'Admissions',
    heldBy: admissionsOffice,
    shownBy: 'admissionsMenu',
    entries: [
      ['Admission Options', '/admissionoption'],
      ['Admissions Report', '/AdmissionReport'],
      ['Admissions Excel', '/AdmissionExcel'],
    ],
  },
  {
    title: 'Leave',
    shownBy: 'leaveMenu',
    entries: [
      ['Manage leaves', '/manageleave'],
      ['Approve Leaves', '/viewleavesapplications'],
      ['Leave Report', '/repleavesapplications'],
      ['Entitlement Report', '/entleavesapplications'],
    ],
  },
  {
    title: 'Photo/Video/Resources',
    entries: [
      ['Photo Loader', '/photoloader'],
      ['Image Repo', '/resupd2'],
      ['Non Image Repo', '/resupd3'],
      ['Resources', '/resupd5'],
      ['Batch load Resources', '/resourceloader'],
    ],
  },
  {
    title: 'Rewards/Badges',
    entries: [
      ['Options', '/badgeopt'],
      ['Manage Badges', '/schoolbadge'],
      ['Reset Points', '/resetpoint'],
      ['Reports', '/badgereport'],
    ],
  },
  {
    title: 'Inventory',
    shownBy: 'stockMenu',
    entries: [
      ['Inventory Code', '/invcode'],
      ['Pack Definition', '/inputdata/54'],
      ['Incoming Inventory', '/inputdata/52'],
      ['Outgoing Inventory', '/inputdata/53'],
      ['Stock Status', '/invMasterReport'],
      ['Reconcile Stock', stockJob],
      ['Out Entry', '/invOut'],
    ],
  },
  {
    title: 'Uniform',
    entries: [
      ['Uniform Codes', '/uniformcode'],
      ['Uniform Information', '/schooldress'],
      ['Uniform Order Status', '/dressrep'],
      ['Uniform Order Mgmt', '/dressmgmt'],
      ['Measurement Status', '/measurerep'],
      ['Measurement Mgmt', '/measuremgmt'],
    ],
  },
  {
    title: 'Tags management',
    entries: [
      ['Tracking', '/idtracking'],
      ['Student', '/inputdata/63'],
      ['Staff', '/inputdata/64'],
      ['Student List Report', '/idliststd'],
      ['Staff List Report', '/idlistemp'],
      ['Update Jobs', '/idtrackingjob'],
    ],
  },
  {
    title: 'PTM',
    entries: [
      ['PTM Management', '/ptmschool'],
      ['PTM Student rep', '/ptmstd'],
    ],
  },
]

const institute: Group[] = [
  {
    entries: [
      ['Contact', '/school1'],
      ['Options', '/school11'],
    ],
  },
  {
    entries: [
      ['Manage Employees', '/teacher'],
      ['Manage Students', '/studentupdate'],
      ['Manage Groups', '/classupdate'],
      ['Manage Subjects', '/schoolsubject'],
      ['Manage Terms', '/schoolterm'],
      ['Manage Time Table', '/inputdata/9'],
      ['Manage Events', '/eventmgmt'],
      ['Manage Campaign', '/campaign', 'campaignMenu'],
      ['Marks loading', '/inputdatamarks'],
      ['Newsletter', '/school3'],
      ['Common Timetable', '/schooltime'],
    ],
  },
]

const isFor = (heldBy: readonly Role[]) => holds(roles.value, heldBy)
const isOn = (shownBy: FeatureName | undefined) => !shownBy || shows(shownBy)

const found = (groups: readonly Group[]) =>
  groups
    .filter(({ heldBy = admin, shownBy }) => isFor(heldBy) && isOn(shownBy))
    .map(group => ({
      ...group,
      entries: group.entries.filter(([, , shownBy, heldBy]) => isOn(shownBy) && (!heldBy || isFor(heldBy))),
    }))
    .filter(group => group.entries.length)

function ofClass(): Group[] {
  if (!mayRunClass(state.class) || (acting.value !== 'Teacher' && !isFor(admin))) return []
  return classPages().map((entries, i) => ({ title: i ? undefined : `${formatcls()} Menu`, entries }))
}

/** The menus of the top bar, with what the person at this device finds in them. */
export function officeMenus(): Menu[] {
  const menus = [
    { name: 'Reports', groups: found(reports) },
    { name: 'Group Menu', groups: ofClass() },
    { name: 'Options', groups: found(office()) },
    { name: 'Institute', groups: found(institute) },
  ]
  return menus.filter(menu => menu.groups.length)
}
