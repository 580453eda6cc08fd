import type { Doc } from '../../contract/collections.ts'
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
import { Students } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { HelpRequests } from '../../contract/wellbeing/help.ts'
import { CheckIns } from '../../contract/wellbeing/records.ts'
import { rule } from '../core/rights/rules.ts'

/**
 * Records that repeat a student's name beside the id of the student's record take over a correction. Where they may be about
 * an employee too, `among` says which are not.
 */
const repeatedIn = <T extends Doc>(kind: Kind<T>, id: keyof T & string, name: keyof T & string, among: Selector = {}) =>
  rule(Students, {
    follow({ everything }, student, before) {
      if (!student?.studentName || !before || student.studentName === before.studentName) return
      const own: Selector = { ...kind.tag, ...among, [id]: student._id }
      for (const record of everything.matching(kind.cache, own))
        everything.write(kind.cache, record._id, { ...record, [name]: student.studentName })
    },
  })

export const rules = [
  repeatedIn(StudentFees, 'studentKey', 'studentName'),
  repeatedIn(Lendings, 'loanerInternalId', 'loanerName', { personType: 'Student' }),
  repeatedIn(ClassworkItems, 'studentID', 'studentName'),
  repeatedIn(HomeWorkAnswers, 'studentId', 'studentName'),
  repeatedIn(Appraisals, 'studentID', 'studentName'),
  repeatedIn(CheckUps, 'studentID', 'studentName'),
  repeatedIn(MedicalEvents, 'studentId', 'studentName'),
  repeatedIn(StudentMeetings, 'studentIdKey', 'studentName'),
  repeatedIn(PtmAttendances, 'stdID', 'studentName'),
  repeatedIn(CheckIns, 'feedbackForId', 'feedbackForName', { recType: 'Student' }),
  repeatedIn(HelpRequests, 'recId', 'name', { recType: 'Student' }),
]
