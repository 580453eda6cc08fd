/*
 * Ties the cache name of each collection to its stored name and, where `Records` has one, to the
 * type of its records. `collections` alone exists at run time: `Cache` is derived from its keys,
 * `Records` gives shapes under the same keys, and `RecordIn` looks a name up there or falls back
 * to a loose record. Code that is generic over a cache name thus gets the fitting record type from
 * the name alone. The imports are of types and vanish when the code runs, so a module that
 * describes records can take `Doc` from here without a cycle at run time.
 */
import type { User, UsrRole } from './accounts/user.ts'
import type { OfficeRequest, StudentLeaveRequest } from './accounts/workflow.ts'
import type { ClassAbsenceDay } from './attendance/records.ts'
import type { StudentNote } from './diary/studentNotes.ts'
import type { StockMaster, StockMovement } from './fees/inventory.ts'
import type { FeeTemplate, StudentFee } from './fees/records.ts'
import type { Classwork } from './homework/classwork.ts'
import type { ClassFeedback, StaffMeeting, StudentMeeting } from './meetings/records.ts'
import type { Message } from './messages/message.ts'
import type { InAppNotice } from './messages/notice.ts'
import type { EmployeeAward, Teacher } from './people/employee.ts'
import type { Gallery, RepositoryFile, RepositoryPicture } from './people/pictures.ts'
import type { SmsReceiver, Student } from './people/student.ts'
import type { CalendarEvent, TeachingSlot, TimetablePeriod } from './planning/events.ts'
import type { ToDo } from './planning/todo.ts'
import type { ClassResults } from './results/records.ts'
import type { Classyear } from './setup/classyear.ts'
import type { SchoolFigures } from './setup/figures.ts'
import type { SchoolMaster } from './setup/masters.ts'
import type { School } from './setup/school.ts'
import type { SchoolOpt } from './setup/switches.ts'
import type { SchlNewsItem, SchlThought } from './website/news.ts'
import type { SklWeb } from './website/webPage.ts'
import type { CampaignMain } from './wellbeing/campaign.ts'
import type { CheckInRecord, HelpRequest } from './wellbeing/records.ts'

/** Every collection of the service: the name of its cache, and the name it bears on the wire and on disk. */
export const collections = {
  School: 'school',
  SklWeb: 'schoolweb',
  FeeTemplate: 'feetemplate',
  SchoolOther: 'schoolother',
  SchoolOpt: 'schoolopt',
  SchoolNews: 'schoolnews',
  Admissions: 'admissions',
  SchoolInt: 'schoolint',
  SchoolPtm: 'schoolptm',
  SchlHomeWork: 'schlhomework',
  SchlLogins: 'schllogins',
  GateRegister: 'gateregister',
  HappyRegister: 'happyregister',
  HappySumm: 'happysumm',
  HappyHelp: 'happyhelp',
  LibBooks: 'libbooks',
  LibBooksTran: 'libbookstran',
  Campaign: 'campaign',
  ToDo: 'todo',
  Classyear: 'classyear',
  Classwork: 'classwork',
  ClassOther: 'classother',
  ClassResults: 'classresults',
  EventListT: 'eventtimetable',
  Classplan: 'classplan',
  Classptm: 'classptm',
  ClassInfirm: 'classinfirm',
  ClassHomeWork: 'classhomework',
  ClassHomeWorkAns: 'classhomeworkans',
  ClassHomeWorkSumm: 'classhomeworksumm',
  ClassQuizMain: 'classquizmain',
  ClassQuizMainDet: 'classquizmaindet',
  ClassQuizMainDetStd: 'classquizmaindetstd',
  OneOnOne: 'oneonone',
  OneOnOneStaff: 'oneononestaff',
  SchlQuizMain: 'schlquizmain',
  SchlQuizMainDet: 'schlquizmaindet',
  Student: 'student',
  StudentOther: 'studentother',
  StudentFee: 'studentfee',
  StudentAbs: 'studentabs',
  StudentResults: 'studentresults',
  StudentDiary: 'studentdiary',
  StudentExtra: 'studentextra',
  StudentMed: 'studentmed',
  StudentAppr: 'studentappr',
  Teacher: 'teacher',
  TeacherOther: 'teacherother',
  TeacherAbs: 'teacherabs',
  TeacherDetail: 'teacherdetail',
  ImagesC: 'imagesc',
  ImagesC1: 'imagesc1',
  ImageGallery: 'imagegallery',
  ResGallery: 'resgallery',
  ImageOther: 'imageother',
  Messages: 'msgs',
  MessagesTemp: 'msgstemp',
  NotiMaster: 'notimaster',
  Notifications: 'notifications',
  EventList: 'eventlist',
  GPSCoord: 'gpscoords',
  Usrlst: 'usrlst',
  AccessCode: 'accesscode',
  WrkFlw: 'wrkflw',
  AdminDash: 'admindash',
  UsrRole: 'usrrole',
  Results: 'results',
  NfcTags: 'nfctags',
  NfcTagsTran: 'nfctagstran',
  PayRec: 'payrec',
  PayRecGateway: 'payrecgateway',
  SchlMaster: 'schlmaster',
  OrbilaneMaster: 'orbilanemaster',
  Inventory: 'inventory',
  Feedback: 'feedback',
  Vehicle: 'vehicle',
  BusrouteEntry: 'busrouteentry',
  GpsDevice: 'gpsdevice',
  DeviceTran: 'devicetran',
  DeviceHist: 'devicehist',
  DeviceStatus: 'devicestatus',
  AuditLog: 'auditlog',
  TempStore: 'tempstore',
  Users: 'users',
} as const

