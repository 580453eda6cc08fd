import * as accounts from './accounts/kinds.ts'
import * as admissions from './admissions/kinds.ts'
import * as attendance from './attendance/kinds.ts'
import * as classes from './classes/kinds.ts'
import type { Cache } from './collections.ts'
import * as diary from './diary/kinds.ts'
import * as fees from './fees/kinds.ts'
import * as health from './health/kinds.ts'
import * as homework from './homework/kinds.ts'
import { byCache, isOfKind, type Kind, type RecordOfKind, schoolIn } from './kind.ts'
import * as library from './library/kinds.ts'
import * as meetings from './meetings/kinds.ts'
import * as messages from './messages/kinds.ts'
import type { FieldsOf } from './paths.ts'
import * as people from './people/kinds.ts'
import * as planning from './planning/kinds.ts'
import * as quizzes from './quizzes/kinds.ts'
import * as results from './results/kinds.ts'
import * as setup from './setup/kinds.ts'
import * as transport from './transport/kinds.ts'
import * as website from './website/kinds.ts'
import * as wellbeing from './wellbeing/kinds.ts'

const features = [
  accounts,
  admissions,
  attendance,
  classes,
  diary,
  fees,
  health,
  homework,
  library,
  meetings,
  messages,
  people,
  planning,
  quizzes,
  results,
  setup,
  transport,
  website,
  wellbeing,
] as const

/** Every kind of record. What is of none can't be stored. */
const kinds: readonly Kind[] = features.flatMap(feature => Object.values(feature))

const grouped = byCache(kinds)

export const kindsIn = (cache: Cache): readonly Kind[] => grouped.get(cache) ?? []

/** A record that bears the tags of two kinds is of neither: it would be written as the one and read as the other. */
export function kindOf(cache: Cache, record: object): Kind | undefined {
  let found: Kind | undefined
  for (const kind of kindsIn(cache)) {
    if (!isOfKind(kind, record)) continue
    if (found) return undefined
    found = kind
  }
  return found
}

/** The school that a record belongs to. */
export function schoolOf(cache: Cache, record: object): string | undefined {
  const kind = kindOf(cache, record)
  return kind && schoolIn(kind, record)
}

type ValuesOf<T> = T extends unknown ? T[keyof T] : never
type DeclaredKind = ValuesOf<(typeof features)[number]>
type Declared = { [K in DeclaredKind as K['cache']]: RecordOfKind<K> }

/** What the records of each cache look like: one of its kinds. */
export type RecordsByCache = { [C in Cache]: C extends keyof Declared ? Declared[C] : never }

/** The fields by which kinds are told apart. `code` is also an ordinary field of many, which asking for it mustn't narrow. */
export type TagField = Exclude<FieldsOf<DeclaredKind['tag']>, 'code'>
