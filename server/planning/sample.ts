/*
 * Fills the sample school with planning records that fit together. The timetables are worked out
 * in memory, slot by slot, and stored once they are complete; events and tasks go through small
 * local helpers that supply the common fields and let each entry override them. Cards and plans
 * come from their own modules. Events and tasks are placed by a number of days from the sample's
 * present, so they keep their distance to it.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, dateOf } from '../../contract/days.ts'
import type { CalendarEvent } from '../../contract/planning/events.ts'
import { CalendarEvents, Tasks, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { periodDays, type TimetablePeriod } from '../../contract/planning/timetable.ts'
import type { ToDo } from '../../contract/planning/todo.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'
import { cards } from './sampleCards.ts'
import { plans } from './samplePlans.ts'

/** Timetables of all classes and teachers, events from last week to the next weeks, cards, plans, and tasks of the staff. */
export default function planning(sample: Sample) {
  timetables(sample)
  events(sample)
  cards(sample)
  plans(sample)
  tasks(sample)
}

// Timetables

const periods = ['08:20', '09:00', '09:40', '10:20', '11:20', '12:00', '12:40', '13:20'].map((start, index) => {
  // Parsing and printing both in UTC keeps the result free of the machine's time zone: 08:20 and
  // 40 minutes give 09:00, and the slice cuts out hours and minutes.
  const end = new Date(Date.parse(`2026-01-01T${start}Z`) + 40 * 60_000).toISOString().slice(11, 16)
  return { number: index + 1, start, end }
})

/**
 * Sunday, day 0, is left out here, which is why each row is created with NA for it.
 */
const schoolDays = periodDays.filter(({ day }) => day > 0)
const saturday = 6

/** Main subjects come up more often than the others. */
const weights: Record<string, number> = { ENG: 3, MAT: 3, SCI: 2, HIN: 2 }

function timetables({ store, all, yearStart }: Sample) {
  const classes = all(Classes).filter(each => each.schoolID === 'GRN' && each.typeOfClass === 'Main')
  // The last day is one before the same date a year later, so a year from 1 June ends on 31 May.
  const validity = [yearStart, dateOf(addDays(addMonths(yearStart, 12), -1))] as const
  const taught = new Map<string, number>()
  const rows = new Map<string, TimetablePeriod>()
  for (const aClass of classes)
    for (const { number, start, end } of periods)
      rows.set(`${aClass._id} ${number}`, {
        _id: `${aClass._id}-period-${number}`,
        eventSchool: 'GRN',
        eventFor: aClass._id,
        eventStart: validity[0],
        eventEnd: validity[1],
        eventStartTime: start,
        eventEndTime: end,
        eSunday: 'NA',
        sunTeacher: 'NA',
      })

  // The classes have to be the innermost loop: busy covers one period of one day across all of
  // them.
  for (const { day, subject: subjectOn, teacher: teacherOn } of schoolDays)
    for (const { number } of periods) {
      const busy = new Set<string>()
      for (const aClass of classes) {
        const row = rows.get(`${aClass._id} ${number}`)!
        // Lessons so far divided by the weight: three of ENG count as much as one of a subject
        // without a weight, so ENG comes up about three times as often.
        const share = ({ subId = '' }) => (taught.get(`${aClass._id} ${subId}`) ?? 0) / (weights[subId] ?? 1)
        // Filtering makes a new array, so sorting leaves the class's own list as it is; equal
        // shares keep the order of that list.
        const free = aClass.subList!.filter(each => !busy.has(each.teacherId!)).sort((a, b) => share(a) - share(b))
        // On Saturdays the lessons end before the long break.
        const [lesson] = day === saturday && number > 4 ? [] : free
        // A slot for which no teacher is free gets NA, and neither busy nor the counts change.
        row[subjectOn] = lesson?.subject ?? 'NA'
        row[teacherOn] = lesson?.teacherId ?? 'NA'
        if (!lesson) continue
        busy.add(lesson.teacherId!)
        taught.set(`${aClass._id} ${lesson.subId}`, (taught.get(`${aClass._id} ${lesson.subId}`) ?? 0) + 1)
      }
    }
  for (const row of rows.values()) store.put(TimetablePeriods, row)
}

// Events

