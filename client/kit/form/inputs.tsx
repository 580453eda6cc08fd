/*
 * Draws a form's inputs, which leave the value to the form: it comes in through InputProps, and a
 * change goes out through onValue. Most single-line inputs are made by line(), which turns the
 * value into the browser's text and back; days, moments and times also pass through doubted(),
 * which adds a hint below. Radio and Checks share Choices, and whatever offers a choice takes its
 * options from useOptions. The components are made once, as the module loads: made anew in a
 * render, they would be mounted again and lose the focus.
 */
import dayjs from 'dayjs'
import type { ComponentChildren, ComponentType } from 'preact'
import { useRef } from 'preact/hooks'
import { type AnyDay, dayOf, formatDay, oddDay, oddMoment, oddTime, today } from '../../../contract/days.ts'
import { keptSecret, type Look } from '../../../contract/fields.ts'
import { Button } from '../Button.tsx'
import { OddHint } from '../OddHint.tsx'
import { StarInput } from '../Stars.tsx'
import type { InputProps } from './input.ts'
import { useOptions } from './options.ts'
import { Search } from './Search.tsx'

/** What ties an input to its label, and to what is said below it. */
const tied = ({ id, look, problem }: Pick<InputProps<unknown>, 'id' | 'look' | 'problem'>) => ({
  id,
  placeholder: look.placeholder,
  // Told to screen readers; the form itself says what is missing.
  required: look.required,
  'aria-invalid': !!problem,
  'aria-describedby': problem || look.hint ? `${id}-said` : undefined,
})

const styled = (kind: 'input' | 'select' | 'textarea', problem: string | undefined) =>
  `${kind} ${problem ? `${kind}-error` : ''}`

interface Line<T> {
  type?: string
  inputmode?: 'decimal'
  /** The value as the browser wants it, and back. */
  shown?: (value: T) => string
  /**
   * Without it the text itself is the value, so T then has to be a string type.
   */
  typed?: (text: string) => T
  /** Stands for what the browser can't read: half a date. No check lets it pass. */
  unfinished?: T
}

/** Today, where a date may lie on one side of it only: calendars then offer no other. */
function boundsOf({ yearsBack, yearsAhead }: InputProps<unknown>['look'], type: string) {
  // The browser wants bounds in the format of the input's own value: a bare day for a date, a day
  // with a time for a moment. With yearsBack at 0, a moment may begin at today's T00:00.
  const [first, last] = type === 'date' ? ['', ''] : ['T00:00', 'T23:59']
  // Only an exact 0 sets a bound. Any other number, or none, leaves that side of the calendar
  // open.
  return { min: yearsBack === 0 ? today() + first : undefined, max: yearsAhead === 0 ? today() + last : undefined }
}

const line = <T,>({ type = 'text', inputmode, shown = String, typed, unfinished }: Line<T>) =>
  function LineInput({ value, onValue, ...props }: InputProps<T>) {
    return (
      <input
        {...tied(props)}
        {...boundsOf(props.look, type)}
        type={type as 'text'}
        inputmode={inputmode}
        class={styled('input', props.problem)}
        value={value == null ? '' : shown(value)}
        onInput={({ currentTarget: { value: text } }) => onValue(typed ? typed(text) : (text as T))}
        onBlur={({ currentTarget }) => {
          // A half-typed date reads as an empty text, just like a field left alone; badInput tells
          // them apart. It is looked at on leaving the field, since any date is half typed for a
          // while.
          if (unfinished && currentTarget.validity.badInput) onValue(unfinished)
        }}
      />
    )
  }

/** Says under a value that somebody has entered what is odd about it. What is on record needs no such word. */
const doubted = <T,>(Input: ComponentType<InputProps<T>>, oddIn: (value: T, look: Look) => string | undefined) =>
  function Doubted(props: InputProps<T>) {
    // Both are compared as texts because two Date objects for the same moment are never identical.
    // With nothing stored, a value differs from "undefined" and so gets checked.
    const { value, stored, look } = props
    return (
      <>
        <Input {...props} />
        <OddHint says={value && String(value) !== String(stored) && oddIn(value, look)} />
      </>
    )
  }

const unfinished = 'unfinished'
const DayLine = line<AnyDay>({
  type: 'date',
  // The marker is no day, so the field gets an empty text for it and dayOf never sees it.
  shown: value => (value === unfinished ? '' : dayOf(value)),
  unfinished,
})

/**
 * The order of the parts in the browser's own locale: month, literal, day, literal, year where the
 * month comes first.
 */
const parts = new Intl.DateTimeFormat().formatToParts().map(part => part.type)
/** Whoever types the day first in such a browser has entered another date, and the field looks right. */
const isMonthFirst = parts.indexOf('month') < parts.indexOf('day')

