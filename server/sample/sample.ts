import type { Cache, Doc } from '../../contract/collections.ts'
import { addDays, addMonths, type CalendarDate, type Day, dateOf, formatDay, momentOn } from '../../contract/days.ts'
import { cacheIn, impliedBy, isFrom, type RecordFrom, type Source, type UnsavedFor } from '../../contract/sources.ts'
import accounts from '../accounts/sample.ts'
import requests from '../accounts/sampleRequests.ts'
import attendance from '../attendance/sample.ts'
import awards from '../diary/sample.ts'
import fees from '../fees/sample.ts'
import meetings from '../meetings/sample.ts'
import messages from '../messages/sample.ts'
import people from '../people/sample.ts'
import repository from '../people/sampleRepository.ts'
import planning from '../planning/sample.ts'
import setup from '../setup/sample.ts'
import website from '../website/sample.ts'
import wellbeing from '../wellbeing/sample.ts'

/** Each feature's records, in this order: a feature may build on what those before it have made. */
const features = {
  setup,
  people,
  awards,
  accounts,
  repository,
  website,
  attendance,
  messages,
  planning,
  meetings,
  wellbeing,
  fees,
  requests,
}

/** What the features build the sample schools with. The same day and size give the same records. */
export interface Sample {
  today: Day
  /** How many students the main school has. */
  size: number
  /** The academic year, named after the calendar year in which it began, and its first day. */
  year: string
  yearStart: CalendarDate
  /** So many days from today. */
  day(offset: number): CalendarDate
  /** That time of day, so many days from today. */
  at(offset: number, time?: string): Date
  /** From 0 up to, but not including, 1. */
  chance(): number
  pick<T>(from: readonly T[]): T
  /** So many different ones, or all when there are fewer. */
  some<T>(from: readonly T[], count: number): T[]
  /** By the name of a cache, or by a kind, which gives the record its tag. */
  add<S extends Source>(source: S, record: UnsavedFor<S> & Doc): RecordFrom<S>
  all<S extends Source>(source: S): RecordFrom<S>[]
  /** The record that must be there. */
  get<S extends Source>(source: S, id: string): RecordFrom<S>
}

export function buildSample(options: { today: Day; size: number }): Map<Cache, Doc[]> {
  const records = new Map<Cache, Map<string, Doc>>()
  for (const [name, build] of Object.entries(features)) build(sampleFor(name, records, options))
  return new Map([...records].map(([cache, byId]) => [cache, [...byId.values()]]))
}

function sampleFor(
  feature: string,
  records: Map<Cache, Map<string, Doc>>,
  options: { today: Day; size: number },
): Sample {
  const { today, size } = options
  // Schools begin in June.
  const year = Number(formatDay(addMonths(today, -5), 'YYYY'))
  // Each feature has chances of its own, so that a new one leaves the others' records as they were.
  const chance = chances(feature)
  const some = <T>(from: readonly T[], count: number) => {
    const left = [...from]
    return Array.from(
      { length: Math.min(Math.round(count), left.length) },
      () => left.splice(chance() * left.length, 1)[0]!,
    )
  }
  const byIdIn = (source: Source) => {
    const cache = cacheIn(source)
    if (!records.has(cache)) records.set(cache, new Map())
    return records.get(cache)!
  }
  return {
    today,
    size,
    year: String(year),
    yearStart: dateOf(`${year}-06-01`),
    day: offset => dateOf(addDays(today, offset)),
    at: (offset, time = '09:00') => momentOn(addDays(today, offset), time),
    chance,
    pick: from => from[Math.floor(chance() * from.length)]!,
    some,
    add(source, record) {
      const byId = byIdIn(source)
      if (byId.has(record._id)) throw new Error(`The sample has two records ${record._id} in ${cacheIn(source)}.`)
      // The builders go on to change the record that they have handed in.
      byId.set(record._id, Object.assign(record, impliedBy(source)))
      return byId.get(record._id) as RecordFrom<typeof source>
    },
    all: source => [...byIdIn(source).values()].filter(record => isFrom(source, record)) as RecordFrom<typeof source>[],
    get(source, id) {
      const record = byIdIn(source).get(id)
      if (!record || !isFrom(source, record)) throw new Error(`The sample has no ${id} in ${cacheIn(source)}.`)
      return record as RecordFrom<typeof source>
    },
  }
}

/** Numbers that look random and are the same every time (mulberry32). */
function chances(seed: string) {
  let state = [...seed].reduce((sum, letter) => Math.imul(sum ^ letter.charCodeAt(0), 16777619), 2166136261)
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let next = Math.imul(state ^ (state >>> 15), 1 | state)
    next = (next + Math.imul(next ^ (next >>> 7), 61 | next)) ^ next
    return ((next ^ (next >>> 14)) >>> 0) / 2 ** 32
  }
}
