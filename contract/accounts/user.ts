import type { Role } from '../access.ts'
import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import {
  anything,
  group,
  hidden,
  list,
  moment,
  place,
  type RecordOf,
  record,
  required,
  text,
  yesNo,
} from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/** Where a person is: latitude, longitude. */
const SchemaLocation = record({
  loc: place('Select your Location'),
})

/** The campaigns that a person is asked to answer. */
export interface OpenCampaigns {
  show?: boolean
  clist?: { id: string; campaignDesc: string; campaignType: string; stDate?: Date; enDate?: Date; status: string }[]
}

const SchemaProfile1 = record({
  /** The person must choose a new password before anything else. */
  resetpwd: yesNo(),
  schoolID: text('School Id'),
  userName: text('Full Name'),
  camp: anything<OpenCampaigns>(),
  mobileNo: text('Alternate Mobile No for notification - only if different from given to School', {
    input: 'tel',
  }),
  profile_pic_url: text('profile_pic_url'),
  picture: text(),
  location: group(SchemaLocation),
  /** The day of the last check-in before and after class: "2026-06-01Pre", "2026-06-01Post". */
  gdfdtpre: text(),
  gdfdtpost: text(),
})

export const mailRules = { like: /^[^\s@]+@[^\s@][^\s@.]*\.[^\s@]+$/, message: 'must be an e-mail address' }
export const mailAddress = text('', mailRules)

export const SchemaUser = record({
  username: text(),
  emails: list(
    record({
      address: required(mailAddress),
      verified: required(yesNo()),
    }),
  ),
  createdAt: required(moment()),
  registered_emails: list(anything()),
  profile: group(SchemaProfile1),
  services: anything(),
  /** Those of a school follow from the role record. One without a scope is stored here, and holds in every school. */
  roles: list(anything<{ role: Role; scope?: string }>()),
  /** What the school's records call its owner, where they say who that is. Never stored. */
  owner: text(),
  status: anything(),
  /** Which of a student's contacts the owner is, by the id of the student's record. Once people could say to be none of them. */
  contactIds: anything<Record<string, string>>(),
  /** The number or address to which the code went that let it in, by the id of the student's or the employee's record. */
  letInBy: anything<Record<string, string>>(),
  /** What it was for the school until an employment ended, and when that was. */
  worked: anything<Omit<UsrRole, 'alist'>>(),
})

/** One account. */
export type User = RecordOf<typeof SchemaUser> & Doc
export const Accounts = kind('Users', {}, 'profile.schoolID?', shaped<User>(SchemaUser))

/** A class, group or bus route of one of the user's students, or one that the user serves. */
export interface RoleClass {
  id: string
  /** The class's description, kind ("Main", "BusRoute" or a category of groups) and name. */
  desc: string
  type: string
  classNo: string
  year?: string
  classbadgeId?: string
}

/** Whom and what the user's roles reach, as the service gathers it from the school's records. */
export interface RoleList {
  student?: boolean
  parent?: boolean
  teacher?: boolean
  /** The user's own student record, or the user's children. Those who have left the school stay, and say so, as do those to come. */
  stdlist?: { id: string; studentName: string; picture?: string; left?: boolean; from?: Day }[]
  stdlistKey?: string[]
  classlist?: (RoleClass & { studentId: string; studentName: string })[]
  classlistKey?: string[]
  classtlist?: (RoleClass & { section?: string })[]
  classtlistKey?: string[]
  /** Further ids whose events the user sees. */
  sId?: string[]
  /** The employee: id in the school, record id, name and photo. */
  empId?: string
  empIdf?: string
  empName?: string
  empurl?: string
}

const adult = { when: { student: { $ne: true } } }
const office = { when: { ...adult.when, employee: true } }
const approver = { when: { ...office.when, superApprover: { $ne: true } } }
const classesOf = (flag: string) =>
  ({ choices: { pick: 'approvals' }, when: { ...approver.when, [flag]: true } }) as const

