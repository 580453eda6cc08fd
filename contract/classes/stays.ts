import { type AnyDay, belongsOn, dayOf, formatDay, isWithin, today } from '../days.ts'
import type { SchoolNumber } from '../ids.ts'
import { studentCalled } from '../people/names.ts'
import { counted } from '../words.ts'
import type { Classyear, RollLine, subTObj } from './classyear.ts'

/** Who belongs to a class, group or route, and when: reckoned from the days in its lists of students and staff. */

type Roll = Pick<Classyear, 'studentList'>

/** Nobody belongs to a class on the day of leaving it. */
export const isOverBy = ({ dol }: { dol?: AnyDay }, day: AnyDay | undefined) =>
  !!dol && !!day && dayOf(dol) <= dayOf(day)
export const hasLeft = (stay: { dol?: AnyDay }) => isOverBy(stay, today())

/** A roll keeps those who have left, for the days before. These are in the class now. */
export const presentIn = (aClass: Roll | undefined) => aClass?.studentList?.filter(each => !hasLeft(each)) ?? []

/** Who begins today or later leaves no trace when taken off again: nothing hangs on it. */
export const leavesNoTrace = ({ doj }: RollLine) => !!doj && dayOf(doj) >= today()

/** Every time that a student has had in the class, the latest last. */
export const staysOf = (line: RollLine): RollLine[] => [...(line.earlier ?? []), line]

export const wasThereOn = (day: AnyDay, line: RollLine) => staysOf(line).some(stay => belongsOn(day, stay))

/** These were in the class on that day. */
export const presentOn = (aClass: Roll | undefined, day: AnyDay) =>
  aClass?.studentList?.filter(line => wasThereOn(day, line)) ?? []

/**
 * Who is in the class now and wasn't on that day, in a few words; nothing where there is nobody. Class lists often come to the
 * application weeks after the class began, and all seem to have joined on that day.
 */
export function joinedAfter(aClass: Roll | undefined, day: AnyDay) {
  const later = presentIn(aClass).filter(line => !wasThereOn(day, line))
  const names = later.slice(0, 3).map(line => `${studentCalled(line)} (${formatDay(line.doj)})`)
  const others = later.length > 3 ? ` and ${counted(later.length - 3, 'other')}` : ''
  return later.length
    ? `${names.join(', ')}${others}. A wrong day of joining is corrected by the office, in the class’s student list.`
    : undefined
}

/** The staff that is in the class now. */
export const servingIn = (aClass: Pick<Classyear, 'classTeacher'> | undefined) =>
  aClass?.classTeacher?.filter(each => !hasLeft(each)) ?? []

/** Who teaches a subject: nobody where the one on record has left the class. */
export const teacherOf = (aClass: Pick<Classyear, 'classTeacher'>, { teacherId }: Pick<subTObj, 'teacherId'>) =>
  servingIn(aClass).find(each => each.teacherID === teacherId)

/** Whether somebody is to join a running class later. One that has yet to begin gathers its members before. */
export const isAwaited = ({ validStDt }: Pick<Classyear, 'validStDt'>, { doj }: { doj?: AnyDay }) =>
  !isWithin(today(), doj, undefined) && isWithin(today(), validStDt, undefined)

/** Those of the staff to whom the class is open. */
export const atWorkIn = (aClass: Pick<Classyear, 'classTeacher' | 'validStDt'>) =>
  servingIn(aClass).filter(each => !isAwaited(aClass, each))

/** Of a class's students or staff, those who are there. A closed class is remembered with those who stayed to its end. */
export function remainingIn<Line extends { dol?: AnyDay }>({ status, closedOn }: Classyear, lines: Line[] = []) {
  if (status) return lines.filter(each => !hasLeft(each))
  const closing = dayOf(closedOn ?? today())
  const endOf = (line: Line) => (isOverBy(line, closing) ? dayOf(line.dol!) : closing)
  const last = lines.map(endOf).sort().at(-1)
  return lines.filter(each => endOf(each) === last)
}

/** For a list of what was done in a class: who has left stands on it only with something to show. */
export const presentOr = (aClass: Roll | undefined, hasPart: (student: RollLine) => boolean) =>
  aClass?.studentList?.filter(each => !hasLeft(each) || hasPart(each)) ?? []

export const seatsFilled = (aClass: Roll) => presentIn(aClass).length

/** By the student's id in the school. */
export const isMember = (aClass: Roll, studentID: SchoolNumber) =>
  presentIn(aClass).some(each => each.studentID === studentID)

/** Whether an employee, named by the id of the record, is in charge of the class. */
export const leadsClass = (aClass: Pick<Classyear, 'classTeacher' | 'validStDt'>, employee: string | undefined) =>
  atWorkIn(aClass).some(each => each._id === employee && ['Class-Teacher', 'Coordinator'].includes(each.headTeacher!))
