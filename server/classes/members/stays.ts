import { isDeepStrictEqual } from 'node:util'
import { management, staff } from '../../../contract/access.ts'
import { type Classyear, isRoute, type RollLine } from '../../../contract/classes/classyear.ts'
import { className } from '../../../contract/classes/names.ts'
import { hasLeft, isOverBy, staysOf, wasThereOn } from '../../../contract/classes/stays.ts'
import { type AnyDay, type Day, dateOf, dayOf, formatDay, today } from '../../../contract/days.ts'
import type { Meant } from '../../../contract/meant.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import type { Context } from '../../core/rights/access.ts'
import { wrong } from '../../core/rights/refusals.ts'

/** A roll forgets nobody who was there. What it keeps of its past is said here, for forms, methods and sheets alike. */

export const defined = <T extends object>(values: T) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined)) as T

/** What is entered on a line: a field that is missing stays as it is, and `null` empties it. */
export type Said<T> = { [Field in keyof T]?: T[Field] | null }

/** Who was put on the roll today and is taken off again today was never there: that was a slip. */
export const isEnteredOn = (day: Day, { enteredOn }: RollLine) => !!enteredOn && dayOf(enteredOn) === day

/** The teacher or driver who puts a student on the roll. Nobody where the office does: that needs no confirming. */
function enterer(context: Context | undefined, aClass: Classyear) {
  if (!context?.is(staff) || context.is(isRoute(aClass) ? [...management, 'gpsadmin'] : management)) return undefined
  return context.asker.role?.alist?.addInfo?.empIdf ?? context.asker.userId
}

const stayOf = ({ doj, dol, bstop, feeId, movedTo, cameUntil, enteredOn, givenFrom, enteredBy }: RollLine) =>
  ({ doj, dol, bstop, feeId, movedTo, cameUntil, enteredOn, givenFrom, enteredBy }) satisfies RollLine

const hasDays = (stay: RollLine) => !isOverBy(stay, stay.doj)

/** The stays with the next one, which holds from its first day on. One that never ended goes on with it. */
function followedBy(stays: RollLine[], next: RollLine) {
  const last = stays.at(-1)
  const goesOn = !!last && !last.dol && last.bstop === next.bstop && last.feeId === next.feeId
  const doj = goesOn && last.doj && next.doj && last.doj < next.doj ? last.doj : next.doj
  // Who is taken off again on the day of this entry must not lose the days that were known before.
  const reached = stays.find(stay => !isOverBy(stay, doj))
  const before = stays.map(stay => (isOverBy(stay, doj) ? stay : { ...stay, dol: doj })).filter(hasDays)
  const enteredBy = goesOn ? next.enteredBy && last.enteredBy : next.enteredBy
  return [...before, { ...next, doj, enteredOn: (reached ?? next).enteredOn, enteredBy }]
}

/** The line with these stays, the latest in front. */
function withStays<T extends RollLine>(line: T, stays: RollLine[]): T | undefined {
  const last = stays.at(-1)
  const earlier = stays.slice(0, -1).map(stay => defined(stayOf(stay)))
  const stopName = last?.bstop === line.bstop ? line.stopName : undefined
  return last && defined({ ...line, ...stayOf(last), stopName, earlier: earlier.length ? earlier : undefined })
}

/**
 * A line as it is kept, whatever was made of it: no stay is without a day, and none reaches into the next. Nothing is left of one
 * without a stay.
 */
export const tidied = <T extends RollLine>(line: T) =>
  withStays(line, staysOf(line).filter(hasDays).reduce(followedBy, []))

/** Whether the line is about a new stay. Otherwise it only corrects the days of the known one. */
function beginsAnew(line: RollLine, known: RollLine) {
  const isLater = !!line.doj && (!known.doj || dayOf(line.doj) > dayOf(known.doj))
  return isLater && (isOverBy(known, line.doj) || (hasLeft(known) && !line.dol))
}

/**
 * Who is taken off the class and put on again on one day was there all the time. Later it is a new stay, also from the day of
 * leaving: the same row, loaded once more, would else be taken for a correction of the first day.
 */
const isBack = (line: RollLine, known: RollLine) =>
  isSameDay(known.dol, dateOf(today())) && !known.movedTo && !hasLeft(line) && !isToCome(line)

