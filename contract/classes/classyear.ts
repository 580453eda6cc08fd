import * as v from 'valibot'
import type { Doc } from '../collections.ts'
import { type CalendarDate, far, isWithin, joining, schoolDay, soon } from '../days.ts'
import {
  anything,
  day,
  group,
  hidden,
  list,
  moment,
  most,
  number,
  type RecordOf,
  record,
  required,
  rich,
  schoolNumber,
  text,
  yesNo,
} from '../fields.ts'
import { kind, shaped } from '../kind.ts'

const choose = { input: 'radio' } as const

/** A place on the map as GeoJSON has it: longitude first. */
export const StopPoint = record({
  type: v.optional(required(text()), 'Point'),
  coordinates: list(number(), '', { min: 2, max: 2 }),
})
export type StopPoint = RecordOf<typeof StopPoint>

const BStop = record({
  id: text('', { input: 'search', choices: { pick: 'loclist', named: 'stopName' } }),
  code: text('', hidden),
  stopName: text('', hidden),
  stopNum: number('Stop Number'),
  loc: group(StopPoint, 'JSON Location', hidden),
  pickUp: text('Pickup Time'),
  drop: text('Drop Time'),
  chrg: text('Fees'),
})

/** A time in a class or on a route that is over. */
const Stay = record({
  doj: day('', soon),
  dol: day('', { ...soon, notBefore: 'doj' }),
  bstop: text(),
  feeId: text(),
  movedTo: text(),
  cameUntil: day(),
  enteredOn: day(),
  givenFrom: day(),
  enteredBy: text(),
})

const StObj = record({
  _id: text('', hidden),
  admissionNo: text('Student Admission No', hidden),
  rollNo: text('Student RollNo'),
  studentID: schoolNumber('Student ID', { input: 'search', choices: { pick: 'stdlist', named: 'studentName' } }),
  bstop: text('Bus Stop', { input: 'search', choices: { pick: 'classStops' } }),
  pick: moment('Last Pickup', hidden),
  drop: moment('Last Drop', hidden),
  studentName: text('Student Name', hidden),
  feeId: text('Sub/Fee Group'),
  electives: list(text(), 'Electives', { input: 'select', choices: { pick: 'classElectives' } }),
  /** What was chosen before, and the first day on which it no longer was. The server's to say. */
  formerElectives: list(record({ until: required(day()), electives: list(text()) }), '', hidden),
  doj: day('Joining Date', joining),
  dol: day('Leaving Date', { ...soon, notBefore: 'doj', hint: 'The first day away', ended: 'Left' }),
  /** Earlier stays, of a student who has left and come back. The server writes this and the next five fields. */
  earlier: list(Stay, '', hidden),
  /** The class for which the student left on that day: this stay ends when the one there begins. */
  movedTo: text('', hidden),
  /** When the move was entered, where the student still came here until then: what this class has noted since holds. */
  cameUntil: day('', hidden),
  /** When the stay was put on the roll, whatever its day of joining says. */
  enteredOn: day('', hidden),
  /** From when the place was given, where it begins with the student's first day at the school. */
  givenFrom: day('', hidden),
  /** The employee who put it there, where that wasn't the management's doing. */
  enteredBy: text('', hidden),
  code: text('', hidden),
  /** Home: longitude, latitude. */
  loc: list(number(), '', hidden),
  stopName: text('', hidden),
  pickDropType: text('', hidden),
})
export type RollLine = RecordOf<typeof StObj>

export const clTObj = record({
  _id: text('', hidden),
  teacherName: required(text('', hidden)),
  teacherID: required(
    schoolNumber('Teacher ID', { input: 'search', choices: { pick: 'teachlist', named: 'teacherName' } }),
  ),
  doj: day('Joining Date', joining),
  dol: day('Leaving Date', { ...soon, notBefore: 'doj', hint: 'The first day away', ended: 'Left' }),
  headTeacher: text('Role', {
    input: 'select',
    choices: [
      { value: 'Teacher', label: 'Teacher' },
      { value: 'Class-Teacher', label: 'Class Teacher' },
      { value: 'Driver', label: 'Driver' },
      { value: 'Assistant', label: 'Assistant' },
      { value: 'Support-staff', label: 'Support staff' },
      { value: 'Hostel-Warden', label: 'Hostel Warden' },
      { value: 'Coordinator', label: 'Coordinator' },
    ],
  }),
})
export type StaffRollLine = RecordOf<typeof clTObj>

