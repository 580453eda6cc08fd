import { computed, signal } from '@preact/signals'
import type { Refusal, Repeated } from '../../../contract/index.ts'
import { consequencesIn, countingBefore, type Outlook, toDecide } from '../../../contract/outlook.ts'
import { ask, questions } from '../work/notices.ts'
import { lastTapped } from '../work/taps.ts'
import { newId } from './ids.ts'

export class ServiceError extends Error {
  constructor(
    { text, outlook }: Refusal,
    /** There was no connection, or none for too long: it was not sent, or nobody knows what came of it. */
    readonly lost = false,
  ) {
    super(text)
    this.outlook = outlook
  }
  /** Nothing was done, and this is what would happen. */
  readonly outlook: Outlook | undefined
}

/**
 * A press of a person, or a question of a screen. The service does it once, however often it is said: it knows it again by its
 * number. One that would change something after minutes is done only if the person still wants it.
 */
interface Press {
  number: string
  since: number
  /** What the person pressed; nothing for a question of a screen. */
  control: string | undefined
  /** The keys of the entries that it sends, where that is certain. */
  entries: readonly string[] | undefined
  /** It is one of several that the task sends, one after the other. */
  inParts: boolean | undefined
  /** Whose it is: of nobody while somebody signs in. */
  person: string | null | undefined
  times: number
  isStillMeant: boolean
  /** The device keeps it, and it is said anew from there. */
  isKept: boolean
  /** The mark of the outlook that the person has seen; empty before that, and nothing where nobody wants to see it first. */
  seen: string | undefined
  say(): void
  fail(error: ServiceError): void
}

type Saying<T> = (press: string | Repeated, answer: (error: Refusal | null, result: T) => void) => void

/** What a person has pressed, without what it says: that may be a password. */
export type OpenPress = Pick<Press, 'number' | 'since' | 'entries' | 'inParts'> & { control: string; hasLeft: boolean }

interface Work extends Pick<Press, 'number' | 'since' | 'control' | 'entries' | 'person' | 'inParts'> {
  isShownFirst: boolean | undefined
  /** The service has been asked for it. Until then it waits for files, or for the position. */
  hasLeft: boolean
}

/** The tasks of people that are at work. What nobody asked for, as a receipt of what was read, needs no question later. */
const tasks = new Set<Work>()

/** `entries` are the keys of what it sends. What `isShownFirst` is stored once the person has seen what it does. */
export function beginTask(about: Pick<Work, 'entries' | 'person' | 'isShownFirst' | 'inParts'>) {
  const task = { ...about, number: newId(), since: Date.now(), control: lastTapped(), hasLeft: false }
  tasks.add(task)
  return () => void tasks.delete(task)
}

/** What waits for its answer, in the order in which it was said. */
const unanswered = new Set<Press>()
/** Those whose answer was lost with the connection. */
const lost = signal<readonly Press[]>([])
/** How much the device keeps that it will send by itself. */
export const toBeSent = signal(0)
/** Something that was on its way is said again once the connection is back. */
export const repeats = computed(() => lost.value.length + toBeSent.value > 0)
/** What people pressed seconds ago, and nobody has answered. No list shows it yet. */
export const slow = signal<readonly string[]>([])

function noteSlow() {
  const controls = [...unanswered].flatMap(({ since, control }) =>
    control && Date.now() - since > 4900 ? control : [],
  )
  slow.value = [...new Set(controls)]
}

/** Who is still asked something has not decided yet. */
const waiting = () => (questions.peek().length ? [] : [...tasks].filter(task => !task.hasLeft || task.inParts))

/** Something that a person has pressed has no answer yet. */
export const isUnderWay = () => tasks.size > 0 && unanswered.size > 0

export const openPresses = (person: string) =>
  [...unanswered, ...waiting()].flatMap(press => {
    const { number, since, control, entries, inParts } = press
    const hasLeft = 'say' in press || press.hasLeft
    return control && press.person === person ? [{ number, since, control, entries, inParts, hasLeft }] : []
  }) satisfies OpenPress[]

export const timeOf = (press: Pick<Press, 'since'>) =>
  new Date(press.since).toLocaleTimeString([], { hour: 'numeric', minute: '2-digit' })
