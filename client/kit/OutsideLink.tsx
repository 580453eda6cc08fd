import type { ComponentChildren } from 'preact'
import { isSafe, openLinkRule, withScheme } from '../core/navigation/links.ts'

interface Props {
  to: string
  class?: string
  /** What stands there in place of the address. */
  children?: ComponentChildren
}

const open = openLinkRule({ guard: false, leave: [], meetings: true })

/** A link to an address that somebody typed. One that doesn't lead out of the application is nothing but text. */
export function OutsideLink({ to, class: look = 'link link-primary wrap-anywhere', children = to }: Props) {
  const address = withScheme(to)
  if (!isSafe(address)) return <span>{to}</span>
  return (
    <a class={look} href={address} target="_blank" rel="noreferrer" onClick={open}>
      {children}
    </a>
  )
}
