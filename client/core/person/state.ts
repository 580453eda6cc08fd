import { batch, computed, type Signal, signal } from '@preact/signals'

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

type Key = keyof Subject

const values = new Map<Key, Signal<string | undefined>>()

function value(key: Key) {
  const one = values.get(key) ?? signal(undefined)
  values.set(key, one)
  return one
}

/**
 * What the page is about now. It can only be read: the address decides. Whoever reads a part while drawing is drawn again
 * when it changes.
 */
export const state = new Proxy({} as Readonly<Partial<Subject>>, { get: (_, key) => value(key as Key).value })

/** For the router, which reads it in the address. */
export const setSubject = (next: Omit<Partial<Subject>, 'school'>) =>
  batch(() => {
    for (const [key, id] of Object.entries(next)) value(key as Key).value = id
  })

let isOperator = () => false
/** The school also depends on who is here, and may never lag behind that. */
export function schoolIs(code: () => string | undefined, operator: typeof isOperator) {
  values.set('school', computed(code) as never)
  isOperator = operator
}

/** The school that the person belongs to. */
export const ownSchool = signal<string | undefined>(undefined)
/** The other school whose pages an operator has open. All that is asked and written there is about that one. */
export const visited = computed(() =>
  isOperator() && ownSchool.value && state.school !== ownSchool.value ? state.school : undefined,
)

const personals = new Map<Signal<unknown>, unknown>()

/** For a choice that outlives its screen. It is back at its start when somebody else signs in on this device. */
export function personal<T>(start: T): Signal<T> {
  const one = signal(start)
  personals.set(one, start)
  return one
}

export function forgetChoices() {
  for (const [one, start] of personals) one.value = start
}