/**
 * Taken from the keys, so an entry added to `collections` is a valid name at once. It is the key
 * and not the stored name: 'Messages' is a `Cache`, its value 'msgs' is not.
 */
export type Cache = keyof typeof collections

/** A record as such: whatever else it holds, it has an id. */
export interface Doc {
  _id: string
}

/** What the records of a cache look like. */
export interface Records {
  /**
   * A key has to be spelled as in `collections`. The compiler doesn't compare the two: a name that
   * `collections` lacks is accepted here, and the cache that was meant keeps the loose type of
   * `RecordIn`.
   */
  School: School
  SklWeb: SklWeb
  SchoolOpt: SchoolOpt
  SchoolOther: SchoolMaster
  /**
   * Two shapes share this collection, so whoever reads it gets the union and has to tell them
   * apart before using a field that only one of them has. The same goes for `TeacherOther`,
   * `Inventory` and `WrkFlw` below.
   */
  SchoolNews: SchlNewsItem | SchlThought
  FeeTemplate: FeeTemplate
  Classyear: Classyear
  ClassOther: ClassAbsenceDay
  ClassResults: ClassResults
  Classwork: Classwork
  EventList: CalendarEvent
  EventListT: TimetablePeriod
  Classptm: ClassFeedback
  OneOnOne: StudentMeeting
  OneOnOneStaff: StaffMeeting
  ToDo: ToDo
  Student: Student
  StudentOther: StudentNote
  StudentFee: StudentFee
  Teacher: Teacher
  TeacherOther: EmployeeAward | TeachingSlot
  Messages: Message
  /**
   * Shares its type with `Messages`, though the records lie in a collection of their own: a change
   * to `Message` affects both.
   */
  MessagesTemp: Message
  Notifications: InAppNotice
  Campaign: CampaignMain
  NotiMaster: SmsReceiver
  Inventory: StockMaster | StockMovement
  HappyRegister: CheckInRecord
  HappyHelp: HelpRequest
  WrkFlw: OfficeRequest | StudentLeaveRequest
  ImagesC: RepositoryPicture
  ImagesC1: RepositoryFile
  ImageGallery: Gallery
  Users: User
  UsrRole: UsrRole
  AdminDash: SchoolFigures
}

/**
 * Works name by name on a union: `RecordIn<'School' | 'AuditLog'>` is `School` or a loose record,
 * as 'AuditLog' has no entry in `Records`. In a loose record `_id` is still a string, but any
 * other field is `any`, so a misspelled field name goes unnoticed until the cache gets an entry.
 */
export type RecordIn<C extends Cache> = C extends keyof Records ? Records[C] : Doc & Record<string, any>
