import { type Signal, signal } from '@preact/signals'
import { useMemo } from 'preact/hooks'
import { account } from '../service/connection.ts'
import { beginTask, ServiceError } from '../service/press.ts'
import { answered, type Entry, useDisplay, useScope } from './entry.ts'
import { dismiss, type Saying, say, sentences, textOf, titled, useTries } from './notices.ts'
import { tapAnswered } from './taps.ts'

interface Options {
  /** Said once the work is done; under "Success!" unless it brings a title. */
  done?: Saying
  /** Said while the work runs, and again to whoever presses a second time. */
  wait?: Saying
  /** Said before the error's own text; under "Error!" unless it brings a title. */
  failed?: Saying
  /** What it sends. Whoever comes back to that meanwhile finds it busy, and can't send it again. */
  entry?: Pick<Entry, 'sending'> & { key?: string }
  /** What it sends besides, which was entered beside that. */
  along?: readonly Pick<Entry, 'key' | 'sending'>[] | undefined
  /** Where it changes what families owe, or tells people something, its person reads that first, and then it is stored. */
  isShownFirst?: boolean | undefined
  /** It sends one thing after the other. Of a page that goes meanwhile, nobody is told that all has arrived. */
  inParts?: boolean | undefined
  /** Nobody needs to know later whether it arrived: it only brings something, as a file, or the device keeps what it sends. */
  reads?: boolean | undefined
  /** Work under one name runs once at a time, whichever screen starts it. For what is no entry. */
  name?: string
  /** What its button is called. Whoever comes back to that place meanwhile finds it busy. */
  label?: string
  /** What follows success, such as going to a page. It doesn't once the person is elsewhere. */
  after?: () => void
}

export interface Task<A extends unknown[]> {
  (...args: A): Promise<boolean>
  readonly busy: boolean
}

/** The person has read what it would do, and went back. */
export const isSeenOnly = (error: unknown) => error instanceof ServiceError && !!error.outlook

const named = new Map<string, Signal<boolean>>()

function shared(name: string) {
  const busy = named.get(name) ?? signal(false)
  named.set(name, busy)
  return busy
}

/** Work of buttons that have no name, by where they stand. */
const underWay = new Map<string, Signal<boolean>>()

/**
 * Work that a press starts. A second press while it runs does nothing; success is said after it, never before; an error
 * is said until the next try and changes nothing. Resolves to whether it was done; work that answers false has said why
 * not.
 */
export function useTask<A extends unknown[]>(work: (...args: A) => unknown, options: Options = {}): Task<A> {
  const where = `${useScope()} ${options.label}`
  const own = useMemo(() => (options.label && underWay.get(where)) || signal(false), [where])
  const busy = options.entry?.sending ?? (options.name ? shared(options.name) : own)
  const display = useDisplay()
  const attempt = useTries()
  const outcome = async (...args: A) => {
    try {
      if ((await work(...args)) === false) return false
      if (options.done) say('success', options.done, 'Success!')
      return true
    } catch (error) {
      if (isSeenOnly(error)) return false
      // A lost connection is no fault of what was entered.
      const isLost = error instanceof ServiceError && error.lost
      const [title, lead] = titled(isLost ? '' : (options.failed ?? 'Error '), 'Error!')
      say('error', [title, sentences(lead, textOf(error))])
      return false
    }
  }
  const run = async (...args: A) => {
    const waiting = options.wait ? say('info', options.wait, 'Wait!') : 0
    if (busy.peek()) return false
    busy.value = true
    if (options.label) underWay.set(where, busy)
    const isShown = display()
    const { entry, along = [], isShownFirst, inParts, reads } = options
    const entries = [entry, ...along].flatMap(each => each?.key ?? [])
    const end = reads ? undefined : beginTask({ entries, person: account.peek(), isShownFirst, inParts })
    for (const { sending } of along) sending.value = true
    try {
      const isDone = await attempt(() => outcome(...args))
      if (isDone && isShown()) options.after?.()
      return isDone
    } finally {
      end?.()
      dismiss(waiting)
      busy.value = false
      for (const { sending } of along) sending.value = false
      answered.value++
      underWay.delete(where)
      tapAnswered()
    }
  }
  return Object.defineProperty(run, 'busy', { get: () => busy.value }) as Task<A>
}
