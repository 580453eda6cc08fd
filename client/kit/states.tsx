import { Inbox, type LucideIcon, Pointer, WifiOff } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { address, listHere } from '../core/navigation/router.ts'
import type { Answered, Asked } from '../core/service/answers.ts'
import { offline } from '../core/service/connection.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from './Button.tsx'

/** Something is on its way: the shape of what will stand there, and for those who can't see it the word. */
export const Loading = ({ rows = 3 }: { rows?: number }) =>
  offline.value ? (
    <div class="grid justify-items-center gap-2 py-8 text-center text-base-content/70" role="status">
      <WifiOff size={28} class="opacity-60" />
      <p>Waiting for the connection. This shows as soon as it is back.</p>
    </div>
  ) : (
    <div class="grid gap-3 py-2" role="status">
      <span class="sr-only">..Loading..</span>
      {Array.from({ length: rows }, (_, row) => (
        <div key={row} class="skeleton h-10" />
      ))}
    </div>
  )

export const Placeholder = ({ icon: Icon, children }: { icon: LucideIcon; children: ComponentChildren }) => (
  <div class="grid justify-items-center gap-2 py-8 text-center text-base-content/70">
    <Icon size={28} class="opacity-60" />
    <p class="text-center">{children}</p>
  </div>
)

/** There is nothing to show: what is missing, and perhaps what to do about it. */
export const NoData = ({ children }: { children?: ComponentChildren }) => (
  <Placeholder icon={Inbox}>{children ?? _('noData', 'No Data available')}</Placeholder>
)

/** Under a chooser. Unlike `NoData`, it doesn't say that there is nothing: nobody has asked yet. */
export const ToChoose = ({ children }: { children: ComponentChildren }) => (
  <Placeholder icon={Pointer}>{children}</Placeholder>
)

/** Under the words of an empty page: leads to where its subject is chosen. */
export const WayTo = ({ href, children }: { href: string; children: ComponentChildren }) => (
  <a class="btn btn-soft mx-auto mt-3 flex w-fit" href={href}>
    {children}
  </a>
)

/** On the page of a record that isn't there, or no longer. */
export const NotThere = ({ of }: Pick<MissingProps, 'of'>) => (
  <Missing of={of}>
    No Details {address.value.route?.chosenIn && <WayTo href={listHere()}>Choose from the list</WayTo>}
  </Missing>
)

interface MissingProps {
  /** From useSubscription or useAnswer. */
  of: Asked | Asked[]
  /** How high the skeleton is. */
  rows?: number
  children?: ComponentChildren
}

/**
 * Stands where records or an answer would, and says why they don't: refused or failed, on their way, or there are none.
 *
 *     {books.length ? <Books of={books} /> : <Missing of={subscription}>No books are lent</Missing>}
 */
export function Missing({ of, rows, children }: MissingProps) {
  const all = [of].flat()
  const failed = all.find(each => each.error !== undefined)
  if (failed)
    return (
      <div class="alert alert-error alert-soft" role="alert">
        <span class="grow">{failed.error}</span>
        <Button look="soft" onClick={failed.again}>
          Try again
        </Button>
      </div>
    )
  return all.some(each => each.busy) ? <Loading rows={rows} /> : <NoData>{children}</NoData>
}

/** Its content once the records are here, however few; until then, why they aren't. */
export const Arrived = ({ of, rows, children }: MissingProps) =>
  [of].flat().some(each => each.busy || each.error !== undefined) ? <Missing of={of} rows={rows} /> : children

/** What a question to the service has come to: on its way, failed, or its answer. Nothing while it isn't asked. */
export function Shown<T>({ of, children }: { of: Answered<T>; children: (value: T) => ComponentChildren }) {
  return of.value === undefined ? <Arrived of={of} /> : children(of.value)
}
