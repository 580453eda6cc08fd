/*
 * Describes the record of a class, group or bus route and the smaller records nested in it, and
 * derives the static types from the same schemas, so a changed field changes both. Stops,
 * students, teachers, assessment areas, terms and badges each have a schema that the class record
 * embeds as a list. Those schemas are constants evaluated as the module loads, so they have to
 * stand above the record that uses them. Most share one name between schema and type; the class
 * record is typed as Classyear, which adds a field that has no form input.
 */
import * as v from 'valibot'
import type { Doc } from '../collections.ts'
import {
  anything,
  day,
  group,
  list,
  moment,
  number,
  type RecordOf,
  record,
  required,
  rich,
  text,
  yesNo,
} from '../fields.ts'

/** A place on the map as GeoJSON has it: longitude first. */
export const StopPoint = record({
  type: v.optional(required(text()), 'Point'),
  coordinates: list(number(), '', { min: 2, max: 2 }),
})
/**
 * A point that comes without `type` gets "Point" when parsed: { coordinates: [77.5946, 12.9716] }
 * becomes a full GeoJSON point. A list of one or three numbers doesn't fit.
 */
export type StopPoint = RecordOf<typeof StopPoint>

/**
 * The times and the fee are text here, so they can't be compared or added up as they stand. A
 * student's `pick` and `drop` are moments instead.
 */
export const BStop = record({
  id: text('', { input: 'search', choices: { pick: 'loclist' } }),
  code: text(),
  stopName: text(),
  stopNum: number('Stop Number'),
  loc: group(StopPoint, 'JSON Location'),
  pickUp: text('Pickup Time'),
  drop: text('Drop Time'),
  chrg: text('Fees'),
})
export type BStop = RecordOf<typeof BStop>

/**
 * `loc` is a bare pair, not a StopPoint, and runs the other way from Position: [77.5946, 12.9716]
 * has to be turned into [12.9716, 77.5946] before kilometresBetween, which would take the wrong
 * order without complaint.
 */
export const StObj = record({
  _id: text('', { input: 'hidden' }),
  admissionNo: text('Student Admission No', { input: 'hidden' }),
  rollNo: text('Student RollNo'),
  studentID: text('Student ID', { input: 'search', choices: { pick: 'stdlist' } }),
  bstop: text('Bus Stop', { input: 'search', choices: { pick: 'classStops' } }),
  pick: moment('Last Pickup'),
  drop: moment('Last Drop'),
  studentName: text('Student Name', { input: 'hidden' }),
  feeId: text('Sub/Fee Group'),
  electives: list(text(), 'Electives', { input: 'select', choices: { pick: 'classElectives' } }),
  doj: day('Joining Date'),
  dol: day('Leaving Date'),
  code: text(),
  /** Home: longitude, latitude. */
  loc: list(number()),
  stopName: text(),
  pickDropType: text(),
})
export type StObj = RecordOf<typeof StObj>

/**
 * Code that looks for a role must compare the value, not the label: "Class-Teacher" with a hyphen,
 * though the form reads "Class Teacher". The role isn't required, so an entry may have none.
 */
export const clTObj = record({
  _id: text('', { input: 'hidden' }),
  teacherName: required(text()),
  teacherID: required(text('Teacher ID', { input: 'search', choices: { pick: 'teachlist' } })),
  doj: day('Joining Date'),
  dol: day('Leaving Date'),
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
export type clTObj = RecordOf<typeof clTObj>

/**
 * An entry holds the subject, category and type beside `subId`, and all four are required: an id
 * alone is not a valid entry. The teacher may be left open.
 */
export const subTObj = record({
  _id: text('', { input: 'hidden' }),
  subId: required(text('Assessment ID', { input: 'search', choices: { pick: 'sublist' } })),
  subject: required(text('Assessment Subject/Area')),
  subjectCategory: required(text('Assessment Category')),
  assessmentType: required(text('AssessmentType')),
  elective: yesNo('Elective'),
  teacherId: text('Teacher ID', { input: 'search', choices: { pick: 'classTeachers' } }),
})
export type subTObj = RecordOf<typeof subTObj>

/**
 * The bounds hold for one term at a time. `termList` sets no rule for the sum, so 30 and 60 are
 * accepted just as 40 and 60 are.
 */
export const termTObj = record({
  _id: text('', { input: 'hidden' }),
  termId: required(text('Term ID', { input: 'search', choices: { pick: 'termlist' } })),
  desc: required(text('Description')),
  contribution: required(number('% For Final Calculation', { min: 0, max: 100 })),
})
export type termTObj = RecordOf<typeof termTObj>

export const badgeTObj = record({
  _id: text('', { input: 'hidden' }),
  badgeId: required(text('Badge ID', { input: 'search', choices: { pick: 'badgelist' } })),
  desc: required(text('Description')),
  badgeUrl: required(text('url')),
})
export type badgeTObj = RecordOf<typeof badgeTObj>

/**
 * Met only where `enroll` is true; a class that lacks the field doesn't meet it.
 */
const enrolling = { when: { enroll: true } }
/**
 * `$ne` is also met by a record without `typeOfClass`, so the publishing fields apply until the
 * type is "Main".
 */
const notMain = { when: { typeOfClass: { $ne: 'Main' } } }

/**
 * Only `class1` is required, so readers must expect any other field to be absent. Entries of
 * `messageClass` may have any shape. The bus fields carry no condition on `typeOfClass`, so they
 * can be filled for other classes too.
 */
export const AbtClass = record({
  _id: text('Class / STD ID', { input: 'hidden' }),
  schoolID: text('School ID', { input: 'hidden' }),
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
  validStDt: day('Valid from'),
  validEnDt: day('Valid to'),
  enroll: yesNo('Enrollment allowed'),
  enrollStDt: day('Enrollment Start Date', enrolling),
  enrollEnDt: day('Enrollment End Date', enrolling),
  enrollAuto: yesNo('Enrollment allowed - AutoEnrollment', enrolling),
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
  busGpsDevice: yesNo('Bus has GPS Device'),
  busGpsDeviceImei: text('Bus has GPS Device imei', { input: 'hidden' }),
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
  studentList: list(StObj, 'Class Student List'),
  busStop: list(BStop, 'Bus Stops'),
  clsTeacherinfo: rich('Class Teacher Information', 200),
  messageClass: list(anything()),
  optClsTimetable: yesNo('Will Class have timetable'),
  optClsGallery: yesNo('Will Class have Video photo gallery'),
  optClsClasswork: yesNo('Will Class have classwork'),
  optClsResources: yesNo('Will Class have resources'),
  optClsTitbits: yesNo('Will Class have class newsletter'),
  optClsDemography: yesNo('Show Class Demography'),
  optClsHomework: yesNo('Will Class have homework'),
  optClsTodayinclass: yesNo('Will Class have today in class information'),
  optStdReviews: yesNo('Will Student have reviews'),
  optStdAcheivements: yesNo('Will Student have Acheivements recorded'),
  optStdResults: yesNo('Will Student have results recorded'),
  optStdAttendence: yesNo('Will Student have attendance recorded'),
  optStdGallery: yesNo('Will Student have Video gallery'),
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
  }
