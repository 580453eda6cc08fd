import { computed, signal } from '@preact/signals'
import { useEffect, useMemo } from 'preact/hooks'
import { state } from '../person/state.ts'
import { account, offline } from '../service/connection.ts'
import { dismiss, type Saying, say, sentences, textOf } from './notices.ts'

export interface Manner {
  /** Said while it runs, and when it has come. */
  wait?: Saying
  done?: Saying
  /** Said in place of "Error " and the error's own text. */
  failed?: (why: string) => Saying
  /** The last result goes when a run begins; otherwise it stays until the next one is here. */
  blank?: boolean
  /** Under this name the result is there again on coming back to the screen. */
  kept?: string
  /** Whom it is about, where that is not the school or the class in context: for another, it begins empty. */
  about?: string
}

/** The ways in which most reports talk. */
export const patiently = {
  wait: ['info', 'Please be patient ..may take some time'],
  failed: () => ['error', 'Ooops! ..met with an error'],
} satisfies Manner
/** The same, and says why it failed. */
export const withReason = {
  ...patiently,
  failed: why => ['error', sentences('Ooops! ..met with an error', why)],
} satisfies Manner
export const briefly = { wait: ['info!', 'Please wait it may take some '] } satisfies Manner

export interface Report<T, A extends unknown[] = never> {
  value: T | undefined
  busy: boolean
  /** Resolves to whether its result is the one that shows now. */
  run(...args: A): Promise<boolean>
  /** Takes the result away, and that of a run under way too. */
  clear(): void
}

/** A result, and the run that is to replace it. */
const newSlot = () => ({
  value: signal<unknown>(undefined),
  awaited: signal<{ notice: number } | undefined>(undefined),
})
type Slot = ReturnType<typeof newSlot>

/** The results kept for this person, school and class. Another one begins with none, and the old ones are gone. */
const shelf = computed(() => ({
  of: [account.value, state.school, state.class],
  slots: new Map<string, Slot>(),
}))

function slotFor(name: string) {
  const { slots } = shelf.peek()
  if (!slots.has(name)) slots.set(name, newSlot())
  return slots.get(name)!
}

function stopWaiting({ awaited }: Slot) {
  dismiss(awaited.peek()?.notice ?? 0)
  awaited.value = undefined
}

/**
 * A report that people run. Only the newest run counts, and nothing of it outlives its class or the sign-out. Buttons that
 * share a result give `run` different arguments; a page with several results has a report for each.
 */
export function useReport<T, A extends unknown[]>(
  make: (...args: A) => Promise<T>,
  { wait, done, failed = why => ['Error!', sentences('Error', why)], blank, kept, about }: Manner = {},
): Report<T, A> {
  const mine = shelf.value
  const slot = useMemo(() => (kept ? slotFor(`${kept} ${about}`) : newSlot()), [mine, kept, about])
  useEffect(
    () => () => {
      if (!kept || shelf.peek() !== mine) stopWaiting(slot)
    },
    [slot],
  )

  function clear() {
    stopWaiting(slot)
    slot.value.value = undefined
  }

  async function run(...args: A) {
    if (blank) clear()
    else stopWaiting(slot)
    const turn = { notice: wait ? say('info', wait) : 0 }
    const counts = () => slot.awaited.peek() === turn && shelf.peek() === mine
    slot.awaited.value = turn
    try {
      const value = await make(...args)
      if (!counts()) return false
      slot.value.value = value
      if (done) say('success', done)
      return true
    } catch (error) {
      if (counts()) say('error', failed(textOf(error)))
      return false
    } finally {
      if (counts()) stopWaiting(slot)
    }
  }

  return { value: slot.value.value as T | undefined, busy: !!slot.awaited.value, run, clear }
}

/** A report that runs by itself: when its screen opens, and anew when it is about something else. It waits for a connection. */
export function useOpeningReport<T>(make: () => Promise<T>, manner: Manner = {}) {
  const report = useReport(make, manner)
  const waits = offline.value && report.value === undefined
  useEffect(() => {
    if (!waits) void report.run()
  }, [manner.about, waits])
  return { ...report, busy: report.busy || waits }
}
