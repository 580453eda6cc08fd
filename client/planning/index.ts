export { EventCalendar } from './EventCalendar.tsx'
export { classLessons, ownEntries, useCalendars } from './personal.ts'
export { Upcoming } from './Upcoming.tsx'
