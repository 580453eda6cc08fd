import { joining, soon } from '../days.ts'
import { day, hidden, list, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { AbtClass } from './classyear.ts'

const { typeOfClass, class1, section, classDescription, hideClass, validStDt } = AbtClass.entries
const schoolID = required(text('School ID', hidden))

/** What a class, group or bus route begins with. */
export const NewClass = record({
  schoolID,
  typeOfClass: required(typeOfClass),
  class1,
  section,
  classDescription,
  status: yesNo('Active Status', { input: 'radio' }),
  hideClass,
  validStDt,
  year: required(text('Academic Year', { input: 'select' })),
})

/** Hands students of the class `idSelected` on to another. They go by their ids in the school. */
export const SchemaGroupMove = record({
  schoolID,
  idSelected: required(text('Class', hidden)),
  allStd: yesNo('Select all Students'),
  studentName: list(text(), 'Select Student/Students', {
    when: { allStd: { $ne: true } },
    missing: 'Please choose the students.',
  }),
  joinDate: day('Start Date', soon),
  toClass: required(text('Class/Group', { input: 'search' })),
})
export type GroupMove = RecordOf<typeof SchemaGroupMove>

/** Why the students can't be handed on like this, by field. */
export function moveProblem({ allStd, studentName, toClass, idSelected }: GroupMove) {
  if (!allStd && !studentName?.length) return { studentName: 'Please choose the students.' }
  return toClass === idSelected ? { toClass: 'The students are in this class already.' } : undefined
}

/** Students, by the ids of their records, who join the class `class1`. */
export const JoiningStudents = record({
  schoolID,
  class1: required(text('Class', hidden)),
  doj: day('Date of Joining', joining),
  studentID: required(list(text(), 'Select Students to Add', { min: 1 })),
})

export const JoiningEmployee = record({
  schoolID,
  class: required(text('Class', hidden)),
  teacherID: required(text('Teacher Name', { input: 'search' })),
  doj: day('Date of Joining', joining),
  role: text('Role', {
    input: 'search',
    choices: [
      { value: 'Class-Teacher', label: 'Class Teacher' },
      'Teacher',
      'Coordinator',
      'Driver',
      'Assistant',
      { value: 'Hostel-Warden', label: 'Hostel Warden' },
      { value: 'Support-staff', label: 'Support Staff' },
    ],
  }),
})
