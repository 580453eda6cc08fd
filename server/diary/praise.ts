/*
 * Turns a message into records when it is published and removes them when the message goes.
 * `awardBy` picks the recipients by the kind of message and the role of its sender, and
 * `takeAwardsOf` finds the same records again by computing the same ids. An employee's totals
 * follow through the rule on `EmployeeAwards`, so the functions here don't compute them.
 */
import { management, staff } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, dayAt } from '../../contract/days.ts'
import { diaryClassOf } from '../../contract/diary/entries.ts'
import { Appraisals, EmployeeAwards } from '../../contract/diary/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Records } from '../core/records/records.ts'
import { rule } from '../core/rights/rules.ts'
import { creditEmployee } from './points.ts'

/** What is given by a message: badges to employees, and awards to students. */

const awardId = (by: string, whose: string | undefined) => `${by}-${whose}`

/**
 * Tries the name with the school in front first, then as a full id: `S1001` in school `GRN` is
 * looked up as `GRN-S1001`.
 */
const studentNamed = (store: Records, school: string | undefined, named: string) =>
  store.get(Students, `${school}-${named}`) ?? store.get(Students, named)

/** `by` names what gives it: nobody gets two badges by one message. */
export function giveBadge(
  store: Records,
  teacherId: string,
  badge: NonNullable<Message['badge']>,
  at: Date,
  by: string,
) {
  const employee = store.get(Employees, teacherId)
  if (!employee) return
  const { badgeId, desc: badgeDesc, badgeUrl, points = 0 } = badge
  // The id joins giver and receiver, so giving again by the same message replaces the award.
  // `creationDate` is also the day from which the badge is worn.
  store.put(EmployeeAwards, {
    _id: awardId(by, teacherId),
    schoolId: employee.schoolID!,
    teacherId,
    badge: { badgeId, badgeDesc, badgeUrl, points },
    creationDate: at,
  })
}

/** The message has told the family, so its award needs no release. */
function giveAward(store: Records, named: string, message: Message, at: Date) {
  const { school, creationBy, creationId, msgFrom, apprType, appr } = message
  const student = studentNamed(store, school, named)
  if (!student) return
  // The id uses `studentID` and not the record's `_id`, and `takeAwardsOf` must do likewise. If
  // the message names no class in `appr`, the award goes to the student's diary class.
  store.put(Appraisals, {
    _id: awardId(message._id, student.studentID),
    msgType: 'Reco',
    schoolID: student.schoolID,
    classId: store.get(Classes, appr)?._id ?? diaryClassOf(student) ?? '',
    studentID: student._id,
    stdId: student.studentID,
    studentName: studentCalled(student),
    observationDate: message.targetDate ?? dateOf(dayAt(at)),
    shortDesc: message.msgSubject,
    description: message.message,
    attachFiles: message.attachURL,
    apprType,
    msgFrom,
    creationBy,
    creationUId: creationId,
    creationDate: at,
    releaseDate: at,
    showHide: true,
  })
}

/** Follows the publishing of a message. Whoever can't choose these kinds in the form gives nothing by naming them. */
export function awardBy(store: Records, message: Message) {
  // A badge counts from `validFrom` where the message has one, which may lie in the past.
  const { msgType, msgRole = '', school, badge, validFrom, creationDateChg: at = new Date() } = message
  if (msgType === 'Badge' && msgRole === 'SchoolAdmin' && badge)
    for (const id of new Set(message.msgTeacher))
      giveBadge(store, `${school}-${id}`, badge, validFrom ?? at, message._id)
  if (msgType === 'Reco' && ['SchoolAdmin', 'Teacher'].includes(msgRole))
    for (const id of new Set(message.msgStudent)) giveAward(store, id, message, at)
}

/** What a message has given goes with it. */
export function takeAwardsOf(store: Records, { _id, school, msgTeacher = [], msgStudent = [] }: Message) {
  // Looks before removing, since a recipient who was unknown at the time has no award.
  const take = (kind: typeof EmployeeAwards | typeof Appraisals, id: string) =>
    store.get(kind, id) && store.remove(kind, id)
  for (const id of msgTeacher) take(EmployeeAwards, awardId(_id, `${school}-${id}`))
  for (const named of msgStudent) take(Appraisals, awardId(_id, studentNamed(store, school, named)?.studentID))
}

export const rules = [
  rule(EmployeeAwards, {
    read: [{ who: management }, { who: staff, if: ({ isEmployee }, award) => isEmployee(award.teacherId) }],
    // On removal there is no `award` any more, so the employee is taken from `before`.
    follow: ({ everything }, award, before) => creditEmployee(everything, (award ?? before)!.teacherId),
  }),
]
