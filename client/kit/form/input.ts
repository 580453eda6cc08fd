import type { lookOf } from '../../../contract/fields.ts'

/** What a form gives to each of its inputs. */
export interface InputProps<T> {
  /** For the input itself, so that its label finds it. */
  id: string
  look: ReturnType<typeof lookOf>
  value: T | undefined
  onValue: (value: T | undefined) => void
  /** What is wrong with the value; the form shows it. */
  problem: string | undefined
  /** Work that a submit has to wait for, such as a running upload. Work that answers false has said why it can't go on. */
  hold: (work: Promise<unknown>, gone?: Promise<unknown>) => void
}
