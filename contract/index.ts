import type { AnswerOf, PassedTo, ReceivedFor } from './args.ts'
import type { Change } from './change.ts'
import { joined } from './joined.ts'
import type { Meant } from './meant.ts'
import type { Outlook } from './outlook.ts'

/**
 * Everything that can be called or subscribed. What isn't here can't be asked for: neither compiler nor server knows it.
 * The client takes only types from this file and from those that it names, so none of them is ever sent to a browser.
 */
const features = [
  await import('./accounts/calls.ts'),
  await import('./admissions/calls.ts'),
  await import('./attendance/calls.ts'),
  await import('./classes/calls.ts'),
  await import('./diary/calls.ts'),
  await import('./fees/calls.ts'),
  await import('./health/calls.ts'),
  await import('./home/calls.ts'),
  await import('./homework/calls.ts'),
  await import('./library/calls.ts'),
  await import('./meetings/calls.ts'),
  await import('./messages/calls.ts'),
  await import('./people/calls.ts'),
  await import('./people/tagCalls.ts'),
  await import('./planning/calls.ts'),
  await import('./quizzes/calls.ts'),
  await import('./reports/calls.ts'),
  await import('./results/calls.ts'),
  await import('./setup/calls.ts'),
  await import('./sheets/calls.ts'),
  await import('./transport/calls.ts'),
  await import('./website/calls.ts'),
  await import('./wellbeing/calls.ts'),
] as const

export const methods = joined(features, 'methods')
export const publications = joined(features, 'publications')

export type Method = keyof typeof methods
export type Publication = keyof typeof publications
export type Answer<M extends Method> = AnswerOf<(typeof methods)[M]>

/** As the client calls them. */
export type Methods = { [M in Method]: (...args: PassedTo<(typeof methods)[M]['args']>) => Answer<M> }
export type Publications = { [P in Publication]: (...args: PassedTo<(typeof publications)[P]['args']>) => void }

/** What their handlers receive. */
export type MethodArguments<M extends Method> = ReceivedFor<(typeof methods)[M]['args']>
export type PublicationArguments<P extends Publication> = ReceivedFor<(typeof publications)[P]['args']>

/** What the service says when it can't or won't do something. */
export interface Refusal {
  text: string
  /** The asker has no right to it. */
  refused?: boolean
  /** The asker would have replaced what others have changed meanwhile, and should see that first. */
  overtaken?: boolean
  /** It was pressed minutes ago, and nothing was done: whoever pressed has to say that it is still meant. */
  late?: boolean
  /** Nothing was done, for the asker hasn't seen yet that it would do this. */
  outlook?: Outlook
}

/** What a press says beside its number. */
export interface Repeated {
  number: string
  /** It was said before: so many milliseconds ago it was made. */
  ago?: number
  isStillMeant?: boolean
  /** Its sender wants to see first what it would do: the mark of the outlook that was shown, or an empty text before that. */
  seen?: string | undefined
}

/** Something that a direct write does to a collection. */
export type Write =
  | { insert: Record<string, unknown> }
  | { update: string; change: Change; was?: Record<string, unknown>; meant?: Meant }
  | { remove: string; meant?: Meant }
