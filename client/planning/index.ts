export { EventCalendar } from './EventCalendar.tsx'
export { classLessons, nextDays, ownEntries, useCalendars } from './personal.ts'
export { Upcoming } from './Upcoming.tsx'
