import { counted, withId } from '../words.ts'

/** How students and subjects are called wherever people read it. A student may have no name yet, a subject only its code. */

export const studentCalled = ({ studentName, studentID = '' }: { studentName?: string; studentID?: string }) =>
  studentName?.trim() || `Student ${studentID}`.trim()

/** A few by their names, and else how many they are. */
export const studentsCalled = (students: readonly Parameters<typeof studentCalled>[0][]) =>
  students.length && students.length <= 5 ? students.map(studentCalled).join(', ') : counted(students.length, 'student')

interface Taught {
  subject?: string
  subId?: string
  code?: string
  subjectCategory?: string
}

export const subjectCalled = ({ subject, subId, code }: Taught) => subject?.trim() || subId || code || ''

/** Among others to choose from: "Hindi (Second Language)". */
export const subjectChoice = (of: Taught) => withId(subjectCalled(of), of.subjectCategory)