export const subTObj = record({
  _id: text('', hidden),
  subId: required(text('Assessment ID', { input: 'search', choices: { pick: 'sublist', named: 'subject' } })),
  // A school need not say these of its subjects.
  subject: v.optional(required(text('Assessment Subject/Area', hidden)), ''),
  subjectCategory: v.optional(required(text('Assessment Category', hidden)), ''),
  assessmentType: v.optional(required(text('AssessmentType', hidden)), ''),
  elective: v.optional(required(yesNo('Elective', choose)), false),
  teacherId: v.optional(required(text('Teacher ID', { input: 'search', choices: { pick: 'classTeachers' } })), ''),
})
export type subTObj = RecordOf<typeof subTObj>

export const termTObj = record({
  _id: text('', hidden),
  termId: required(text('Term ID', { input: 'search', choices: { pick: 'termlist', named: 'desc' } })),
  desc: v.optional(required(text('Description', hidden)), ''),
  contribution: required(number('% For Final Calculation', { min: 0, max: 100 })),
})
export type termTObj = RecordOf<typeof termTObj>

const badgeTObj = record({
  _id: text('', hidden),
  badgeId: required(text('Badge ID', { input: 'search', choices: { pick: 'badgelist', named: 'desc' } })),
  desc: required(text('Description', hidden)),
  badgeUrl: required(text('url', hidden)),
})

/** What somebody's line in a class was until the leaving. */
export interface EndedMembership {
  classId: string
  line: RollLine | StaffRollLine
}

const enrolling = { when: { enroll: true } }
const notMain = { when: { typeOfClass: { $ne: 'Main' } } }

