import type { lookOf } from '../../../contract/fields.ts'
import type { FieldFiles } from '../files/underWay.tsx'

/** What a form gives to each of its inputs. */
export interface InputProps<T> {
  /** For the input itself, so that its label finds it. */
  id: string
  look: ReturnType<typeof lookOf>
  value: T | undefined
  /** What is on record, or was offered. */
  stored?: T | undefined
  onValue: (value: T | undefined) => void
  /** What is wrong with the value; the form shows it. */
  problem: string | undefined
  /** What stands there at the moment. A file may arrive when the field has long been drawn, or is gone. */
  now: () => T | undefined
  /** Its files on their way. A submit waits for them. */
  files: FieldFiles
}
