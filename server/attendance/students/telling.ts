import { isDeepStrictEqual } from 'node:util'
import { may, rolesOf, staff } from '../../../contract/access.ts'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { StudentLeaveRequest } from '../../../contract/attendance/leave.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { type AnyDay, addDays, type Day, formatDay, isDay, isWithin, today } from '../../../contract/days.ts'
import { LastTold, Notices } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { reachOf } from '../../../contract/people/reach.ts'
import type { Student } from '../../../contract/people/student.ts'
import { isOn } from '../../../contract/setup/features.ts'
import { groupBy } from '../../../contract/sums.ts'
import { familyFinding } from '../../core/outgoing/finding.ts'
import { familyOf, holdersOf, type Notice, notify } from '../../core/outgoing/notify.ts'
import { send } from '../../core/outgoing/outbox.ts'
import { orAlso } from '../../core/outgoing/presence.ts'
import { numbersOf, waysTo } from '../../core/outgoing/reach.ts'
import { sendShort } from '../../core/outgoing/shortMessages.ts'
import { lastTold, stillUntold, tellWhatHolds } from '../../core/outgoing/told.ts'
import type { Records } from '../../core/records/records.ts'
import { switchesOf } from '../../core/rights/features.ts'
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
    // Of a past day nobody hears anew that way: it only puts right what was told.
    const isOpen = (whose: string) =>
      day === today() || lastTold(store, { schoolId: aClass.schoolID!, whose, matter: day })
    lookAgain(store, changed.filter(isOpen), day)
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
  /** Where the child is missing; else it has no more to be told. */
  words: string
  /** Who of the parents found it in the application then. Older builds didn't keep that. */
  users?: string[]
  /** Whom the school has to call, where nothing else reaches the family. */
  numbers?: string
}

/** What follows the name of the child, at whatever time of the day it is entered: where the child is by then, it doesn't say. */
function inWords({ isAtSchool, lesson }: Whereabouts) {
  const place =
    !lesson || lesson === 'All Day' ? 'school' : isHalf(lesson) ? `the ${lesson.toLowerCase()} of school` : lesson
  if (isAtSchool === undefined) return 'is no longer noted as away from school'
  if (isAtSchool) return `has come to ${place}`
  if (!lesson) return 'was at school'
  return place === 'school' ? 'is not at school' : `was missing from ${place}`
}

const ofThePast = (words: string) => words.replace(/^is not/, 'was not').replace(/^has come/, 'came')

function tellParentsOf(store: Records, student: Student, day: Day, where: Whereabouts) {
  const { _id: whose, schoolID: schoolId } = student
  const of = { schoolId, whose, matter: day }
  const told = lastTold<Said>(store, of)
  const isAway = where.isAtSchool === false && !!where.lesson
  // Who was told that the child is missing hears the truth of it, also where somebody has called since.
  const isMissing = isAway && (!where.isNotified || !!told?.isMissing)
  const isNews = isMissing || !!told?.isMissing
  // That a child has come stands until it is away again.
  if (!isNews && !(told && isAway)) return
  const words = inWords(where)
  const last = where.ways.at(-1)
  const way = last ? ` ${last.said}.` : ''
  const news = { isMissing, words: isAway ? `${words}.${way}` : '' }
  const isSame = isMissing && !!told?.isMissing && told.words === news.words
  // What was told stands. Today's is for a number that is put right, too, where it was kept whom it had reached.
  if (isSame && (!told.users || day < today())) return
  const [said, on] = day < today() ? [ofThePast(words), 'on'] : [words, 'today,']
  // What a roll call says is newer than the way.
  const more = where.isAtSchool && where.lesson ? '' : way
  const text = `${studentCalled(student)} ${said} ${on} ${formatDay(day)}.${more}`
  // Whoever has read it since, or signed out, changes nothing for the others.
  const { users, mails, mobiles } = waysTo(store, student, isSame ? told.users : undefined)
  const numbers = isMissing && !users.length && !mails.length && !mobiles.length && numbersOf(student)
  const holds = { ...news, ...(isMissing && { users }), ...(numbers && { numbers }) }
  tellWhatHolds(store, of, { holds, told }, about => {
    if (!isNews) return
    tellParentsHere(store, student, { schoolId, text, about })
    const call = `Nobody at home could be told: ${text} Please call the family: ${numbers}.`
    if (numbers) notify(store, callersFor(store, schoolId, where.takenBy), { schoolId, text: call, about })
  })
  if (!isNews) return
  const ways = [...mails, ...mobiles]
  const untold = stillUntold(store, of, ways, [...ways, ...reachOf(student.contact)])
  const [byMail, bySms] = [mails, mobiles].map(to => to.filter(way => untold.includes(way)))
  send(store, { by: 'mail', to: byMail, subject: text, body: text })
  sendShort(store, schoolId, { by: 'sms', to: bySms, body: text, template: 'absence' })
}

/** In the application, also where the page of it is hidden from them. */
function tellParentsHere(store: Records, student: Student, notice: Notice) {
  const finding = familyFinding(store, 'attendance', notice.schoolId, student._id)
  const opens = { page: 'attendance', student: student._id } as const
  for (const [finds, ids] of groupBy(familyOf(store, student._id, 'parent'), id => finding.includes(id)))
    notify(store, ids, { ...notice, opens: finds ? opens : undefined })
}

/** Whoever has called the roll, where that one is still here and may see the families' numbers, or else the office. */
function callersFor(store: Records, schoolId: string, userId: string | undefined) {
  const roles = rolesOf(store.first(RoleRecords, { userId, schoolId }) ?? {})
  const mayCall = may(roles, staff) && isOn('studentContacts', { ...switchesOf(store, schoolId), roles })
  return orAlso(store, userId && mayCall ? [userId] : [], () => holdersOf(store, schoolId, ['attendancestd']))
}

/** What was told of a day has nothing to be compared with any more, and goes once its notice is forgotten. */
export function daily(store: Records) {
  const isOver = (matter: string) => isDay(matter) && matter < newsDays().at(-1)!
  for (const { _id, matter } of store.find(LastTold))
    if (isOver(matter) && !store.first(Notices, { 'about.id': _id })) store.remove(LastTold, _id)
}
