/*
 * Connects the timetable and the events with their sheets: load turns one row into a stored
 * record, and rows turns the records back into rows. Classes are written by name or id, so
 * classesNamed stands at the centre: it resolves the cells on loading, and nameOn asks it on the
 * way out whether a name would lead back to the same class. A timetable row is matched with what
 * is stored, saved, cleared of lessons in its way, and then compared with the rest of its batch.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { type AnyDay, dateOf, dayOf, isWithin, today } from '../../contract/days.ts'
import { isSameId, plainId } from '../../contract/ids.ts'
import { CalendarEvents, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { lessonsOf, meet, periodDays, type TimetablePeriod } from '../../contract/planning/timetable.ts'
import { keyIn } from '../../contract/sheets/reading.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { groupBy } from '../../contract/sums.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { type Batch, called, found, type Row, read, type Sheets, save } from '../sheets/sheets.ts'

const plain = (name: string) => plainId(name.replaceAll('-', ''))

const runningClasses = once(({ store }) =>
  groupBy(store.find(Classes, { status: true }), aClass => plain(className(aClass))),
)

/**
 * The ids of the classes that a cell may name: by id, or as "5-A" or "5 A". While two years overlap, the day tells which: until
 * today it was the running one's, and what comes may be either's where last year's class has no last day.
 */
function classesNamed(context: Context, cell: string, day: AnyDay) {
  if (context.store.get(Classes, cell)) return [cell]
  const named = runningClasses(context).get(plain(cell)) ?? []
  const open = named.filter(({ validStDt, validEnDt }) => isWithin(day, validStDt, validEnDt))
  // For a day still to come this is empty, so with both years' classes open on it, both ids are
  // returned.
  const running = open.filter(({ year }) => dayOf(day) <= today() && year === context.school().currYear)
  // The narrowest list that has anything wins; if no class of that name is open on the day, all of
  // that name count.
  return [running, open, named].find(some => some.length)?.map(aClass => aClass._id) ?? []
}

function classIn(context: Context, cell: string, day: AnyDay) {
  // A second id means the cell is ambiguous, and the message offers both ids, either of which is
  // accepted as a cell.
  const [id, another] = classesNamed(context, cell, day)
  if (another) throw wrong(`Several classes are called ${cell}. Write ${id} or ${another}.`)
  return found(id, `class ${cell}`)
}

/** As people write it, and as next year's class is called too. */
function nameOn(context: Context, { eventFor, eventStart }: TimetablePeriod) {
  const name = className(context.store.need(Classes, eventFor))
  // Joined as text, several ids never equal one, so an ambiguous name is written as the id and the
  // sheet can be loaded again.
  return String(classesNamed(context, name, eventStart)) === eventFor ? name : eventFor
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
  // A teacher the class doesn't know stays as typed.
  const own = (cell: string) => teachers.find(each => isSameId(each.teacherID, cell))?.teacherID ?? cell
  return Object.fromEntries(
    dayColumns.flatMap(([[subject, subjectOn], [teacher, teacherOn]]) => [
      [subjectOn, row[subject]],
      [teacherOn, read(row[teacher], own)],
    ]),
  )
}

/**
 * An empty subject cell agrees with whatever is stored. Teachers, the end time and the last day
 * aren't compared, so a row that changes only these still finds its lesson.
 */
const isAbout = (context: Context, row: Row<'timetable'>, lesson: TimetablePeriod) =>
  row.start === lesson.eventStartTime &&
  row.validFrom === dayOf(lesson.eventStart) &&
  dayColumns.every(([[subject, subjectOn]]) => !row[subject] || row[subject] === lesson[subjectOn]) &&
  classesNamed(context, row.cls, row.validFrom).includes(lesson.eventFor)

