/*
 * Shows entries in a grid of weeks, with the list of one day beneath. Two signals steer it: the
 * view and the day it is at. From them follow the weeks on display, whose first and last day
 * `entries` is asked for; the result is placed once, then cut into bars for each week and filtered
 * for the list. Toolbar, presses and arrow keys just write to these signals, and the rendering
 * does the rest.
 */
import { type Signal, useSignal } from '@preact/signals'
import dayjs from 'dayjs'
import { ChevronLeft, ChevronRight } from 'lucide-preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { addDays, type Day, today } from '../../../contract/days.ts'
import { counted } from '../../../contract/words.ts'
import { type ChosenDay, useDay } from '../../core/device/clock.ts'
import { onPaper } from '../../core/device/paper.ts'
import { ldatetime } from '../../core/school/helpers.ts'
import { Button, IconButton } from '../Button.tsx'
import { type Bar, barsOf, type CalendarEntry, type Placed, placedBetween } from './calendarEntries.ts'

export type { CalendarEntry }

type View = 'month' | 'week' | 'day'

interface Props {
  /** What a person can choose between. */
  views?: readonly View[]
  /**
   * Read when the calendar is mounted; a later change doesn't switch the view.
   */
  opens?: View
  /** What stands there between these days. Asked as the person moves, and when something that it reads changes. */
  entries?: (from: Day, to: Day) => readonly CalendarEntry[]
  onEntry?: (entry: CalendarEntry) => void
  /** Whether entries bear their time in the grid, too. */
  times?: boolean
  /**
   * Called for a press on a day in the grid alone. Arrow keys, the toolbar's steps and "Today"
   * move the day without it.
   */
  onDay?: (day: Day) => void
  /** The shaded day; when missing, the one last pressed. */
  chosen?: Day
}

/**
 * Days in this form sort by date when compared as texts, which the comparisons with `<=` and `>=`
 * rely on.
 */
const written = (date: dayjs.Dayjs): Day => date.format('YYYY-MM-DD')

/** The days on display, week by week. */
function weeksOf(view: View, at: Day): Day[][] {
  if (view === 'day') return [[at]]
  // A month is filled up to whole weeks. With weeks that start on Sunday, June 2026 begins at
  // 2026-05-31; its end lies some 4.4 weeks later, so 5 weeks are shown.
  const first = dayjs(at).startOf(view).startOf('week')
  const weeks = Math.ceil(dayjs(at).endOf(view).diff(first, 'week', true))
  return Array.from({ length: weeks }, (_, week) =>
    Array.from({ length: 7 }, (_, day) => written(first.add(7 * week + day, 'day'))),
  )
}

function titleOf(view: View, at: Day) {
  if (view === 'month') return dayjs(at).format('MMM-YYYY')
  if (view === 'day') return dayjs(at).format('ddd, D MMM YYYY')
  const first = dayjs(at).startOf('week')
  const last = first.endOf('week')
  // The first month is named only when the week crosses into another: "7 – 13 Jun 2026", but "28
  // Jun – 4 Jul 2026".
  return `${first.format(first.isSame(last, 'month') ? 'D' : 'D MMM')} – ${last.format('D MMM YYYY')}`
}

const daysOf: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }

/**
 * A calendar of months, weeks and days. Beneath the grid stands the list of one day, chosen by a press on it: on a phone
 * a month has no room for words, and a week scrolls sideways to have it.
 */
