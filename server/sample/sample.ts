import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Doc } from '../../contract/collections.ts'
import { addDays, type CalendarDate, type Day, dateOf, momentOn } from '../../contract/days.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { cacheIn, type RecordFrom, type Source, type UnsavedFor } from '../../contract/sources.ts'
import { withoutSending } from '../core/outgoing/outbox.ts'
import type { Records } from '../core/records/records.ts'
import type { Acting } from '../core/rights/writer.ts'
import { sampleYear } from './year.ts'

/** What the features build the sample schools with. The same day and size give the same records. */
export interface Sample {
  today: Day
  /** How many students the main school has. */
  size: number
  /** The academic year and its first day. */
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
  /**
   * For the functions that the handlers use, so that what follows from a record is worked out as it is for a real one.
   * Nothing is sent. Change what others have added through `store.update`: the indexes don't notice an assignment.
   */
  store: Records
  /** One of the sample sign-ins at work, for stamps: `created(sample.as('teacher'), sample.at(-3))`. */
  as(username: string): Acting
  /** A record that is not there yet: by the name of a cache, or by a kind, which gives it its tag. */
  add<S extends Source>(source: S, record: UnsavedFor<S> & Doc): RecordFrom<S>
  all<S extends Source>(source: S): RecordFrom<S>[]
  /** The record that must be there. */
  get<S extends Source>(source: S, id: string): RecordFrom<S>
  /** The people who play a part, by their names. */
  student(name: string): Student
  employee(name: string): Teacher
}

type Options = Pick<Sample, 'today' | 'size'>

export function buildSample(store: Records, features: Record<string, (sample: Sample) => void>, options: Options) {
  withoutSending(() => {
    for (const [name, build] of Object.entries(features)) build(sampleFor(name, store, options))
  })
}

export function peopleIn(store: Records) {
  const named = <T>(name: string, person: T | undefined) => {
    if (!person) throw new Error(`The sample has no ${name}.`)
    return person
  }
  return {
    student: (studentName: string) => named(studentName, store.first(Students, { schoolID: 'GRN', studentName })),
    employee: (teacherName: string) => named(teacherName, store.first(Employees, { schoolID: 'GRN', teacherName })),
  }
}

function sampleFor(feature: string, store: Records, { today, size }: Options): Sample {
  // Each feature has chances of its own, so that a new one leaves the others' records as they were.
  const chance = chances(feature)
  const some = <T>(from: readonly T[], count: number) => {
    const left = [...from]
    return Array.from(
      { length: Math.min(Math.round(count), left.length) },
      () => left.splice(chance() * left.length, 1)[0]!,
    )
  }
  const get = <S extends Source>(source: S, id: string) => {
    const record = store.get(source, id)
    if (!record) throw new Error(`The sample has no ${id} in ${cacheIn(source)}.`)
    return record
  }
  return {
    today,
    size,
    ...sampleYear(today),
    day: offset => dateOf(addDays(today, offset)),
    at: (offset, time = '09:00') => momentOn(addDays(today, offset), time),
    chance,
    pick: from => from[Math.floor(chance() * from.length)]!,
    some,
    store,
    ...peopleIn(store),
    as(username) {
      const userId = get(Accounts, `user-${username}`)._id
      return { store, asker: { userId, role: store.first(RoleRecords, { userId }) } }
    },
    add(source, record) {
      if (store.get(source, record._id))
        throw new Error(`The sample has two records ${record._id} in ${cacheIn(source)}.`)
      return store.withoutRules.put(source, record)
    },
    all: <S extends Source>(source: S) => store.find(source) as RecordFrom<S>[],
    get,
  }
}

/** Numbers that look random and are the same every time (mulberry32). */
export function chances(seed: string) {
  let state = [...seed].reduce((sum, letter) => Math.imul(sum ^ letter.charCodeAt(0), 16777619), 2166136261)
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let next = Math.imul(state ^ (state >>> 15), 1 | state)
    next = (next + Math.imul(next ^ (next >>> 7), 61 | next)) ^ next
    return ((next ^ (next >>> 14)) >>> 0) / 2 ** 32
  }
}
