/*
 * Tells how a gateway payment ended and leads onward. On the phone it only advises closing the
 * window; in a browser it links to the fees of the student whom studentLeft remembers from before
 * the browser went away.
 */
import { CircleAlert, CircleCheck } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { inPhone } from '../../core/device/index.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { studentLeft } from './paying.ts'

interface Props {
  /**
   * Left out, it counts as failed: the alert icon and the advice to retry appear.
   */
  paid?: boolean
  title: string
  /** Leads back to the fees. */
  link: string
  children?: ComponentChildren
}

/** Where the browser arrives after a gateway. */
export function Returned({ paid, title, link, children }: Props) {
  const Icon = paid ? CircleCheck : CircleAlert
  return (
    <section class="mx-auto grid max-w-md justify-items-center gap-4 px-4 py-10">
      <Icon size={48} class={paid ? 'text-success' : 'text-error'} />
      <h1 class="wrap-anywhere text-center font-semibold text-lg">{title}</h1>
      {children}
      {inPhone ? (
        <p>{paid ? 'Close this window or tab' : 'Close this window/tab and retry'}</p>
      ) : (
        <a class="btn btn-primary py-2" href={linkTo('/stdFeeInfo', { student: studentLeft() })}>
          {link}
        </a>
      )}
    </section>
  )
}