export function Calendar({ views = ['month', 'week', 'day'], opens = views[0]!, entries, times = true, ...on }: Props) {
  const view = useSignal(opens)
  const at = useDay(() => on.chosen ?? today())
  const weeks = weeksOf(view.value, at.value)
  // The period includes the days of neighbouring months that fill the grid, so their entries are
  // asked for as well.
  const from = weeks[0]![0]!
  const to = weeks.at(-1)!.at(-1)!
  // The weeks and the day's list all draw on this one sorted result, so its order decides the
  // order in both.
  const placed = placedBetween(entries?.(from, to) ?? [], from, to)

  // The focus goes along with the arrow keys, into the next month too.
  const grid = useRef<HTMLDivElement>(null)
  // Set by the arrow keys alone: a move by the toolbar must not pull the focus into the grid.
  const walking = useRef(false)
  useLayoutEffect(() => {
    // The day that the calendar is at lies within the weeks on display and is the only one with
    // this tab index, so the search finds it.
    if (walking.current) grid.current!.querySelector<HTMLElement>('[tabindex="0"]')!.focus()
    walking.current = false
  }, [at.value])
  useLayoutEffect(() => {
    // The view of a day has no grid, hence the question mark.
    const day = grid.current?.querySelector<HTMLElement>('[tabindex="0"]')
    // Puts the day in the middle of a grid that scrolls sideways: a day 80 wide at 400, in a box
    // of 320, gives 400 - 120 = 280. `offsetLeft` counts from the grid because that is positioned.
    // This runs when the view or the period changes, so a press within the same week leaves the
    // scrolling alone.
    if (day) grid.current!.scrollLeft = day.offsetLeft - (grid.current!.clientWidth - day.offsetWidth) / 2
  }, [view.value, from])
  const walk = (event: KeyboardEvent, day: Day) => {
    const days = daysOf[event.key]
    // Other keys, Tab and Enter among them, keep what the browser does with them.
    if (!days) return
    // Otherwise the arrows would scroll as well.
    event.preventDefault()
    walking.current = true
    at.value = addDays(day, days)
  }

  return (
    <section class="@container grid gap-3">
      <Toolbar views={views} view={view} at={at} />
      {view.value !== 'day' && (
        <div
          ref={grid}
          class={`scrolls-sideways relative rounded-field border border-base-300 ${view.value === 'week' ? '*:min-w-152' : ''}`}
        >
          <div class="grid grid-cols-7 bg-base-200 py-1.5 text-center text-base-content/70 text-xs">
            {weeks[0]!.map(day => (
              <span key={day}>{dayjs(day).format('ddd')}</span>
            ))}
          </div>
          {weeks.map(week => (
            <Week
              key={week[0]}
              days={week}
              bars={barsOf(placed, week)}
              month={view.value === 'month' ? at.value.slice(0, 7) : undefined}
              at={at.value}
              chosen={on.chosen ?? at.value}
              times={times}
              onWalk={walk}
              onDay={day => {
                // This moves the list and the tab stop. The shade follows only while the caller
                // gives no `chosen`.
                at.value = day
                on.onDay?.(day)
              }}
              onEntry={on.onEntry}
            />
          ))}
        </div>
      )}
      {entries && (view.value === 'day' || !onPaper.value) && (
        <DayList
          day={at.value}
          placed={placed.filter(each => each.from <= at.value && each.to >= at.value)}
          onEntry={on.onEntry}
        />
      )}
    </section>
  )
}

function Toolbar({ views, view, at }: { views: readonly View[]; view: Signal<View>; at: ChosenDay }) {
  const move = (count: number) => {
    // A step is as long as the view. Months of unequal length shorten the day: from 31 January
    // 2026 it goes to 28 February, and the next step leads to 28 March.
    at.value = written(dayjs(at.value).add(count, view.value))
  }
  return (
    <header class="flex flex-wrap items-center justify-between gap-2">
      {views.length > 1 && (
        <fieldset class="flex" aria-label="View">
          {views.map(each => (
            <Button
              key={each}
              look={each === view.value ? 'primary' : 'ghost'}
              class="px-3 capitalize"
              aria-pressed={each === view.value}
              onClick={() => (view.value = each)}
            >
              {each}
            </Button>
          ))}
        </fieldset>
      )}
      <div
        class={`flex items-center justify-between ${views.length > 1 ? '@max-xl:order-last @max-xl:basis-full' : ''}`}
      >
        <IconButton icon={ChevronLeft} label="Previous" onClick={() => move(-1)} />
        <h3 class={`text-center font-semibold ${view.value === 'month' ? 'min-w-28' : 'min-w-44'}`} aria-live="polite">
          {titleOf(view.value, at.value)}
        </h3>
        <IconButton icon={ChevronRight} label="Next" onClick={() => move(1)} />
      </div>
      <Button look="ghost" onClick={() => (at.value = today())}>
        Today
      </Button>
    </header>
  )
}

interface WeekProps {
  days: Day[]
  bars: Bar[]
  /** The month on display, when it is one: "2026-06". */
  month: string | undefined
  /**
   * Takes the tab stop, while `chosen` takes the shade; the two differ when the caller decides on
   * the shaded day.
   */
  at: Day
  chosen: Day
  times: boolean
  onWalk: (event: KeyboardEvent, day: Day) => void
  onDay: (day: Day) => void
  onEntry: Props['onEntry']
}

/** A month leaves further entries of a day to the list, and the ends of long ones; on paper nobody can ask for it. */
const monthLines = 3

