import { batch, computed, type Signal, signal } from '@preact/signals'
import type { Position } from '../../../contract/position.ts'
import type { NearStop } from '../../../contract/transport/routes.ts'
import type { CheckIn } from '../../../contract/wellbeing/checkIn.ts'

/** What a page is about. The school goes by its code, all others by their records' ids. */
export interface Subject {
  school: string
  class: string
  /** On a class's page: the child for whom a family is there. */
  student: string
  employee: string
  /** The one record that the page shows, of whatever kind. */
  record: string
  /** "staff", where somebody who is family of the student too works with the student. */
  as: string
}

/**
 * Named values that tie screens together: whoever reads one while drawing is drawn again when it changes. They live
 * until the page reloads or the person signs out.
 */
export interface State {
  /** The signed-in user has no school yet. */
  noprofile: boolean
  /** The user name that the operator looked up last. */
  suser: string
  /** List filters; "ALL" and "Clear" mean none. */
  filter: string
  filter1: string
  filter2: string
  filter3: string
  filter4: string
  /** How many records a list asks for. */
  msgrange: number
  /** Lists of people show cards in place of photos. */
  toggle: boolean
  /** Lists show inactive records too. */
  toggleStatus: boolean
  /** Where the person last had the device say it is. */
  currposs: Position
  /** What the last search for bus routes found. */
  nearStops: NearStop[]
  /** The daily check-in is due, and what it asks. */
  gdf: boolean
  sparm: CheckIn
  ndt: Date
  /** What a payment gateway was handed and answered. */
  ccavenue: Record<string, unknown>
  billdesk: Record<string, unknown>
  amt: Record<string, unknown>
}

type StateKey = keyof State

const values = new Map<PropertyKey, Signal<unknown>>()

function value(key: PropertyKey): Signal<unknown> {
  let one = values.get(key)
  if (!one) {
    one = signal(undefined)
    values.set(key, one)
  }
  return one
}

/** What the page is about can only be read here: its address decides. */
export const state = new Proxy({} as Partial<Readonly<Subject> & State>, {
  get: (_, key) => value(key).value,
  set(_, key, next) {
    value(key).value = next
    return true
  },
})

/** Sets several keys at once, so that no screen is drawn in between. */
export const setState = (next: Partial<State>) => batch(() => Object.assign(state, next))

/** For the router, which reads it in the address. */
export const setSubject = (next: Omit<Partial<Subject>, 'school'>) => batch(() => Object.assign(state, next))

/** The school also depends on who is here, and may never lag behind that. */
export const schoolIs = (code: () => string | undefined) => values.set('school', computed(code))

export const clearState = (...keys: StateKey[]) =>
  batch(() => {
    for (const key of keys) value(key).value = undefined
  })

const personals = new Map<Signal<unknown>, unknown>()

/** For a choice that one file keeps beyond its screen. Like the state, it is not there for the next person on this device. */
export function personal<T>(start: T): Signal<T> {
  const one = signal(start)
  personals.set(one, start)
  return one
}

export function forgetState() {
  for (const [key, one] of values) if (key !== 'school') one.value = undefined
  for (const [one, start] of personals) one.value = start
}
