import * as v from 'valibot'
import type { Doc } from '../collections.ts'
import {
  type AnyDay,
  belongsOn,
  type CalendarDate,
  dayOf,
  far,
  formatDay,
  isWithin,
  joining,
  schoolDay,
  soon,
  today,
} from '../days.ts'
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
import { isSameId, type SchoolNumber } from '../ids.ts'
import { kind, shaped } from '../kind.ts'
import { studentCalled, subjectCalled } from '../people/names.ts'
import { counted } from '../words.ts'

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

/**
 * What the subjects of a class are called, by their codes, wherever each needs a name of its own. Two may be called the same:
 * their categories tell them apart, or else their codes.
 */
export function subjectNames(subList: readonly subTObj[] = []) {
  const ways = [
    subjectCalled,
    (of: subTObj) => `${subjectCalled(of)} (${of.subjectCategory})`,
    (of: subTObj) => `${subjectCalled(of)} (${of.subId})`,
  ]
  const isOwn = (of: subTObj) => (way: (of: subTObj) => string) =>
    subList.every(other => other.subId === of.subId || !isSameId(way(other), way(of)))
  return new Map(subList.map(of => [of.subId, (ways.find(isOwn(of)) ?? ways[2]!)(of)]))
}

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
  optStdAcheivements: yesNo('Will Student have Acheivements recorded', choose),
  optStdResults: yesNo('Will Student have results recorded', choose),
  optStdAttendence: yesNo('Will Student have attendance recorded', choose),
  optStdGallery: yesNo('Will Student have Video gallery', choose),
  hideClass: yesNo('Hide from Parents/Student'),
})

/** "5-A"; groups and routes have no section. */
export const className = ({ class1, section }: Pick<Classyear, 'class1' | 'section'>) =>
  [class1, section].filter(Boolean).join('-')

/** As a class is offered for choice: "Fifth-5 B(2024)". */
export const classLabel = ({ classDescription, class1, section, year }: Classyear) =>
  `${classDescription ? `${classDescription}-` : ''}${class1}${section ? ` ${section}` : ''}${year ? `(${year})` : ''}`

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

export type Naming = Partial<Pick<Classyear, 'schoolID' | 'year' | 'class1' | 'section'>>

export const classIdOf = ({ schoolID, year, class1, section }: Naming) =>
  [schoolID, year, class1, section].filter(Boolean).join('-')

/** Why these can't be the parts of a new class's id. */
export function newClassProblem({ year, class1, section }: Naming) {
  if (!year) return 'year required!'
  if (!/^\d{4}$/.test(year)) return 'The year must have four digits!'
  if (!class1) return 'Class required!'
  for (const [name, code = ''] of Object.entries({ Class: class1, Section: section })) {
    if (/\s/.test(code)) return `${name} cannot have spaces!`
    if (code.includes('-')) return `${name} cannot have dashes!`
  }
}

/** Nobody belongs to a class on the day of leaving it. */
export const isOverBy = ({ dol }: { dol?: AnyDay }, day: AnyDay | undefined) =>
  !!dol && !!day && dayOf(dol) <= dayOf(day)
export const hasLeft = (stay: { dol?: AnyDay }) => isOverBy(stay, today())

type Roll = Pick<Classyear, 'studentList'>

/** A roll keeps those who have left, for the days before. These are in the class now. */
export const presentIn = (aClass: Roll | undefined) => aClass?.studentList?.filter(each => !hasLeft(each)) ?? []

/** Who begins today or later leaves no trace when taken off again: nothing hangs on it. */
export const leavesNoTrace = ({ doj }: RollLine) => !!doj && dayOf(doj) >= today()

/** Every time that a student has had in the class, the latest last. */
export const staysOf = (line: RollLine): RollLine[] => [...(line.earlier ?? []), line]

export const wasThereOn = (day: AnyDay, line: RollLine) => staysOf(line).some(stay => belongsOn(day, stay))

