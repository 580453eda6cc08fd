import dayjs from 'dayjs'
import { type AnyDay, belongsOn, formatDay, momentFormat, today } from '../../../contract/days.ts'
import type { Classyear as ClassRecord } from '../../../contract/setup/classyear.ts'
import type { School } from '../../../contract/setup/school.ts'
import type { Switch } from '../../../contract/setup/switches.ts'
import { share } from '../../../contract/sums.ts'
import { allowed, school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Classyear, SchoolOpt } from '../service/caches.ts'
import { config, rootAddress } from '../service/config.ts'

/** How screens write dates, classes, pictures and shares, and which features a school or class has switched on. */

type Dated = Date | string | undefined | null

const written = (format: string) => (date: Dated) => (date ? dayjs(date).format(format) : '')
export const ldate = written('DD-MMM-YY')
/** For calendar dates; the others are for moments. */
export const lday = (day: AnyDay | undefined) => formatDay(day)
export const ldatetime = written('h:mm a')
export const ldatet = written(momentFormat)

/** The class's name from its id: "GRN-2026-5-A" is "5 A - 2026". The id doesn't follow a corrected year. */
export function formatcls(id: string | undefined = state.rolec) {
  const [, year, ...name] = (id ?? '').split('-')
  return year ? `${name.join(' ')} - ${Classyear.findOne(id)?.year ?? year}` : ''
}

const kinds: Record<string, string> = {
  BusRoute: '/bus.png',
  Main: '/class.png',
  Extra: '/extra.png',
  Sport: '/sports.png',
}
/** The picture of a kind of class, group or bus route. */
export const clsType = (type: string | undefined) => kinds[type ?? ''] ?? '/group.png'

/** The address under which a picture shows: the small copy where the picture service has one. */
export function aurl(address: string | undefined, cdn = config.imageCdnDomain): string {
  if (!address) return '/no-pic.jpg'
  if (!/^\s*http/i.test(address)) return address.startsWith('/') ? rootAddress() + address.slice(1) : address
  const small = 't_media_lib_thumb'
  return cdn && address.includes(cdn) && !address.includes(small)
    ? address.replace('upload/', `upload/${small}/`)
    : address
}

/** "M" is as good as "Male". */
export const chkeqgender = (a = '', b = '') => !!a && a[0]?.toLowerCase() === b[0]?.toLowerCase()

/** Whether somebody with these joining and leaving dates belongs here now. One date alone tells nothing. */
export const chkdtgt = (left: AnyDay | undefined, joined: AnyDay | undefined, day = today()) =>
  !left || !joined || belongsOn(day, { doj: joined, dol: left })

export const toPercent = (total: number, part: number) => (total === 0 ? 'NA' : `${share(part, total)}%`)

// Switches of the class: what isn't switched off is on.

const classSwitches = {
  reviews: 'optStdReviews',
  acheivements: 'optStdAcheivements',
  results: 'optStdResults',
  attendance: 'optStdAttendence',
  sgallery: 'optStdGallery',
  homework: 'optClsHomework',
  todayinclass: 'optClsTodayinclass',
  classwork: 'optClsClasswork',
  cgallery: 'optClsGallery',
  timetable: 'optClsTimetable',
  titbits: 'optClsTitbits',
  cdemography: 'optClsDemography',
  cdiary: 'optClsDiary',
  resources: 'optClsResources',
} as const satisfies Record<string, keyof ClassRecord>

export const chekm = (area: keyof typeof classSwitches, classId = state.class) =>
  Classyear.findOne(classId)?.[classSwitches[area]] ?? true

// Switches of the school. Each is for everyone, or for the role that it names.

interface SchoolSwitch {
  field?: keyof School
  /** In these roles another field decides, or this one alone. */
  Parent?: keyof School
  Student?: keyof School
  /** What a missing field means. */
  missing?: boolean
}

const forStudents = (field: keyof School): SchoolSwitch => ({ Student: field })

const schoolSwitches = {
  library: { field: 'optSklLib' },
  facebook: { field: 'facebook' },
  youtube: { field: 'youtube' },
  twitter: { field: 'twitter' },
  whatsapp: { field: 'whatsapp' },
  insta: { field: 'insta' },
  ptmlink: { field: 'ptmlink' },
  newsletter: { field: 'optSklNewsletter', missing: true },
  demography: { field: 'optSklDemography', missing: true },
  enroll: { field: 'optSklEnroll' },
  sfee: { field: 'optSklFee' },
  message: { Parent: 'optSklMsgParentMsg', Student: 'optSklMsgStudentMsg' },
  studentPickInfo: { Parent: 'optSklPStudentPickInfo', Student: 'optSklStudentPickInfo' },
  studentInfo: { Parent: 'optSklPStudentInfo', Student: 'optSklStudentInfo' },
  parentMsg: { field: 'optSklMsgParent' },
  parentMsgClass: { field: 'optSklMsgParentClass' },
  parentMsgTeacher: { field: 'optSklMsgParentTeacher' },
  parentMsgSchool: { field: 'optSklMsgParentSchool' },
  parentMsgComment: { field: 'optSklMsgParentComment' },
  studentMsg: forStudents('optSklMsgStudent'),
  studentMsgClass: forStudents('optSklMsgStudentClass'),
  studentMsgTeacher: forStudents('optSklMsgStudentTeacher'),
  studentMsgSchool: forStudents('optSklMsgStudentSchool'),
  studentMsgComment: forStudents('optSklMsgStudentComment'),
  studentReview: forStudents('optSklStudentReview'),
  studentAcheive: forStudents('optSklStudentAcheive'),
  studentResults: forStudents('optSklStudentResults'),
  studentAttendence: forStudents('optSklStudentAttendence'),
  studentFee: forStudents('optSklStudentFee'),
  studentMedical: forStudents('optSklStudentMedical'),
} as const satisfies Record<string, SchoolSwitch>

export function chekms(area: keyof typeof schoolSwitches | 'AllowTeacherCreateId', role?: string): boolean {
  const record = school()
  if (!record) return true
  if (area === 'AllowTeacherCreateId') return allowed(['admin']) || !!record.optSklAllowTeacherCreateId
  const one: SchoolSwitch = schoolSwitches[area]
  const field = one.field ?? (role === 'Parent' || role === 'Student' ? one[role] : undefined)
  return field ? !!(record[field] ?? one.missing) : true
}

// Switches of the operator for this school.

const named = {
  Web: 'optSclWeb',
  Calendar: 'optSclCalendar',
  Messages: 'optSclMessages',
  Student: 'optSclStudent',
  Mprofile: 'optSclMprofile',
  ClsTList: 'optClsTlist',
  CLsSList: 'optClsSlist',
} as const satisfies Record<string, Switch>

type WithoutOpt<S> = S extends `opt${infer Name}` ? Name : never
export type SwitchName =
  | keyof typeof named
  | WithoutOpt<Switch>
  | Extract<Switch, `optSchool${string}` | `opt${string}Reports` | 'optClassMarksAnalytics'>

/** Whether the school shows a feature. Before a school is chosen nothing shows; without a switch record everything. */
export function sopt(name: SwitchName): boolean {
  if (!state.school) return false
  const record = SchoolOpt.findOne({ schoolId: state.school })
  if (!record) return true
  const field = name in named ? named[name as keyof typeof named] : name.startsWith('opt') ? name : `opt${name}`
  return !!record[field as Switch]
}
