/*
 * Draws a field that holds several entries, texts or records, and lets people add, remove, swap
 * and edit them. The values stay in the draft under the list's path; beside them useEntries keeps
 * a number for each entry as its key, and both have to change in step. An added entry goes into
 * the draft first, gets its key when the list is next drawn, and takes the focus as it is mounted.
 * Records fold up to a line made of their first telling values.
 */
import { useSignal } from '@preact/signals'
import { ArrowDown, ArrowUp, ChevronDown, ChevronRight, Plus, X } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { isRecord } from '../../../contract/change.ts'
import { type AnyDay, dayOf, formatDay, today } from '../../../contract/days.ts'
import { useFreshPickLists } from '../../core/school/pickLists.ts'
import { Badge } from '../Badge.tsx'
import { IconButton } from '../Button.tsx'
import { useDerived } from './derived.ts'
import { choicesOf, type Draft, type Values } from './draft.ts'
import { labelOf, pickOf } from './options.ts'
import type { Shown } from './shown.ts'
import { Label, Said } from './words.tsx'

interface Props {
  draft: Draft
  shown: Shown
  path: string
  /** Draws the fields of the entry at that path. */
  fields: (entry: string) => ComponentChildren
}

/** A list of texts or of records: entries can be added, removed and put in another order. */
export function List({ draft, shown, path, fields }: Props) {
  const { look, parts } = shown
  const { keys, newest, add, edit } = useEntries(draft, path)
  useFreshPickLists(...(parts ?? []).map(part => pickOf(part.look.choices)))
  const exchange = (a: number, b: number) => {
    // The first entry can't go up nor the last one down, as -1 and the length are no indexes of
    // the keys. Both values come from the untouched list, since with() copies: for a = 0 and b =
    // 1, keys 1, 2, 3 become 2, 1, 3.
    if (b in keys) edit(list => list.with(a, list[b]!).with(b, list[a]!))
  }
  // Left empty, an entry is as if it had never been added.
  function addOne() {
    const above = listAt(draft, path).at(-1) as Values | undefined
    // A part with asAbove takes over what the last entry holds there, even an empty text; if that
    // is null or missing, its start counts, then null.
    const begun = parts?.map(({ key, look }) => [key, (look.asAbove && above?.[key]) ?? look.start ?? null])
    add(begun ? Object.fromEntries(begun) : '')
  }
  const addButton = `${draft.id}-${path}-add`
  const Entry = parts ? RecordEntry : TextEntry
  return (
    <fieldset class="field col-span-full">
      <legend class="mb-2 font-semibold text-base">
        <Label of={look} />
      </legend>
      <ol class="grid grid-cols-1 gap-2 empty:hidden">
        {keys.map((key, index) => (
          <Entry
            key={key}
            draft={draft}
            shown={shown}
            path={`${path}.${index}`}
            isNew={key === newest}
            opens={keys.length < 3}
            onEnter={addOne}
            fields={fields}
          >
            <IconButton icon={ArrowUp} label={`Move ${index + 1} up`} onClick={() => exchange(index, index - 1)} />
            <IconButton icon={ArrowDown} label={`Move ${index + 1} down`} onClick={() => exchange(index, index + 1)} />
            <IconButton
              icon={X}
              label={`Remove ${index + 1}`}
              onClick={() => {
                edit(list => list.toSpliced(index, 1))
                // The pressed button goes with its entry, so the focus needs another place.
                document.getElementById(addButton)?.focus()
              }}
            />
          </Entry>
        ))}
      </ol>
      <Said draft={draft} path={path} look={look} />
      <button
        id={addButton}
        type="button"
        class="btn btn-soft justify-self-start"
        aria-label={`Add to ${look.label}`}
        onClick={addOne}
      >
        <Plus size={18} /> Add
      </button>
    </fieldset>
  )
}

/**
 * The entries by keys: with its key, an entry keeps its focus when others come, go or change places. The list is drawn
 * again when there are more or fewer of them, not when one is edited.
 */
function useEntries(draft: Draft, path: string) {
  const count = useDerived(() => listAt(draft, path).length, [draft, path])
  // Keys count from 1, so a newest of 0 fits none, and entries that are there from the start don't
  // pull the focus.
  const kept = useRef({ keys: [] as number[], last: 0, newest: 0 }).current
  // Fits the keys to the draft, also when its list was changed from elsewhere. With last = 2 and a
  // count of 4, keys 3 and 4 join; with a smaller count, those at the end fall away. As last isn't
  // lowered, a dropped number doesn't come back.
  while (kept.keys.length < count) kept.keys.push(++kept.last)
  kept.keys.length = count
  const order = useSignal(kept.keys)
  // Read to subscribe: a swap leaves the count as it is, and would otherwise not be drawn.
  order.value
  return {
    ...kept,
    // The change runs on the values and again on the keys, so it has to go by index alone and
    // return a new array.
    edit(change: <T>(list: T[]) => T[]) {
      draft.enter(path, change(listAt(draft, path)))
      order.value = kept.keys = change(kept.keys)
    },
    add(entry: unknown) {
      // Foretells the key that the next drawing hands out: with last = 3 it is 4.
      kept.newest = kept.last + 1
      draft.enter(path, [...listAt(draft, path), entry])
    },
  }
}

