/*
 * Checks a write against the schema of its record's kind. An insert finds its kind by its own
 * fields, an update by the record as it was, and any other write is handed back as it came.
 * Problems are returned in place of a value.
 */
import type { Change } from './change.ts'
import { type Checked, checkChange, checkRecord, refusal } from './check.ts'
import type { Cache } from './collections.ts'
import type { Write } from './index.ts'
import { fitsTag, type Tag } from './kind.ts'
import { kindOf } from './kinds.ts'

/** A direct write as its kind wants it: the kind of the new record, or of the record as it was. It keeps its tag. */
export function checkWrite(cache: Cache, write: Write, before: object | undefined): Checked<Write> {
  if ('insert' in write) {
    const kind = kindOf(cache, Object(write.insert))
    if (!kind) return refusal('record is of no kind that can be stored here.')
    const { value, problems } = checkRecord(kind.schema, write.insert)
    if (problems) return { problems }
    // Taken from the record as it came, in case the checked value lacks these fields; falsy tag
    // entries are skipped.
    const tag = Object.keys(kind.tag).flatMap(field => (kind.tag[field] ? [[field, write.insert[field]]] : []))
    return { value: { insert: { ...value, ...Object.fromEntries(tag) } } }
  }
  if ('update' in write) {
    const kind = kindOf(cache, before ?? {})
    const { value, problems } = checkChange(kind?.schema, write.change)
    if (problems) return { problems }
    if (kind && !keeps(kind.tag, value)) return refusal("record can't become one of another kind.")
    return { value: { ...write, change: value } }
  }
  return { value: write }
}

/**
 * A field in `set` must fit the tag; otherwise a truthy tag entry forbids unsetting it.
 */
const keeps = (tag: Tag, { set = {}, unset = [] }: Change) =>
  Object.entries(tag).every(([field, wanted]) =>
    field in set ? fitsTag(wanted, set[field]) : !wanted || !unset.includes(field),
  )
