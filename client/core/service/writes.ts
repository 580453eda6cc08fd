import { applyChange } from '../../../contract/change.ts'
import { checkWrite } from '../../../contract/checkWrite.ts'
import type { Cache, Doc } from '../../../contract/collections.ts'
import type { Write } from '../../../contract/index.ts'

/**
 * What a direct write needs on the device: the record schemas and the arithmetic of changes. Loaded by the first write,
 * so that screens that only read don't wait for it.
 */

/** The write as the record's schema wants it. Throws with a text for people when it can't be. */
export function checked(cache: Cache, write: Write, before: Doc | undefined): Write {
  const { value, problems } = checkWrite(cache, write, before)
  if (problems) throw new Error(problems.map(problem => problem.text).join('. '))
  return value
}

/** The record after the write; nothing when it is gone. */
export function applied(record: Doc | undefined, write: Write): Doc | undefined {
  if ('insert' in write) return write.insert as unknown as Doc
  if ('remove' in write) return undefined
  return record && applyChange(record, write.change)
}
