/*
 * Finds students whose charges don't join up when they move to another class within a year, and
 * words a hint about them. For each student it sets the end of the old class's current charge
 * against the start of the new class's next one, both read from the stored account, so the new
 * charges count only once they are stored there. Students with the same hint share one line.
 * Nothing is written or refused.
 */
import { type Classyear, className, isRoute } from '../../contract/classes/classyear.ts'
import { type AnyDay, addDays, type Day, dayOf, formatDay } from '../../contract/days.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import { itemsIn } from '../../contract/fees/records.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { groupBy } from '../../contract/sums.ts'
import { counted } from '../../contract/words.ts'
import type { Records } from '../core/records/records.ts'
import { isNamed } from './charges.ts'

/**
 * The days are compared as text. An empty list gives undefined, which the callers take as no such
 * day. The sort works in place, on lists made for this call.
 */
const first = (days: Day[]) => days.sort()[0]

/** What a move leaves uncharged, or where the next class charges by other times than the one before. */
export function rhythmsAfter(
  store: Records,
  moved: { student: Student; day: AnyDay }[],
  from: Classyear,
  to: Classyear,
) {
  const { schoolID = '', year = '' } = to
  if (from.year !== year || isRoute(to)) return []
  const [before = [], after = []] = [from.feeTemplate, to.feeTemplate]
  // What both ask costs the same there.
  const asked = store
    .find(FeeTemplates, { schoolID })
    .filter(template => isNamed(template, before) !== isNamed(template, after))
    .flatMap(template => itemsIn(template, year))
  const said = moved.flatMap(({ student, day }) => {
    const { feePay = [] } = store.first(StudentFees, { studentKey: student._id, year }) ?? {}
    // Items with a price of 0 don't count as charged, nor do codes that both classes ask for or
    // that neither does.
    const charged = feePay.filter(item => item.payIn && asked.some(each => each.paycd === item.paycd))
    const itemsOf = (aClass: Classyear) => charged.filter(item => item.classId === aClass._id)
    const isLeftOut = ({ paycd, payEn }: (typeof asked)[number]) =>
      dayOf(payEn) >= dayOf(day) && !charged.some(item => item.paycd === paycd)
    // The earliest end that isn't past on the day of the move, so the span in which the move
    // falls. Without one there is no hint.
    const until = first(itemsOf(from).flatMap(({ payEn }) => (dayOf(payEn) >= dayOf(day) ? dayOf(payEn) : [])))
    const next = first(itemsOf(to).flatMap(({ paySt }) => (dayOf(paySt) >= dayOf(day) ? dayOf(paySt) : [])))
    const text = until && (next || asked.some(isLeftOut)) && textFor(until, next, className(from), className(to))
    return text ? { student, text } : []
  })
  return [...groupBy(said, each => each.text)].map(([text, some]) => {
    const names =
      some.length > 3 ? counted(some.length, 'student') : some.map(each => studentCalled(each.student)).join(', ')
    return `${names}: ${text}`
  })
}

function textFor(until: Day, next: Day | undefined, from: string, to: string) {
  // Charged until 31 August and again from 1 September, the two join without a gap or an overlap.
  if (next === addDays(until, 1)) return undefined
  const then = next ? `charges from ${formatDay(next)} on` : 'charges nothing more this year'
  return `${from} has charged until ${formatDay(until)}, and ${to} ${then}. Under Manage Fee, what is owed can be added, and what isn’t let off.`
}
