import { Appraisals } from '../../contract/diary/appraisals.ts'
import { StudentFees } from '../../contract/fees/records.ts'
import { MedicalEvents } from '../../contract/health/events.ts'
import { CheckUps } from '../../contract/health/records.ts'
import { ClassworkItems } from '../../contract/homework/classwork.ts'
import { HomeWorkAnswers } from '../../contract/homework/homework.ts'
import type { Kind } from '../../contract/kind.ts'
import { Lendings } from '../../contract/library/books.ts'
import { StudentMeetings } from '../../contract/meetings/oneOnOne.ts'
import { PtmAttendances } from '../../contract/meetings/ptm.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { HelpRequests } from '../../contract/wellbeing/help.ts'
import { CheckIns } from '../../contract/wellbeing/records.ts'
import type { Records } from '../core/records/store.ts'

/** Beside the id of the student's record, these repeat the name. Some may be about an employee too, and `among` says which aren't. */
const repeating: [Kind, id: string, name: string, among?: Selector][] = [
  [StudentFees, 'studentKey', 'studentName'],
  [Lendings, 'loanerInternalId', 'loanerName', { personType: 'Student' }],
  [ClassworkItems, 'studentID', 'studentName'],
  [HomeWorkAnswers, 'studentId', 'studentName'],
  [Appraisals, 'studentID', 'studentName'],
  [CheckUps, 'studentID', 'studentName'],
  [MedicalEvents, 'studentId', 'studentName'],
  [StudentMeetings, 'studentIdKey', 'studentName'],
  [PtmAttendances, 'stdID', 'studentName'],
  [CheckIns, 'feedbackForId', 'feedbackForName', { recType: 'Student' }],
  [HelpRequests, 'recId', 'name', { recType: 'Student' }],
]

/** They take over a correction. */
export function renameInRecords(store: Records, { _id, studentName }: Student) {
  for (const [kind, id, name, among] of repeating)
    for (const record of store.find<Kind>(kind, { ...among, [id]: _id }))
      store.withoutRules.put<Kind>(kind, { ...record, [name]: studentName })
}
