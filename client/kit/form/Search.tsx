import { useSignal } from '@preact/signals'
import { Check, X } from 'lucide-preact'
import { useEffect, useLayoutEffect, useMemo, useRef } from 'preact/hooks'
import { IconButton } from '../Button.tsx'
import { matching, named } from './matching.ts'
import type { Entry } from './options.ts'

interface Props {
  id: string
  options: readonly Entry[]
  chosen: string[]
  onChoose: (chosen: string[]) => void
  several?: boolean
  /** What was typed may be taken, too. */
  free?: boolean
  placeholder?: string
  required?: boolean
  'aria-invalid'?: boolean
  'aria-describedby'?: string
}

/**
 * A choice from a list of any length by typing parts of it. Arrow keys move, Enter takes what is marked, Escape leaves
 * all as it was. Tab takes what is the only one left or was moved to, or what was typed where that is allowed. No key takes away what was chosen,
 * but Backspace where nothing was typed.
 */
export function Search({ id, options, chosen, onChoose, several, free, placeholder = 'Select One', ...rest }: Props) {
  const open = useSignal(false)
  /** Undefined while nothing was typed since the list opened: then all is offered. */
  const typed = useSignal<string | undefined>(undefined)
  const marked = useSignal(0)
  /** What was last chosen or removed: several stand apart from the field, and are heard by this alone. */
  const announced = useSignal('')
  const input = useRef<HTMLInputElement>(null)
  const text = typed.value?.trim() ?? ''
  const labelOf = (value = '') => options.find(option => option.value === value)?.label ?? value

  const labels = useMemo(() => options.map(option => option.label.toLowerCase()), [options])
  const offered = useMemo(() => {
    if (!open.value) return []
    if (!text) return several || !chosen.length ? options : [{ value: '', label: placeholder }, ...options]
    const found = matching(options, text)
    const isNew = free && !labels.includes(text.toLowerCase())
    return isNew ? [...found, { value: text, label: `Add "${text}"` }] : found
  }, [open.value, text, options, chosen.length])

  const show = () => {
    open.value = true
    marked.value = several || text ? 0 : options.findIndex(option => option.value === chosen[0]) + 1
  }
  const close = () => {
    open.value = false
    typed.value = undefined
  }
  const add = (value: string) => {
    onChoose(several ? [...new Set([...chosen, value])] : value ? [value] : [])
    announced.value = value && `${labelOf(value)} ${several ? 'added' : 'chosen'}`
    close()
  }
  const remove = (value: string) => {
    onChoose(chosen.filter(one => one !== value))
    announced.value = `${labelOf(value)} removed`
    close()
  }
  /** In a form, what was typed in part stays in sight and holds the form up. Elsewhere it was only a look. */
  const isLeft = !open.value && !!text
  const leave = () => {
    const left = typed.value?.trim()
    const whole = left && (named(options, left) ?? (free && left))
    if (whole) add(whole)
    else if (left && input.current!.form) open.value = false
    else {
      if (left === '' && !several) onChoose([])
      close()
    }
  }
  useLayoutEffect(() => {
    const form = isLeft && input.current!.form
    if (!form) return
    const hold = (event: Event) => {
      event.preventDefault()
      event.stopImmediatePropagation()
      input.current!.focus()
    }
    form.addEventListener('submit', hold, true)
    return () => form.removeEventListener('submit', hold, true)
  }, [isLeft])

  /** Each answers whether the key has done its work. */
  const keys: Record<string, (event: KeyboardEvent) => boolean> = {
    ArrowDown: () => {
      if (open.value) marked.value = Math.min(marked.value + 1, offered.length - 1)
      else show()
      return true
    },
    ArrowUp: () => {
      marked.value = Math.max(marked.value - 1, 0)
      return true
    },
    Enter: () => {
      if (isLeft) show()
      const option = offered[marked.value]
      if (option) add(option.value)
      return open.value || !!option
    },
    Tab: ({ shiftKey }) => {
      const isMeant = text && !free && !shiftKey && (marked.value || offered.length === 1)
      const option = isMeant && offered[marked.value]
      if (option) add(option.value)
      return false
    },
    Escape: () => {
      const wasOpen = open.value
      close()
      return wasOpen
    },
    Backspace: ({ repeat }) => {
      const last = several && typed.value === undefined && !repeat && chosen.at(-1)
      if (last) remove(last)
      return false
    },
  }

  return (
    <div class="relative grid gap-2">
      {several && <Chosen of={chosen} labelOf={labelOf} inputId={id} onRemove={remove} />}
      <input
        {...rest}
        ref={input}
        id={id}
        role="combobox"
        enterkeyhint="done"
        aria-expanded={open.value}
        aria-controls={`${id}-list`}
        aria-autocomplete="list"
        aria-activedescendant={offered.length ? `${id}-${marked.value}` : undefined}
        autocomplete="off"
        class={`select text-ellipsis pr-8 ${rest['aria-invalid'] ? 'select-error' : ''}`}
        placeholder={placeholder}
        value={typed.value ?? (several ? '' : labelOf(chosen[0]))}
        onClick={event => {
          if (!open.value) show()
          event.currentTarget.select()
        }}
        onInput={event => {
          typed.value = event.currentTarget.value
          open.value = true
          marked.value = 0
        }}
        onKeyDown={event => {
          if (keys[event.key]?.(event)) event.preventDefault()
        }}
        onFocus={() => text && show()}
        onBlur={leave}
      />
      {open.value && (
        <Offered
          id={id}
          options={offered}
          marked={marked.value}
          chosen={chosen}
          onTake={value => (several && chosen.includes(value) ? remove(value) : add(value))}
        />
      )}
      {isLeft && <p class="problem">{`“${text}” isn’t chosen yet. Choose from the list, or empty the field.`}</p>}
      <span class="sr-only" role="status">
        {open.value && text ? `${offered.length} found` : announced.value}
      </span>
    </div>
  )
}