/**
 * Where the month is typed first, the day is repeated inside the field as formatDay writes it. The
 * text comes from CSS and lets clicks through to the field beneath.
 */
const DayInput = (props: InputProps<AnyDay>) => (
  <div class="relative">
    <DayLine {...props} />
    {isMonthFirst && props.value && props.value !== unfinished && (
      <span
        aria-hidden="true"
        data-day={formatDay(props.value)}
        class="pointer-events-none absolute inset-y-0 right-10 z-1 flex items-center text-base-content/70 text-xs before:content-[attr(data-day)]"
      />
    )}
  </div>
)

const Lines = ({ value, onValue, ...props }: InputProps<string>) => (
  <textarea
    {...tied(props)}
    class={`field-sizing-content max-h-96 ${styled('textarea', props.problem)}`}
    rows={props.look.rows}
    value={value ?? ''}
    onInput={event => onValue(event.currentTarget.value)}
  />
)

function Secret({ value, onValue, ...props }: InputProps<string>) {
  // Remembers that a secret was stored, even once typing has replaced the marker in `value`. If
  // somebody types "a" and deletes it again, the value goes back to keptSecret, where an empty
  // text would stand for a changed secret.
  const isSet = useRef(false)
  if (value === keptSecret) isSet.current = true
  // While the marker is the value, the field stays empty and its placeholder says that something
  // is set, so the marker itself is never shown or edited.
  const isKept = value === keptSecret
  return (
    <div class="flex gap-2">
      <input
        {...tied(props)}
        type="password"
        autocomplete="new-password"
        class={styled('input', props.problem)}
        placeholder={isKept ? 'Set. Type to replace it.' : props.look.placeholder}
        value={isKept ? '' : (value ?? '')}
        onInput={event => onValue(event.currentTarget.value || (isSet.current ? keptSecret : ''))}
      />
      {isKept && (
        <Button look="ghost" onClick={() => onValue(undefined)}>
          Remove
        </Button>
      )}
    </div>
  )
}

/**
 * Both fields show and change the same value. The first takes any text and carries the form's id
 * for the label; the picker needs an aria-label of its own.
 */
function Colour({ value, onValue, ...props }: InputProps<string>) {
  return (
    <div class="flex gap-2">
      <input
        {...tied(props)}
        class={styled('input', props.problem)}
        value={value ?? ''}
        onInput={event => onValue(event.currentTarget.value)}
      />
      <input
        type="color"
        aria-label={`${props.look.label}: choose`}
        class="h-10 w-14 shrink-0 cursor-pointer rounded-field border border-base-300 p-1"
        value={hexOf(value)}
        onInput={event => onValue(event.currentTarget.value)}
      />
    </div>
  )
}

/** A colour picker knows only #rrggbb; a canvas turns names and the rest into that. */
function hexOf(colour = '') {
  const canvas = document.createElement('canvas').getContext('2d')!
  // A canvas ignores a colour that it can't read and keeps the one before. White is therefore what
  // the picker shows for an empty or half-typed name, in place of the canvas's initial black;
  // "red" gives #ff0000.
  canvas.fillStyle = '#ffffff'
  canvas.fillStyle = colour
  return canvas.fillStyle
}

/**
 * Undefined and false look the same here. For a new record, ready() saves an unticked box as
 * false.
 */
const Tick = ({ value, onValue, ...props }: InputProps<boolean>) => (
  <label class="flex min-h-10 items-center gap-3 text-base">
    <input
      {...tied(props)}
      type="checkbox"
      class="checkbox checkbox-primary"
      checked={!!value}
      onChange={event => onValue(event.currentTarget.checked)}
    />
    {props.look.label}
  </label>
)

const yesOrNo = [
  { value: true, label: 'Yes' },
  { value: false, label: 'No' },
]

function Radio({ id, look, value, onValue }: InputProps<string | boolean>) {
  // Called even where there are no choices, as a hook must run in every render. It then gives an
  // empty list, and yesOrNo takes its place below.
  const options: readonly Offer<string | boolean>[] = useOptions(look.choices)
  return (
    <Choices
      kind="radio"
      name={id}
      required={look.required}
      options={look.choices ? options : yesOrNo}
      // A yes or no in other words has them as texts.
      isChosen={option => String(option) === String(value)}
      onChoose={onValue}
    >
      {look.clears && value !== undefined && (
        <button
          type="button"
          class="link min-h-10 text-base-content/70 text-sm"
          aria-label={['Clear', look.label].filter(Boolean).join(' ')}
          onClick={() => onValue(undefined)}
        >
          Clear
        </button>
      )}
    </Choices>
  )
}

/**
 * Ticking adds at the end, so the list keeps the order of ticking: "a" ticked after "b" gives b,
 * a. Each change makes a new list and leaves the old one untouched. `required` isn't handed on,
 * because the browser would then ask for every single box to be ticked.
 */
