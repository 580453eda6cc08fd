import { isDeepStrictEqual } from 'node:util'
import type { StudentLeaveRequest } from '../../../contract/attendance/leave.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { type AnyDay, addDays, type Day, formatDay, isDay, isWithin, today } from '../../../contract/days.ts'
import { LastTold, Notices } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { groupBy } from '../../../contract/sums.ts'
import { lastTold, tellWhatHolds } from '../../core/outgoing/holding.ts'
import { familyOf, type Notice, notify, waysTo } from '../../core/outgoing/notify.ts'
import { send } from '../../core/outgoing/outbox.ts'
import { sendShort } from '../../core/outgoing/shortMessages.ts'
import type { Records } from '../../core/records/records.ts'
import { familyFinding } from '../../core/rights/features.ts'
import { dated } from '../days.ts'
import { isHalf, rollCallsOn } from './absence.ts'
import { type Whereabouts, whereabouts } from './whereabouts.ts'

/**
 * Parents hear when their child is missing, from school or from a lesson after it was there, unless they have said so themselves; and
 * that it has come, or never was missing.
 */

/** On a Monday, last Friday is still put right. Who was told of an older day has acted upon it or forgotten it. */
const newsDays = () => [0, -1, -2, -3].map(offset => addDays(today(), offset))

interface Concerned {
  student: string
  day: Day
}

/** After any change of what says where these students were on these days. */
export function lookAgain(store: Records, students: string[], from: AnyDay, to = from) {
  const days = newsDays().filter(day => isWithin(day, from, to))
  store.atEnd(tellParents, ...days.flatMap(day => students.map((student): Concerned => ({ student, day }))))
}

/** Also where it is taken back. */
export function tellOfLeave(store: Records, leave: StudentLeaveRequest) {
  for (const { studentID, leaveStartDate, leaveEndDate } of dated(leave))
    lookAgain(store, [studentID], leaveStartDate, leaveEndDate)
}

/** Who has moved, or was put there by mistake, no longer goes by the roll calls of this class. */
export function followRoll(store: Records, aClass: Classyear, before: Classyear) {
  const [now, then] = [aClass, before].map(each => new Map(each.studentList?.map(line => [line._id, line])))
  for (const day of newsDays()) {
    const marked = rollCallsOn(store, aClass, day).flatMap(({ marks }) => marks.map(mark => mark._id))
    const changed = marked.filter(id => !isDeepStrictEqual(now!.get(id), then!.get(id)))
    lookAgain(store, changed, day)
  }
}

function tellParents(store: Records, concerned: Concerned[]) {
  for (const [day, ofDay] of groupBy(concerned, each => each.day)) {
    const students = new Set(ofDay.map(each => each.student))
    const whereIs = whereabouts(store, students, day)
    for (const id of students) {
      const student = store.get(Students, id)
      if (student) tellParentsOf(store, student, day, whereIs(id))
    }
  }
}

interface Said {
  isMissing: boolean
  words: string
}

/** What follows the name of the child. Nobody knows how late this is entered: where the child is by then, it doesn't say. */
function inWords({ isAtSchool, lesson }: Whereabouts) {
  if (isAtSchool === undefined) return 'is no longer noted as away from school'
  if (isAtSchool || !lesson) return 'was at school'
  if (lesson === 'All Day') return 'is not at school'
  return `was missing from ${isHalf(lesson) ? `the ${lesson.toLowerCase()} of school` : lesson}`
}

function tellParentsOf(store: Records, student: Student, day: Day, where: Whereabouts) {
  const { _id: whose, schoolID: schoolId } = student
  const of = { schoolId, whose, matter: day }
  const told = lastTold<Said>(store, of)
  const isAway = where.isAtSchool === false && !!where.lesson
  // Who was told that the child is missing hears the truth of it, also where somebody has called since.
  const isMissing = isAway && (!where.isNotified || !!told?.isMissing)
  if (!isMissing && !told) return
  const words = inWords(where)
  const last = where.ways.at(-1)
  const way = last ? ` ${last.said}.` : ''
  const holds = { isMissing, words: isAway ? `${words}.${way}` : words }
  tellWhatHolds(store, of, { holds, told }, about => {
    if (!isMissing && !told?.isMissing) return
    const [said, on] = day < today() ? [words.replace(/^is/, 'was'), 'on'] : [words, 'today,']
    // What a roll call says is newer than the way.
    const more = where.isAtSchool && where.lesson ? '' : way
    const text = `${studentCalled(student)} ${said} ${on} ${formatDay(day)}.${more}`
    const isReached = sendParents(store, student, { schoolId, text, about })
    if (isMissing && !isReached)
      notify(store, [where.takenBy], { schoolId, text: `Nobody at home could be told: ${text} Please call.`, about })
  })
}

/** By all ways that there are, and also where the page of it is hidden from them. Answers whether any leads to them. */
function sendParents(store: Records, student: Student, notice: Notice) {
  const { schoolId, text } = notice
  const finding = familyFinding(store, 'attendance', schoolId, student._id)
  const parents = familyOf(store, student._id, 'parent')
  const opens = { page: 'attendance', student: student._id } as const
  for (const [finds, ids] of groupBy(parents, id => finding.includes(id)))
    notify(store, ids, { ...notice, opens: finds ? opens : undefined })
  const { users, mails, mobiles } = waysTo(store, student)
  send(store, { by: 'mail', to: mails, subject: text, body: text })
  sendShort(store, schoolId, { by: 'sms', to: mobiles, body: text, template: 'absence' })
  return users.length + mails.length + mobiles.length > 0
}

/** What was told of a day has nothing to be compared with any more, and goes once its notice is forgotten. */
export function daily(store: Records) {
  const isOver = (matter: string) => isDay(matter) && matter < newsDays().at(-1)!
  for (const { _id, matter } of store.find(LastTold))
    if (isOver(matter) && !store.first(Notices, { 'about.id': _id })) store.remove(LastTold, _id)
}