/** How long a press is said again, which is less than the service remembers it; and how often, for one that breaks the line. */
const most = { age: 86_400_000, times: 10 }

const unknownOutcome =
  'The connection broke before the school answered. Please look whether it was saved before trying again.'

interface How {
  /** A screen asks, also while a task is at work. */
  byItself?: boolean
  seen?: string
  /** The device has kept it since then. */
  earlier?: Pick<Press, 'number' | 'since'>
}

/** Says it to the service until there is an answer. */
export const pressed = <T>(say: Saying<T>, { byItself, seen, earlier }: How) =>
  new Promise<T>((resolve, fail) => {
    const task = byItself ? undefined : [...tasks].at(-1)
    if (task) task.hasLeft = true
    const press: Press = {
      number: newId(),
      since: Date.now(),
      control: task?.control,
      entries: tasks.size === 1 ? task?.entries : undefined,
      inParts: task?.inParts,
      person: task?.person,
      times: 0,
      isStillMeant: !!earlier,
      isKept: !!earlier,
      seen: seen ?? (task?.isShownFirst ? '' : undefined),
      fail,
      ...earlier,
      say() {
        const { number, since, isStillMeant } = press
        unanswered.add(press)
        setTimeout(noteSlow, 5000)
        const told = { number, ago: Date.now() - since, isStillMeant, seen: press.seen }
        say(press.times++ || press.isKept || press.seen !== undefined ? told : number, (error, result) => {
          unanswered.delete(press)
          if (slow.peek().length) noteSlow()
          if (error?.late) void askWhether(press)
          else if (error?.outlook) void look(press, error, seen === undefined)
          else if (error) fail(new ServiceError(error))
          else resolve(result)
        })
      },
    }
    press.say()
  })

async function askWhether(press: Press) {
  const question = {
    title: `This was not sent at ${timeOf(press)}`,
    text: `${press.control}. Send it now?`,
    confirm: 'Send now',
    cancel: 'Don’t send',
    firm: true,
  }
  press.isStillMeant = !press.control || !!(await ask(question))
  if (press.isStillMeant) press.say()
  else giveUp(press, 'It was not sent.')
}

/** Where no record tells whether a family owes both, the person does, and sees what follows from that. */
async function look(press: Press, error: Refusal, isToAsk: boolean) {
  const outlook = error.outlook!
  const text = toDecide(outlook).join(' ')
  const choices = [
    { value: 'both', label: 'Both are owed. A part can be let off under Manage Fee.' },
    { value: countingBefore, label: 'What was charged before counts towards what is new.' },
  ]
  const inputs = [{ type: 'radio' as const, value: 'both', choices }]
  const answers = text ? await ask({ title: 'Are both owed?', text, inputs, confirm: 'Next', firm: true }) : []
  if (answers?.[0] === countingBefore) {
    press.seen = countingBefore
    press.say()
  } else if (isToAsk) await askToStore(press, outlook)
  else press.fail(new ServiceError(error))
}

/** Shows what it would do beside what the person has entered, where it does anything beside that. */
async function askToStore(press: Press, outlook: Outlook) {
  const consequences = consequencesIn(outlook)
  const question = {
    title: press.seen && press.seen !== countingBefore ? 'This has changed meanwhile' : 'This is what it does',
    text: consequences.join(' '),
    confirm: 'Store',
    cancel: 'Back',
  }
  press.seen = outlook.mark
  if (!consequences.length || (await ask(question))) press.say()
  else press.fail(new ServiceError({ text: 'Nothing was stored.', outlook }))
}

function giveUp(press: Press, text: string) {
  unanswered.delete(press)
  noteSlow()
  press.fail(new ServiceError({ text }, true))
}

export function lineBroke() {
  for (const press of unanswered) if (press.isKept) giveUp(press, unknownOutcome)
  lost.value = [...unanswered]
}

/** Nobody finishes what somebody else has begun, nor gets what it brings. */
export function sayAgain(isSamePerson: boolean) {
  const all = lost.peek()
  lost.value = []
  for (const press of all)
    if (isSamePerson && press.times < most.times && Date.now() - press.since < most.age) press.say()
    else giveUp(press, unknownOutcome)
}

export function giveUpAll(text: string) {
  for (const press of unanswered) giveUp(press, text)
}
