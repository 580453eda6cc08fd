import { batch, type Signal, signal } from '@preact/signals'
import type { Receipt } from '../../../contract/fees/payments.ts'
import type { Position } from '../../../contract/position.ts'
import type { NearStop } from '../../../contract/transport/routes.ts'
import type { CheckIn } from '../../../contract/wellbeing/checkIn.ts'

/**
 * Named values that tie screens together: whoever reads one while drawing is drawn again when it changes. They live
 * until the page reloads or the person signs out.
 */
export interface State {
  /** The code of the school in context. */
  school: string
  schoolName: string
  /** The school's own website. */
  schoolurl: boolean
  schoolurllink: string
  /** The signed-in user has no school yet. */
  noprofile: boolean
  /** In which role the person acts: "Teacher", "Parent", "Student" or "SchoolAdmin"; `crole` is the base role. */
  role: string
  crole: string
  /** The role context as people read it, and the class it stands for. */
  rolep: string
  rolec: string
  name: string
  /** Class, student and employee in context, by record id. */
  class: string
  classname: string
  student: string
  employee: string
  /** Selected records. */
  ssele: string
  /** The user name that the operator looked up last. */
  suser: string
  ssele1: string
  sselone: string
  classw: string
  eventone: string
  imgsel: string
  gateRegisterSub: string
  iselect: string
  /** An application: its number, and its record's id. */
  AdmissionsR: string
  AdmissionsIR: string
  /** List filters; "ALL" and "Clear" mean none. */
  filter: string
  filter1: string
  filter2: string
  filter3: string
  filter4: string
  filterid: string
  /** How many records a list asks for. */
  msgrange: number
  nid: string
  typeOfMsg: string
  mapp: number
  mchk: boolean
  /** Whether the repository buttons and their upload shortcuts are offered. */
  cfrm: boolean
  cfrm2: boolean
  clsStudentlist: boolean
  /** Lists of people show cards in place of photos. */
  toggle: boolean
  /** Lists show inactive records too. */
  toggleStatus: boolean
  isGpsMain: boolean
  /** Where the person last had the device say it is. */
  currposs: Position
  /** What the last search for bus routes found. */
  nearStops: NearStop[]
  /** The daily check-in is due, and what it asks. */
  gdf: boolean
  sparm: CheckIn
  ndt: Date
  /** What a certificate says, line by line. */
  ssleprint: string[]
  printfee: Receipt
  /** What a payment gateway was handed and answered. */
  ccavenue: Record<string, unknown>
  billdesk: Record<string, unknown>
  amt: Record<string, unknown>
}

export type StateKey = keyof State

const values = new Map<PropertyKey, Signal<unknown>>()

function value(key: PropertyKey): Signal<unknown> {
  let one = values.get(key)
  if (!one) {
    one = signal(undefined)
    values.set(key, one)
  }
  return one
}

export const state = new Proxy({} as Partial<State>, {
  get: (_, key) => value(key).value,
  set(_, key, next) {
    value(key).value = next
    return true
  },
})

/** Sets several keys at once, so that no screen is drawn in between. */
export const setState = (next: Partial<State>) => batch(() => Object.assign(state, next))

export const clearState = (...keys: StateKey[]) =>
  batch(() => {
    for (const key of keys) state[key] = undefined
  })

const personals = new Map<Signal<unknown>, unknown>()

/** For a choice that one file keeps beyond its screen. Like the state, it is not there for the next person on this device. */
export function personal<T>(start: T): Signal<T> {
  const one = signal(start)
  personals.set(one, start)
  return one
}

/** Forgets everything but the school whose pages a visitor sees. */
export function forgetState() {
  clearState(...([...values.keys()] as StateKey[]).filter(key => key !== 'school'))
  for (const [one, start] of personals) one.value = start
}