/** Who a user is within a school. Students and employees stand here with their ids in the school. */
export const uschema = record({
  userId: required(text('', hidden)),
  schoolId: required(text('', hidden)),
  oDate: required(moment('', hidden)),
  student: yesNo('Id is of a Student'),
  studentId: text('Student', {
    input: 'search',
    choices: { pick: 'stdlist' },
    when: { student: true },
    missing: 'Please choose the student.',
  }),
  parent: yesNo('Id is of a Parent', adult),
  parentOf: list(text(), 'Children', {
    choices: { pick: 'stdlist' },
    when: { ...adult.when, parent: true },
    missing: 'Please choose the children.',
  }),
  employee: yesNo('Id of an Employee', adult),
  employeeId: text('Employee', {
    ...office,
    input: 'search',
    choices: { pick: 'teachlist' },
    missing: 'Please choose the employee.',
  }),
  teacher: yesNo('Id is a Teacher', office),
  seniorMgmt: yesNo('Id is Senior Management', office),
  admin: yesNo('Id has Admin Access', office),
  superApprover: yesNo('Id is a Super Approver', office),
  primaryApprover: yesNo('Id is a Primary Approver', approver),
  primaryApproverOf: list(text(), 'Approves the messages of', classesOf('primaryApprover')),
  backupApprover: yesNo('Id is a Backup Approver', approver),
  backupApproverOf: list(text(), 'Is the backup for the messages of', classesOf('backupApprover')),
  driver: yesNo('Id is a Driver', office),
  driverOf: text('Bus route', {
    input: 'search',
    choices: { pick: 'busRoutes' },
    when: { ...office.when, driver: true },
  }),
  inventory: yesNo('Id does Inventory Mgmt', office),
  feeMgmt: yesNo('Id does Fee Management', office),
  leaveMgmt: yesNo('Id does Leave Management', office),
  fleetMgmt: yesNo('Id does Fleet/Route Management', office),
  receptionist: yesNo('Id is Receptionist or at Gate', office),
  tailor: yesNo('Id does Uniform Management', office),
  admissions: yesNo('Id does Admissions Management', office),
  attendanceemp: yesNo('Id manages attendance of Employee ', office),
  attendancestd: yesNo('Id manages attendance of Student', office),
  nurse: yesNo('Nurse', office),
  doctor: yesNo('Doctor', office),
  counsellor: yesNo('Counsellor', office),
  librarian: yesNo('Librarian', office),
})

/** The classes whose messages an account approved until it no longer served them, or they were closed. */
export type Approvals = Pick<RecordOf<typeof uschema>, 'primaryApproverOf' | 'backupApproverOf'>

export type UsrRole = RecordOf<typeof uschema> &
  Doc & {
    alist?: { addInfo?: RoleList }
    /** Whether the account is a teacher's follows from the classes' lists, until the office chooses its roles. */
    asListed?: boolean
    approvedUntilLeft?: Approvals
  }
export const RoleRecords = kind('UsrRole', {}, 'schoolId', shaped<UsrRole>())

/** What the list of recent changes says of an account. It is never stored there: it stands in the account's role record. */
export const listedRoles = ['student', 'parent', 'employee', 'admin', 'studentId', 'parentOf', 'employeeId'] as const

/** An account on that list, under the account's id. */
export type ListedUser = Doc &
  Pick<UsrRole, 'schoolId' | 'oDate'> &
  Partial<Pick<UsrRole, (typeof listedRoles)[number]>> & { username?: string }
export const ListedUsers = kind('Usrlst', {}, 'schoolId', shaped<ListedUser>())

/** What is wrong with a new user name. */
export function usernameProblem(username: string) {
  if (username.length < 5) return 'The user name needs at least 5 characters.'
  // Lists of user names are parted at commas: "a,b" would stand for two other people.
  return username.length > 100 || /[,\p{Cc}]/u.test(username)
    ? 'A user name is one short line without commas.'
    : undefined
}

export const passwordProblem = (password: string) =>
  password.length < 6 ? 'The password needs at least 6 characters.' : undefined
