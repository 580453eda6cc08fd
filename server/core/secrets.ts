import type { Cache } from '../../contract/collections.ts'
import { lookOf } from '../../contract/fields.ts'
import { schemas } from '../../contract/schemas.ts'

/** What the server adds to records for itself, and keys of outside services in records without a schema. */
const others: Partial<Record<Cache, string[]>> = {
  Users: ['services', 'registered_emails'],
  SchoolInt: ['part1', 'part2', 'part3'],
}

/** Fields that never leave the server, whoever asks. */
export const secrets = Object.fromEntries(
  [...new Set([...Object.keys(schemas), ...Object.keys(others)])].map(cache => [
    cache,
    [
      ...(others[cache as Cache] ?? []),
      ...Object.entries(schemas[cache as Cache]?.entries ?? {})
        .filter(([, field]) => lookOf(field).secret)
        .map(([name]) => name),
    ],
  ]),
) as Partial<Record<Cache, string[]>>
