import type { ComponentChildren } from 'preact'

/** A coloured mark, with or without words. `name` says what the colour stands for. */
export const Dot = ({ colour, name, children }: { colour: string; name?: string; children?: ComponentChildren }) => (
  <span class="inline-flex items-center gap-1.5">
    <span
      class="size-3.5 shrink-0 rounded-full ring-1 ring-base-content/40"
      style={{ background: colour }}
      role="img"
      aria-label={name ?? colour}
      title={name}
    />{' '}
    {children}
  </span>
)
