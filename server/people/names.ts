import { isDeepStrictEqual } from 'node:util'
import { Appraisals } from '../../contract/diary/kinds.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import { CheckUps, MedicalEvents } from '../../contract/health/kinds.ts'
import { ClassworkItems, HomeWorkAnswers, HomeWorks, RepositoryHomeWorks } from '../../contract/homework/kinds.ts'
import { type Kind, schoolIn } from '../../contract/kind.ts'
import { Lendings } from '../../contract/library/kinds.ts'
import { PtmAttendances, StaffMeetings, StudentMeetings } from '../../contract/meetings/kinds.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { IdTags, Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Plans, Tasks, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { QuizEntries, Quizzes, RepositoryEntries, RepositoryQuizzes } from '../../contract/quizzes/kinds.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import { CheckIns, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { defined } from '../classes/members/stays.ts'
import { usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'

/**
 * What happens when somebody's name is corrected. It stands on the person's own record, and these repeat it:
 *
 * - other records, beside the id of whose name it is: the table below;
 * - the lists of the classes, from which the families' accounts have it: `namesOfStudent`, and `personChanged` in `rolls.ts`;
 * - the records of brothers and sisters.
 *
 * What a message, a receipt or a certificate said on its day stays.
 */

/** As the lists of the classes have it. */
export const namesOfStudent = (student: Student) => {
  const { _id, studentID, admissionNo } = student
  return defined({ _id, studentID, studentName: studentCalled(student), admissionNo })
}

export const namesOfEmployee = ({ _id, teacherID, teacherName }: Teacher) => ({ _id, teacherID, teacherName })

type Pair = readonly [id: string, name: string, list?: string]

const author = ['creationId', 'creationBy'] as const
const editor = ['modiId', 'modiBy'] as const
const subject = ['subId', 'subject'] as const

/** By kind of record, which field names whom, or does so in each row of a list. */
const repeating: [Kind, ...Pair[]][] = [
  [StudentFees, ['studentKey', 'studentName']],
  [Lendings, ['loanerInternalId', 'loanerName']],
  [HomeWorks, author, editor, subject],
  [HomeWorkAnswers, ['studentId', 'studentName'], ['studentId', 'creationBy'], ['tId', 'tBy']],
  [RepositoryHomeWorks, subject],
  [ClassworkItems, ['studentID', 'studentName'], author, editor, subject],
  [Quizzes, author, editor, subject],
  [QuizEntries, subject],
  [RepositoryQuizzes, subject],
  [RepositoryEntries, subject],
  [
    MarkSheets,
    ['teacherId', 'teacherName'],
    subject,
    ['termId', 'termDesc'],
    ['stdId', 'stdName', 'stdMarks'],
    ['stdId', 'stdANo', 'stdMarks'],
  ],
  [Appraisals, ['studentID', 'studentName'], author, editor, subject],
  [CheckUps, ['studentID', 'studentName'], author, editor],
  [MedicalEvents, ['studentId', 'studentName'], author, editor, ['nurseId', 'nurseName'], ['drId', 'drName']],
  [PtmAttendances, ['stdID', 'studentName'], editor],
  [StudentMeetings, ['studentIdKey', 'studentName'], author, editor],
  [StaffMeetings, ['staffIdKey', 'staffName'], author, editor],
  [CheckIns, ['feedbackForId', 'feedbackForName']],
  [HelpRequests, ['recId', 'name']],
  [Plans, ['teacherId', 'teacherName']],
  [TimetablePeriods, author],
  [Tasks, author, editor, ['primaryId', 'primaryName'], ['teamIds', 'teamNames'], ['infoIds', 'infoNames']],
  [PublishedMessages, author],
  [IdTags, ['id', 'idName']],
]

type Values = Record<string, unknown>

/** Replaces these names wherever they stand beside one of the ids. */
export function correctNames(store: Records, school: string | undefined, ids: string[], names: Map<unknown, string>) {
  const corrected = (name: unknown): unknown => (Array.isArray(name) ? name.map(corrected) : (names.get(name) ?? name))
  for (const [kind, ...pairs] of repeating)
    for (const [id, name, list] of pairs) {
      const isIt = (of: Values) => [of[id]].flat().some(each => ids.includes(each as string))
      const correct = (of: Values) => (isIt(of) ? { ...of, [name]: corrected(of[name]) } : of)
      const found = ids.flatMap(each => store.find<Kind>(kind, { [list ? `${list}.${id}` : id]: each }))
      for (const record of found as unknown as Values[]) {
        const next = list ? { ...record, [list]: (record[list] as Values[]).map(correct) } : correct(record)
        if (schoolIn(kind, record) !== school || isDeepStrictEqual(next, record)) continue
        // A student's reviews are collected once more from these.
        ;(kind === Appraisals ? store : store.withoutRules).put<Kind>(kind, next)
      }
    }
}

export function renameStudent(store: Records, student: Student, before: Student) {
  const { _id, schoolID, studentID, studentName, admissionNo } = student
  const names = new Map<unknown, string>()
  if (studentName && studentName !== before.studentName) {
    for (const name of [before.studentName, studentCalled(before)]) names.set(name, studentName)
    names.set(`Parent of ${before.studentName}`, `Parent of ${studentName}`)
  }
  if (admissionNo !== before.admissionNo) names.set(before.admissionNo, admissionNo)
  if (names.size) correctNames(store, schoolID, [_id, studentID], names)
  renameToSiblings(store, student, before)
}

export const renameEmployee = (store: Records, { _id, schoolID, teacherID, teacherName }: Teacher, before: string) =>
  correctNames(store, schoolID, [_id, teacherID, ...usersOfEmployee(store, _id)], new Map([[before, teacherName]]))

// Brothers and sisters stand on each other's records as they are called and placed now.

export const siblingLine = ({ studentName, currClasses }: Student) =>
  [studentName, mainAmong(currClasses)?.cls].filter(Boolean).join(', ')
export const isSiblingLine = (line: string, { studentName }: Student) => line.split(', ')[0] === studentName

function renameToSiblings(store: Records, student: Student, before: Student) {
  if (siblingLine(student) === siblingLine(before)) return
  for (const id of student.siblingIds ?? []) {
    const { _id, siblingDetails } = store.get(Students, `${student.schoolID}-${id}`) ?? {}
    const lines = siblingDetails?.split('\n').map(line => (isSiblingLine(line, before) ? siblingLine(student) : line))
    if (_id && lines) store.update(Students, _id, { set: { siblingDetails: lines.join('\n') } })
  }
}
