import { type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, dayOf, formatDay } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import { weekdayNames } from '../../contract/planning/events.ts'
import { TimetablePeriods } from '../../contract/planning/kinds.ts'
import { isGiven, periodDays, type TimetablePeriod } from '../../contract/planning/timetable.ts'
import { newId, type Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'

const meet = (one: TimetablePeriod, other: TimetablePeriod) =>
  one.eventStart <= other.eventEnd &&
  other.eventStart <= one.eventEnd &&
  one.eventStartTime < other.eventEndTime &&
  other.eventStartTime < one.eventEndTime

/** At what times the class has lessons in those days that leave the times of a list alone. */
export function otherTimes(store: Records, lesson: TimetablePeriod, listed: readonly { start: string; end: string }[]) {
  const isFree = ({ eventStartTime, eventEndTime }: TimetablePeriod) =>
    !listed.some(({ start, end }) => start < eventEndTime && eventStartTime < end)
  const others = store
    .find(TimetablePeriods, { eventFor: lesson.eventFor })
    .filter(each => each.eventStart <= lesson.eventEnd && lesson.eventStart <= each.eventEnd && isFree(each))
  return [...new Set(others.map(each => each.eventStartTime))].sort()
}

/** Electives run side by side. */
function clash({ subList = [] }: Classyear, one: TimetablePeriod, other: TimetablePeriod) {
  const isElective = (name: string) =>
    subList.some(each => each.elective && [each.subject, each.subId].some(own => isSameId(own, name)))
  return periodDays.some(({ subject }) => {
    const both = [one[subject], other[subject]].filter(isGiven)
    return both.length === 2 && !both.every(isElective)
  })
}

/**
 * A new lesson takes the place of those that the class had at that time, from its first day on; one for the week of the
 * examinations does so for that week. `isBeside` tells which ones are to stand beside it.
 */
export function takeOver(store: Records, lesson: TimetablePeriod, isBeside: (other: TimetablePeriod) => boolean) {
  const aClass = store.need(Classes, lesson.eventFor)
  const [from, to] = [dayOf(lesson.eventStart), dayOf(lesson.eventEnd)]
  for (const other of store.find(TimetablePeriods, { eventFor: aClass._id, _id: { $ne: lesson._id } })) {
    if (!meet(lesson, other) || !clash(aClass, lesson, other) || isBeside(other)) continue
    const taken = `${className(aClass)} has another lesson from ${other.eventStartTime} to ${other.eventEndTime}`
    if (dayOf(other.eventStart) >= from)
      throw wrong(
        `${taken}, valid from ${formatDay(other.eventStart)}. To correct that one, start from “Load Application Data”.`,
      )
    const open = periodDays.find(({ subject }) => isGiven(other[subject]) && !lesson[subject])
    if (open)
      throw wrong(`${taken}, also on ${weekdayNames[open.day]}. Say what becomes of that day: a subject, or “NA”.`)
    store.put(TimetablePeriods, { ...other, eventEnd: dateOf(addDays(from, -1)) })
    if (dayOf(other.eventEnd) > to)
      store.put(TimetablePeriods, { ...other, _id: newId(), eventStart: dateOf(addDays(to, 1)) })
  }
}
