/*
 * Shows one sending as a progress bar or, once it has a problem, as an alert. It reads the signals
 * that `send` updates, so it redraws by itself as they change. Its cancel button stays in both
 * states.
 */
import { CircleAlert, RotateCw, X } from 'lucide-preact'
import { offline } from '../../core/service/connection.ts'
import { IconButton } from '../Button.tsx'
import type { Sending } from './underWay.tsx'

/** A file on its way, with how far it is or why it is not. */
export function SendingRow({ of }: { of: Sending }) {
  // `copies` is no signal, but `send` sets it before any problem that arises in storing. Without
  // copies the preparation itself failed, and trying again would meet the same failure, so no
  // button for it is drawn.
  const { file, share, problem, copies, again, remove } = of
  return (
    <li class="flex min-h-10 items-center gap-2">
      {problem.value ? (
        <>
          <CircleAlert size={18} class="shrink-0 text-error" />
          <span class="grow text-error text-sm wrap-anywhere" role="alert">
            {problem.value}
          </span>
          {copies && <IconButton icon={RotateCw} label={`Send ${file.name} again`} onClick={again} />}
        </>
      ) : (
        <label class="grid grow gap-1 text-sm">
          <span class="wrap-anywhere">
            {file.name}
            {offline.value && ' waits for the connection'}
          </span>
          <progress class="progress progress-primary" value={share.value} />
        </label>
      )}
      <IconButton icon={X} label={`Cancel ${file.name}`} onClick={remove} />
    </li>
  )
}
