import { isOwnStudent, management, membershipsWith } from '../../contract/access.ts'
import { type Needs, needsOf } from '../../contract/health/needs.ts'
import type { Student as StudentRecord } from '../../contract/people/student.ts'
import { withheld } from '../../contract/words.ts'
import { acting } from '../core/person/acting.ts'
import { allowed, usrRole } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { Student } from '../core/service/caches.ts'

const knowsAll = (studentId: string | undefined) => allowed(management) || isOwnStudent(usrRole.value, studentId)

/**
 * Telephone numbers and the like: whoever acts as a teacher, or is one to this student, sees them only where the school says
 * so. Drivers have those of their passengers.
 */
export const showsContacts = (studentId: string | undefined) =>
  shows('studentContacts') ||
  (acting.value !== 'Teacher' && knowsAll(studentId)) ||
  (allowed(['driver']) && membershipsWith(usrRole.value, Student.findOne(studentId)).length > 0)

/** Whether the service tells of the student’s address. Where it doesn't, a gap says nothing. */
export const knowsAddress = (student: StudentRecord | undefined) =>
  knowsAll(student?._id) || membershipsWith(usrRole.value, student).length > 0

/**
 * What is known of a student's special needs and allergies; nothing where the service doesn't tell. Where it doesn't work them
 * out either, the record's own words count.
 */
export const needsIn = (of: Partial<StudentRecord> = {}): Needs | undefined =>
  of.needs ?? (of.splAbled === undefined && of.allergies === undefined ? undefined : needsOf(of, []))

/** In words; empty where none are described. */
export const needsTold = (student: StudentRecord | undefined) => needsIn(student)?.details ?? withheld
