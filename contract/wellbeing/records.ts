import type { Doc } from '../collections.ts'
import { choice, lines, number, type RecordOf, record, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { PersonKind } from '../people/person.ts'
import type { Half } from './checkIn.ts'

const feeling = {
  mood: choice('', [
    'Excited',
    'Happy',
    { value: 'Ok', label: 'OK' },
    'Sad',
    'Angry',
    'Scared',
    { value: 'None', label: 'None of the above' },
  ]),
  /** Whether the person wants to tell why. */
  share: choice('', ['Yes', 'No']),
  reason: choice('Is it because of', [
    'School',
    'Family',
    'Teacher',
    'Friend',
    'Student',
    { value: 'Other', label: 'Other Reason' },
    { value: 'None', label: 'None of the above' },
  ]),
  story: lines('Tell us'),
  help: choice('Tell us', [
    { value: 'Yes1', label: 'Would you like help from School' },
    { value: 'Yes2', label: 'Would you like help from External Counsellor' },
    { value: 'No', label: 'Do not want any help' },
  ]),
  unwell: choice('', ['Yes', 'No']),
  temperature: number('Check your temperature and note it (in fahrenheit)..'),
  symptoms: text('Tell about the symptoms'),
}

/** What a check-in says about one student, and about an employee. Nobody has to answer anything. */
export const StudentFeeling = record(feeling)
export const StaffFeeling = record({
  ...feeling,
  temperature: number('Check your temperature and note it (in fahrenheit)..', { min: 96, max: 106 }),
})
export type Feeling = RecordOf<typeof StudentFeeling>
export type Mood = NonNullable<Feeling['mood']>

/** What one person said about one student or employee in a check-in. */
export interface CheckInRecord extends Doc {
  schoolId: string
  /** Who answered. */
  userId: string
  recType: PersonKind
  feedbackForId: string
  feedbackForName: string
  /** The classes of a student: ids and names. */
  classes: string[]
  classDetail: string[]
  /** The day where the person was, such as "2026-06-01", and the half of it. */
  regDate: string
  half: Half
  creationDate: Date
  happyState?: Feeling['mood']
  happyDueTo?: Feeling['reason']
  happyReason?: string
  help?: Feeling['help']
  symptom?: Feeling['unwell']
  temperature?: number
  symptomInfo?: string
}
export const CheckIns = kind('HappyRegister', {}, 'schoolId', shaped<CheckInRecord>())