function events({ add, day, at, year }: Sample) {
  // Takes first and last day as offsets; without times the event is all day. The id comes from the
  // letters of the title, as in GRN-event-book-fair, so two titles with the same letters would
  // share an id.
  const event = (
    title: string,
    [from, to]: [number, number],
    times: [string, string] | undefined,
    more: Partial<CalendarEvent> = {},
  ) =>
    add(CalendarEvents, {
      _id: `GRN-event-${title.toLowerCase().replace(/[^a-z]+/g, '-')}`,
      eventType: 'Others',
      eventSchool: 'GRN',
      eventFor: ['GRN'],
      eventTitle: title,
      eventReccur: false,
      eventAllDay: !times,
      eventStartTime: times?.[0],
      eventEndTime: times?.[1],
      eventStart: day(from),
      eventEnd: day(to),
      creationId: 'user-principal',
      creationBy: 'principal',
      creationDate: at(-20),
      ...more,
    })
  const forClass = (...names: string[]) => ({ eventFor: names.map(name => `GRN-${year}-${name}`) })

  event('Green day: wear something green', [0, 0], undefined, { eventColor: '#22a06b' })
  event('Open evening in the library', [1, 1], ['16:00', '18:00'])
  event('Book fair', [8, 10], undefined, { eventColor: '#8250df' })
  event('Founders’ day, no school', [12, 12], undefined, { eventType: 'Holiday', eventColor: '#c9372c' })
  event('Sports dress', [-60, 120], undefined, { eventReccur: true, eventDOW: '5', eventColor: '#d98a00' })
  event('Online reading hour', [-30, 60], ['17:00', '17:30'], {
    ...forClass('5-A'),
    eventType: 'VC',
    eventReccur: true,
    eventDOW: '2, 4',
    eventURL: 'https://meet.example/reading-hour',
  })
  event('Questions about the observatory', [2, 2], ['18:00', '18:45'], {
    ...forClass('5-A'),
    eventType: 'Meeting',
    eventURL: 'https://meet.example/observatory',
  })
  // remindOf passes over events of type TimeTable, so this one stands in the calendar without
  // reminders.
  event('Unit tests', [5, 9], undefined, { ...forClass('5-A', '5-B'), eventType: 'TimeTable' })
}

// Tasks

function tasks({ add, at, employee }: Sample) {
  const principal = employee('Meenakshi Rao')
  const task = (
    number: number,
    shortDesc: string,
    [primary, ...team]: string[],
    inDays: number,
    more: Pick<ToDo, 'priority' | 'status'> & Partial<ToDo>,
  ) => {
    // The first name is the one responsible, the others are the team; their ids, numbers and names
    // are written in the same order, as memberOf in the tasks' rules expects.
    const responsible = employee(primary!)
    const others = team.map(employee)
    add(Tasks, {
      _id: `GRN-todo-${number}`,
      schoolId: 'GRN',
      shortDesc,
      primaryId: responsible._id,
      primaryFId: responsible.teacherID,
      primaryName: responsible.teacherName,
      teamIds: others.map(each => each._id),
      teamFIds: others.map(each => each.teacherID),
      teamNames: others.map(each => each.teacherName),
      todoBy: at(inDays, '11:00'),
      createdDt: at(-7),
      creationId: principal._id,
      creationFId: principal.teacherID,
      creationUId: 'user-principal',
      creationBy: principal.teacherName,
      ...more,
    })
  }
  task(1, 'Choose the plays for annual day', ['Asha Sundaram', 'Celine Fernandes'], 2, {
    priority: 'High',
    status: 'Started',
    longDesc: '<p>Two short plays, one for the small and one for the big ones.</p>',
    statusDesc: '<p>The small ones will play <i>The Lion and the Mouse</i>. We are still reading for the big ones.</p>',
    statusURLMulti: [sampleFile('Annual day.jpg', 'otherLoad')],
  })
  task(2, 'List the books to replace', ['Kavita Nair', 'Asha Sundaram'], 6, { priority: 'Normal', status: 'Open' })
  task(3, 'Check the first-aid boxes', ['Anjali Thomas', 'Ravi Kulkarni'], 4, {
    priority: 'Medium',
    status: 'ProgressAsPlanned',
  })
  task(4, 'Service the buses', ['Ramesh Yadav', 'Suresh Gowda'], 9, { priority: 'Medium', status: 'DelayAnticipated' })
  // Due at -5 days and made at -7, this task has its whole span behind it.
  task(5, 'Send the packing list for the observatory', ['Asha Sundaram'], -5, {
    priority: 'Medium',
    status: 'Completed',
    attachURLMulti: [sampleFile('What to bring.pdf', 'otherLoad')],
  })
}
