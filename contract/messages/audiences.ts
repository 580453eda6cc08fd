import type { RoleClass } from '../accounts/user.ts'
import { type FeatureName, isOn } from '../setup/features.ts'
import type { School } from '../setup/school.ts'
import { withOtherYear } from '../words.ts'

/** To whom people may write, by the role in which they act. */
const audiences: Record<string, readonly string[]> = {
  SchoolAdmin: ['Admin', 'Admin1', 'Admin2', 'Admin3'],
  Teacher: ['Class', 'Student', 'Teacher', 'Mgmt'],
  Student: ['Teacher', 'Class', 'Mgmt'],
  Parent: ['Teacher', 'Class', 'Mgmt'],
}

/** Families may write there only if the school lets them. */
const switched: Record<string, FeatureName> = {
  Teacher: 'writingToTeachers',
  Class: 'writingToClass',
  Mgmt: 'writingToManagement',
}

export const audiencesOf = (acting = '', school?: School) =>
  (audiences[acting] ?? []).filter(audience => !switched[audience] || isOn(switched[audience], { school, acting }))

export const actsAsFamily = (acting: string | undefined) => acting === 'Student' || acting === 'Parent'

const basic = { Notification: 'Notification', WebApp: 'WebApp' }
const classNews = { ...basic, HomeWork: 'Home Work', TodayInClass: 'Today In Class' }
const praise = { ...basic, Reco: 'Recognition/Certificate/Awards/Prize' }

const kinds: Record<string, Record<string, string>> = {
  Class: classNews,
  Admin1: classNews,
  Student: praise,
  Admin3: praise,
  Admin2: { ...basic, Badge: 'Give a Badge' },
}

/** The kinds of message that people may write to an audience: value to label. */
export const kindsFor = (acting: string | undefined, audience: string) =>
  (!actsAsFamily(acting) && kinds[audience]) || (audience ? basic : {})

/** Whose approvers decide about a message: those of the class in which it is written, or those of the school. */
export const approvalKey = (audience = '', school = '', classId = '') =>
  ['Class', 'Student', 'Teacher'].includes(audience) ? classId : school

/** As whom somebody acts in a class, as others read it: with its year unless that is the running one. */
export const actingLine = (acting: string, of: RoleClass & { studentName?: string }, running?: string) =>
  `${acting} of ${acting === 'Parent' ? `${of.studentName} in ` : ''}${withOtherYear(of.desc, of, running)}`

/** "5 A, 5 B", but "33 employees": nobody reads so many names. */
export const namedOrCounted = (names: readonly string[], what: 'classes' | 'employees' | 'students') =>
  names.length > 5 ? `${names.length} ${what}` : names.join(', ')

/** Where the recipients of an audience stand. */
export const recipientsIn: Record<string, 'msgClass' | 'msgTeacher' | 'msgStudent'> = {
  Class: 'msgClass',
  Admin1: 'msgClass',
  Teacher: 'msgTeacher',
  Admin2: 'msgTeacher',
  Student: 'msgStudent',
  Admin3: 'msgStudent',
}
