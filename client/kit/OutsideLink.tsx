import type { ComponentChildren } from 'preact'
import { isSafe, openLinkRule } from '../core/navigation/links.ts'

interface Props {
  to: string
  class?: string
  /** What stands there in place of the address. */
  children?: ComponentChildren
}

const open = openLinkRule({ guard: false, leave: [], meetings: true })

/** A link to an address that somebody typed. One that doesn't lead out of the application is nothing but text. */
export const OutsideLink = ({ to, class: look = 'link link-primary wrap-anywhere', children = to }: Props) =>
  isSafe(to) ? (
    <a class={look} href={to} target="_blank" rel="noreferrer" onClick={open}>
      {children}
    </a>
  ) : (
    <span>{to}</span>
  )
