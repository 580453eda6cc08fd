import { Inbox } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Answered } from '../core/answers.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from './Button.tsx'

/** Something is on its way: the shape of what will stand there, and for those who can't see it the word. */
export const Loading = ({ rows = 3 }: { rows?: number }) => (
  <div class="grid gap-3 py-2" role="status">
    <span class="sr-only">..Loading..</span>
    {Array.from({ length: rows }, (_, row) => (
      <div key={row} class="skeleton h-10" />
    ))}
  </div>
)

/** There is nothing to show: what is missing, and perhaps what to do about it. */
export const NoData = ({ children }: { children?: ComponentChildren }) => (
  <div class="grid justify-items-center gap-2 py-8 text-base-content/70">
    <Inbox size={28} class="opacity-60" />
    <p>{children ?? _('noData', 'No Data available')}</p>
  </div>
)

/** What a question to the service has come to: on its way, failed, or its answer. */
export function Shown<T>({ of, children }: { of: Answered<T>; children: (value: T) => ComponentChildren }) {
  if (of.value !== undefined) return <>{children(of.value)}</>
  if (of.error)
    return (
      <div class="alert alert-error alert-soft" role="alert">
        <span class="grow">{of.error}</span>
        <Button look="soft" onClick={of.again}>
          Try again
        </Button>
      </div>
    )
  return of.busy ? <Loading /> : null
}
