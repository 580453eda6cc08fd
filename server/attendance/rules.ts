import { staff } from '../../contract/access.ts'
import { AbsenceNotes, AttendanceDays, StudentLeaves } from '../../contract/attendance/kinds.ts'
import { rule } from '../core/rules.ts'

export const rules = [
  rule(AttendanceDays, {
    read: [
      {
        who: 'signedIn',
        if: ({ opensClass }, day) => opensClass(day.classId),
        // Who was marked how is for the reports that may tell it.
        fields: ['classId', 'createdDt', 'subject', 'classType', 'takenAt'],
      },
    ],
  }),
  rule(AbsenceNotes, { read: [{ who: 'signedIn', if: ({ opensStudent }, note) => opensStudent(note.studentID) }] }),
  rule(StudentLeaves, {
    read: [
      { who: 'signedIn', if: ({ opensStudent }, leave) => opensStudent(leave.studentID) },
      { who: staff, if: ({ opensClass }, leave) => opensClass(leave.cls, 'staff') },
    ],
  }),
]
