import type { Doc } from '../collections.ts'
import type { FeeItem } from '../fees/records.ts'
import {
  anything,
  choice,
  hidden,
  lines,
  moment,
  type RecordOf,
  record,
  required,
  rich,
  text,
  yesNo,
} from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/** What the service files with a request to enrol a student, or with the report of a payment made elsewhere. */
interface Filed {
  desc: string
  classId: string
  feeId: string
  studentId: string
  studentName: string
  studentKey: string
  studentFeeKey: string
  paylist: FeeItem[]
  /** The reference of the payment by which it was booked. */
  pref: string
  /** Why no money counts for it: it never came, or was taken back. In the desk's words. */
  notReceived: string
}

const head = {
  schoolID: required(text('School Id')),
  creationId: required(text('User ID', hidden)),
  creationBy: required(text('User Name', hidden)),
  creationDate: required(moment('Creation Date', hidden)),
}

export const SchemaWrkFlw = record({
  ...head,
  wrkType: required(text('WorkFlow Type')),
  wrkOj: anything<Partial<Filed>>(),
})

const radio = { input: 'radio' } as const
const whole = { optionType: 'opt3' }
const parent = { when: { ...whole, pchk: true } }
const employee = { when: { ...whole, tchk: true } }
const student = { when: { ...whole, schk: true } }
const family = { when: { ...whole, $or: [{ pchk: true }, { schk: true }] } }
const byContact = { when: { optionType: 'opt2' } }

/** How somebody asks a school for access: with a code, for a code, or with words. */
export const accessReqS = record({
  ...head,
  optionType: required(
    choice(
      'Select one',
      [
        {
          value: 'opt1',
          label:
            'Got the Access Code. Choose this if you had asked for the code earlier and have received one through SMS or email.',
        },
        {
          value: 'opt2',
          label:
            'Apply for Access Code. Choose this option if you are sure that the Institute/school have your correct Mobile no or/and Email on their records. Your access code will be sent to one of them.',
        },
        {
          value: 'opt3',
          label:
            'Not sure if the school has correct information about my Mobile No or Email. Choose this option to create a request to send to the school to get access.',
        },
      ],
      radio,
    ),
  ),
  accessCode: text('Enter Access Code(It is Case Sensitive)', { when: { optionType: 'opt1' } }),
  accessType: choice(
    'Are you a Student',
    [
      { value: 'opt1', label: 'No' },
      { value: 'opt3', label: 'Yes' },
    ],
    { ...radio, ...byContact },
  ),
  emailCheck: text('Email Id(Should be same as in School Records)', byContact),
  mobileCheck: text('Mobile No(Should be same as in School Records)', byContact),
  rdesc: text('Request Description', { when: whole }),
  pchk: yesNo('Are you a Parent?', { ...radio, when: whole }),
  tchk: yesNo('Are you Employee or Teacher?', { ...radio, when: whole }),
  schk: yesNo('Are you a student?', { ...radio, when: whole }),
  preqStudentName: text('Student Name', { ...family, placeholder: 'Full name' }),
  preqStudentClass: text('Student Class/Section', { ...family, placeholder: 'Class' }),
  preqStudentReg: text('Student Registration or Roll Number', family),
  preqStudentParent: text('Parent Name', { ...family, placeholder: 'Parent Name' }),
  preqStudentContact: text('Contact number', { ...family, placeholder: 'Mobile/contact number' }),
  preq: lines('Other', 3, { ...parent, placeholder: 'Please give more details if needed...' }),
  sreq: lines('Other', 3, { ...student, placeholder: 'Tell more if it helps in giving access.....' }),
  treqTeacherName: text('Employee Name', { ...employee, placeholder: 'Full name' }),
  treqTeacherId: text('Employee Id', { ...employee, placeholder: 'Employee Id' }),
  treqTeacherContact: text('Employee Contact', { ...employee, placeholder: 'Mobile/contact number' }),
  treq: lines('Other', 3, { ...employee, placeholder: 'Please more details if needed' }),
})
export type AccessRequest = RecordOf<typeof accessReqS>

const raised = [
  { value: 'AccessReq', label: 'Change Access to App - Request' },
  { value: 'EnrollA', label: 'Enrolment Request' },
  { value: 'FeeA', label: 'Fee Adjustment Request' },
  { value: 'Others', label: 'Others' },
] as const

/** Kinds that the service files itself. */
const filed = [
  { value: 'Enroll', label: 'Enroll Request' },
  { value: 'Fee', label: 'Fee Payment Update Request' },
]

/** How a request stands. A payment that the school hasn't received is answered, and nothing is completed. */
export const standingOf = ({ rst, wrkOj }: Pick<OfficeRequest, 'rst' | 'wrkOj'>) =>
  rst === 'Completed' && wrkOj?.notReceived ? 'Not received' : rst

/** What a request is about, in words. */
export const kindOfRequest = ({ wrkType }: { wrkType: string }) =>
  [...raised, ...filed].find(({ value }) => value === wrkType)?.label ?? wrkType

const access = { wrkType: 'AccessReq' }
const others = { wrkType: { $ne: 'AccessReq' } }

/** The requests that people write themselves, and what the school answers. */
export const schlReqAccessS = record({
  ...head,
  schoolID: required(text('School Id(Please make sure you get correct code from your School)', { when: access })),
  wrkType: required(choice('WorkFlow Type', raised, radio)),
  ref: required(text('Reference number', hidden)),
  rdesc: text('Request Description'),
  pchk: yesNo('Parent Access', { when: access }),
  tchk: yesNo('Teacher Access', { when: access }),
  schk: yesNo('Student Access', { when: access }),
  preq: lines('Request Parent Access', 3, {
    when: { ...access, pchk: true },
    placeholder:
      'Please give details about yourself, your kids, class, Admission numbers, Address, your phone number. This should match the school records...',
  }),
  treq: lines('Request Teacher Access', 3, {
    when: { ...access, tchk: true },
    placeholder:
      'Please give your name, address, contact details, emp id and the type of request you are asking for....',
  }),
  sreq: lines('Request Student Access', 3, {
    when: { ...access, schk: true },
    placeholder:
      'Tell about your self - full name, contact details, phone numbers, admission number that can help in identifying and the access you are looking for.....',
  }),
  oreq: rich('Request', 200, {
    when: others,
    placeholder:
      'Give as much details as possible. Also, tell about your self - full name, contact details, phone numbers, admission number that can help in contacting you',
  }),
  rcom: rich('Admin Comments', 200),
  rst: required(choice('Status', ['Completed', 'Clarification', 'in Progress'])),
  /** Who of the school answered, and when. */
  rid: text('Admin ID', hidden),
  rby: text('Admin Name', hidden),
  rdt: moment('Reply Date', hidden),
})
type WrittenRequest = RecordOf<typeof schlReqAccessS>

type Head = RecordOf<typeof SchemaWrkFlw>

/** A request to the school's office: for access, enrolment, fees or anything else. */
export type OfficeRequest = Head &
  Partial<Omit<AccessRequest & WrittenRequest, keyof Head>> &
  Doc & {
    type?: undefined
    /** Who asks, in the service's words. */
    astr?: string
    /** Whose it is once the user id is deleted: it waits for that person's next one. */
    persons?: string[]
  }
export const OfficeRequests = kind('WrkFlw', { type: undefined }, 'schoolID', shaped<OfficeRequest>(schlReqAccessS))
