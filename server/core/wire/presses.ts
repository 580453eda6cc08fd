import { createHash } from 'node:crypto'
import { deserialize, serialize } from 'node:v8'
import type { Refusal } from '../../../contract/index.ts'
import { closed, opened } from '../records/seal.ts'
import type { Store } from '../records/store.ts'

/**
 * What came of people's presses, kept with what each has changed: when the line breaks before the answer, the press comes
 * again and gets the same one. Only its sender knows a press's number, so that seals the answer, which may hold passwords.
 */
export interface Outcome {
  /** Whose press it was; nobody for a visitor's. */
  by: string | undefined
  /** The sign-in that it opened. */
  token?: string | undefined
  result?: unknown
  refusal?: Refusal
}

/** A client asks again within one day. */
const kept = 2 * 86_400_000

export const isPress = (press: unknown): press is string => typeof press === 'string' && /^[\w-]{16,50}$/.test(press)

const hash = (text: string) => createHash('sha256').update(text)
const placeOf = (press: string) => hash(press).digest('base64url')
const keyOf = (press: string) => hash(`key of ${press}`).digest()

/** For within a change. */
export const noteOutcome = (store: Store, press: string, outcome: Outcome) =>
  store.note(placeOf(press), closed(keyOf(press), serialize(outcome)))

export function outcomeOf(store: Store, press: string): Outcome | undefined {
  const noted = store.noted(placeOf(press))
  return noted && deserialize(opened(keyOf(press), noted))
}

export const forgetPresses = (store: Store) => store.forgetNotes(new Date(Date.now() - kept))
