/*
 * Defines the fields of an admission application once, in groups, and spreads those groups into
 * two schemas: what the form sends, and the fuller record that is stored. The lists of section,
 * office and family fields are derived from the same groups, so moving a field from one group to
 * another also changes which lists name it. The functions at the end read a stored application, or
 * work out the values with which a new one begins, before the rest of the form is filled in.
 */
import { mailRules } from '../accounts/user.ts'
import { type AnyDay, dayOf, far, past, toCome, today } from '../days.ts'
import {
  amount,
  anything,
  choice,
  day,
  files,
  hidden,
  type Look,
  lines,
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
import { kind, type RecordOfKind } from '../kind.ts'

/**
 * The answer is the text 'Yes' or 'No', not a boolean; `ifYes` compares with exactly that text.
 */
const question = (label: string) => choice(label, ['Yes', 'No'])
/**
 * Takes the key of a question, not its label. `ifYes('previous')` gives `{ when: { previous: 'Yes'
 * } }`, so renaming a question's key means changing the fields that depend on it too.
 */
const ifYes = (answer: string): Look => ({ when: { [answer]: 'Yes' } })
const mail = (label: string) => text(label, { input: 'email', ...mailRules })
const phone = (label: string) => text(label, { input: 'tel' })
/** Without pictures: those go to storage only for people who are signed in. */
const essay = (label: string) =>
  lines(label, 3, {
    input: 'rich',
    height: 100,
    toolbar: ['bold', 'italic', 'underline', 'bullets', 'numbers', 'link'],
  })

/**
 * The order of the keys matters here and in the groups below: `sections` takes its order of
 * correction from it. `applicationForClass` and `dateOfBirth` are also what `beginning` needs.
 */
const student = {
  applicationForClass: required(text('Application for Class', { input: 'select' })),
  studentFirstName: required(text('Student First Name', { max: 100 })),
  studentLastName: required(text('Student Last Name', { max: 100 })),
  dateOfBirth: required(day('Date Of Birth', { ...past, ...far })),
  placeOfBirth: text('Student Place Of Birth'),
  address: text('Contact Address For Communication)'),
  pincode: text('Pin code'),
  contactNumber: required(phone('Contact Number ')),
  contactEmail: mail('Contact Email(Mandatory For Communication)'),
  previous: required(question('Has your child been enrolled in any School/Preschool in the previous academic year')),
  previousSchool: text('Previous School attended with address', ifYes('previous')),
  previousClass: text('Class last attended', ifYes('previous')),
  previousReason: text('Reason for applying here'),
  studDouble: required(question('Has your child ever received a double promotion(skipped a class)')),
  studAccomp: essay('Student Accomplishment - Prizes, Awards in Academics, Sports, etc'),
  studGroup: essay('Groups/Interests/Clubs/Society Student was part of'),
  studSibling: required(question('Any sibling studying in our school')),
  studSiblingDetails: text('Please mention sibling name, class', ifYes('studSibling')),
  religion: text('Religion'),
  cast: text('Caste'),
}

const medical = {
  studentHeight: text('Student Height in (cm)'),
  studentWeight: text('Student Weight in (KG)'),
  bloodGroup: text('Blood Group'),
  healthIssuesCheck: question('Does the Student suffer from any Health Issues '),
  healthIssues: lines('Please specify the Health Issues ', 3, ifYes('healthIssuesCheck')),
  learningDisabilityCheck: question('Does the child has special needs'),
  learningDisability: lines('Please Specify Special needs', 3, ifYes('learningDisabilityCheck')),
  allergiesCheck: question('Is the child Allergic to anything'),
  allergiesDescription: lines('Please describe the allergy', 3, ifYes('allergiesCheck')),
}

/**
 * The keys start with a capital because a prefix goes in front: 'father' and 'Name' make
 * `fatherName`. Each key therefore names two fields of the record, and renaming one here renames
 * it for both parents.
 */
const ofAParent = (whose: string) => ({
  Name: text(`${whose} Name`),
  PhoneNumber: phone(`${whose} Mobile Number`),
  Email: mail(`${whose} Email`),
  Qualification: text(`${whose} Qualification`),
  Occupation: text(`${whose} Occupation`),
  Designation: text(`${whose} Designation`),
  OrgNameAndAddress: text('Organisation Name And Address'),
  OfficeTelephoneNumBer: phone('Telephone number (Office)'),
  AnnualIncome: amount(`${whose} annual Income`, { min: 0 }),
})
type OfAParent = ReturnType<typeof ofAParent>

/** fatherName, fatherPhoneNumber … */
const parent = <P extends string>(prefix: P, whose: string) =>
  Object.fromEntries(Object.entries(ofAParent(whose)).map(([name, field]) => [prefix + name, field])) as {
    /**
     * `Object.fromEntries` forgets the exact keys, so this cast restores them for the types. The
     * compiler doesn't check it against the expression above: the template here and `prefix +
     * name` have to be changed together.
     */
    [F in keyof OfAParent as `${P}${F}`]: OfAParent[F]
  }
const father = parent('father', "Father's")
const mother = parent('mother', "Mother's")

const transport = {
  transportCheck: question('Whether Transport facility is needed?'),
  transportArea: text('Area', ifYes('transportCheck')),
  transportPickUpPoint: text('Pick Up Point', ifYes('transportCheck')),
  transportLandMark: text('Land Mark', ifYes('transportCheck')),
}

const hostel = { hostelCheck: question('Whether Hostel facility is needed?') }

/**
 * Shared by the form, the stored record and `familyFields`. Keys must stay distinct across the
 * groups, since a later spread silently replaces an earlier field of the same name.
 */
const correctable = { ...student, ...medical, ...father, ...mother, ...transport, ...hostel }

/**
 * Part of the form and of the record, but of none of the `sections`, so these answers aren't among
 * the fields corrected there.
 */
const askedOnce = {
  gender: required(choice('Gender', ['Male', 'Female'])),
  nationality: text('Nationality'),
  familyMembers: text('Number of Members in family'),
  agreetnc: required(yesNo('I/We Agree to all the Terms and Conditions')),
}

/**
 * These texts are the stored values as well as the choices shown. The steps in stages.ts name them
 * in `from`, `to` and `sets`; `as const` makes `Status` a union, so a misspelt status there
 * doesn't compile.
 */
const statuses = [
  'Draft',
  'Submitted',
  'Interview to be Scheduled',
  'Scheduled Interview',
  'Documents Verification',
  'Payments Due',
  'Payments Successful',
  'Admitted Successfully',
  'Rejected',
  'Withdrawn',
] as const
export type Status = (typeof statuses)[number]

/**
 * The form sends these along with the answers, and `beginning` supplies all of them. The required
 * ones must be filled before the form can pass its check, although the applicant doesn't type
 * them.
 */
const standing = {
  schoolId: required(text('', hidden)),
  applicationID: required(text('', hidden)),
  currYear: text('', hidden),
  /** On the day of the application. */
  age: number('', hidden),
  applicationStatus: required(choice('Status', statuses)),
  stageCreateApplication: choice('', ['Progress', 'Completed']),
}

/**
 * Absent from `NewApplication`: these fields belong to the stored record only. The choices of the
 * stage fields are the values that the steps in stages.ts set and compare, down to the lower-case
 * 'completed', so a change of wording has to be made in both places.
 */
const progress = {
  /** The academic year for which the school was admitting; `currYear` is the one that it was in. */
  admitYear: text(),
  createdAT: moment(),
  modiDate: moment(),
  stageCompletedApplication: choice('', ['To be viewed', 'Selected', 'Rejected']),
  stageScheduleInterview: choice('', ['No Action Taken', 'Assigned', 'completed', 'Withdrawn']),
  stageInterview: choice('', ['Interview yet to happen', 'Interview in Progress', 'Selected', 'Rejected']),
  stageDocumentVerification: choice('', ['To be verified', 'Successful', 'Rejected']),
  stagePayment: choice('', ['Payment Due', 'Successful', 'Withdrawn']),
  stageAdmission: choice('', ['To be admitted', 'Admitted Successfully']),
  rejectNote: lines('Please Enter a Note Why the application has been rejected (Optional)'),
  rejectedBy: text(),
  withdrawNote: lines('Please Enter a Note Why the application is being withdrawn (Optional)'),
  interviewTeacherName: text('Teacher Name'),
  othCommDt: moment(),
}

/**
 * Listed in both `officeFields` and `familyFields`. The interview, selection and note mails are
 * written from these fields, so changing one after its mail went out can make that mail outdated.
 */
const toTheFamily = {
  interviewDateTime: moment('Interview Date and time', { yearsBack: 1 }),
  interviewDocs: lines('Documents required for Interview'),
  paymentDetails: rich(
    'If Selected - Please input notes and the details of the fees to be paid. Include documents to be submitted along with fee as well',
    200,
  ),
  paymentAmount: amount('Net Admission fee to be paid(For internal and payment gateway)', { min: 0 }),
  paymentDateTime: day('Due date to pay the fees', toCome),
  othComm: rich('Adhoc Communication Mail body', 400),
}

/**
 * In `officeFields` but left out of `familyFields`; a field that the family should get doesn't
 * belong here. Some of these also open steps: without `interviewInternalNotes` an interview can't
 * be ended, and without `notesForDocs` and `paymentReceiptNo` documents can be neither verified
 * nor rejected.
 */
const internal = {
  /** A name, or the id of an employee's record. */
  interviewTeacher: text('Select Teacher to Conduct Interview'),
  interviewInternalNotes: rich('Internal notes', 200),
  notesForDocs: rich('Please Enter Documents verification notes ', 200),
  paymentReceiptNo: text('Please Enter Receipt number'),
  feePaidDateTime: moment('Fees paid on', past),
}

/**
 * The counterpart of `internal`: in `familyFields` but not in `officeFields`.
 */
const handedIn = {
  paymentReceiptNoParent: lines('Please Enter Payment details - Date, Bank, Receipt number'),
  attachURLMulti: files(
    'Attach the supported documents as asked by School for Admission. Click on reset if old values not seen',
    { directive: 'otherLoadAdm' },
  ),
}

/** What the application form sends. */
export const NewApplication = record({
  ...correctable,
  ...askedOnce,
  formPass: required(text('Password(to access form later)', { secret: true, max: 200 })),
  ...standing,
})
/**
 * The type shares its name with the schema: as a value `NewApplication` is the schema that checks,
 * as a type it is the record that passes.
 */
export type NewApplication = RecordOf<typeof NewApplication>

/**
 * `formPass` differs from the field of the same name in `NewApplication`: there it is the required
 * password as typed, here an optional hidden text. The fields written out below the spreads belong
 * to no group, so neither `officeFields` nor `familyFields` lists them.
 */
export const schemaAdmis = record({
  ...correctable,
  ...askedOnce,
  ...standing,
  ...progress,
  ...toTheFamily,
  ...internal,
  ...handedIn,
  /** Its hash. */
  formPass: text('', hidden),
  /** What was last sent of each mail. */
  mailed: anything<Record<string, string>>(),
  /** On which it was made or opened. */
  devices: list(text(), '', hidden),
  modiId: text('', hidden),
})

export const Applications = kind('Admissions', {}, 'schoolId', schemaAdmis)
export type Application = RecordOfKind<typeof Applications>
export type ApplicationField = keyof RecordOf<typeof schemaAdmis>

/**
 * `Object.keys` is typed as plain strings; the cast holds because the groups are literals without
 * further keys. Names come out in the order in which they were written.
 */
const namesIn = <T extends object>(fields: T) => Object.keys(fields) as (keyof T)[]

/** The fields of each section, in the order in which they are corrected. */
export const sections = {
  student: namesIn(student),
  medical: namesIn(medical),
  father: namesIn(father),
  mother: namesIn(mother),
  transport: namesIn(transport),
  hostel: namesIn(hostel),
}
/**
 * Overlaps with `familyFields` in the group `toTheFamily`, so the two lists don't divide the
 * record between them.
 */
export const officeFields = namesIn({ ...toTheFamily, ...internal })
export const familyFields = namesIn({
  ...correctable,
  ...askedOnce,
  ...standing,
  ...progress,
  ...toTheFamily,
  ...handedIn,
})

/**
 * The name as it was entered. Mails put it through `wardIn` first.
 */
export const studentNameIn = (of: Application) => `${of.studentFirstName} ${of.studentLastName}`

/** Schools that don't say for which year they admit do so for the current one. Some write "2027-28". */
export const admissionYear = (of: Application) => of.admitYear?.match(/\d{4}/)?.[0] ?? of.currYear

/** In whole years. */
export function ageOn(day: AnyDay, born: AnyDay) {
  // Both become day texts, so a time of day plays no part in the age.
  const [now, then] = [dayOf(day), dayOf(born)]
  // `parseInt` stops at the first hyphen and so yields the year; the last five characters are
  // month and day, which compare correctly as text because they are padded with zeros. Born
  // 2020-06-02, a child is 2026 - 2020 - 1 = 5 on 2026-06-01, and 6 a day later.
  return Number.parseInt(now, 10) - Number.parseInt(then, 10) - (now.slice(-5) < then.slice(-5) ? 1 : 0)
}

/**
 * Only what `beginning` reads, so it can be called before the other answers exist.
 */
interface Applying {
  /**
   * Goes into the application's number: school 'abc', year '2026', class 'V' and a chance of 0.5
   * give 'abc2026V55000'. The drawn part has five digits, from 10000 to 99999, and nothing here
   * checks whether a number is already in use.
   */
  applicationForClass: string
  dateOfBirth: AnyDay
}

/** What a new application begins with. Each call draws another number. */
export const beginning = (schoolId: string, currYear: string, of: Applying, chance = Math.random, day = today()) =>
  ({
    schoolId,
    currYear,
    age: ageOn(day, of.dateOfBirth),
    applicationID: `${schoolId}${currYear}${of.applicationForClass}${10_000 + Math.floor(90_000 * chance())}`,
    applicationStatus: 'Draft',
    stageCreateApplication: 'Progress',
  }) as const
