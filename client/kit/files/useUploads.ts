import { type Signal, signal, useSignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'
import type { StoredFile, UploadStep } from '../../../contract/fields.ts'
import { type Copy, copiesFor, store } from '../../core/service/uploads.ts'
import { textOf, toast } from '../../core/work/notices.ts'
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
  /** Its field has gone. */
  abandon(): void
}

/** For a file whose field has gone before it arrived. The answer keeps a submit that waits for it from going on. */
export function leftBehind({ name }: File) {
  toast.error(`Nothing was saved: ${name} was still on its way when you left. Please add it again.`, 'Error!')
  return false
}

/**
 * Looks at all files as soon as they are chosen, and sends them, one after the other. The form waits until each is stored or
 * taken off the list. One that is unfit stops every submit until then.
 */
export function useUploads(
  steps: readonly UploadStep[],
  hold: InputProps<unknown>['hold'],
  keep: (stored: StoredFile[]) => void,
) {
  const all = useSignal<Sending[]>([])
  const looks = useRef<Promise<unknown>>(Promise.resolve())
  const queue = useRef(Promise.resolve())
  const newest = useRef(keep)
  newest.current = keep
  useEffect(
    () => () => {
      for (const one of all.peek()) one.abandon()
    },
    [],
  )

  const begin = (file: File, settle: (goesOn?: boolean) => void, refuse: (why: unknown) => void) => {
    const stop = new AbortController()
    const look = async () => {
      try {
        one.copies = await copiesFor(file, steps)
      } catch (error) {
        one.problem.value = textOf(error)
        refuse(error)
      }
    }
    const looked = looks.current.then(look)
    looks.current = looked
    const run = async () => {
      await looked
      if (!one.copies || stop.signal.aborted) return
      one.problem.value = undefined
      try {
        const { signal } = stop
        newest.current(await store(one.copies, { signal, onProgress: share => (one.share.value = share) }))
        one.remove()
      } catch (error) {
        one.problem.value = textOf(error)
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
        settle()
      },
      abandon: () => {
        // One that is unfit was never on its way.
        if (one.copies || !one.problem.peek()) settle(leftBehind(file))
        one.remove()
      },
    }
    all.value = [...all.peek(), one]
    one.again()
  }
  return {
    sending: all.value,
    send(file: File) {
      let letGo: (hasArrived?: boolean) => void
      const gone = new Promise<boolean | undefined>(resolve => (letGo = resolve))
      const work = new Promise<boolean | undefined>((resolve, refuse) =>
        begin(
          file,
          goesOn => {
            resolve(goesOn)
            letGo(goesOn)
          },
          refuse,
        ),
      )
      hold(file.name, work, gone)
    },
  }
}
