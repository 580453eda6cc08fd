import { isDeepStrictEqual } from 'node:util'
import { management, staff } from '../../../contract/access.ts'
import {
  type Classyear,
  hasLeft,
  isOverBy,
  isRoute,
  leavesNoTrace,
  type StObj,
  staysOf,
} from '../../../contract/classes/classyear.ts'
import { type AnyDay, type Day, dateOf, dayOf, isWithin, today } from '../../../contract/days.ts'
import type { Student } from '../../../contract/people/student.ts'
import type { Context } from '../../core/rights/access.ts'

/** A roll forgets nobody who was there. What it keeps of its past is said here, for forms, methods and sheets alike. */

export const defined = <T extends object>(values: T) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined)) as T

/** Of a line: what isn't there changes nothing, and `null` takes a value away. */
export type Said<T> = { [Field in keyof T]?: T[Field] | null }

/** Who was put on the roll today and is taken off again today was never there: that was a slip. */
export const isEnteredOn = (day: Day, { enteredOn }: StObj) => !!enteredOn && dayOf(enteredOn) === day

/**
 * Who is noted beside a place as having made it: a teacher or a driver. The office isn't, since its places need no
 * confirming.
 */
function enterer(context: Context | undefined, aClass: Classyear) {
  if (!context?.is(staff) || context.is(isRoute(aClass) ? [...management, 'gpsadmin'] : management)) return undefined
  return context.asker.role?.alist?.addInfo?.empIdf ?? context.asker.userId
}

const stayOf = ({ doj, dol, bstop, feeId, movedTo, enteredOn, enteredBy }: StObj) => ({
  doj,
  dol,
  bstop,
  feeId,
  movedTo,
  enteredOn,
  enteredBy,
})

/** Whether the line is about a new stay. Otherwise it only corrects the days of the known one. */
function beginsAnew(line: StObj, known: StObj) {
  const isLater = !!line.doj && (!known.doj || dayOf(line.doj) > dayOf(known.doj))
  return isLater && (isOverBy(known, line.doj) || (hasLeft(known) && !line.dol))
}

/**
 * Who is taken off the class and put on again on one day was there all the time. Later it is a new stay, also from the day of
 * leaving: the same row, loaded once more, would else be taken for a correction of the first day.
 */
const isBack = (line: StObj, known: StObj) =>
  isSameDay(known.dol, dateOf(today())) && !known.movedTo && !hasLeft(line) && !isToCome(line)

/**
 * The line as the roll keeps it: the latest stay, with the others in `earlier`. Somebody was there from January to March, and
 * is entered again from February: the first stay then ends in February. The second counts as entered when the first was, for
 * taking it off today must not wipe out February and March.
 */
export function entered(context: Context | undefined, line: StObj, known: StObj | undefined, aClass: Classyear): StObj {
  const by = enterer(context, aClass)
  if (known && isBack(line, known))
    return defined({
      ...line,
      doj: isWithin(line.doj!, known.doj, undefined) ? known.doj : line.doj,
      earlier: known.earlier,
      enteredBy: by && known.enteredBy,
    })
  const isNew = !known || beginsAnew(line, known)
  const past = [...(known?.earlier ?? []), ...(known && isNew ? [defined(stayOf(known))] : [])]
  const reached = past.find(stay => !isOverBy(stay, line.doj))
  const earlier = past
    .map(stay => (isOverBy(stay, line.doj) ? stay : { ...stay, dol: line.doj }))
    .filter(stay => !isOverBy(stay, stay.doj))
  const isPutOn = isNew || (hasLeft(known) && !hasLeft(line))
  return defined({
    ...line,
    earlier: earlier.length ? earlier : undefined,
    formerElectives: electivesUntilNow(line, known, context?.isSlip),
    movedTo: isSameDay(line.dol, known?.dol) ? known?.movedTo : undefined,
    enteredOn: reached ? reached.enteredOn : isNew ? dateOf(today()) : known.enteredOn,
    enteredBy: isPutOn ? by && (known?.enteredBy ?? by) : known.enteredBy,
  })
}

/** Tests go by what was chosen on their day. A first choice, or one that was noted wrongly, has held all along. */
function electivesUntilNow({ electives }: StObj, known: StObj | undefined, isSlip: boolean | undefined) {
  const former = known?.formerElectives ?? []
  const isKept = isSlip || !known?.electives?.length || isDeepStrictEqual(electives ?? [], known.electives)
  // Of several changes on a day, the first says what held.
  if (isKept || isSameDay(former.at(-1)?.until, dateOf(today()))) return known?.formerElectives
  return [...former, { until: dateOf(today()), electives: known.electives }]
}