function Checks({ id, look, value = [], onValue }: InputProps<string[]>) {
  return (
    <Choices
      kind="checkbox"
      name={id}
      options={useOptions(look.choices)}
      isChosen={option => value.includes(option)}
      onChoose={option => onValue(value.includes(option) ? value.filter(one => one !== option) : [...value, option])}
    />
  )
}

interface Offer<T> {
  value: T
  label: string
  picture?: string
}

const tile =
  'flex w-22 cursor-pointer flex-col items-center gap-1 rounded-field border border-base-300 p-2 text-center text-sm has-checked:border-primary has-checked:bg-primary/10'

function Choices<T extends string | boolean>({
  kind,
  name,
  required,
  options,
  isChosen,
  onChoose,
  children,
}: {
  kind: 'radio' | 'checkbox'
  name: string
  required?: boolean
  options: readonly Offer<T>[]
  /**
   * Asked for each option in every render; Choices itself doesn't remember what is chosen.
   */
  isChosen: (value: T) => boolean
  /**
   * Gets the option that was clicked, not the new state. Whether that sets or toggles is up to the
   * caller.
   */
  onChoose: (value: T) => void
  children?: ComponentChildren
}) {
  // The first option's picture decides the spacing for the whole group, while each option decides
  // for itself whether it is drawn as a tile.
  return (
    <div class={`flex flex-wrap gap-2 ${options[0]?.picture ? '' : 'gap-x-6'}`}>
      {options.map(({ value, label, picture }) => (
        <label key={String(value)} class={picture ? tile : 'flex min-h-10 items-center gap-3 text-base'}>
          {picture && <img src={picture} alt="" class="size-[50px] object-contain" />}
          <input
            type={kind}
            class={`${kind} ${kind}-primary`}
            name={name}
            required={required}
            checked={isChosen(value)}
            onChange={() => onChoose(value)}
          />
          {label}
        </label>
      ))}
      {children}
    </div>
  )
}

/**
 * The empty option hands on undefined rather than an empty text, so choosing it takes the value
 * away.
 */
function Select({ value, onValue, ...props }: InputProps<string>) {
  const options = useOptions(props.look.choices)
  return (
    <select
      {...tied(props)}
      class={styled('select', props.problem)}
      value={value ?? ''}
      onChange={event => onValue(event.currentTarget.value || undefined)}
    >
      <option value="">{props.look.placeholder ?? 'Select One'}</option>
      {/* What was stored once shows, though it can't be chosen any more. */}
      {value && !options.some(option => option.value === value) && <option value={value}>{value}</option>}
      {options.map(option => (
        <option key={option.value} value={option.value}>
          {option.label}
        </option>
      ))}
    </select>
  )
}

/**
 * Search works with lists, so the one value is wrapped and unwrapped. An empty list coming back
 * gives undefined, which clears the field.
 */
const SearchOne = ({ value, onValue, ...props }: InputProps<string>) => (
  <Search
    {...tied(props)}
    free={props.look.free}
    options={useOptions(props.look.choices)}
    chosen={value ? [value] : []}
    onChoose={([next]) => onValue(next)}
  />
)

const SearchSeveral = ({ value = [], onValue, ...props }: InputProps<string[]>) => (
  <Search
    {...tied(props)}
    several
    free={props.look.free}
    options={useOptions(props.look.choices)}
    chosen={value}
    onChoose={onValue}
  />
)

/** The inputs that every form may need. */
export const inputs = {
  text: line({}),
  email: line({ type: 'email' }),
  tel: line({ type: 'tel' }),
  lines: Lines,
  number: line<number | string>({
    inputmode: 'decimal',
    // Becomes a number only if that number is written exactly as typed. "12" gives 12, but "1."
    // and "1.50" stay texts, or the field would lose characters during typing. An empty text stays
    // empty and doesn't become 0.
    typed: text => (String(Number(text)) === text ? Number(text) : text),
  }),
  day: doubted(DayInput, oddDay),
  moment: doubted(
    line<Date>({
      type: 'datetime-local',
      shown: value => (Number.isNaN(Number(value)) ? '' : dayjs(value).format('YYYY-MM-DDTHH:mm')),
      // Emptying the field hands on an empty text in spite of the type, since a Date made from it
      // would be invalid and pass for an unfinished one.
      typed: text => (text ? new Date(text) : '') as Date,
      unfinished: new Date(Number.NaN),
    }),
    oddMoment,
  ),
  time: doubted(line({ type: 'time' }), oddTime),
  colour: Colour,
  secret: Secret,
  stars: StarInput,
  yesno: Tick,
  radio: Radio,
  checks: Checks,
  select: Select,
  search: SearchOne,
  several: SearchSeveral,
}