/** What a list doesn't speak of goes on. Its sender reads when, as soon as all that it says of the class is there. */
function tellOfOthers(
  context: Context,
  row: Row<'timetable'>,
  { eventFor, eventStart, eventEnd }: TimetablePeriod,
  { rows, note }: Batch<Row<'timetable'>>,
) {
  const aClass = context.classOf(eventFor)
  const periods = context.store.find(TimetablePeriods, { eventFor })
  const listed = rows
    .filter(each => each.cls === row.cls && each.validFrom === row.validFrom)
    .map(each => periods.find(period => isAbout(context, each, period)))
  // A row without a stored lesson means that the batch isn't through yet, so a later row's call
  // gives the note.
  if (listed.includes(undefined)) return
  const others = lessonsOf(periods, aClass).filter(
    ({ of, from, to }) => !listed.includes(of) && from <= dayOf(eventEnd) && to >= dayOf(eventStart),
  )
  const times = [...new Set(others.map(({ of }) => of.eventStartTime))].sort().join(', ')
  if (times)
    note(`${className(aClass)} also keeps its lessons at ${times} in these days. “NA” at their time takes them away.`)
}

const loadableTypes = [...sheetLayouts.events.columns.type[1]]

export const sheets: Sheets = {
  timetable: {
    // With the id in the key, 5-A and 5 A count as the same class; a name nobody has stays as
    // typed.
    key: (row, context) =>
      keyIn(sheetLayouts.timetable, { ...row, cls: classesNamed(context, row.cls, row.validFrom)[0] ?? row.cls }),
    load(context, row, batch) {
      const { store } = context
      const eventFor = classIn(context, row.cls, row.validFrom)
      const there = store.find(TimetablePeriods, { eventFor, eventStart: dateOf(row.validFrom) })
      const own = there.find(each => isAbout(context, row, each))
      // What one list has at one time is there side by side. Of what begins on the same day, the rest gives way.
      const rest = own ? [] : there.filter(each => !batch.rows.some(other => isAbout(context, other, each)))
      const [same, ...more] = rest.filter(each => each.eventStartTime === row.start)
      // One lesson at the same start is corrected in place; with two or more it is unclear which
      // is meant, so a new one is made.
      const known = own ?? (more.length ? undefined : same)
      const lesson = save(context, TimetablePeriods, known, {
        eventFor,
        eventSchool: context.school()._id,
        eventStart: row.validFrom,
        eventEnd: row.validTo,
        eventStartTime: row.start,
        eventEndTime: row.end,
        ...weekIn(context, eventFor, row),
      })
      // Those with the same start are spared, for the one among them may just have been
      // overwritten. Others that began that day and overlap are removed.
      for (const other of rest)
        if (other.eventStartTime !== row.start && meet(lesson, other)) store.remove(TimetablePeriods, other._id)
      // Comes after the save, because it looks the rows up among the stored lessons.
      tellOfOthers(context, row, lesson, batch)
    },
    rows: context =>
      context.store
        .find(TimetablePeriods, {}, { sort: { eventFor: 1, eventStart: 1, eventStartTime: 1 } })
        .map(period => ({
          cls: nameOn(context, period),
          validFrom: period.eventStart,
          validTo: period.eventEnd,
          start: period.eventStartTime,
          end: period.eventEndTime,
          ...Object.fromEntries(dayColumns.flat().map(([column, field]) => [column, period[field]])),
        })),
  },

  events: {
    load(context, row) {
      const { store } = context
      const eventSchool = context.school()._id
      // Events that were made in a form go by the id of their record.
      const known = called(store, CalendarEvents, 'eventID', row.eventId) ?? store.get(CalendarEvents, row.eventId)
      // Empty parts fall away: 5-A, ,5-B gives two cells.
      const targets = row.eventFor.split(',').flatMap(cell => cell.trim() || [])
      // For a new event, empty cells get defaults: all day if there is no start time, and not
      // recurring. For a known one they are passed on empty.
      save(context, CalendarEvents, known, {
        eventID: known?.eventID ?? row.eventId,
        eventSchool,
        eventType: row.type,
        eventFor: targets.map(cell =>
          cell.toUpperCase() === eventSchool
            ? eventSchool
            : classIn(context, cell, row.startDate ?? known?.eventStart ?? today()),
        ),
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
    // The id falls back to that of the record, which load looks up as well.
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
