import { type Signal, signal } from '@preact/signals'
import { type ComponentChildren, createContext, h } from 'preact'
import { useContext, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { state } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { isUnderWay } from '../service/press.ts'

/**
 * What people have entered. It is being written, being sent, or stored: until it is stored it outlives its screen and is there
 * on coming back. It goes with the sign-out, and the browser asks before a reload or the closing of the page takes it away.
 */

/** Stored records go by their id: their other fields may change. */
export const keyOf = (parts: readonly unknown[]) => JSON.stringify(parts, (_, value) => value?._id ?? value)

/** Names the part of the page around a component, and tells what that part shows now. */
const Where = createContext<{ name: string; shown: { current: string | undefined } }>({
  name: '',
  shown: { current: '' },
})

interface ScopeProps {
  of: readonly unknown[]
  children: ComponentChildren
}

/** Tells what is entered within it from the same elsewhere. Screens, the side panel and dialogs have theirs. */
export function Scope({ of, children }: ScopeProps) {
  const name = useScope() + keyOf(of)
  const shown = useRef<string>(undefined)
  useLayoutEffect(() => {
    shown.current = name
    return () => {
      shown.current = undefined
    }
  }, [name])
  return h(Where.Provider, { value: useMemo(() => ({ name, shown }), [name]) }, children)
}

/** The same for a row or a tab, which may go with its record while the part of the page around it stays. */
export function RowScope({ of, children }: ScopeProps) {
  const { name: around, shown } = useContext(Where)
  const name = around + keyOf(of)
  return h(Where.Provider, { value: useMemo(() => ({ name, shown }), [name, shown]) }, children)
}

export const useScope = () => useContext(Where).name

/**
 * For what follows an answer. It may come when the person is elsewhere, or the same part of the page is about something else:
 * whoever asks at the press is told later whether that part still shows the same.
 */
export function useDisplay() {
  const { shown } = useContext(Where)
  return () => {
    const then = shown.current
    return () => then !== undefined && shown.current === then
  }
}

interface Manner<T> {
  /** What of it outlives the page, as plain data: parts that are replaced and never altered. `make` gets them afterwards. */
  plain(content: T): readonly unknown[]
  /** The id of the stored record that it changes. */
  record?: string
}

export interface Entry<T = unknown> extends Manner<T> {
  readonly key: string
  readonly content: T
  /** A press has taken it along and has no answer yet. */
  readonly sending: Signal<boolean>
  isUnsaved(content: T): boolean
  /** How many components on the page use it now. */
  shown: number
  /** When it was sent from a page that went before the answer came. */
  sentAt?: number | undefined
  sentParts?: readonly unknown[] | undefined
}

/** An entry without its page. */
export interface Plain extends Pick<Entry, 'sentAt' | 'record'> {
  parts: readonly unknown[]
  /** Nothing was entered since. */
  isAsSent: boolean
}

const entries = new Map<string, Entry>()
const unsaved = (entry: Entry) => entry.isUnsaved(entry.content)
const unstored = (entry: Entry) => entry.sending.peek() || unsaved(entry)

/** What is stored needs no keeping once it is out of sight. */
function tidy(key: string, entry: Entry) {
  if (!entry.shown && !unstored(entry) && entries.get(key) === entry) entries.delete(key)
}

export const forgetEntries = () => entries.clear()

/** What files are on their way to stays until they have arrived, also when nothing else was entered there. */
export function awaits(key: string, change: 1 | -1) {
  const entry = entries.get(key)
  if (entry) entry.shown += change
}

/** What the page before has left in the tab's history. None of it stays there. */
function takeAlong() {
  const { along, ...visit } = globalThis.history?.state ?? {}
  if (along) history.replaceState(visit, '')
  return along
}

const along = takeAlong()
/** What was entered on pages that are gone, until its screen shows again. */
export const waiting = new Map<string, Plain>(along?.entries)

/** Whether something that was entered, on display or not, would change one of these records. */
export const hasUnsaved = (records: readonly string[]) =>
  [...waiting.values(), ...[...entries.values()].filter(unsaved)].some(
    ({ record }) => !!record && records.includes(record),
  )

/** Whether something that was entered about this, wherever on the page, isn't stored. */
export function isLeftOver(about: readonly unknown[]) {
  const name = keyOf([state.school, about])
  const keys = [...waiting.keys(), ...[...entries.values()].filter(unsaved).map(({ key }) => key)]
  return keys.some(key => key.endsWith(name))
}

/** For records that can't be changed any more. */
export function forgetUnsaved(records: readonly string[]) {
  for (const all of [waiting, entries])
    for (const [key, { record }] of all) if (record && records.includes(record)) all.delete(key)
}

account.subscribe(id => id !== undefined && id !== along?.account && waiting.clear())

/** All that isn't stored. */
export const plainEntries = () =>
  new Map<string, Plain>([
    ...waiting,
    ...[...entries].flatMap(([key, entry]): [string, Plain][] => {
      if (!unstored(entry)) return []
      const parts = entry.plain(entry.content)
      return [
        [
          key,
          {
            parts,
            record: entry.record,
            sentAt: entry.sentAt,
            isAsSent: JSON.stringify(entry.sentParts) === JSON.stringify(parts),
          },
        ],
      ]
    }),
  ])

globalThis.addEventListener?.('beforeunload', event => {
  if (isUnderWay() || [...entries.values()].some(unstored)) event.preventDefault()
})

/** Leaves what was entered to the page that this tab loads next. */
function leaveAlong() {
  const all = [...plainEntries()]
  if (all.length) history.replaceState({ ...history.state, along: { account: account.peek(), entries: all } }, '')
}

// A phone drops hidden pages without asking, and the device keeps nothing for a visitor.
globalThis.document?.addEventListener('visibilitychange', () => {
  if (!account.peek()) document.hidden ? leaveAlong() : takeAlong()
})

export function loadAnew() {
  leaveAlong()
  entries.clear()
  waiting.clear()
  location.reload()
}

/** The same entry for the same thing, for as long as it is on display or isn't stored. */
export function useEntry<T>(
  about: readonly unknown[],
  make: (before?: any) => T,
  isUnsaved: (content: T) => boolean,
  manner: Manner<T>,
): Entry<T> {
  const key = useScope() + keyOf([state.school, about])
  const terms = { isUnsaved, ...manner }
  const entry = Object.assign((entries.get(key) as Entry<T> | undefined) ?? begun(key, make, terms), terms)
  entries.set(key, entry as Entry)
  useLayoutEffect(() => {
    entry.shown++
    return () => {
      entry.shown--
      // Not at once: where the layout changes, the same screen is being drawn anew.
      queueMicrotask(() => tidy(key, entry as Entry))
    }
  }, [entry])
  return entry
}

/** Counts the tasks that are over. */
export const answered = signal(0)

function begun<T>(key: string, make: (before?: any) => T, terms: Pick<Entry<T>, 'isUnsaved' | 'plain' | 'record'>) {
  const { parts, sentAt } = waiting.get(key) ?? {}
  const entry: Entry<T> = { key, content: make(parts), sentAt, sending: signal(false), shown: 0, ...terms }
  waiting.delete(key)
  let wasSent = false
  entry.sending.subscribe(isSent => {
    if (isSent || wasSent) {
      entry.sentAt = isSent ? Date.now() : undefined
      entry.sentParts = isSent ? entry.plain(entry.content) : undefined
    }
    wasSent = isSent
    queueMicrotask(() => tidy(key, entry as Entry))
  })
  return entry
}

export interface Kept<T> extends Pick<Entry, 'key' | 'sending'> {
  /** What was entered; until then, what it starts with. Set it anew, as with a signal. */
  value: T
  readonly unsaved: boolean
  /** Once this is stored, it no longer counts as entered. What was entered since then stays. */
  stored(sent: T): void
  /** Back to the start. */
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
  const {
    key,
    content: entered,
    sending,
  } = useEntry(
    about,
    ([before] = []) => signal<{ value: T } | undefined>(before),
    content => isUnsaved(content.peek()),
    { plain: content => [content.peek()] },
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
    key,
    sending,
    stored(sent) {
      if (entered.peek()?.value === sent) entered.value = undefined
    },
    clear() {
      entered.value = undefined
    },
  }
}