export const isSameDay = (one: AnyDay | undefined, other: AnyDay | undefined) =>
  !!one && !!other && dayOf(one) === dayOf(other)

/** Of who joins without a day: at once, but neither before the class begins nor before the student comes to the school. */
export const firstDay = ({ validStDt }: Classyear, { doj }: Pick<Student, 'doj'>, enteredOn: AnyDay = today()) =>
  dateOf(
    [enteredOn, validStDt, doj]
      .map(day => (day ? dayOf(day) : ''))
      .sort()
      .at(-1)!,
  )

export const isToCome = ({ doj }: Pick<StObj, 'doj'>) => !!doj && dayOf(doj) > today()

/** Of a student or an employee: whoever is admitted for June is entered in March. */
export const isHere = ({ status, doj }: Partial<Pick<Student, 'status' | 'doj'>>) => !!status && !isToCome({ doj })

/** The line as it was before its latest stay, which never was. */
export function undone(line: StObj): StObj | undefined {
  const [last, earlier] = [line.earlier?.at(-1), line.earlier?.slice(0, -1)]
  const stopName = last?.bstop === line.bstop ? line.stopName : undefined
  return last && defined({ ...line, ...stayOf(last), stopName, earlier: earlier?.length ? earlier : undefined })
}

/** What is left of a line that is taken off the roll: a stay that ends today; nothing of one that was a slip or is yet to begin. */
export function takenOff(line: StObj): StObj | undefined {
  if (!leavesNoTrace(line)) return hasLeft(line) ? line : { ...line, dol: dateOf(today()) }
  const before = undone(line)
  return before && takenOff(before)
}

/** No stay ends before its first day. */
export const endOf = ({ doj }: StObj, day: AnyDay) => (doj && dayOf(doj) > dayOf(day) ? dayOf(doj) : dayOf(day))

/** What is left of a line whose stay ends on that day. Who leaves in May never begins in June. */
export function endedOn(line: StObj, day: AnyDay): StObj | undefined {
  if (!isToCome(line) || dayOf(day) > dayOf(line.doj!)) return { ...line, dol: dateOf(endOf(line, day)) }
  const before = undone(line)
  return !before || isOverBy(before, day) ? before : endedOn(before, day)
}

/** The roll after a form has sent it whole: who is missing from it is taken off, or was never there. */
export function rollAfter(context: Context, aClass: Classyear, sent: StObj[], before: StObj[] = []) {
  const known = new Map(before.map(line => [line._id, line]))
  const named = new Set(sent.map(line => line._id))
  return [
    ...sent.map(line => entered(context, line, known.get(line._id), aClass)),
    ...before.flatMap(line => (named.has(line._id) ? [] : ((context.isSlip ? undone : takenOff)(line) ?? []))),
  ]
}

/** A stay that ended for the next class: moved to another day, that one ends it then; taken back, it goes on in its stead. */
export const endedFor = (stay: StObj, next: StObj, corrected: StObj | undefined): StObj =>
  corrected?.doj
    ? { ...stay, dol: dateOf(endOf(stay, corrected.doj)) }
    : defined({ ...stay, dol: next.dol, movedTo: next.movedTo })

/** The stays of a line, where one that leads into the next one of the same class is one with it: what lay between never was. */
export function united(line: StObj, classId: string): StObj {
  const stays: StObj[] = []
  for (const stay of staysOf(line)) {
    const last = stays.at(-1)
    const goesOn = last?.movedTo === classId && isSameDay(last.dol, stay.doj)
    if (!goesOn || last.bstop !== stay.bstop || last.feeId !== stay.feeId) stays.push(stay)
    else stays.splice(-1, 1, { ...stay, doj: last.doj, enteredOn: last.enteredOn, enteredBy: last.enteredBy })
  }
  const earlier = stays.slice(0, -1)
  return defined({ ...stays.at(-1)!, earlier: earlier.length ? earlier : undefined })
}

/** Since when the class is inactive. */
export function closedOn({ status }: Classyear, before: Classyear | undefined) {
  if (status) return undefined
  return !before || before.status ? dateOf(today()) : before.closedOn
}
