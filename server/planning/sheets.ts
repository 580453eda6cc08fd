import { dateOf } from '../../contract/days.ts'
import { plainId } from '../../contract/ids.ts'
import { CalendarEvents } from '../../contract/planning/events.ts'
import { periodDays, TimetablePeriods } from '../../contract/planning/timetable.ts'
import { className } from '../../contract/setup/classyear.ts'
import { sheetLayouts } from '../../contract/setup/sheets.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { found, type Sheets, save } from '../setup/sheets.ts'

/** The id of the class that a cell names: by that id, or as "5-A" or "5 A" where only one running class is called so. */
function classIn({ store }: Context, cell: string) {
  if (store.get('Classyear', cell)) return cell
  const plain = (name: string) => plainId(name.replaceAll('-', ''))
  const named = store.find('Classyear', { status: true }).filter(each => plain(className(each)) === plain(cell))
  if (named.length > 1)
    throw wrong(`Several classes are called ${cell}. Write ${named.map(each => each._id).join(' or ')}.`)
  return found(named[0], `class ${cell}`)._id
}

/** Day by day the columns of the timetable's sheet, each with its field of the period. */
const dayColumns = (['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const).map(
  (day, place) =>
    [
      [`${day}Subject`, periodDays[place]!.subject],
      [`${day}Teacher`, periodDays[place]!.teacher],
    ] as const,
)

/** Spreadsheets write 09:30 as "9:30", or as "9:30:00". */
const clock = (cell: string | undefined) => cell?.replace(/^\d:/, '0$&').replace(/(:\d\d):00$/, '$1')

const eventIdsMet = once(() => new Set<string>())
const loadableTypes = [...sheetLayouts.Events.columns.type[1]]

export const sheets: Sheets = {
  9: {
    needs: ['cls', 'validFrom', 'validTo', 'start', 'end'],
    load(context, row) {
      const key = {
        eventFor: classIn(context, row.cls),
        eventStart: dateOf(row.validFrom),
        eventStartTime: clock(row.start),
      }
      // A day of which the row says nothing stays as it is; "NA" frees it.
      const given = dayColumns.filter(day => day.some(([column]) => row[column])).flat()
      save(context, TimetablePeriods, context.store.first(TimetablePeriods, key), {
        ...key,
        eventSchool: context.school()._id,
        eventEnd: row.validTo,
        eventEndTime: clock(row.end),
        ...Object.fromEntries(given.map(([column, field]) => [field, row[column]])),
      })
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

  Events: {
    needs: ['eventId', 'type', 'eventFor', 'title'],
    key: row => row.eventId,
    load(context, row) {
      const { store } = context
      const eventSchool = context.school()._id
      const eventID = row.eventId
      if (eventIdsMet(context).has(eventID)) throw wrong(`Event Id ${eventID} stands in an earlier row too.`)
      const targets = row.eventFor.split(',').flatMap(cell => cell.trim() || [])
      // Events that were made in a form go by the id of their record.
      save(context, CalendarEvents, store.first(CalendarEvents, { eventID }) ?? store.get(CalendarEvents, eventID), {
        eventID,
        eventSchool,
        eventType: row.type,
        eventFor: targets.map(cell => (cell.toUpperCase() === eventSchool ? eventSchool : classIn(context, cell))),
        eventTitle: row.title,
        eventAllDay: row.allDay ? row.allDay === 'true' : !row.startTime,
        eventReccur: row.recurring === 'true',
        eventDOW: row.days,
        eventStart: row.startDate,
        eventEnd: row.endDate,
        eventStartTime: clock(row.startTime),
        eventEndTime: clock(row.endTime),
      })
      eventIdsMet(context).add(eventID)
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
