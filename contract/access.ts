import type { User, UsrRole } from './accounts/user.ts'
import type { Classyear } from './classes/classyear.ts'
import type { RecordId } from './ids.ts'
import type { Student } from './people/student.ts'
import type { School } from './setup/school.ts'

/**
 * Who may do what. The client asks these rules to show or hide; the service asks the same ones to allow or refuse.
 */

/** Role names in the scope of a school, as the service assigns them from the flags of the role record. */
const assigned = {
  admin: 'admin',
  seniorMgmt: 'schoolmgmt',
  feeMgmt: 'finance',
  leaveMgmt: 'leaveappr',
  fleetMgmt: 'gpsadmin',
  teacher: 'teacher',
  employee: 'employee',
  student: 'student',
  parent: 'parent',
  driver: 'driver',
  inventory: 'inventory',
  receptionist: 'receptionist',
  tailor: 'tailor',
  admissions: 'admissions',
  attendanceemp: 'attendanceemp',
  attendancestd: 'attendancestd',
  nurse: 'nurse',
  doctor: 'doctor',
  counsellor: 'counsellor',
  librarian: 'librarian',
  superApprover: 'superApprover',
  primaryApprover: 'primaryApprover',
  backupApprover: 'backupApprover',
} as const satisfies Partial<Record<keyof UsrRole, string>>

export type Role = (typeof assigned)[keyof typeof assigned] | 'super-admin'

const flags = Object.keys(assigned) as (keyof typeof assigned)[]

/** Those that somebody holds now: a parent whose access has ended isn't one. */
export function rolesOf(record: Partial<UsrRole>): Role[] {
  const now: Partial<UsrRole> = record.alist?.addInfo ?? {}
  return flags.flatMap(flag => ((flag in now ? now : record)[flag] ? assigned[flag] : []))
}

/** Whoever runs the service: an administrator of every school. */
export const isOperator = (user: Pick<User, 'roles'> | undefined) =>
  !!user?.roles?.some(({ role, scope }) => role === 'super-admin' && !scope)

/** Whether the school only keeps whose family somebody is: the access has ended. */
export const isShutOut = (record: UsrRole) => !!(record.student || record.parent) && !rolesOf(record).length

/** Whom an address, a tile or a method is for: anyone, whoever is signed in, or the holders of one of these roles. */
export type Who = 'anyone' | 'signedIn' | readonly Role[]

export const admin: readonly Role[] = ['admin']
export const management: readonly Role[] = ['admin', 'schoolmgmt']
export const staff: readonly Role[] = ['employee', 'teacher', 'driver', ...management]
/** Who keeps the records of the students up to date. */
export const teaching: readonly Role[] = ['teacher', ...management]
/** Who has to reach a child's parents when it is ill, missing or stands at a stop. A driver does for the own passengers. */
export const answeringForChildren: readonly Role[] = [
  'nurse',
  'doctor',
  'counsellor',
  'receptionist',
  'gpsadmin',
  'attendancestd',
]
/** Whoever has a part in running the school: the holders of any role but these. */
export const offices: readonly Role[] = Object.values(assigned).filter(
  role => !['student', 'parent', 'teacher', 'employee', 'driver'].includes(role),
)
/** Everybody but the families. */
export const schoolside: readonly Role[] = [...staff, ...offices]
/** Nobody but a super-administrator. */
export const superAdmin: readonly Role[] = []

/** Whether a person has one of these roles as such. Menus go by it, so that everybody finds there what is theirs to do. */
export const holds = (roles: readonly Role[] | undefined, wanted: readonly Role[]) =>
  wanted.some(role => roles?.includes(role))

/** A super-administrator may do whatever the holder of any role may. */
export function may(roles: readonly Role[] | undefined, who: Who): boolean {
  if (who === 'anyone') return true
  if (!roles) return false
  return who === 'signedIn' || roles.includes('super-admin') || holds(roles, who)
}

/** Whether the holder of this role record works with a class, a group or a bus route. */
export function servesClass(role: UsrRole | undefined, classId: string | undefined): boolean {
  if (!role || !classId || !(role.admin || role.teacher || role.employee)) return false
  if (classId.split('-')[0] !== role.schoolId) return false
  return !!role.admin || !!role.alist?.addInfo?.classtlistKey?.includes(classId)
}

/** Whether the holder of this role record may open it: who works with it, and the families in it. */
export const canAccessClass = (role: UsrRole | undefined, classId: string | undefined): boolean =>
  servesClass(role, classId) ||
  (!!(role?.student || role?.parent) && !!role.alist?.addInfo?.classlistKey?.includes(classId!))

/** Whether a student is the holder of this role record, or a child of theirs. */
export const isOwnStudent = (role: UsrRole | undefined, studentId: RecordId | undefined): boolean =>
  !!(role?.student || role?.parent) && !!role.alist?.addInfo?.stdlistKey?.includes(studentId!)

/**
 * The student's memberships of the classes, groups and routes that the holder of this role record works with. One that a teacher
 * has made counts only once the office has confirmed it: else she could open any child's records by adding the child.
 */
export const membershipsWith = (role: UsrRole | undefined, student: Pick<Student, 'currClasses'> | undefined) =>
  student?.currClasses?.filter(each => !each.enteredBy && servesClass(role, each.classId)) ?? []

/** Whether an employee may open the homes of a class's students: its class teacher, and all its staff where the school says so. */
export const looksAfter = (
  employee: RecordId | undefined,
  { typeOfClass, classTeacher = [] }: Pick<Classyear, 'typeOfClass' | 'classTeacher'>,
  school: Pick<School, 'optSklStdTeacher'> | undefined,
) =>
  typeOfClass === 'Main' &&
  (!!school?.optSklStdTeacher ||
    classTeacher.some(each => each._id === employee && each.headTeacher === 'Class-Teacher'))
