import type { Day } from './attendance/calls.ts'

/** The calendar date that a field without a time of day holds: the one that was chosen, wherever the reader is. */
export const dayOf = (date: Date): Day => date.toISOString().slice(0, 10)

/** Fields without a time of day hold the beginning of theirs in UTC; this is today's. */
export const utcToday = () => new Date(dayOf(new Date()))

/** Whether a day lies between two others, both included. One that is missing sets no bound. */
export const isWithin = (day: Day, from: Date | undefined, to: Date | undefined) =>
  !(from && day < dayOf(from)) && !(to && day > dayOf(to))
