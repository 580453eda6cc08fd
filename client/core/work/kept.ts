import { signal } from '@preact/signals'
import { type ComponentChildren, createContext, h } from 'preact'
import { useContext, useLayoutEffect } from 'preact/hooks'
import { state } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { ask } from './notices.ts'

/**
 * What people have entered and not yet saved. It outlives its screen and is there on coming back; it goes with the
 * sign-out, and the browser asks before a reload or the closing of the page takes it away.
 */

/** Stored records go by their id: their other fields may change. */
const keyOf = (parts: readonly unknown[]) => JSON.stringify(parts, (_, value) => value?._id ?? value)

const Where = createContext('')

/** Tells what is entered within it from the same elsewhere. Screens, the side panel and tabs have theirs. */
export const Scope = ({ of, children }: { of: readonly unknown[]; children: ComponentChildren }) =>
  h(Where.Provider, { value: useScope() + keyOf(of) }, children)

export const useScope = () => useContext(Where)

interface Manner<T> {
  /** What of it comes along when the application loads itself anew, as plain data. `make` gets that afterwards. */
  along?(held: T): unknown
  /** The id of the stored record that it changes. */
  record?: string
}

interface Entry<T> extends Manner<T> {
  held: T
  isUnsaved(held: T): boolean
  /** How many parts of the page show it now. */
  shown: number
}

const entries = new Map<string, Entry<unknown>>()
const unsaved = (entry: Entry<unknown>) => entry.isUnsaved(entry.held)

export const forgetEntries = () => entries.clear()

/** Whether some form, on display or not, holds changes to this record. */
export const hasUnsaved = (record: string) =>
  [...entries.values()].some(entry => entry.record === record && unsaved(entry))

/** For a record that can't be changed any more. */
export function forgetUnsaved(record: string) {
  for (const [key, entry] of entries) if (entry.record === record) entries.delete(key)
}

/** What came along from the page before, until its screen shows again. It doesn't stay in the browser's history. */
const { along, ...visit } = globalThis.history?.state ?? {}
const cameAlong = new Map<string, unknown>(along?.entries)
if (along) history.replaceState(visit, '')
account.subscribe(id => id !== undefined && id !== along?.account && cameAlong.clear())

globalThis.addEventListener?.('beforeunload', event => {
  if (cameAlong.size || [...entries.values()].some(unsaved)) event.preventDefault()
})

/** Loads the page anew with what was entered. It asks first where some of that can't come along. */
export async function loadAnew() {
  const entered = [...entries].filter(([, entry]) => unsaved(entry))
  const text = 'What you entered in a dialog or a sheet can’t come along. Stay to save it first.'
  const question = { title: 'Load the page anew?', text, confirm: 'Load anew', cancel: 'Stay', danger: true }
  if (entered.some(([, entry]) => !entry.along) && !(await ask(question))) return
  const going = entered.flatMap(([key, { along, held }]) => (along ? [[key, along(held)]] : []))
  const all = [...cameAlong, ...going]
  if (all.length) history.replaceState({ ...history.state, along: { account: account.peek(), entries: all } }, '')
  entries.clear()
  cameAlong.clear()
  location.reload()
}

/** The same object for the same thing, for as long as it is on display or holds something unsaved. */
export function useHeld<T>(
  about: readonly unknown[],
  make: (cameAlong?: any) => T,
  isUnsaved: (held: T) => boolean,
  manner: Manner<T> = {},
): T {
  const key = useScope() + keyOf([state.school, about])
  const known = entries.get(key) as Entry<T> | undefined
  const entry = Object.assign(known ?? { held: make(cameAlong.get(key)), shown: 0 }, { isUnsaved, ...manner })
  cameAlong.delete(key)
  entries.set(key, entry)
  useLayoutEffect(() => {
    entry.shown++
    return () => {
      entry.shown--
      // Not at once: where the layout changes, the same screen is being drawn anew.
      queueMicrotask(() => {
        if (!entry.shown && !unsaved(entry) && entries.get(key) === entry) entries.delete(key)
      })
    }
  }, [entry])
  return entry.held
}

interface Kept<T> {
  /** What was entered; until then, what it starts with. Set it anew, as with a signal. */
  value: T
  readonly unsaved: boolean
  /** Back to the start: once it is saved, or given up. */
  clear(): void
}

/**
 * In place of `useSignal`, for whatever people enter outside of a RecordForm:
 *
 *     const marks = useKept(['marks', exam, subject], storedMarks)
 *
 * `about` names it and all that it belongs to; the school, the screen, its tab and all that the address is
 * about count by themselves. `start` may arrive late and never overwrites what was entered.
 */
export function useKept<T>(
  about: readonly [name: string, ...of: unknown[]],
  start: T,
  differs = (value: T) => JSON.stringify(value) !== JSON.stringify(start),
): Kept<T> {
  const isUnsaved = (now: { value: T } | undefined) => !!now && differs(now.value)
  const entered = useHeld(
    about,
    before => signal<{ value: T } | undefined>(before),
    held => isUnsaved(held.peek()),
    { along: held => held.peek() },
  )
  return {
    get value() {
      return entered.value ? entered.value.value : start
    },
    set value(value) {
      entered.value = { value }
    },
    get unsaved() {
      return isUnsaved(entered.value)
    },
    clear() {
      entered.value = undefined
    },
  }
}
