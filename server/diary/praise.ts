import { management, staff } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, dayAt } from '../../contract/days.ts'
import { diaryClassOf } from '../../contract/diary/entries.ts'
import { Appraisals, EmployeeAwards } from '../../contract/diary/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { eachForItself } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import { rule } from '../core/rights/rules.ts'
import { worn } from './points.ts'

/** What is given by a message: badges to employees, and awards to students. */

const awardId = (by: string, whose: string | undefined) => `${by}-${whose}`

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
  store.put(EmployeeAwards, {
    _id: awardId(by, teacherId),
    schoolId: employee.schoolID!,
    teacherId,
    badge: { badgeId, badgeDesc, badgeUrl, points },
    creationDate: at,
  })
  const tbadge = [...(employee.tbadge ?? []), worn(badgeId, badgeDesc, badgeUrl, at)]
  store.update(Employees, teacherId, { set: { tbadge, points: (employee.points ?? 0) + points } })
}

/** Its points too, unless they have begun anew since. */
function takeBadge(store: Records, id: string) {
  const award = store.get(EmployeeAwards, id)
  const employee = store.get(Employees, award?.teacherId)
  if (!award) return
  store.remove(EmployeeAwards, id)
  if (!employee) return
  const isIt = ({ badgeId, awardDt }: { badgeId: string; awardDt: Date }) =>
    badgeId === award.badge.badgeId && Number(awardDt) === Number(award.creationDate)
  const tbadge = employee.tbadge?.filter(each => !isIt(each))
  const points = (employee.points ?? 0) - ((!award.pointsReset && award.badge.points) || 0)
  store.update(Employees, employee._id, { set: { tbadge, points } })
}

/** The message has told the family, so its award needs no release. */
function giveAward(store: Records, named: string, message: Message, at: Date) {
  const { school, creationBy, creationId, msgFrom, apprType, appr } = message
  const student = studentNamed(store, school, named)
  if (!student) return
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
  const { msgType, msgRole = '', school, badge, validFrom, creationDateChg: at = new Date() } = message
  if (msgType === 'Badge' && msgRole === 'SchoolAdmin' && badge)
    for (const id of new Set(message.msgTeacher))
      giveBadge(store, `${school}-${id}`, badge, validFrom ?? at, message._id)
  if (msgType === 'Reco' && ['SchoolAdmin', 'Teacher'].includes(msgRole))
    for (const id of new Set(message.msgStudent)) giveAward(store, id, message, at)
}

/** What a message has given goes with it. */
export function takeAwardsOf(store: Records, { _id, school, msgTeacher = [], msgStudent = [] }: Message) {
  for (const id of msgTeacher) takeBadge(store, awardId(_id, `${school}-${id}`))
  for (const named of msgStudent) {
    const award = store.get(Appraisals, awardId(_id, studentNamed(store, school, named)?.studentID))
    if (award) store.remove(Appraisals, award._id)
  }
}

/** An employee's badge is taken off when its time is over. The award and its points stay. */
export function daily(store: Records) {
  const now = new Date()
  eachForItself(store, store.find(Employees), ({ _id, tbadge = [] }) => {
    const current = tbadge.filter(badge => badge.expDt > now)
    if (current.length < tbadge.length) store.update(Employees, _id, { set: { tbadge: current } })
  })
}

export const rules = [
  rule(EmployeeAwards, {
    read: [{ who: management }, { who: staff, if: ({ isEmployee }, award) => isEmployee(award.teacherId) }],
  }),
]
