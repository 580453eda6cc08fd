import type { Role } from '../access.ts'
import type { Doc } from '../collections.ts'
import { anything, group, list, moment, place, type RecordOf, record, required, text, yesNo } from '../fields.ts'

/** Where a person is: latitude, longitude. */
export const SchemaLocation = record({
  loc: place('Select your Location'),
})
export type SchemaLocation = RecordOf<typeof SchemaLocation>

/** The campaigns that a person is asked to answer. */
export interface OpenCampaigns {
  show?: boolean
  clist?: { status?: string; [field: string]: unknown }[]
}

export const SchemaProfile1 = record({
  /** The person must choose a new password before anything else. */
  resetpwd: yesNo(),
  schoolID: text('School Id'),
  userName: text('Full Name'),
  camp: anything<OpenCampaigns>(),
  mobileNo: text('Alternate Mobile No for notification - only if different from given to School'),
  profile_pic_url: text('profile_pic_url'),
  picture: text(),
  location: group(SchemaLocation),
  /** The day of the last check-in before and after class: "2026-06-01Pre", "2026-06-01Post". */
  gdfdtpre: text(),
  gdfdtpost: text(),
})
export type SchemaProfile1 = RecordOf<typeof SchemaProfile1>

export const mailAddress = text('', { like: /^[^\s@]+@[^\s@]+\.[^\s@]+$/, message: 'must be an e-mail address' })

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
  /** A role without a scope holds in every school. */
  roles: list(anything<{ role: Role; scope?: string }>()),
  status: anything(),
})

/** One account. */
export type User = RecordOf<typeof SchemaUser> & Doc

/** A class, group or bus route of one of the user's students, or one that the user serves. */
export interface RoleClass {
  id: string
  /** The class's description, kind ("Main", "BusRoute" or a category of groups) and name. */
  desc: string
  type: string
  classNo: string
}

/** Whom and what the user's roles reach, as the service gathers it from the school's records. */
export interface RoleList {
  student?: boolean
  parent?: boolean
  teacher?: boolean
  /** The user's own student record, or the user's children. */
  stdlist?: { id: string; studentName: string; picture?: string }[]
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

/** Who a user is within a school. Students and employees stand here with their ids in the school. */
export interface UsrRole extends Doc {
  userId: string
  schoolId: string
  oDate: Date
  student?: boolean
  studentId?: string
  parent?: boolean
  parentOf?: string[]
  employee?: boolean
  employeeId?: string
  teacher?: boolean
  seniorMgmt?: boolean
  admin?: boolean
  superApprover?: boolean
  primaryApprover?: boolean
  primaryApproverOf?: string[]
  backupApprover?: boolean
  backupApproverOf?: string[]
  driver?: boolean
  driverOf?: string
  inventory?: boolean
  feeMgmt?: boolean
  leaveMgmt?: boolean
  fleetMgmt?: boolean
  receptionist?: boolean
  tailor?: boolean
  admissions?: boolean
  attendanceemp?: boolean
  attendancestd?: boolean
  nurse?: boolean
  doctor?: boolean
  counsellor?: boolean
  librarian?: boolean
  pid?: string
  eid?: string
  alist?: { addInfo?: RoleList }
}
