import type { Cache, Doc, RecordIn } from '../../contract/collections.ts'
import { addDays, addMonths, type CalendarDate, type Day, dateOf, formatDay, momentOn } from '../../contract/days.ts'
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
  add<C extends Cache>(cache: C, record: RecordIn<C>): RecordIn<C>
  all<C extends Cache>(cache: C): RecordIn<C>[]
  /** The record that must be there. */
  get<C extends Cache>(cache: C, id: string): RecordIn<C>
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
    add(cache, record) {
      const { _id } = record as Doc
      const byId = records.get(cache) ?? new Map<string, Doc>()
      if (byId.has(_id)) throw new Error(`The sample has two records ${_id} in ${cache}.`)
      records.set(cache, byId.set(_id, record as Doc))
      return record
    },
    all: cache => [...(records.get(cache)?.values() ?? [])] as RecordIn<typeof cache>[],
    get(cache, id) {
      const record = records.get(cache)?.get(id)
      if (!record) throw new Error(`The sample has no ${id} in ${cache}.`)
      return record as RecordIn<typeof cache>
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