/** These were in the class on that day. */
export const presentOn = (aClass: Roll | undefined, day: AnyDay) =>
  aClass?.studentList?.filter(line => wasThereOn(day, line)) ?? []

/**
 * Who is in the class now and wasn't on that day, in a few words; nothing where there is nobody. Class lists often come to the
 * application weeks after the class began, and all seem to have joined on that day.
 */
export function joinedAfter(aClass: Roll | undefined, day: AnyDay) {
  const later = presentIn(aClass).filter(line => !wasThereOn(day, line))
  const names = later.slice(0, 3).map(line => `${studentCalled(line)} (${formatDay(line.doj)})`)
  const others = later.length > 3 ? ` and ${counted(later.length - 3, 'other')}` : ''
  return later.length
    ? `${names.join(', ')}${others}. A wrong day of joining is corrected by the office, in the class’s student list.`
    : undefined
}

/** The staff that is in the class now. */
export const servingIn = (aClass: Pick<Classyear, 'classTeacher'> | undefined) =>
  aClass?.classTeacher?.filter(each => !hasLeft(each)) ?? []

/** Who teaches a subject: nobody where the one on record has left the class. */
export const teacherOf = (aClass: Pick<Classyear, 'classTeacher'>, { teacherId }: Pick<subTObj, 'teacherId'>) =>
  servingIn(aClass).find(each => each.teacherID === teacherId)

/** Whether somebody is to join a running class later. One that has yet to begin gathers its members before. */
export const isAwaited = ({ validStDt }: Pick<Classyear, 'validStDt'>, { doj }: { doj?: AnyDay }) =>
  !isWithin(today(), doj, undefined) && isWithin(today(), validStDt, undefined)

/** "Class-Teacher", or "Class-Teacher from 01-Feb-27". */
export const roleIn = (aClass: Pick<Classyear, 'validStDt'>, { headTeacher, doj }: StaffRollLine) =>
  [headTeacher, isAwaited(aClass, { doj }) && `from ${formatDay(doj)}`].filter(Boolean).join(' ')

/** Those of the staff to whom the class is open. */
export const atWorkIn = (aClass: Pick<Classyear, 'classTeacher' | 'validStDt'>) =>
  servingIn(aClass).filter(each => !isAwaited(aClass, each))

/** Of a class's students or staff, those who are there. A closed class is remembered with those who stayed to its end. */
export function remainingIn<Line extends { dol?: AnyDay }>({ status, closedOn }: Classyear, lines: Line[] = []) {
  if (status) return lines.filter(each => !hasLeft(each))
  const closing = dayOf(closedOn ?? today())
  const endOf = (line: Line) => (isOverBy(line, closing) ? dayOf(line.dol!) : closing)
  const last = lines.map(endOf).sort().at(-1)
  return lines.filter(each => endOf(each) === last)
}

/** For a list of what was done in a class: who has left stands on it only with something to show. */
export const presentOr = (aClass: Roll | undefined, hasPart: (student: RollLine) => boolean) =>
  aClass?.studentList?.filter(each => !hasLeft(each) || hasPart(each)) ?? []

export const seatsFilled = (aClass: Roll) => presentIn(aClass).length

/** By the student's id in the school. */
export const isMember = (aClass: Roll, studentID: SchoolNumber) =>
  presentIn(aClass).some(each => each.studentID === studentID)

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

/** Whether an employee, named by the id of the record, is in charge of the class. */
export const leadsClass = (aClass: Pick<Classyear, 'classTeacher' | 'validStDt'>, employee: string | undefined) =>
  atWorkIn(aClass).some(each => each._id === employee && ['Class-Teacher', 'Coordinator'].includes(each.headTeacher!))

/** Said of a line with `enteredBy`. */
export const untilConfirmed =
  'The records of a student whom a teacher has added stay shut until the office confirms the place. Please ask it to press “Confirm” under “Class Students”.'