/** The outline shows where colours are the person's own. */
const markedLook = 'bg-primary/10 outline-2 outline-transparent -outline-offset-2'

/** How many options are drawn at first, and each time that somebody comes near their end. */
const step = 50

function Offered({
  id,
  options,
  marked,
  chosen,
  onTake,
}: {
  id: string
  options: readonly Entry[]
  marked: number
  chosen: string[]
  onTake: (value: string) => void
}) {
  const list = useRef<HTMLDivElement>(null)
  const drawn = useSignal(step)
  useEffect(() => list.current?.children[marked]?.scrollIntoView({ block: 'nearest' }), [marked])
  return (
    <div
      ref={list}
      id={`${id}-list`}
      role="listbox"
      tabIndex={-1}
      class="offered"
      // The focus stays where people type.
      onMouseDown={event => event.preventDefault()}
      onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) => {
        if (scrollTop + 2 * clientHeight > scrollHeight) drawn.value += step
      }}
    >
      {options.slice(0, Math.max(drawn.value, marked + step)).map(({ value, label }, index) => (
        <button
          key={value}
          id={`${id}-${index}`}
          type="button"
          role="option"
          tabIndex={-1}
          aria-selected={chosen.includes(value)}
          class={`flex min-h-10 items-center gap-2 px-3 py-2 text-left text-base ${index === marked ? markedLook : ''}`}
          onClick={() => onTake(value)}
        >
          <span class="grow">{label}</span>
          {chosen.includes(value) && <Check size={16} class="shrink-0 text-primary" />}
        </button>
      ))}
      {!options.length && <p class="px-3 py-2 text-base-content/70">Nothing found</p>}
    </div>
  )
}

const Chosen = ({
  of,
  labelOf,
  inputId,
  onRemove,
}: {
  of: string[]
  labelOf: (value: string) => string
  inputId: string
  onRemove: (value: string) => void
}) => (
  <ul class="flex flex-wrap gap-2 empty:hidden">
    {of.map(value => (
      <li key={value} class="flex items-center rounded-field bg-base-200 pl-3 text-base">
        {labelOf(value)}
        <IconButton
          icon={X}
          label={`Remove ${labelOf(value)}`}
          onClick={event => {
            onRemove(value)
            // Whoever pressed a key goes on with the keyboard; a thumb wants none on its screen.
            if (!event.detail) document.getElementById(inputId)?.focus()
          }}
        />
      </li>
    ))}
  </ul>
)
