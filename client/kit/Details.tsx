import type { ComponentChildren } from 'preact'

export type Line = readonly [label: string, value: ComponentChildren]

interface Props {
  /** Lines that don't apply may be left out with `false`. */
  of: readonly (Line | false | undefined)[]
  /** Lines without a value take no room. */
  sparse?: boolean
}

const isEmpty = (value: ComponentChildren) => !value && value !== 0

/** A colon after a blank would get a line of its own. */
const withItsColon = (label: string) => label.replace(/ :\s*$/, '\u00a0:')

/** Labels and what stands behind them, or below where the page is enlarged so far that figures would break. */
export const Details = ({ of, sparse }: Props) => (
  <dl class="grid grid-cols-[fit-content(45%)_minmax(0,1fr)] gap-x-4 gap-y-1.5 text-sm max-[17rem]:grid-cols-1">
    {of.map(
      (line, index) =>
        line &&
        !(sparse && isEmpty(line[1])) && (
          <div key={index} class="contents">
            <dt class="min-w-24 text-base-content/70">{withItsColon(line[0])}</dt>
            <dd class="wrap-anywhere font-medium">{line[1]}</dd>
          </div>
        ),
    )}
  </dl>
)

/** Longer texts under their headings, as far as there are any. */
export const Texts = ({ of }: { of: readonly Line[] }) => (
  <div class="grid gap-4 empty:hidden">
    {of.map(
      ([title, text]) =>
        !isEmpty(text) && (
          <section key={title}>
            <h3 class="mb-1 font-semibold">{title}</h3>
            <div class="wrap-anywhere text-sm">{text}</div>
          </section>
        ),
    )}
  </div>
)