const listAt = (draft: Draft, path: string) => (draft.at(path).value ?? []) as unknown[]

interface EntryProps extends Props {
  isNew: boolean
  /** Few entries stand open; of many, those that somebody opens. */
  opens: boolean
  onEnter: () => void
  /** The entry's buttons. */
  children: ComponentChildren
}

/** Brings the focus into what was just added. */
function useFocusWhen(isNew: boolean) {
  const element = useRef<HTMLLIElement>(null)
  // Runs only on mounting, so later drawings leave the focus alone. The inputs must be there by
  // then, which is why a new RecordEntry starts open.
  useLayoutEffect(() => {
    if (isNew) element.current?.querySelector<HTMLElement>('input, select, textarea')?.focus()
  }, [])
  return element
}

function TextEntry({ draft, shown, path, isNew, onEnter, children }: EntryProps) {
  const problem = draft.problems.value[path]
  return (
    <li ref={useFocusWhen(isNew)} class="flex items-start">
      <div class="grow">
        <input
          id={`${draft.id}-${path}`}
          class={`input ${problem ? 'input-error' : ''}`}
          aria-label={`${shown.look.label} ${Number(path.split('.').pop()) + 1}`}
          aria-invalid={!!problem}
          aria-describedby={problem && `${draft.id}-${path}-said`}
          value={String(draft.at(path).value ?? '')}
          onInput={event => draft.enter(path, event.currentTarget.value)}
          onKeyDown={event => {
            // An empty one is the way out of the list.
            if (event.key !== 'Enter' || !event.currentTarget.value) return
            // Otherwise Enter could submit the form around the list.
            event.preventDefault()
            onEnter()
          }}
        />
        <Said draft={draft} path={path} look={{}} />
      </div>
      {children}
    </li>
  )
}

function RecordEntry({ draft, shown: { parts = [] }, path, isNew, opens, fields, children }: EntryProps) {
  const open = useSignal(isNew || opens)
  // The dot at the end keeps a problem at "list.10.name" from counting for "list.1".
  const isWrong = useDerived(
    () => Object.keys(draft.problems.value).some(at => at.startsWith(`${path}.`)),
    [draft, path],
  )
  const isOpen = open.value || isWrong
  // A day counts as over from that day on; an empty one doesn't.
  const isOver = (day: unknown) => !!day && dayOf(day as AnyDay) <= today()
  const ended = parts.find(({ key, look }) => look.ended && isOver(draft.at(`${path}.${key}`).value))?.look.ended
  const Chevron = isOpen ? ChevronDown : ChevronRight
  return (
    <li ref={useFocusWhen(isNew)} class="rounded-box border border-base-300">
      <button
        type="button"
        class="flex min-h-12 w-full items-center gap-2 px-3 text-left text-base"
        aria-expanded={isOpen}
        onClick={() => (open.value = !isOpen)}
      >
        <Chevron size={18} class="shrink-0" />
        <span class="truncate">{summary(draft, parts, path) || 'New entry'}</span>
        {ended && <Badge>{ended}</Badge>}
      </button>
      {isOpen && (
        <div class="px-3 pt-1 pb-2">
          {fields(path)}
          <div class="mt-2 flex justify-end">{children}</div>
        </div>
      )}
    </li>
  )
}

/** What tells one entry from the others: the first things that were entered. */
function summary(draft: Draft, parts: Shown[], path: string): string {
  const entry = (draft.at(path).value ?? {}) as Values
  const words = parts.map(({ key, look, parts: within }) => {
    const value = entry[key]
    if (within && isRecord(value)) return summary(draft, within, `${path}.${key}`)
    if (look.input === 'day') return value ? formatDay(value as AnyDay) : ''
    if (look.input === 'rich' || look.input === 'colour' || !['string', 'number'].includes(typeof value)) return ''
    return look.choices ? labelOf(choicesOf(look, draft, path), value, entry) : String(value)
  })
  const filled = words.filter(Boolean)
  // An address tells people least.
  const telling = filled.filter(word => !/^(https?:)?\//.test(word))
  // Addresses serve only where nothing else is filled: "/a.jpg", "Anna" and "7" give "Anna · 7",
  // but "/a.jpg" alone is shown.
  return (telling.length ? telling : filled).slice(0, 3).join(' · ')
}
