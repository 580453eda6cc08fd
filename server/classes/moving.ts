import {
  type Classyear,
  className,
  isOverBy,
  isRoute,
  presentIn,
  type RollLine,
} from '../../contract/classes/classyear.ts'
import { type GroupMove, moveProblem } from '../../contract/classes/forms.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type AnyDay, dayOf, formatDay, isWithin, today } from '../../contract/days.ts'
import type { Meant } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled, studentsCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { countBy, groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { admin, type Context, type Handlers, refuseFor, wrong } from '../core/rights/access.ts'
import { feeCarried } from '../fees/charges.ts'
import { assertRunning } from './joining.ts'
import { changeMembership } from './members/membership.ts'
import { otherMainClasses } from './members/mirrors.ts'
import { firstDay, isToCome } from './members/stays.ts'

/** From one class into another: promoted for the next year, moved within one, or copied into a group. */

/** What is known of a student in a class that holds in the next one of its kind. A stop does where the new route has it. */
function carried({ electives, pickDropType, bstop }: RollLine, { busStop = [] }: Classyear): Partial<RollLine> {
  const stop = bstop ? busStop.find(({ code }) => code === bstop) : undefined
  return { electives, pickDropType, bstop: stop?.code, stopName: stop?.stopName }
}

type Deed = 'promoted' | 'moved'

/** Where else a student was to go: a move takes the place of that. A year has one main class. */
function overtaken(store: Records, { _id, schoolID }: Student, from: Classyear, to: Classyear) {
  const movedTo = presentIn(from).find(line => line._id === _id)?.movedTo
  const isRival = (aClass: Classyear) =>
    aClass._id === movedTo || (aClass.typeOfClass === 'Main' && to.typeOfClass === 'Main' && aClass.year === to.year)
  return store
    .find(Classes, { schoolID, 'studentList._id': _id })
    .filter(aClass => aClass._id !== from._id && aClass._id !== to._id && isRival(aClass))
    .filter(aClass => presentIn(aClass).some(line => line._id === _id && isToCome(line)))
    .map(aClass => aClass._id)
}

const isOwnPrice = ({ feeTemplate = [] }: Classyear, feeId: string | undefined) =>
  !!feeId && !feeTemplate.includes(feeId)

/** Puts the chosen students, as far as they are still there, into the other class. */
function handOn({ store, classOf }: Context, move: GroupMove, deed: Deed, meant?: Meant) {
  refuseFor(moveProblem(move))
  const [from, to] = [classOf(move.idSelected), classOf(move.toClass)]
  const linesIn = (aClass: Classyear) => new Map(presentIn(aClass).map(line => [line._id, line]))
  const [here, there] = [linesIn(from), linesIn(to)]
  // Next year's classes are sorted before they begin.
  const dayFor = (student: Student) => {
    const line = here.get(student._id)!
    const coming = isToCome(line) ? line.doj : undefined
    return move.joinDate ?? (deed === 'moved' && coming ? coming : firstDay(to, student, coming))
  }
  const chosen = new Set(move.studentName)
  const students = [...here.values()]
    .filter(line => move.allStd || chosen.has(line.studentID!))
    .flatMap(line => store.get(Students, line._id) ?? [])
    .filter(student => student.status && isWithin(dayFor(student), undefined, student.dol))
  if (!students.length) throw wrong('None of these students is active in the class.')
  if (deed === 'moved' && move.joinDate) assertJoinedBy(from, students, move.joinDate)
  // Next year's classes are sorted before they begin, and a promotion leaves that as it is.
  const settledLine = (student: Student) => {
    const line = there.get(student._id)
    if (deed === 'moved') return line && !line.dol && !isToCome(line) ? line : undefined
    if (line && !isOverBy(line, dayFor(student))) return line
    const [other] = otherMainClasses(store, student._id, to)
    return other && linesIn(store.need(Classes, other.classId!)).get(student._id)
  }
  const settled = students.flatMap(student => settledLine(student) ?? [])
  const coming = students.filter(student => !settled.some(line => line._id === student._id))
  const isAlike = from.typeOfClass === to.typeOfClass
  changeMembership(store, rolls => {
    if (deed === 'moved')
      for (const student of students)
        for (const id of overtaken(store, student, from, to)) rolls.takeOff(id, student._id, 'slip')
    for (const student of coming) {
      const [line, known] = [here.get(student._id)!, there.get(student._id)]
      const doj = dayFor(student)
      // Who was only to leave, and not before then, hasn't been away.
      if (known && !isToCome(known) && isWithin(doj, undefined, known.dol)) rolls.keep(to._id, student)
      else
        rolls.join(to._id, student, {
          ...(isAlike && carried(line, to)),
          doj,
          feeId: feeCarried(store, line, from, to),
        })
    }
    if (deed === 'moved')
      for (const student of students) rolls.moveOn(from._id, student, to._id, dayFor(student), meant)
  })
  const days = countBy(settled, line => formatDay(line.doj))
  const already = [...days].map(([day, count]) => `${count} from ${day}`).join(', ')
  const stopless = isRoute(to) ? presentIn(store.need(Classes, to._id)).filter(line => !line.bstop).length : 0
  // The school grants an own price for a year. Who had one is charged like the class now.
  const former = deed === 'promoted' ? coming.filter(({ _id }) => isOwnPrice(from, here.get(_id)?.feeId)) : []
  const priced = presentIn(store.need(Classes, to._id)).flatMap(line => (line.feeId ? line._id! : []))
  const dearer = former.filter(({ _id }) => !priced.includes(_id)).map(studentCalled)
  const [first] = coming.map(student => dayOf(dayFor(student))).sort()
  const done = deed === 'promoted' && to.typeOfClass !== 'Main' ? 'copied' : deed
  const later = first && first > today() ? ` from ${formatDay(first)}` : ''
  return [
    `${studentsCalled(coming)} ${done} to ${className(to)} (${to.year})${later}.`,
    ...(already ? [`Already ${done === 'promoted' ? `in a class of ${to.year}` : 'there'}: ${already}.`] : []),
    ...(dearer.length ? [`Without the own fee group of before: ${dearer.join(', ')}.`] : []),
    ...(stopless ? [`Without a stop of this route: ${stopless}.`] : []),
  ].join(' ')
}

/** Who was put into the wrong class is in the other from the day of joining that one. */
function putRight(context: Context, move: GroupMove) {
  const chosen = presentIn(context.classOf(move.idSelected)).filter(
    ({ studentID = '' }) => move.allStd || move.studentName?.includes(studentID),
  )
  if (!chosen.length) return handOn(context, move, 'moved')
  return [...groupBy(chosen, line => line.doj && dayOf(line.doj)).values()]
    .map(lines => {
      const studentName = lines.map(line => line.studentID!)
      return handOn(context, { ...move, allStd: false, studentName, joinDate: lines[0]!.doj }, 'moved', 'slip')
    })
    .join(' ')
}

/** The day of a move ends their stay in the class. */
function assertJoinedBy(aClass: Classyear, students: { _id: string }[], day: AnyDay) {
  const moving = new Set(students.map(student => student._id))
  const late = presentIn(aClass).find(line => moving.has(line._id!) && !isWithin(day, line.doj, undefined))
  if (late)
    throw wrong(`Start Date can’t be before ${formatDay(late.doj)}, when ${studentCalled(late)} joined this class.`)
}

export const methods: Handlers = {
  stdPromoGroup: admin((context, move) => {
    assertRunning(context.store, context.classOf(move.toClass), move.joinDate)
    return handOn(context, move, 'promoted')
  }),
  stdMoveGroup: admin((context, move, meant) => {
    if (meant === 'slip' && !move.joinDate) return putRight(context, move)
    assertRunning(context.store, context.classOf(move.toClass), move.joinDate)
    return handOn(context, move, 'moved', meant)
  }),
}