/** The line as it was entered for a student who had the `known` one. The latest stay is new, or corrects the one before. */
export function entered(
  by: Context | undefined,
  aClass: Classyear,
  line: RollLine,
  known?: RollLine,
  meant?: Meant,
): RollLine {
  const enteredBy = enterer(by, aClass)
  const goesOn = !!known && isBack(line, known)
  const isNew = !known || goesOn || beginsAnew(line, known)
  const isPutOn = isNew || (hasLeft(known) && !hasLeft(line))
  const past = known && isNew ? [{ ...stayOf(known), ...(goesOn && { dol: undefined }) }] : []
  return {
    ...line,
    earlier: [...(known?.earlier ?? []), ...past],
    formerElectives: electivesUntilNow(line, known, meant),
    movedTo: isSameDay(line.dol, known?.dol) ? known?.movedTo : undefined,
    cameUntil: isSameDay(line.dol, known?.dol) ? known?.cameUntil : undefined,
    enteredOn: isNew ? dateOf(today()) : known.enteredOn,
    givenFrom: isSameDay(line.doj, known?.doj) ? known?.givenFrom : undefined,
    enteredBy: isPutOn ? enteredBy && (known?.enteredBy ?? enteredBy) : known.enteredBy,
  }
}

/** Tests go by what was chosen on their day. A first choice, or one that was noted wrongly, has held all along. */
function electivesUntilNow({ electives }: RollLine, known: RollLine | undefined, meant: Meant | undefined) {
  const former = known?.formerElectives ?? []
  const isKept = meant === 'slip' || !known?.electives?.length || isDeepStrictEqual(electives ?? [], known.electives)
  // Of several changes on a day, the first says what held.
  if (isKept || isSameDay(former.at(-1)?.until, dateOf(today()))) return known?.formerElectives
  return [...former, { until: dateOf(today()), electives: known.electives }]
}

export const isSameDay = (one: AnyDay | undefined, other: AnyDay | undefined) =>
  !!one && !!other && dayOf(one) === dayOf(other)

/** Whoever joins without a day does so today, but neither before the class begins nor before coming to the school. */
export const firstDay = (
  { validStDt }: Classyear,
  { doj }: Partial<Pick<Student, 'doj'>>,
  enteredOn: AnyDay = today(),
) => dateOf([enteredOn, validStDt ?? enteredOn, doj ?? enteredOn].map(dayOf).sort().at(-1)!)

/**
 * The line of a student whose first day at the school was `noted` wrongly. A place that begins with it follows, and keeps from when
 * it was given: the new day may be the slip.
 */
export function arriving(aClass: Classyear, line: RollLine, student: Student, noted: AnyDay | undefined): RollLine {
  const { doj, enteredOn } = line
  const isBound = !!line.givenFrom || [noted, enteredOn].some(day => isSameDay(day, doj))
  if (!aClass.status || !isBound) return line
  // Who was entered afterwards was to be there from the beginning.
  const entered = enteredOn && doj! >= enteredOn ? enteredOn : (aClass.validStDt ?? doj)
  const givenFrom = line.givenFrom ?? entered
  const first = firstDay(aClass, student, givenFrom)
  return isOverBy(line, first) ? line : { ...line, givenFrom, doj: first }
}

export const isToCome = ({ doj }: Pick<RollLine, 'doj'>) => !!doj && dayOf(doj) > today()

/** A return may be noted while the stay before it still runs. */
export const isAway = (line: RollLine) => isToCome(line) && !wasThereOn(today(), line)

/** Whether a student or an employee is at the school by now. Whoever is admitted for June is entered in March. */
export const isHere = ({ status, doj }: Partial<Pick<Student, 'status' | 'doj'>>) => !!status && !isToCome({ doj })

/** The line as it was before its latest stay, which never was. */
export const undone = (line: RollLine) => withStays(line, staysOf(line).slice(0, -1))

/** The line of who is away from that day on. */
export const ended = <T extends RollLine>(line: T, day: AnyDay): T => {
  const until = (stay: RollLine) => (isOverBy(stay, day) ? stay : { ...stay, dol: dateOf(day) })
  return { ...line, dol: dateOf(day), earlier: line.earlier?.map(until) }
}

/** What is left of a line that is taken off the roll: a stay that ends today. */
export const takenOff = (line: RollLine) => (hasLeft(line) ? line : ended(line, today()))

/** The roll after a form has sent it whole: who is missing from it is taken off, or was never there. */
export function rollAfter(
  context: Context,
  aClass: Classyear,
  sent: RollLine[],
  before: RollLine[] = [],
  meant?: Meant,
) {
  const known = new Map(before.map(line => [line._id, line]))
  const named = new Set(sent.map(line => line._id))
  const missing = before.filter(line => !named.has(line._id))
  const former = missing.find(hasLeft)
  if (former && meant !== 'slip')
    throw wrong(
      `${studentCalled(former)} was in ${className(aClass)} until ${formatDay(former.dol)}, and stays listed for the days before. Only who was never there is taken off.`,
    )
  return [
    ...sent.map(line => entered(context, aClass, line, known.get(line._id), meant)),
    ...missing.flatMap(line => (meant === 'slip' ? undone : takenOff)(line) ?? []),
  ].flatMap(line => tidied(line) ?? [])
}

/** Since when the class is inactive. */
export function closedOn({ status }: Classyear, before: Classyear | undefined) {
  if (status) return undefined
  return !before || before.status ? dateOf(today()) : before.closedOn
}
