import { staff } from '../../contract/access.ts'
import {
  AbsenceNotes,
  AttendanceDays,
  EmployeeDays,
  EmployeeLeaves,
  Entitlements,
  LeaveTypes,
  Registrations,
  StaffDays,
  StudentLeaves,
} from '../../contract/attendance/kinds.ts'
import { leaveOffice, staffOffice, studentOffice } from '../../contract/attendance/roles.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type Context, Refused } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { followType } from './staff/entitlements.ts'
import { asReceived, checkRequest, tellOfAbsences } from './staff/leave.ts'

/** What the office needs of a class to take its attendance. */
export const classCard = ['class1', 'section', 'year', 'typeOfClass', 'status'] as const

/** Who looks after the student, and the family where it sees the attendance. */
const followsStudent = (context: Context, studentId: string) =>
  context.opensStudent(studentId, 'staff') || familyFinds(context, 'attendance', studentId)

export function studentFollowed(context: Context, studentId: string) {
  if (!followsStudent(context, studentId)) throw new Refused()
  return context.studentOf(studentId)
}

/** For the employee whom a record is about. */
const own = {
  who: staff,
  if: ({ isEmployee }: Context, { teacherId }: { teacherId: string }) => isEmployee(teacherId),
}

export const rules = [
  // Students
  rule(Classes, { read: [{ who: studentOffice, fields: classCard }] }),
  rule(AttendanceDays, {
    read: [
      {
        who: 'signedIn',
        if: ({ is, opensClass }, day) => is(studentOffice) || opensClass(day.classId),
        // Who was marked how is for the reports that may tell it.
        fields: ['classId', 'createdDt', 'subject', 'classType', 'takenAt'],
      },
    ],
  }),
  rule(AbsenceNotes, { read: [{ who: 'signedIn', if: (context, note) => followsStudent(context, note.studentID) }] }),
  rule(StudentLeaves, {
    read: [
      { who: 'signedIn', if: (context, leave) => followsStudent(context, leave.studentID) },
      { who: staff, if: ({ opensClass }, leave) => opensClass(leave.cls, 'staff') },
      { who: studentOffice },
    ],
  }),

  // Employees
  rule(Registrations, { read: [own, { who: staffOffice }] }),
  rule(EmployeeDays, {
    read: [own, { who: staffOffice }],
    follow({ everything }, day, before) {
      if (before?.absence && !day?.absence) tellOfAbsences(everything, before.teacherId)
    },
  }),
  rule(StaffDays, { read: staffOffice }),
  rule(LeaveTypes, { read: staff, write: leaveOffice, unique: 'code', fixed: ['code'], follow: followType }),
  rule(Entitlements, { read: [own, { who: leaveOffice }] }),
  rule(EmployeeLeaves, {
    read: [own, { who: leaveOffice }],
    insert: [own, { who: leaveOffice }],
    check: (context, request, before) => before || checkRequest(context, request),
    stamp: asReceived,
  }),
]