export const AbtClass = record({
  _id: text('Class / STD ID', hidden),
  schoolID: text('School ID', hidden),
  class1: required(text('Class - STD')),
  section: text('Section'),
  status: yesNo('Status(Active/Inactive)'),
  typeOfClass: text('Type of Class', { input: 'select', choices: { pick: 'clsCat' } }),
  typeOfClassO: text('Other Class Description', { when: { typeOfClass: 'Other' } }),
  maxSeats: number('Max Seats'),
  currFilledSeat: number('Filled Seats'),
  classDescription: text('Class Description - Short'),
  publish: yesNo('Publish Information', notMain),
  publishWeb: yesNo('Publish Information to Website', notMain),
  classDescriptionLong: rich('Class Description/Overview', 100),
  content: rich('Class Content/Syllabus', 300),
  whoShouldAttend: rich('Who should attend', 100),
  pgmDir: rich('Class Directors', 100),
  validStDt: day('Valid from', far),
  validEnDt: day('Valid to', { ...far, notBefore: 'validStDt' }),
  enroll: yesNo('Enrollment allowed', choose),
  enrollStDt: day('Enrollment Start Date', enrolling),
  enrollEnDt: day('Enrollment End Date', { ...enrolling, notBefore: 'enrollStDt' }),
  enrollAuto: yesNo('Enrollment allowed - AutoEnrollment', { ...enrolling, ...choose }),
  enrollType: text('Enrollment type', {
    input: 'select',
    choices: [
      { value: '1', label: 'Public' },
      { value: '2', label: 'Private' },
      { value: '3', label: 'Public/Private' },
    ],
  }),
  feeTemplate: list(text(), 'Fee Template', { input: 'select', choices: { pick: 'feeTemplates' } }),
  busNoReg: text('Bus Registration'),
  busGpsDevice: yesNo('Bus has GPS Device', choose),
  busGpsDeviceImei: text('Bus has GPS Device imei', hidden),
  busDriver: list(text(), 'Driver IDs', { input: 'select', choices: { pick: 'teachlist' } }),
  busNo: text('Bus No - only enter if Type of Class is BusRoute', { input: 'select', choices: { pick: 'vehicles' } }),
  year: text('Year', { input: 'select', choices: { pick: 'years' } }),
  classTeacher: list(clTObj, 'Class Teachers'),
  subList: list(subTObj, 'Assessment Area'),
  badgeList: list(badgeTObj, 'Badge List'),
  termList: list(termTObj, 'Term List'),
  classbadgeId: text('', { input: 'search', choices: { pick: 'badgelist' } }),
  page: rich('Class Tit bits and plans', 500),
  Timetable: rich('Timetable', 400),
  reslist: rich('Resource List', 500),
  studentList: list(StObj, 'Class Student List', {
    max: most.entries,
    hint: 'Who was in the class stays in this list, with a Leaving Date.',
  }),
  busStop: list(BStop, 'Bus Stops'),
  clsTeacherinfo: rich('Class Teacher Information', 200),
  messageClass: list(anything(), '', hidden),
  optClsTimetable: yesNo('Will Class have timetable', choose),
  optClsGallery: yesNo('Will Class have Video photo gallery', choose),
  optClsClasswork: yesNo('Will Class have classwork', choose),
  optClsResources: yesNo('Will Class have resources', choose),
  optClsTitbits: yesNo('Will Class have class newsletter', choose),
  optClsDemography: yesNo('Show Class Demography', choose),
  optClsHomework: yesNo('Will Class have homework', choose),
  optClsTodayinclass: yesNo('Will Class have today in class information', choose),
  optStdReviews: yesNo('Will Student have reviews', choose),
  optStdAcheivements: yesNo('Will Student have Achievements recorded', choose),
  optStdResults: yesNo('Will Student have results recorded', choose),
  optStdAttendence: yesNo('Will Student have attendance recorded', choose),
  optStdGallery: yesNo('Will Student have Video gallery', choose),
  hideClass: yesNo('Hide from Parents/Student'),
})

/**
 * A class, group or bus route of one school year: `typeOfClass` is "Main", "BusRoute" or a category of groups. The id
 * joins school code, year, class and section with "-".
 */
export type Classyear = RecordOf<typeof AbtClass> &
  Doc & {
    /** Set by no form; the class diary shows unless it is false. */
    optClsDiary?: boolean
    /** Since when it is inactive; the server's to say. Older records don't know. */
    closedOn?: CalendarDate
  }
export const Classes = kind('Classyear', {}, 'schoolID', shaped<Classyear>(AbtClass))

export const isRoute = (aClass: Classyear) => aClass.typeOfClass === 'BusRoute'

/** What a class is, as its teachers describe it. */
export const describedFields = [
  'typeOfClassO',
  'publish',
  'publishWeb',
  'classDescription',
  'classDescriptionLong',
  'classbadgeId',
  'content',
  'whoShouldAttend',
  'pgmDir',
] as const

export const openingFields = ['status', 'hideClass', 'validStDt', 'validEnDt'] as const

/** Whether nothing goes on in a class any more. `running` is the school's present year. */
export const isFinished = (
  { status, validEnDt, year }: Pick<Classyear, 'status' | 'validEnDt' | 'year'>,
  running: string | undefined,
  on = schoolDay(),
) => !status || !isWithin(on, undefined, validEnDt) || Number(year) < Number(running)

/** What a class costs, and who can enrol in it. */
export const enrolmentFields = [
  'feeTemplate',
  'maxSeats',
  'currFilledSeat',
  'enroll',
  'enrollAuto',
  'enrollStDt',
  'enrollEnDt',
] as const

/** Whether a class is open, and what it costs: of its staff, only who leads it says that. */
export const leadFields = [...openingFields, ...enrolmentFields] as const
