import { addDays, type Day } from '../../../contract/days.ts'

/** What stands in a calendar. Its times are those of the device: "2026-06-01T09:30"; "T24:00" ends a day. */
export interface CalendarEntry {
  title: string
  start: string
  end: string
  allDay?: boolean
  url?: string
  /** The id of the event that it shows. */
  event?: string
  backgroundColor?: string
  /** A lesson: where a day has no room for all, it gives way to what people might miss. */
  routine?: boolean
}

/** An entry with the days that it covers, both included. */
export interface Placed {
  entry: CalendarEntry
  from: Day
  to: Day
  /** When it starts; empty for whole days. */
  time: string
}

/** The days of an entry; nothing when its start is no moment. Compared as texts: a month may hold hundreds of entries. */
export function place(entry: CalendarEntry): Placed | undefined {
  const { start, end, allDay } = entry
  if (!/^\d{4}-\d\d-\d\dT\d\d:\d\d/.test(start)) return undefined
  const [from, time] = parts(start)
  const lasts = end > start
  const [last, until] = parts(lasts ? end : start)
  const isWhole = allDay ?? (time === '00:00' && ['00:00', '23:59', '24:00'].includes(until))
  // Whoever ends at midnight doesn't reach the next day.
  const to = until === '00:00' && last > from ? addDays(last, -1) : last
  return { entry, from, to, time: isWhole ? '' : time }
}
const parts = (moment: string) => [moment.slice(0, 10), moment.slice(11, 16)] as const

/** The entries that touch these days, in the order in which a day lists them. */
export const placedBetween = (entries: readonly CalendarEntry[], from: Day, to: Day) =>
  entries
    // Years of entries may come; only those of the period are worth reading.
    .filter(({ start, end }) => start.slice(0, 10) <= to && (start.slice(0, 10) >= from || end.slice(0, 10) >= from))
    .flatMap(entry => place(entry) ?? [])
    .filter(placed => placed.to >= from)
    .sort((a, b) => compare(a.time, b.time) || compare(a.from, b.from))

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** An entry's stretch of one week: its first column, how many it covers, and in which line under the dates. */
export interface Bar extends Placed {
  column: number
  span: number
  line: number
}

/** Lays a week's entries out so that none covers another. Those of several days come first, and lessons last. */
export function barsOf(placed: readonly Placed[], week: readonly Day[]): Bar[] {
  const first = week[0]!
  const last = week.at(-1)!
  const lines: Bar[][] = []
  return placed
    .filter(({ from, to }) => from <= last && to >= first)
    .map(each => {
      const column = Math.max(week.indexOf(each.from), 0)
      return { ...each, column, span: (each.to > last ? week.length : week.indexOf(each.to) + 1) - column }
    })
    .sort((a, b) => Number(b.span > 1) - Number(a.span > 1) || Number(!!a.entry.routine) - Number(!!b.entry.routine))
    .map(each => {
      const isFree = (line: Bar[]) =>
        line.every(other => other.column + other.span <= each.column || each.column + each.span <= other.column)
      const free = lines.findIndex(isFree)
      const bar = { ...each, line: free < 0 ? lines.length : free }
      lines[bar.line] = [...(lines[bar.line] ?? []), bar]
      return bar
    })
}
