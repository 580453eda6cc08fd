import type { Cache } from '../../contract/collections.ts'
import { keptSecret, lookOf } from '../../contract/fields.ts'
import { kinds, kindsIn } from '../../contract/kinds.ts'

/** What the server adds to records for itself, and keys of outside services in records without a schema. */
const others: Partial<Record<Cache, string[]>> = {
  Users: ['services', 'registered_emails'],
  SchoolInt: ['part1', 'part2', 'part3'],
}

/** Fields that never leave the server, whoever asks, and what stands in their place. */
export const secrets = Object.fromEntries(
  [...new Set([...kinds.map(kind => kind.cache), ...Object.keys(others)])].map(cache => [
    cache,
    Object.fromEntries([
      ...(others[cache as Cache] ?? []).map(name => [name, undefined]),
      ...kindsIn(cache as Cache)
        .flatMap(kind => Object.entries(kind.schema?.entries ?? {}))
        .filter(([, field]) => lookOf(field).secret)
        .map(([name]) => [name, keptSecret]),
    ]),
  ]),
) as Partial<Record<Cache, Record<string, string | undefined>>>
