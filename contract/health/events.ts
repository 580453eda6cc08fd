import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { hidden, moment, type RecordOf, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

const yesOrNo = (label: string) => yesNo(label, { input: 'radio' })

export const MedicalEventSchema = record({
  schoolID: required(text('School', hidden)),
  classId: required(text('Class', hidden)),
  /** The id of the student's record. */
  studentId: required(text('Student', { input: 'select' })),
  shortDesc: text('Short Description of the Medical Problem'),
  firstReport: rich('Describe the Medical Problem', 100),
  needToSeeDr: yesOrNo('To be seen by Inhouse Nurse or Doctor'),
  relByTeach: yesOrNo('Released By Teacher'),
  checkInTime: moment('Check in time', past),
  accompaniedBy: text('Accompanied by'),
  inTime: moment('Time Spent in Infirmary - InTime', past),
  outTime: moment('Time Spent in Infirmary - OutTime', { ...past, notBefore: 'inTime' }),
  nurseInChargeName: text('Nurse In Charge Name'),
  diagnosis: rich('Diagnosis', 100),
  medGiven: rich('Medicine Given', 100),
  remarks: rich('Remarks', 100),
  followUp: rich('Follow up', 100),
  isDrAdvice: yesOrNo('Is Doctor advice required?'),
  relByNurse: yesOrNo('Released By Nurse'),
  drReport: rich("Doctor's Report/Observation", 200),
  relByDr: yesOrNo('Released By Doctor'),
  relToParent: yesOrNo('Released To Parents'),
})

/** Of each writer: the number as an employee, the account and the name. */
type Signatures = Partial<
  Record<
    `${'creation' | 'modi' | 'nurse' | 'dr'}${'Id' | 'UId'}` | 'creationBy' | 'modiBy' | 'nurseName' | 'drName',
    string
  >
>
type Times = Partial<
  Record<
    'createdDt' | 'lastModiDt' | `modiDt${'Teach' | 'Nurse' | 'Dr'}` | 'relDtNurse' | 'relDtDr' | 'relToParentDt',
    Date
  >
>

/** One health incident of a student at school. */
export interface MedicalEvent extends Doc, RecordOf<typeof MedicalEventSchema>, Signatures, Times {
  /** The student's number in the school. */
  studentDId?: string
  studentName?: string
  specialNeed?: string
  classDisplay?: string
}

export const MedicalEvents = kind('StudentMed', {}, 'schoolID', shaped<MedicalEvent>(MedicalEventSchema))

/** What the nurse notes of a visit. */
export const visitFields = [
  'checkInTime',
  'accompaniedBy',
  'inTime',
  'outTime',
  'nurseInChargeName',
  'diagnosis',
  'medGiven',
  'remarks',
  'followUp',
] as const

/** What each writes while the event is in their hands. */
export const fieldsOf = {
  teacher: ['shortDesc', 'firstReport', 'needToSeeDr'],
  nurse: [...visitFields, 'isDrAdvice'],
  doctor: ['drReport'],
} as const

export type Holder = 'teacher' | 'nurse' | 'doctor' | 'admin' | 'parents'

/** In whose hands an event is. A flag that isn't set says no, so that every event is with exactly one of them. */
export function holderOf(event: Partial<MedicalEvent>): Holder {
  if (event.relToParent) return 'parents'
  if (!event.relByTeach) return 'teacher'
  if (event.needToSeeDr && !event.relByNurse) return 'nurse'
  return event.relByNurse && event.isDrAdvice && !event.relByDr ? 'doctor' : 'admin'
}

/** Why somebody else can't act on it. */
export const whereItIs: Record<Holder, string> = {
  teacher: 'The teacher has not released this record yet.',
  nurse: 'This record is in the nurse’s queue.',
  doctor: 'This record is in the doctor’s queue.',
  admin: 'This record waits to be released to the parents.',
  parents: 'This record is with the parents already.',
}
