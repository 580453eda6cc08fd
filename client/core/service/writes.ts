import { checkWrite } from '../../../contract/checkWrite.ts'
import type { Cache, Doc } from '../../../contract/collections.ts'
import type { Write } from '../../../contract/index.ts'

/** The record schemas, by which a direct write is checked. Loaded by the first one: screens that only read don't wait for it. */

/** The write as the record's schema wants it. Throws with a text for people when it can't be. */
export function checked(cache: Cache, write: Write, before: Doc | undefined): Write {
  const { value, problems } = checkWrite(cache, write, before)
  if (problems) throw new Error(problems.map(problem => problem.text).join('. '))
  return value
}
