/*
 * Two promise chains shared through `all` keep the order: `looked` for preparing files and `sent`
 * for storing them. A sending stands in `all.moving` and is counted in the entry until `remove`,
 * which success and cancelling both go through.
 */
import { signal } from '@preact/signals'
import type { StoredFile, UploadStep } from '../../../contract/fields.ts'
import { account } from '../../core/service/connection.ts'
import { copiesFor, store } from '../../core/service/uploads.ts'
import { awaits } from '../../core/work/entry.ts'
import { textOf } from '../../core/work/notices.ts'
import type { FieldFiles, Sending } from './underWay.tsx'

/**
 * Sends a file as soon as it is chosen. All are looked at first, and then sent one after the other. `keep` gets it stored,
 * perhaps when the field has gone.
 */
export function send(
  { all, field }: Pick<FieldFiles, 'all' | 'field'>,
  file: File,
  steps: readonly UploadStep[],
  keep: (stored: StoredFile[]) => void,
): Sending {
  const stop = new AbortController()
  const looked = all.looked.then(() => copiesFor(file, steps))
  // A failure is swallowed here so that the next file still gets its turn; `run` meets it through
  // `looked`.
  all.looked = looked.catch(() => {})
  const run = async (before: Promise<unknown>) => {
    try {
      one.copies = await looked
      await before
      // A file cancelled while it waited in line is not stored.
      stop.signal.throwIfAborted()
      one.problem.value = undefined
      keep(await store(one.copies, { signal: stop.signal, onProgress: share => (one.share.value = share) }))
      // Only after `keep`, so the entry waits until the field has its file.
      one.remove()
    } catch (error) {
      if (stop.signal.aborted) return
      one.problem.value = one.copies ? `${file.name}: ${textOf(error)}` : textOf(error)
      throw new Error(one.problem.value)
    }
  }
  const begin = () => {
    const work = run(all.sent)
    all.sent = work.catch(() => {})
    return work
  }
  const one: Sending = {
    field,
    file,
    share: signal(0),
    problem: signal(undefined),
    work: Promise.resolve(),
    // Joins the end of the line again, with the copies already made.
    again: () => {
      one.work = begin()
    },
    remove: () => {
      // The signal also marks a finished sending, so the entry is counted down only once.
      if (stop.signal.aborted) return
      stop.abort()
      leave()
      awaits(all.entry, -1)
      all.moving.value = all.moving.peek().filter(other => other !== one)
    },
  }
  // Chosen again, it is no longer lost.
  all.takeOff(file.name)
  all.moving.value = [...all.moving.peek(), one]
  awaits(all.entry, 1)
  const person = account.peek()
  // The callback runs at once with the same person, so nothing is removed before `leave` is set. A
  // change of account later cancels the sending.
  const leave = account.subscribe(id => id !== person && one.remove())
  one.again()
  return one
}
