import { Appraisals } from '../../contract/diary/kinds.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import { CheckUps, MedicalEvents } from '../../contract/health/kinds.ts'
import { ClassworkItems, HomeWorkAnswers, HomeWorks } from '../../contract/homework/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { Lendings } from '../../contract/library/kinds.ts'
import { PtmAttendances, StaffMeetings, StudentMeetings } from '../../contract/meetings/kinds.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { Plans, Tasks, TimetablePeriods } from '../../contract/planning/kinds.ts'
import type { Selector } from '../../contract/query.ts'
import { Quizzes } from '../../contract/quizzes/kinds.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import type { StudentMarks } from '../../contract/results/records.ts'
import { CheckIns, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'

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
export function renameInRecords(store: Records, student: Student, before: string | undefined) {
  const { _id, studentID, studentName = '', currClasses = [], oldClasses = [] } = student
  for (const [kind, id, name, among] of repeating)
    for (const record of store.find<Kind>(kind, { ...among, [id]: _id }))
      store.withoutRules.put<Kind>(kind, { ...record, [name]: studentName })
  for (const answer of store.find(HomeWorkAnswers, { studentId: _id, creationBy: `Parent of ${before}` }))
    store.withoutRules.put(HomeWorkAnswers, { ...answer, creationBy: `Parent of ${studentName}` })

  const isMisnamed = (row: StudentMarks) => row.stdId === studentID && row.stdName === before
  const classes = [...currClasses, ...oldClasses].map(each => each.classId!)
  for (const { stdMarks = [], ...sheet } of store.find(MarkSheets, { classId: { $in: classes } }))
    if (stdMarks.some(isMisnamed)) {
      const renamed = stdMarks.map(row => (isMisnamed(row) ? { ...row, stdName: studentName } : row))
      store.withoutRules.put(MarkSheets, { ...sheet, stdMarks: renamed })
    }
}

const author = ['creationId', 'creationBy'] as const
const editor = ['modiId', 'modiBy'] as const

/** These name employees, each beside the id of the record, the number in the school or the account. */
const naming: [Kind, ...(readonly [id: string, name: string])[]][] = [
  [HomeWorks, author, editor],
  [HomeWorkAnswers, ['tId', 'tBy']],
  [ClassworkItems, author, editor],
  [Quizzes, author, editor],
  [MarkSheets, ['teacherId', 'teacherName']],
  [Appraisals, author, editor],
  [CheckUps, author, editor],
  [MedicalEvents, author, editor, ['nurseId', 'nurseName'], ['drId', 'drName']],
  [PtmAttendances, editor],
  [StudentMeetings, author, editor],
  [StaffMeetings, author, editor, ['staffIdKey', 'staffName']],
  [Plans, ['teacherId', 'teacherName']],
  [TimetablePeriods, author],
  [Tasks, author, editor, ['primaryId', 'primaryName'], ['teamIds', 'teamNames'], ['infoIds', 'infoNames']],
  [Lendings, ['loanerInternalId', 'loanerName']],
  [PublishedMessages, author],
]

/** So does what an employee has written, or has a part in. */
export function renameEmployeeInRecords(store: Records, { _id, teacherID, teacherName }: Teacher, before: string) {
  const ids = { $in: [_id, teacherID, ...usersOfEmployee(store, _id)] }
  const renamed = (names: unknown) =>
    Array.isArray(names) ? names.map(each => (each === before ? teacherName : each)) : teacherName
  for (const [kind, ...pairs] of naming)
    for (const [id, name] of pairs)
      for (const record of store.find<Kind>(kind, { [id]: ids, [name]: before })) {
        const named = { ...record, [name]: renamed(new Map(Object.entries(record)).get(name)) }
        // A student's reviews are collected once more from these.
        ;(kind === Appraisals ? store : store.withoutRules).put<Kind>(kind, named)
      }
}
