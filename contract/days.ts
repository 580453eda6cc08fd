import dayjs from 'dayjs'
import { clock, dayAt, today } from './clock.ts'

/**
 * Calendar dates: a birthday or a day of leave is the same day wherever it is read. A moment (`Date`) is not, so the two
 * never stand in for each other, and only `dayAt` and `momentOn` lead from one to the other.
 */

/** A calendar date as screens and calculations hold it: "2026-06-01". Two of them compare with `<` and `===`. */
export type Day = string

/**
 * A calendar date as records hold it. On the wire and on disk it is a `Date` at 00:00 UTC; the compiler isn't told so,
 * because whatever reads a `Date` by the local clock would find the day before in America.
 */
export interface CalendarDate extends Pick<Date, 'getTime' | 'valueOf'> {
  readonly [calendarDate]: true
}
declare const calendarDate: unique symbol

export type AnyDay = Day | CalendarDate

const oneDay = 86_400_000
const dayInUtc = (time: number): Day => new Date(time).toISOString().slice(0, -'T00:00:00.000Z'.length)

/** The same few hundred dates stand in all records, and writing one out is slow. */
const written = new Map<number, Day>()

export function dayOf(day: AnyDay): Day {
  if (typeof day === 'string') return day
  const time = day.getTime()
  const known = written.get(time)
  if (known) return known
  const text = dayInUtc(time)
  if (written.size < 100_000) written.set(time, text)
  return text
}

/** The day as a record or a selector wants it. */
export const dateOf = (day: AnyDay) => new Date(dayOf(day)) as unknown as CalendarDate

/** Left to itself, JavaScript would take the 31st of February for the 3rd of March. */
export const isOnCalendar = (text: string) =>
  /^[1-9]\d{3}-\d\d-\d\d$/.test(text) && !!new Date(text).toJSON()?.startsWith(text)

/** How many years a date may lie back or ahead. With 0 it may lie on that side of today at no time. */
export interface Reach {
  yearsBack?: number
  yearsAhead?: number
  /** Nobody is told that it lies oddly far off. */
  isFar?: true
}

/** Of what people tell has been: a birth, a check-up, a payment. */
export const past = { yearsAhead: 0 } as const satisfies Reach
/** Of what they set for later: an interview, the last day to pay. */
export const toCome = { yearsBack: 0 } as const satisfies Reach
/** Of what lies far off by its nature, as a birth or the time for which something holds. */
export const far = { isFar: true } as const satisfies Reach
/** Of when somebody comes, goes or is away: people note it in advance, but not by decades. */
export const soon = { yearsAhead: 2 } as const satisfies Reach
/** Of when somebody has come: a list is often made up months later. */
export const joining = { ...soon, ...far } as const satisfies Reach

/**
 * What is wrong with a date or a moment that lies too far off. Beyond the years in use it is a slip of the finger, and
 * whatever counts up to it would take long. All of today is allowed, wherever on earth that is.
 */
export function farFault(date: AnyDay | Date, { yearsBack, yearsAhead }: Reach = {}, isMoment = false) {
  const { earliest, latest } = todayAnywhere()
  const [time, now] = [new Date(date.valueOf()), new Date(latest).getUTCFullYear()]
  const [from, to] = isMoment ? [Date.now() - oneDay, Date.now() + oneDay] : [Date.parse(earliest), Date.parse(latest)]
  if (yearsAhead === 0 && +time > to) return 'can’t lie in the future'
  if (yearsBack === 0 && +time < from) return 'can’t lie in the past'
  const first = yearsBack ? now - yearsBack : 1900
  const last = yearsAhead ? now + yearsAhead : 2099
  const year = time.getUTCFullYear()
  return year < first || year > last ? `must lie in the years ${first} to ${last}` : undefined
}

/** What people read of a day that lies oddly far off, as one with last year's number does in January. It may be meant. */
export function oddDay(day: AnyDay, { isFar }: Reach = {}) {
  const days = daysBetween(today(), day)
  if (isFar || (days > -92 && days < 367) || !isDay(dayOf(day))) return undefined
  const months = Math.round(Math.abs(days) / 30.4)
  const span = months < 24 ? `${months} months` : `${Math.floor(months / 12)} years`
  return `${formatDay(day, 'D MMMM YYYY')} ${days < 0 ? `was ${span} ago` : `is in ${span}`}`
}

/** The same of a moment. One that has been lies later today where somebody has taken PM for AM. */
export const oddMoment = (moment: Date, reach: Reach = {}) =>
  reach.yearsAhead === 0 && +moment > Date.now()
    ? `${dayjs(moment).format('h:mm A')} is still to come`
    : oddDay(dayAt(moment), reach)

/** "3:00 AM", where somebody has typed a time of the afternoon as it stands on a clock. */
export const formatTime = (time: string) => dayjs(`2000-01-01T${time}`).format('h:mm A')
export const oddTime = (time: string) =>
  time < '06:00' || time >= '22:00' ? `${formatTime(time)} is at night` : undefined

export const isDay = (text: string) => isOnCalendar(text) && !farFault(text)

// As people and spreadsheets write a date

const monthNames = 'january february march april may june july august september october november december'.split(' ')

