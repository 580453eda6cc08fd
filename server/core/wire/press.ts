import { createHash } from 'node:crypto'
import { deserialize, serialize } from 'node:v8'
import type { RecordId } from '../../../contract/ids.ts'
import type { Refusal, Repeated } from '../../../contract/index.ts'
import { closed, opened } from '../records/seal.ts'
import type { Store } from '../records/store.ts'
import { Refused, wrong } from '../rights/refusals.ts'
import { hashToken } from '../signIn/passwords.ts'

export interface Press extends Pick<Repeated, 'number' | 'isStillMeant' | 'seen'> {
  /** Whose it is. A visitor is nobody, and known again by what was said. */
  by: string
  /** When it was made, by the clock here. */
  at: Date
}

const day = 86_400_000
/** For so long a device keeps what it could not send. */
const month = 30 * day
/** What was pressed longer ago may no longer be meant: that the bus is late, or a message that has been told by telephone. */
const soon = 3 * 60_000

const isNumber = (given: unknown): given is string => typeof given === 'string' && /^[\w-]{16,50}$/.test(given)

const hashOf = (content: string | Buffer) => createHash('sha256').update(content).digest()

/** A press that is sent for the first time is only a number, and was made now. */
export function pressOf(given: unknown, userId: string | undefined, said: unknown): Press {
  const {
    number,
    ago = 0,
    isStillMeant,
    seen,
  } = (typeof given === 'object' && given ? given : { number: given }) as Partial<Repeated>
  if (!isNumber(number)) throw wrong('A press is known by 16 to 50 letters and digits.')
  const isKnown = typeof ago === 'number' && ago >= 0 && ago <= month
  return {
    number,
    by: userId ?? hashOf(serialize(said)).toString('base64url'),
    at: new Date(Date.now() - (isKnown ? ago : 0)),
    isStillMeant: isStillMeant === true,
    seen: typeof seen === 'string' ? seen : undefined,
  }
}

/** What somebody began to do before the questions that followed, as the client tells. A clock that is further out isn't believed. */
export function begunAt(told: Date, pressedAt: Date) {
  const minutes = (pressedAt.getTime() - told.getTime()) / 60_000
  return minutes >= 0 && minutes < 15 ? told : pressedAt
}

/** Nothing was done, and it can be said again. */
export class Late extends Refused {
  constructor() {
    super('This was pressed minutes ago and has not been done.', false)
  }
}

export const isLate = ({ at, isStillMeant }: Press) => !isStillMeant && Date.now() - at.getTime() > soon

/**
 * What came of people's presses, kept with what each has changed: when the line breaks before the answer, the press comes
 * again and gets the same one. Only its sender knows a press's number, so that seals the answer, which may hold passwords.
 */
export interface Outcome extends Pick<Press, 'by'> {
  /** The sign-in that it opened. */
  token?: string | undefined
  result?: unknown
  refusal?: Refusal
}

/** A client asks again within one day. */
const kept = 2 * day

const keyOf = (press: string) => hashOf(`key of ${press}`)

/** For within a change. */
export const noteOutcome = (store: Store, press: string, outcome: Outcome) =>
  store.note(hashToken(press), closed(keyOf(press), serialize(outcome)))

export function outcomeOf(store: Store, press: string): Outcome | undefined {
  const noted = store.noted(hashToken(press))
  return noted && deserialize(opened(keyOf(press), noted))
}

/** The id of a record that a press has made, for those of which a press makes one. Whoever pressed finds it again, and nobody else. */
export const madeBy = (press: string): RecordId => hashToken(`made by ${press}`)

export const forgetPresses = (store: Store) => store.forgetNotes(new Date(Date.now() - kept))
