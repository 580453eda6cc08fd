import { className, servingIn } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, dayOf, formatDay } from '../../contract/days.ts'
import { isSameId, plainId } from '../../contract/ids.ts'
import type { CalendarEvent } from '../../contract/planning/events.ts'
import { CalendarEvents, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { periodDays, type TimetablePeriod } from '../../contract/planning/timetable.ts'
import { keyIn } from '../../contract/sheets/reading.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { likeness } from '../../contract/sheets/whom.ts'
import { groupBy } from '../../contract/sums.ts'
import { newId } from '../core/records/records.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { called, found, type Row, read, type Sheets, save, taken } from '../sheets/sheets.ts'
import { otherTimes, takeOver } from './succession.ts'

const plain = (name: string) => plainId(name.replaceAll('-', ''))

const runningClasses = once(({ store }) =>
  groupBy(store.find(Classes, { status: true }), aClass => plain(className(aClass))),
)

/** The ids of the classes that a cell may name: by id, or as "5-A" or "5 A". */
const classesNamed = (context: Context, cell: string) =>
  context.store.get(Classes, cell) ? [cell] : (runningClasses(context).get(plain(cell)) ?? []).map(aClass => aClass._id)

function classIn(context: Context, cell: string) {
  const [id, another] = classesNamed(context, cell)
  if (another) throw wrong(`Several classes are called ${cell}. Write ${id} or ${another}.`)
  return found(id, `class ${cell}`)
}

/** Day by day the columns of the timetable's sheet, each with its field of the period. */
const dayColumns = (['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const).map(
  (day, place) =>
    [
      [`${day}Subject`, periodDays[place]!.subject],
      [`${day}Teacher`, periodDays[place]!.teacher],
    ] as const,
)

/** Its teachers as the class writes their numbers. */
function weekIn({ store }: Context, classId: string, row: Row<'timetable'>) {
  const teachers = servingIn(store.get(Classes, classId))
  const own = (cell: string) => teachers.find(each => isSameId(each.teacherID, cell))?.teacherID ?? cell
  return Object.fromEntries(
    dayColumns.flatMap(([[subject, subjectOn], [teacher, teacherOn]]) => [
      [subjectOn, row[subject]],
      [teacherOn, read(row[teacher], own)],
    ]),
  )
}

/** In how many cells a row says what a lesson has already. */
const shared = (lesson: TimetablePeriod, row: Row<'timetable'>) =>
  dayColumns.flat().filter(([column, field]) => row[column] && row[column] === lesson[field]).length

/**
 * The lesson that a row changes, if it isn't a new one. A class may have several at one time, such as its electives: these
 * are told apart by subjects and teachers, and none is taken that another row says more of.
 */
function lessonMeant(
  context: Context,
  row: Row<'timetable'>,
  rows: readonly Row<'timetable'>[],
  lessons: readonly TimetablePeriod[],
) {
  const classOf = ({ cls }: Row<'timetable'>) => classesNamed(context, cls)[0]
  const isBeside = (each: Row<'timetable'>) =>
    each !== row && each.start === row.start && each.validFrom === row.validFrom && classOf(each) === classOf(row)
  const others = lessons.length ? rows.filter(isBeside) : []
  const free = lessons.filter(each => !others.some(other => shared(each, other) > shared(each, row)))
  const most = Math.max(...free.map(each => shared(each, row)))
  const [lesson, another] = free.filter(each => shared(each, row) === most)
  if (another) throw wrong(`${row.cls} has several lessons at ${row.start}, and this may be any of them.`)
  return lesson
}

/** Each list of events numbers them 1, 2, 3, and next year's has the same holidays. */
function isOther({ title, startDate }: Row<'events'>, known: CalendarEvent) {
  const day = known.eventStart && dayOf(known.eventStart)
  if (!startDate || !day || startDate === day) return false
  return likeness(title, known.eventTitle) < 1 || startDate.slice(0, 4) !== day.slice(0, 4)
}

const loadableTypes = [...sheetLayouts.events.columns.type[1]]

export const sheets: Sheets = {
  timetable: {
    key: (row, context) => keyIn(sheetLayouts.timetable, { ...row, cls: classesNamed(context, row.cls)[0] ?? row.cls }),
    corrects: ['validFrom', 'start'],
    // The lesson of next term leaves the one that it was made of until then.
    added: (row, was) => (was.validFrom < row.validFrom ? row : undefined),
    load(context, row, { rows, was, note }) {
      const { store } = context
      const keyOf = ({ cls, validFrom, start }: Row<'timetable'>) => ({
        eventFor: classIn(context, cls),
        eventStart: dateOf(validFrom),
        eventStartTime: start,
      })
      const key = keyOf(row)
      const known = lessonMeant(context, was ?? row, was ? [] : rows, store.find(TimetablePeriods, keyOf(was ?? row)))
      const lesson = save(context, TimetablePeriods, known, {
        ...key,
        eventSchool: context.school()._id,
        eventEnd: row.validTo,
        eventEndTime: row.end,
        ...weekIn(context, key.eventFor, row),
      })
      const isThere = !!known && dayOf(known.eventEnd) === row.validTo && known.eventEndTime === row.end
      if (was || isThere) return
      // What one list has at the same time is meant to be there side by side.
      const beside = rows.filter(each => each.validFrom === row.validFrom)
      const isListed = ({ eventFor, eventStart, eventStartTime }: TimetablePeriod) =>
        dayOf(eventStart) === row.validFrom &&
        beside.some(each => each.start === eventStartTime && classesNamed(context, each.cls).includes(eventFor))
      takeOver(store, lesson, isListed)
      const own = beside.filter(each => classesNamed(context, each.cls).includes(key.eventFor))
      const others = otherTimes(store, lesson, own)
      if (others.length)
        note(
          `${row.cls} keeps its lessons at other times: ${others.join(', ')}. To end them, start from “Load Application Data” and change their “Valid To”.`,
        )
    },
    rows: ({ store }) =>
      store.find(TimetablePeriods, {}, { sort: { eventFor: 1, eventStart: 1, eventStartTime: 1 } }).map(period => ({
        cls: period.eventFor,
        validFrom: period.eventStart,
        validTo: period.eventEnd,
        start: period.eventStartTime,
        end: period.eventEndTime,
        ...Object.fromEntries(dayColumns.flat().map(([column, field]) => [column, period[field]])),
      })),
  },

  events: {
    // The number stays with the event that bears it.
    added: (row, was) => (row.startDate && row.startDate !== was.startDate ? { ...row, eventId: newId() } : undefined),
    load(context, row, { was }) {
      const { store } = context
      const eventSchool = context.school()._id
      // Events that were made in a form go by the id of their record.
      const known = called(store, CalendarEvents, 'eventID', row.eventId) ?? store.get(CalendarEvents, row.eventId)
      if (known && !was && isOther(row, known))
        throw taken(row.eventId, `${known.eventTitle} on ${formatDay(known.eventStart)}`)
      const targets = row.eventFor.split(',').flatMap(cell => cell.trim() || [])
      save(context, CalendarEvents, known, {
        eventID: known?.eventID ?? row.eventId,
        eventSchool,
        eventType: row.type,
        eventFor: targets.map(cell => (cell.toUpperCase() === eventSchool ? eventSchool : classIn(context, cell))),
        eventTitle: row.title,
        eventAllDay: row.allDay ?? (known ? row.allDay : String(!row.startTime)),
        eventReccur: row.recurring ?? (known ? row.recurring : 'false'),
        eventDOW: row.days,
        eventStart: row.startDate,
        eventEnd: row.endDate,
        eventStartTime: row.startTime,
        eventEndTime: row.endTime,
      })
    },
    rows: ({ store }) =>
      store.find(CalendarEvents, { eventType: { $in: loadableTypes } }, { sort: { eventStart: 1 } }).map(event => ({
        eventId: event.eventID ?? event._id,
        type: event.eventType,
        eventFor: event.eventFor.join(','),
        title: event.eventTitle,
        allDay: event.eventAllDay,
        recurring: event.eventReccur,
        days: event.eventDOW,
        startTime: event.eventStartTime,
        startDate: event.eventStart,
        endTime: event.eventEndTime,
        endDate: event.eventEnd,
      })),
  },
}
