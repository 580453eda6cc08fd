/*
 * States who may read, add and remove the records of attendance, and what has to happen after they
 * change. Read entries pair a group with an optional condition on the record and a choice of
 * fields. The `follow` hooks hand changes on to the modules for taking, telling and staff
 * attendance, so sheets, messages and the records behind them stay in step whichever way a change
 * came about.
 */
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
import { GateEntries } from '../../contract/library/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { classCard } from '../classes/cards.ts'
import type { Context } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { followsStudent } from './access.ts'
import { daysOf, forgetDay } from './staff/attendance.ts'
import { followType } from './staff/entitlements.ts'
import { asReceived, checkRequest } from './staff/leave.ts'
import { followRollCall, mayTakeBack } from './students/taking.ts'
import { lookAgain, tellOfLeave } from './students/telling.ts'

/** For the employee whom a record is about. */
const own = {
  who: staff,
  // Works for any record with a teacherId, which is why one entry serves registrations, days,
  // entitlements and leaves.
  if: ({ isEmployee }: Context, { teacherId }: { teacherId: string }) => isEmployee(teacherId),
}

export const rules = [
  // Students
  rule(Classes, { read: [{ who: studentOffice, fields: classCard }] }),
  rule(AttendanceDays, {
    read: [
      {
        who: 'signedIn',
        // The student office sees the days of every class; others see those of the classes they
        // can open.
        if: ({ is, opensClass }, day) => is(studentOffice) || opensClass(day.classId),
        // Who was marked how is for the reports that may tell it.
        fields: ['classId', 'createdDt', 'subject', 'classType', 'takenAt'],
      },
    ],
    remove: [{ who: studentOffice }, { who: staff, if: mayTakeBack }],
    follow: followRollCall,
  }),
  rule(AbsenceNotes, { read: [{ who: 'signedIn', if: (context, note) => followsStudent(context, note.studentID) }] }),
  rule(StudentLeaves, {
    read: [
      { who: 'signedIn', if: (context, leave) => followsStudent(context, leave.studentID) },
      { who: staff, if: ({ opensClass }, leave) => opensClass(leave.cls, 'staff') },
      { who: studentOffice },
    ],
    // After a removal there is no new record, so the earlier one tells whom the change concerns.
    follow: ({ everything }, leave, before) => tellOfLeave(everything, (leave ?? before)!),
  }),
  rule(GateEntries, {
    // An entry at the gate can change what is known of a student's day, so that day is looked at
    // again, also when the entry is taken away.
    follow({ everything }, entry, before) {
      const { schoolID, studentID = '', regDate } = (entry ?? before)!
      // The gate knows the student by school and studentID, while lookAgain works with the _id. An
      // entry that matches no student is passed over.
      const [student] = everything.find(Students, { schoolID, studentID })
      if (student) lookAgain(everything, [student._id], regDate)
    },
  }),

  // Employees
  rule(Registrations, { read: [own, { who: staffOffice }] }),
  rule(EmployeeDays, { read: [own, { who: staffOffice }] }),
  rule(StaffDays, {
    read: staffOffice,
    derived: {
      // Counted from the employees' days at reading instead of being stored with the summary. The
      // figures therefore follow when a day stops counting, for example after somebody's last day
      // is entered.
      total: (context, summary) => daysOf(context, summary).length,
      absence: (context, summary) => daysOf(context, summary).filter(each => each.absence).length,
    },
    remove: staffOffice,
    // Does nothing as long as the sheet exists. Once it is removed, forgetDay clears up after it,
    // with the earlier record as the one source for which day that was.
    follow: ({ everything }, day, before) => day || forgetDay(everything, before!),
  }),
  rule(LeaveTypes, { read: staff, write: leaveOffice, unique: 'code', fixed: ['code'], follow: followType }),
  rule(Entitlements, { read: [own, { who: leaveOffice }] }),
  rule(EmployeeLeaves, {
    read: [own, { who: leaveOffice }],
    insert: [own, { who: leaveOffice }],
    // A request is checked when it is made. With an earlier version at hand it is a change, and
    // the check is skipped.
    check: (context, request, before) => before || checkRequest(context, request),
    stamp: asReceived,
  }),
]
