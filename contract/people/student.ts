import type { EndedMembership } from '../classes/classyear.ts'
import type { Doc } from '../collections.ts'
import { far, joining, past, soon } from '../days.ts'
import {
  anything,
  day,
  files,
  group,
  hidden,
  lines,
  list,
  moment,
  number,
  place,
  type RecordOf,
  record,
  required,
  schoolNumber,
  text,
  yesNo,
} from '../fields.ts'
import type { Needs } from '../health/needs.ts'
import { kind, shaped } from '../kind.ts'
import { earlierTimes } from './person.ts'

/** A parent or whoever else the school turns to: the same person by this id, whatever is written in the other fields. */
export const ContactSchema = record({
  _id: text('', hidden),
  name: text('Name'),
  relation: text('Relationship'),
  mobileNo: text(
    'Mobile No(Mandatory) - First Parent Number will be used for SMS. You can enter multiple numbers for first parent separated by comma.',
    { input: 'tel', max: 100 },
  ),
  phoneNo: text('Phone No', { input: 'tel' }),
  mailID: text('Mail ID', { input: 'email' }),
  offAddress: text('Office Address'),
  occu: text('Occupation'),
  qual: text('Qualification'),
  aboutParent: lines('Say something', 5),
  picture_url: files('Please select a photo of size 100x100 to load', {
    directive: 'avatarLoad',
    width: 100,
    height: 100,
  }),
})
export type ContactSchema = RecordOf<typeof ContactSchema>

/** A student's membership in a class, group or bus route. */
export const studentClsSchema = record({
  classId: text('Class Id'),
  class1: text('Class'),
  cls: text('Class'),
  type: text('Type'),
  status: yesNo('Status'),
  section: text('Section'),
  year: text('Year'),
  feeId: text('Fee Id'),
  /** Hidden from students and parents. */
  showHide: yesNo('Show Hide'),
  classDescription: text('Description'),
  /** The employee who has added the student to the class, until the office confirms it. */
  enteredBy: text(),
  /** The first day there, while that is still to come. */
  from: day(),
})
export type studentClsSchema = RecordOf<typeof studentClsSchema>

/** A badge that somebody holds until it expires. */
export const heldBadge = record({
  badgeId: required(text()),
  badgeDesc: required(text()),
  badgeUrl: required(text()),
  awardDt: required(moment()),
  expDt: required(moment()),
})

const proposal = record({
  userId: text(),
  /** The name with which that account signs. */
  by: text(),
  contact: list(ContactSchema),
  studentMobileNo: text(),
  mailID: text(),
})
export type Proposal = RecordOf<typeof proposal>

