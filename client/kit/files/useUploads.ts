import { type Signal, signal, useSignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'
import type { StoredFile, UploadStep } from '../../../contract/fields.ts'
import { textOf } from '../../core/notices.ts'
import { type Copy, copiesFor, store } from '../../core/uploads.ts'
import type { InputProps } from '../form/input.ts'

/** A chosen file on its way to storage. */
export interface Sending {
  file: File
  /** How much has been sent, from 0 to 1. */
  share: Signal<number>
  problem: Signal<string | undefined>
  /** Missing until the file has been found fit to be sent. */
  copies?: Copy[]
  again(): void
  remove(): void
}

/**
 * Sends files, one after the other. The form waits until each is stored or taken off the list: one that was lost on the
 * way is not forgotten.
 */
export function useUploads(
  steps: readonly UploadStep[],
  hold: InputProps<unknown>['hold'],
  keep: (stored: StoredFile[]) => void,
) {
  const all = useSignal<Sending[]>([])
  const queue = useRef(Promise.resolve())
  const newest = useRef(keep)
  newest.current = keep
  useEffect(
    () => () => {
      for (const one of all.peek()) one.remove()
    },
    [],
  )

  const begin = (file: File, settled: () => void) => {
    const stop = new AbortController()
    const run = async () => {
      if (stop.signal.aborted) return
      one.problem.value = undefined
      try {
        one.copies ??= await copiesFor(file, steps)
        const { signal } = stop
        newest.current(await store(one.copies, { signal, onProgress: share => (one.share.value = share) }))
        one.remove()
      } catch (error) {
        one.problem.value = textOf(error)
        if (!one.copies) settled()
      }
    }
    const one: Sending = {
      file,
      share: signal(0),
      problem: signal(undefined),
      again: () => {
        queue.current = queue.current.then(run)
      },
      remove: () => {
        stop.abort()
        all.value = all.peek().filter(other => other !== one)
        settled()
      },
    }
    all.value = [...all.peek(), one]
    one.again()
  }
  return {
    sending: all.value,
    send: (file: File) => hold(new Promise<void>(settled => begin(file, settled))),
  }
}