const monthFirst = /^(?<month>\d\d?)([-/.])(?<day>\d\d?)\2(?<year>\d{4}|\d\d)$/
const dayFirst = [
  /^(?<year>\d{4})([-/.])(?<month>\d\d?)\2(?<day>\d\d?)$/,
  /^(?<day>\d\d?)([-/.])(?<month>\d\d?)\2(?<year>\d{4}|\d\d)$/,
  /^(?<day>\d\d?)(st|nd|rd|th)?[-/. ]*(?<month>[a-z]{3,9})[-/., ]*(?<year>\d{4}|\d\d)$/i,
  /^(?<month>[a-z]{3,9})\.? *(?<day>\d\d?)(st|nd|rd|th)?,? +(?<year>\d{4})$/i,
]
const weekday = /^(sun|mon|tue|wed|thu|fri|sat)[a-z]*,? +/i
const midnight = /[ T](00?:00(:00(\.0+)?)?|12:00(:00)? AM)Z?$/i

/** Of two digits, the year that nobody would doubt: one of the last 75 or the next ten. */
function fullYear(year: string) {
  if (year.length === 4) return year
  const now = new Date(todayAnywhere().latest).getUTCFullYear()
  const full = [1900, 2000, 2100].map(century => century + Number(year)).find(each => each > now - 75)!
  return full <= now + 10 ? String(full) : ''
}

function readIn(forms: RegExp[], text: string): Day | undefined {
  const { year = '', month = '', day = '' } = forms.map(form => form.exec(text)).find(match => match)?.groups ?? {}
  const number = Number(month) || 1 + monthNames.findIndex(name => name.startsWith(month.toLowerCase()))
  const date = [fullYear(year), ...[String(number), day].map(part => part.padStart(2, '0'))].join('-')
  return isOnCalendar(date) ? date : undefined
}

/** "15/03/2026", "15-Mar-26" and "2026-03-15" are one date: the day comes before the month. Nothing where it isn't certain. */
export const readDay = (text: string) => readIn(dayFirst, text.trim().replace(weekday, '').replace(midnight, ''))

/** The date that numbers would be where the month comes first, as some spreadsheets have it: "03/15/2026". */
export const readMonthFirst = (text: string) => readIn([monthFirst], text.trim().replace(midnight, ''))

// By the clock of this device. The server's is the school's: it runs where the school is, or is told the zone by `TZ`.

export { dayAt, schoolDay, today } from './clock.ts'

/** The moment at which the clocks here show that time on that day. */
export const momentOn = (day: AnyDay, time = '00:00') => new Date(`${dayOf(day)}T${time}`)

/** The earliest and the latest date on earth right now: the server refuses no traveller his own today. */
export const todayAnywhere = () => ({
  earliest: dayInUtc(Date.now() - 12 * 3_600_000),
  latest: dayInUtc(Date.now() + 14 * 3_600_000),
})

// Reckoning

export const addDays = (day: AnyDay, count: number): Day => dayInUtc(dateOf(day).getTime() + count * oneDay)

/** A month after the 31st of January is the last of February. */
export const addMonths = (day: AnyDay, count: number): Day => dayjs(dayOf(day)).add(count, 'month').format('YYYY-MM-DD')

const daysSince1970 = (day: AnyDay) => Math.floor((typeof day === 'string' ? Date.parse(day) : day.getTime()) / oneDay)

/** Negative when `to` comes first. */
export const daysBetween = (from: AnyDay, to: AnyDay) => daysSince1970(to) - daysSince1970(from)

/** Every day from one to another, both included. */
export const eachDay = (from: AnyDay, to: AnyDay): Day[] =>
  Array.from({ length: daysBetween(from, to) + 1 }, (_, count) => addDays(from, count))

/** 0 for Sunday. */
export const weekdayOf = (day: AnyDay) => new Date(dayOf(day)).getUTCDay()

/** The first day of its month. */
export const monthOf = (day: AnyDay): Day => `${dayOf(day).slice(0, -2)}01`

/** The first days of all months from that of one day to that of another. */
export function eachMonth(from: AnyDay, to: AnyDay): Day[] {
  const months: Day[] = []
  for (let month = monthOf(from); daysBetween(month, to) >= 0; month = addMonths(month, 1)) months.push(month)
  return months
}

/** Whether a day lies between two others, both included. One that is missing sets no bound. */
export const isWithin = (day: AnyDay, from: AnyDay | undefined, to: AnyDay | undefined) =>
  !(from && daysBetween(from, day) < 0) && !(to && daysBetween(day, to) < 0)

/** From the day of joining, and no longer on the day of leaving. */
export const belongsOn = (day: AnyDay, { doj, dol }: { doj?: AnyDay; dol?: AnyDay }) =>
  isWithin(day, doj, undefined) && !(dol && daysBetween(day, dol) <= 0)

/** For people to read; empty where there is none. */
export const formatDay = (day: AnyDay | undefined, format = 'DD-MMM-YY') =>
  day ? dayjs(dayOf(day)).format(format) : ''

/** How a moment is written for people, wherever nothing asks for another way. */
export const momentFormat = 'MMM D, YYYY h:mm A'

/** An appointment at the school, which is by the clocks there also for a family that is still abroad. */
export const formatAtSchool = (moment: Date | undefined, format = momentFormat) =>
  // Swedes write a moment the way that `dayjs` reads it.
  moment ? dayjs(moment.toLocaleString('sv-SE', { timeZone: clock.schoolZone() })).format(format) : ''