export const StudentSchema = record({
  schoolID: required(text('School Id', hidden)),
  studentID: required(schoolNumber('Student Id')),
  admissionNo: required(text('Admission No')),
  aadharID: text('Aadhaar No'),
  emisNo: text('Alternate Id/EMIS No'),
  casteCertificateNo: text('Caste Certificate No'),
  otherID: text('Other Id/s'),
  studentName: text('Student Name'),
  studentMobileNo: text('Student Mobile No', { input: 'tel' }),
  aboutYou: lines('Say something about yourself', 5),
  yourInterests: lines('Tell about your hobbies and Interest'),
  picture: text('', { input: 'picture', upload: [{ directive: 'avatarLoad', width: 100, height: 100 }] }),
  currClasses: list(studentClsSchema, '', hidden),
  oldClasses: list(studentClsSchema, '', hidden),
  /**
   * Never stored: the accounts that see the student, for the office. Whom it leaves out when it writes the list has the access no more,
   * and never should have had it. `type` is the contact's id, or the student's own; `way` is where the code went that let it in.
   */
  idWithAccess: list(
    record({
      userId: required(text()),
      username: required(text()),
      type: text(),
      way: text(),
    }),
    '',
    hidden,
  ),
  familypicture_url: files('Please select a photo of size 640x400 to load', {
    directive: 'avatarLoad',
    width: 640,
    height: 400,
  }),
  status: required(yesNo('Student Status(tick for Active)')),
  gender: text('Gender(Male/Female)', { input: 'radio', choices: ['Male', 'Female', 'Other'] }),
  dob: day('Date of Birth', { ...past, ...far }),
  doj: required(day('Date of Joining', joining)),
  dol: day('Date of Leaving', {
    ...soon,
    notBefore: 'doj',
    lapses: { status: true },
    hint: 'The last day at school',
  }),
  /** The memberships that the leaving ended, as they were: it may turn out to be a mistake. */
  leaving: group(record({ places: list(anything<EndedMembership>()) }), '', hidden),
  earlier: earlierTimes,
  tc: text('Transfer Certificate'),
  bg: text('Blood Group(Optional)'),
  com: text('Community(Optional)'),
  caste: text('Caste(Optional)'),
  rel: text('Religion(Optional)'),
  nat: text('Nationality(Optional)'),
  mt: text('Mother Tongue(Optional)'),
  sType: text('Student Type(RTE/Other)(Optional)'),
  modeTransport: text('Mode of Transport(School Bus/Van/Car/Auto/Cycle/Foot)'),
  transportContact: text(
    'Name of Transporter and their contact(optional - Enter when you use other private transport for school)',
  ),
  siblingSchool: yesNo('Brother/Sister(if any) studying in same school', { input: 'radio' }),
  siblingDetails: lines('Enter Brother/Sister Name and Class'),
  siblingIds: list(text(), 'Enter Brother/Sister Name and Class', hidden),
  parentIsEmployee: yesNo('Parent working as employee in same school', { input: 'radio' }),
  parentIsEmployeeDetails: lines('Parent details, working as employee in same school'),
  splAbled: yesNo('Special Needs or Allergy or Medical needs or specially abled?', { input: 'radio' }),
  allergies: lines('Please describe'),
  address: text('Address'),
  sportsActParticipate: lines('Sport/s you actively participate'),
  sportsTrain: lines('Training School/Trained by details'),
  sportsPartof: lines('Name the Team/s or Club/s you are associated with'),
  otherAchievements: lines('Achievements- Academic or Non-Academic outside of School'),
  extraActParticipate: lines('Extra-Curricular activity/s that you actively participate'),
  extraTrain: lines('Training School/Trained by details'),
  extraPartof: lines('Name the Team/s or Club/s you are associated with'),
  bodyAssociation: lines('Professional Body Association'),
  loc: place('Select your Location'),
  mailID: text('Student MailID', { input: 'email' }),
  classID: list(text(), 'Class ID', hidden),
  pclassID: list(text(), 'Previous Class', hidden),
  electives: list(text(), 'Electives', hidden),
  contact: list(ContactSchema, 'Contact List'),
  /** What parents and teachers would have these be, each for oneself, until the office has looked at it. */
  proposals: list(proposal, '', hidden),
  /** Whose access the office has ended: contacts by their ids, the student by the record's. They get nothing more. */
  accessEnded: list(text(), '', hidden),
  currBadges: list(heldBadge, '', hidden),
  house: group(
    record({
      badgeId: text('', { input: 'select', choices: { pick: 'houses' } }),
      badgeDesc: text('', hidden),
      badgeUrl: text('', hidden),
    }),
  ),
  points: number('', { whole: true, ...hidden }),
  tagId: text('', hidden),
})

/** The numbers that get the school's short messages about a student; the id is the student's. */
interface SmsReceiver extends Doc {
  schoolId: string
  studentName?: string
  mobileNos: string[]
}
export const SmsReceivers = kind('NotiMaster', {}, 'schoolId', shaped<SmsReceiver>())

/** One student; the id joins school code and `studentID`. */
export type Student = Doc &
  RecordOf<typeof StudentSchema> & {
    /** Never stored: the service works out what whoever reads the record may know. */
    needs?: Needs
  }
export const Students = kind('Student', {}, 'schoolID', shaped<Student>(StudentSchema))

/** What brothers and sisters have in common, each on a record of its own. */
export type FamilyDetails = Pick<Student, 'contact' | 'address' | 'loc'>
