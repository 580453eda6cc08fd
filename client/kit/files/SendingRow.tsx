import { CircleAlert, RotateCw, X } from 'lucide-preact'
import type { Sending } from './useUploads.ts'

/** A file on its way, with how far it is or why it is not. */
export function SendingRow({ of }: { of: Sending }) {
  const { file, share, problem, copies, again, remove } = of
  return (
    <li class="flex min-h-10 items-center gap-2">
      {problem.value ? (
        <>
          <CircleAlert size={18} class="shrink-0 text-error" />
          <span class="grow text-error text-sm wrap-anywhere" role="alert">
            {copies && `${file.name}: `}
            {problem.value}
          </span>
          {copies && (
            <button
              type="button"
              class="btn btn-ghost btn-square"
              aria-label={`Send ${file.name} again`}
              onClick={again}
            >
              <RotateCw size={18} />
            </button>
          )}
        </>
      ) : (
        <label class="grid grow gap-1 text-sm">
          <span class="wrap-anywhere">{file.name}</span>
          <progress class="progress progress-primary" value={share.value} />
        </label>
      )}
      <button type="button" class="btn btn-ghost btn-square" aria-label={`Cancel ${file.name}`} onClick={remove}>
        <X size={18} />
      </button>
    </li>
  )
}
