import { useSignal } from '@preact/signals'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import { schoolDay } from '../../../contract/clock.ts'
import type { Answer, Method, Methods } from '../../../contract/index.ts'
import { visited } from '../person/state.ts'
import { sentences, textOf, toast } from '../work/notices.ts'
import { question as askFor, connected, overtaken } from './connection.ts'
import { ServiceError } from './press.ts'

/** Something that a screen has asked the service for: an answer, or the records of a subscription. */
export interface Asked {
  busy: boolean
  /** Why it was refused or has failed. */
  error: string | undefined
  /** Asks again; what is shown stays until the new answer comes. */
  again(): void
}

export interface Answered<T> extends Asked {
  /** The newest answer to the present question; undefined until it is here. */
  value: T | undefined
}

/** Arguments of which some may still be on their way. */
export type NotYetKnown<A extends unknown[]> = { [I in keyof A]: A[I] | undefined }

/**
 * What a method of the service answers, kept up to date with its arguments. Only the newest question counts, and an
 * answer to another question never shows. An argument that isn't known yet (undefined) leaves the question unasked.
 */
export function useAnswer<M extends Method>(
  method: M,
  ...args: NotYetKnown<Parameters<Methods[M]>>
): Answered<Answer<M>> {
  const question = args.some(arg => arg === undefined) ? undefined : JSON.stringify([method, args, visited.value])
  const answer = useSignal<{ question?: string; value?: Answer<M>; error?: string; lost?: boolean; busy: boolean }>({
    busy: false,
  })
  const turn = useSignal(0)
  // What is asked about today is asked again on a page that stays open overnight.
  const day = schoolDay()

  // A question that the connection lost is asked again when it is back.
  useEffect(() => {
    if (connected.value && answer.peek().lost) turn.value++
  }, [connected.value])

  // Asked before the page is painted: the service works meanwhile.
  useLayoutEffect(() => {
    if (!question) return
    let newest = true
    const before = answer.peek().question === question ? answer.peek().value : undefined
    answer.value = { question, value: before, busy: true }
    askFor(method, ...(args as Parameters<Methods[M]>)).then(
      value => {
        if (newest) answer.value = { question, value, busy: false }
      },
      (error: unknown) => {
        if (!newest) return
        const lost = error instanceof ServiceError && error.lost
        answer.value = { question, error: textOf(error), lost, busy: false }
        if (!lost) toast.error(sentences('Error', textOf(error)), 'Error!')
      },
    )
    return () => {
      newest = false
    }
  }, [question, turn.value, overtaken.value, day])

  const isCurrent = answer.value.question === question
  const { value, error, busy }: typeof answer.value = isCurrent ? answer.value : { busy: question !== undefined }
  return { value, error, busy, again: () => turn.value++ }
}

/**
 * Asks again when the records that an answer was made of are no longer those that arrived: what somebody records elsewhere
 * shows here at once. The stamp tells one state of these records from another.
 */
export function useNews(answer: Pick<Asked, 'again'>, arrived: boolean, stamp: unknown) {
  const seen = useRef<{ stamp: unknown }>(undefined)
  useEffect(() => {
    if (!arrived) return
    if (seen.current && seen.current.stamp !== stamp) answer.again()
    seen.current = { stamp }
  }, [arrived, stamp])
}
