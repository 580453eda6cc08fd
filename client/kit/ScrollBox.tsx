import type { ComponentChildren } from 'preact'

interface Props {
  /** What it holds, for whoever comes to it by the keyboard. */
  label: string
  /** With its greatest height, such as "max-h-80". */
  class: string
  children: ComponentChildren
}

/** Something long that scrolls in its place, by the arrow keys too. A shadow tells that there is more. */
export const ScrollBox = ({ label, class: more, children }: Props) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: keys scroll only what has the focus
  <section class={`scroll-box ${more}`} aria-label={label} tabIndex={0}>
    {children}
  </section>
)
