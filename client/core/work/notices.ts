import { signal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { personal } from '../person/state.ts'
import { tappedAbout } from './taps.ts'

/** What the application tells and asks people outside of its screens. The kit draws it. */

export interface Toast {
  id: number
  kind: 'success' | 'info' | 'warning' | 'error'
  title: string
  text: string
}

/** Opens what the person is to answer today. The bottom bar offers it until that is done. */
export const pending = personal<(() => void) | undefined>(undefined)

/** Opens the answer of today again, for who has said it wrongly. */
export const answered = personal<(() => void) | undefined>(undefined)

export const toasts = signal<Toast[]>([])
let ids = 0

function show(kind: Toast['kind']) {
  return (text: string, title = '') => {
    const toast = { id: ++ids, kind, title, text }
    // The same words twice are one message that came twice.
    toasts.value = [...toasts.peek().filter(other => other.text !== text || other.title !== title), toast].slice(-4)
    setTimeout(() => dismiss(toast.id), kind === 'error' ? 8000 : 4000)
    return toast.id
  }
}

export const dismiss = (id: number) => {
  toasts.value = toasts.peek().filter(toast => toast.id !== id)
}

export const toast = { success: show('success'), info: show('info'), warning: show('warning'), error: show('error') }

const errorsShown = () => toasts.peek().flatMap(({ id, kind }) => (kind === 'error' ? id : []))

/** Runs what people try, perhaps several times. The errors that a try ended with go when the next one begins. */
export function useTries() {
  const earlier = useRef<number[]>([])
  return async <T>(work: () => Promise<T>): Promise<T> => {
    earlier.current.forEach(dismiss)
    const others = errorsShown()
    try {
      return await work()
    } finally {
      earlier.current = errorsShown().filter(id => !others.includes(id))
    }
  }
}

/** What is said of an outcome: a text, or a title and a text. */
export type Saying = string | readonly [title: string, text: string]
export const oops = ['Oops...', 'Something went wrong! '] as const

export const titled = (saying: Saying, title = '') => (typeof saying === 'string' ? ([title, saying] as const) : saying)

/** Says it in passing, under this title unless it brings one. */
export function say(kind: keyof typeof toast, saying: Saying, title?: string) {
  const [head, text] = titled(saying, title)
  return toast[kind](text, head)
}

/** The text of whatever was thrown. */
export const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** One sentence after the other. A mark that the first ends with stays as it is. */
export const sentences = (first: string, next: string) => `${first.trim().replace(/[^\p{P}]$/u, '$&.')} ${next}`.trim()

export interface Question {
  title?: string
  text?: ComponentChildren
  confirm?: string
  /** No cancel button when missing. */
  cancel?: string
  /** A question with an answer of its own: what to type or choose. */
  inputs?: Input[]
  /** Says why these answers won't do. */
  refuse?: (answers: string[]) => string | undefined
  danger?: boolean
  /** No stray key or press beside the dialog closes it. Without a cancel button it shows something only once: only "OK" does. */
  firm?: boolean
  /** Where it stands among several questions in a row, from 1. */
  step?: { at: number; of: number }
  /** Whom or what it is about, where that isn't what the pressed button stands with. */
  about?: string
}

export interface Input {
  label?: string
  type?: 'text' | 'password' | 'number' | 'date' | 'time' | 'datetime-local' | 'textarea' | 'select' | 'radio'
  value?: string
  /** Says what may be mistyped about it. It can be meant. */
  oddIn?: (typed: string) => string | undefined
  placeholder?: string
  /** A phone offers its keys for numbers, and the text stays as it is typed. */
  inputMode?: 'decimal'
  choices?: { value: string; label: string }[]
}

export interface AskedQuestion extends Question {
  id: number
  answer(answers: string[] | undefined): void
}

export const questions = signal<AskedQuestion[]>([])

/** Asks in a dialog. Resolves to the answers in order, or to undefined when it was cancelled. */
export const ask = (question: Question): Promise<string[] | undefined> =>
  new Promise(resolve => {
    const id = ++ids
    const answer = (answers: string[] | undefined) => {
      questions.value = questions.peek().filter(other => other.id !== id)
      resolve(answers)
    }
    questions.value = [...questions.peek(), { about: tappedAbout(), ...question, id, answer }]
  })

/** Tells something that must be read. */
export const tell = (title: string, text?: ComponentChildren, about?: string) =>
  ask({ title, text, confirm: 'OK', about }).then(() => {})