function Week({ days, bars, month, at, chosen, times, onWalk, onDay, onEntry }: WeekProps) {
  const most = month && !onPaper.value ? monthLines : bars.length
  const shown = bars.filter(bar => bar.line < most)
  // A week without entries still gets one line, since CSS doesn't accept a `repeat` of 0.
  const lines = Math.max(1, ...shown.map(bar => bar.line + 1))
  // The first row holds the dates, then come the lines of bars, then a row that takes the
  // remaining height and keeps room for "+2" when bars are left out. Each day's button spans all
  // rows, and the bars lie over it.
  return (
    <div
      class="grid break-inside-avoid grid-cols-7 border-base-300 border-t"
      style={{
        gridTemplateRows: `2rem repeat(${lines}, auto) minmax(${shown.length < bars.length ? '1rem' : 0}, 1fr)`,
      }}
    >
      {days.map((day, column) => {
        // Counted from all bars, not just the drawn ones, so that screen readers hear the full
        // number.
        const own = bars.filter(bar => bar.from <= day && bar.to >= day)
        const further = own.filter(bar => bar.line >= most).length
        const elsewhere = month && !day.startsWith(month)
        return (
          <button
            key={day}
            type="button"
            class={`${dayLook} ${onEntry ? '@lg:min-h-20' : ''} ${elsewhere ? 'text-base-content/70' : ''}`}
            style={{ gridArea: `1 / ${column + 1} / -1` }}
            tabIndex={day === at ? 0 : -1}
            aria-pressed={day === chosen}
            aria-current={day === today() ? 'date' : undefined}
            onKeyDown={event => onWalk(event, day)}
            onClick={() => onDay(day)}
          >
            <span class="sr-only">
              {dayjs(day).format('dddd, D MMMM YYYY') +
                (own.length ? `, ${counted(own.length, 'entry', 'entries')}` : '')}
            </span>
            <span aria-hidden>{Number(day.slice(8))}</span>
            {further > 0 && (
              <small aria-hidden class="text-base-content/70 leading-none">
                +{further}
              </small>
            )}
          </button>
        )
      })}
      {shown.map(bar => (
        <EntryBar key={`${bar.column} ${bar.line}`} {...bar} month={month} times={times} onEntry={onEntry} />
      ))}
    </div>
  )
}

type BarProps = Bar & Pick<WeekProps, 'month' | 'times' | 'onEntry'>

/** For pointing alone: the day's list offers the same to keys and screen readers. */
const EntryBar = ({ entry, column, span, line, time, month, times, onEntry }: BarProps) => (
  <button
    type="button"
    tabIndex={-1}
    aria-hidden="true"
    class={`${barLook} ${onPaper.value ? wrapped : month ? inMonth : inWeek}`}
    style={{ gridArea: `${line + 2} / ${column + 1} / auto / span ${span}`, '--entry': entry.backgroundColor }}
    onMouseDown={event => event.preventDefault()}
    onClick={() => onEntry?.(entry)}
  >
    {times && time && <small>{ldatetime(entry.start)} </small>}
    {entry.title}
  </button>
)

/**
 * An entry bears its time only on the day it starts: one from 20:00 until 07:00 shows it on the
 * first evening and not on the next morning.
 */
function DayList({ day, placed, onEntry }: { day: Day; placed: Placed[]; onEntry: Props['onEntry'] }) {
  return (
    <div class="grid gap-1.5">
      <h4 class="text-base-content/70 text-sm">{dayjs(day).format('dddd, D MMMM')}</h4>
      {!placed.length && <p class="py-2 text-base-content/70">Nothing on this day</p>}
      {placed.map(({ entry, time, from }, i) => (
        <button
          key={i}
          type="button"
          class={`${tint} flex min-h-10 items-center gap-3 rounded-field px-3 py-2 text-left`}
          style={{ '--entry': entry.backgroundColor }}
          onClick={() => onEntry?.(entry)}
        >
          {time && from === day && <small class="shrink-0">{ldatetime(entry.start)}</small>}
          {entry.title}
        </button>
      ))}
    </div>
  )
}

// An entry has its colour as a tint, so that its black text can be read on any.
const tint =
  'cursor-pointer border-(--entry,var(--color-primary)) border-l-4 bg-[color-mix(in_oklab,var(--entry,var(--color-primary))_18%,white)] text-black'
/**
 * The days' buttons are positioned and fill the same cells; without `z-1` they would cover the
 * bars.
 */
const barLook = `${tint} z-1 mx-0.5 mb-0.5 rounded-xs px-1 text-left text-xs`
const wrapped = 'wrap-anywhere hyphens-auto py-0.5'
const inWeek = `${wrapped} flex min-h-10 flex-col`
/**
 * In a narrow calendar the bar shrinks to a coloured strip without words, and a press goes through
 * it to the day beneath.
 */
const inMonth =
  'truncate leading-5 @max-lg:pointer-events-none @max-lg:h-1.5 @max-lg:border-l-0 @max-lg:bg-(--entry,var(--color-primary)) @max-lg:text-[0px]'
/**
 * The shade and the mark of today hang on `aria-pressed` and `aria-current`, so the looks go when
 * these attributes do.
 */
const dayLook =
  'relative flex min-h-11 cursor-pointer flex-col items-end justify-between border-base-300 px-1.5 py-1 text-sm not-first:border-l hover:bg-base-200 focus-visible:-outline-offset-2 aria-pressed:bg-base-300 aria-[current=date]:font-bold aria-[current=date]:text-primary'
