import type { ComponentChildren } from 'preact'
import type { Meant } from '../../../contract/meant.ts'
import { noConnection, offline } from '../service/connection.ts'
import { type Entry, forgetUnsaved, hasUnsaved, useDisplay } from './entry.ts'
import {
  ask,
  dismiss,
  type Input,
  type Question,
  type Saying,
  say,
  sentences,
  tell,
  textOf,
  titled,
} from './notices.ts'
import { tappedAbout } from './taps.ts'
import { isSeenOnly, type Task, useTask } from './tasks.ts'

interface Step extends Pick<Question, 'title' | 'text'>, Pick<Input, 'type' | 'value'> {
  /** Says why this answer won't do. */
  refuse?: (typed: string, earlier: string[]) => string | undefined
}

/** Asks the person. Without an answer nothing is done. */
export type Asking<T> = () => Promise<T | undefined>

type Words = Pick<Question, 'text' | 'confirm' | 'cancel' | 'danger' | 'firm'> &
  Pick<Input, 'label' | 'placeholder' | 'value' | 'oddIn'> & {
    /** Said to whoever confirms without an answer. */
    missing?: string
  }

const yesOrNo =
  (question: Question): Asking<true> =>
  async () =>
    (await ask({ cancel: 'Cancel', ...question })) && true

const oneAnswer =
  (
    title: string,
    input: Input,
    { label, placeholder, value, oddIn, missing = 'You need to select something!', ...question }: Words,
  ): Asking<string> =>
  async () => {
    const inputs = [{ label, placeholder, value, oddIn, ...input }]
    const answers = await ask({
      title,
      cancel: 'Cancel',
      inputs,
      // The question stays open with what was typed.
      refuse: ([one]) => (one ? (offline.value ? noConnection : undefined) : missing),
      ...question,
    })
    return answers?.[0]
  }

/** The usual questions. Any other is a function of one's own around `ask`. */
export const asking = {
  sure: (text?: ComponentChildren, confirm = 'Yes, do it!', title = 'Are you sure?') =>
    yesOrNo({ title, text, confirm }),

  /** Before something that can't be taken back. */
  toDelete: (
    text: ComponentChildren = 'You will not be able to recover this!',
    confirm = 'Yes, delete it!',
    title = 'Are you sure?',
  ) => yesOrNo({ title, text, confirm, danger: true }),

  /** A note or a reason; never an empty one. */
  text: (title: string, { type, ...words }: Words & Pick<Input, 'type'> = {}) =>
    oneAnswer(title, { type }, { missing: 'You need to write something!', ...words }),

  /** One answer after the other, of which any may stay empty unless its step refuses that. */
  inSteps:
    (steps: Step[]): Asking<string[]> =>
    async () => {
      const answers: string[] = []
      for (const { type, value, refuse, ...words } of steps) {
        const step = { at: answers.length + 1, of: steps.length }
        const reply = await ask({
          ...words,
          step,
          inputs: [{ type, value }],
          refuse: ([typed = '']) => refuse?.(typed, answers),
          confirm: 'Next →',
          cancel: 'Cancel',
        })
        if (!reply) return undefined
        answers.push(...reply)
      }
      return answers
    },

  /** The value of one of the choices. */
  choice: (title: string, choices: NonNullable<Input['choices']>, { placeholder = 'Select', ...words }: Words = {}) =>
    oneAnswer(title, { type: 'select', choices: [{ value: '', label: placeholder }, ...choices] }, words),

  /** The same for a few choices, which all show at once. */
  radio:
    <V extends string>(title: string, choices: readonly { value: V; label: string }[], words: Words): Asking<V> =>
    async () => {
      const answer = await oneAnswer(title, { type: 'radio', choices: [...choices] }, words)()
      return choices.find(each => each.value === answer)?.value
    },

  /** Whether what stands on record was a slip or ceases to be so. `words` say both as the case at hand has them. */
  meant: (title: string, words: Record<Meant, string>, question?: Words) =>
    asking.radio<Meant>(
      title,
      [
        { value: 'change', label: words.change },
        { value: 'slip', label: words.slip },
      ],
      { missing: 'Please choose one of the two.', ...question },
    ),
}

export interface Action<T = unknown, R = unknown> {
  /** Why it can't be done now: said in place of the question. */
  refused?: Saying | false
  ask?: Asking<T>
  /** The records that others get, or that count, as they are stored: whoever has unsaved changes to them is asked first. */
  sends?: readonly string[]
  /** Nobody can change them afterwards. */
  settles?: boolean
  run: (answer: T) => Promise<R>
  /** Said for as long as it runs. */
  wait?: Saying
  /** Said once it is done; under "Success!" unless it brings a title. */
  done?: Saying | ((result: R, answer: T) => Saying)
  /** Said before the error's own text; under "Error!" unless it brings a title. */
  failed?: Saying
  /** Tells the outcome in passing rather than in a dialog. */
  toast?: boolean
  /** What follows success, such as leaving the page. It doesn't once the person is elsewhere. */
  after?: (result: R) => void
  /** What it sends, and how it is told from others, as with `useTask`. */
  entry?: Pick<Entry, 'key' | 'sending'>
  name?: string
  label?: string
  /** The person reads first what it does beside what was asked for. */
  isShownFirst?: boolean
  /** It sends one thing after the other, as with `useTask`. */
  inParts?: boolean
}

const mayLeaveOut = (settles: boolean | undefined) =>
  asking.sure(
    `What you entered here has not been saved${settles ? ', and can’t be after this' : ', so others get it as it was before'}.`,
    'Go on without it',
    'Without your changes?',
  )()

async function perform<T, R>(
  { refused, ask, sends = [], settles, run, wait, done, failed = 'Problem : ', after, ...how }: Action<T, R>,
  isShown: () => boolean,
) {
  const about = tappedAbout()
  const tellOf = (kind: 'success' | 'error', words: readonly [string, string]) =>
    how.toast ? say(kind, words) : void tell(...words, about)
  if (refused) {
    tellOf('error', titled(refused, 'Error!'))
    return false
  }
  const answer = (await ask?.()) as T
  if (ask && answer === undefined) return false
  if (hasUnsaved(sends) && !(await mayLeaveOut(settles))) return false

  const waiting = wait ? say('info', wait, 'info') : 0
  let result: R
  try {
    result = await run(answer)
  } catch (error) {
    if (isSeenOnly(error)) return false
    const [title, text] = titled(failed, 'Error!')
    tellOf('error', [title, sentences(text, textOf(error))])
    return false
  } finally {
    dismiss(waiting)
  }
  if (settles) forgetUnsaved(sends)
  if (done) tellOf('success', titled(typeof done === 'function' ? done(result, answer) : done, 'Success!'))
  if (isShown()) after?.(result)
  return true
}

/** Asks, does and tells the outcome. For a plain button there are `ActionButton` and `DeleteButton`. */
export function useAction<T, R>(action: Action<T, R>): Task<[]> {
  const display = useDisplay()
  const { entry, name, label, isShownFirst, inParts } = action
  return useTask(() => perform(action, display()), { entry, name, label, isShownFirst, inParts })
}
