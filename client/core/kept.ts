import { signal } from '@preact/signals'
import { type ComponentChildren, createContext, h } from 'preact'
import { useContext, useLayoutEffect } from 'preact/hooks'
import { state } from './state.ts'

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

interface Entry<T> {
  held: T
  isUnsaved(held: T): boolean
  /** How many parts of the page show it now. */
  shown: number
}

const entries = new Map<string, Entry<unknown>>()
const unsaved = (entry: Entry<unknown>) => entry.isUnsaved(entry.held)

export const forgetEntries = () => entries.clear()

globalThis.addEventListener?.('beforeunload', event => {
  if ([...entries.values()].some(unsaved)) event.preventDefault()
})

/** The same object for the same thing, for as long as it is on display or holds something unsaved. */
export function useHeld<T>(about: readonly unknown[], make: () => T, isUnsaved: (held: T) => boolean): T {
  // A parent always acts for one child.
  const key = useScope() + keyOf([state.school, state.role, state.role === 'Parent' && state.student, about])
  const known = entries.get(key) as Entry<T> | undefined
  const entry = known ?? { held: make(), isUnsaved, shown: 0 }
  entry.isUnsaved = isUnsaved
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

export interface Kept<T> {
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
 * `about` names it and all that it belongs to; the school, the screen, its tab, the class or student of its address and a
 * parent's child count by themselves. `start` may arrive late and never overwrites what was entered.
 */
export function useKept<T>(
  about: readonly [name: string, ...of: unknown[]],
  start: T,
  differs = (value: T) => JSON.stringify(value) !== JSON.stringify(start),
): Kept<T> {
  const isUnsaved = (now: { value: T } | undefined) => !!now && differs(now.value)
  const entered = useHeld(
    about,
    () => signal<{ value: T } | undefined>(undefined),
    held => isUnsaved(held.peek()),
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
