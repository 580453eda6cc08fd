export { CalendarEvents, TeachingSlots, TimetablePeriods } from './events.ts'
export { Tasks } from './todo.ts'
