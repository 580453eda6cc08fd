import type { ClassAbsenceDay } from './records/attendance.ts'
import type { CampaignMain } from './records/campaign.ts'
import type { Classwork } from './records/classwork.ts'
import type { Classyear } from './records/classyear.ts'
import type { EmployeeAward, Teacher } from './records/employee.ts'
import type { CalendarEvent, TeachingSlot, TimetablePeriod } from './records/events.ts'
import type { FeeTemplate, StudentFee } from './records/fees.ts'
import type { SchoolFigures } from './records/figures.ts'
import type { StockMaster, StockMovement } from './records/inventory.ts'
import type { SchoolMaster } from './records/masters.ts'
import type { ClassFeedback, StaffMeeting, StudentMeeting } from './records/meetings.ts'
import type { Message } from './records/message.ts'
import type { SchlNewsItem, SchlThought } from './records/news.ts'
import type { InAppNotice } from './records/notice.ts'
import type { Gallery, RepositoryFile, RepositoryPicture } from './records/pictures.ts'
import type { ClassResults } from './records/results.ts'
import type { School } from './records/school.ts'
import type { SmsReceiver, Student } from './records/student.ts'
import type { StudentNote } from './records/studentNotes.ts'
import type { SchoolOpt } from './records/switches.ts'
import type { ToDo } from './records/todo.ts'
import type { User, UsrRole } from './records/user.ts'
import type { SklWeb } from './records/webPage.ts'
import type { CheckInRecord, HelpRequest } from './records/wellbeing.ts'
import type { OfficeRequest, StudentLeaveRequest } from './records/workflow.ts'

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

export type Cache = keyof typeof collections

/** A record as such: whatever else it holds, it has an id. */
export interface Doc {
  _id: string
}

/** What the records of a cache look like. */
export interface Records {
  School: School
  SklWeb: SklWeb
  SchoolOpt: SchoolOpt
  SchoolOther: SchoolMaster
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

export type RecordIn<C extends Cache> = C extends keyof Records ? Records[C] : Doc & Record<string, any>
