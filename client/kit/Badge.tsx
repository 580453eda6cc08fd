import type { ComponentChildren } from 'preact'

const tones = {
  plain: '',
  good: 'badge-success',
  waiting: 'badge-warning',
  bad: 'badge-error',
  info: 'badge-info',
}
export type Tone = keyof typeof tones

/** A status in a word or two. The words say it; the colour only helps. */
export const Badge = ({ tone = 'plain', children }: { tone?: Tone; children: ComponentChildren }) => (
  <span class={`badge badge-soft whitespace-nowrap ${tones[tone]}`}>{children}</span>
)

/** Points that somebody has earned; none don't show. */
export const Points = ({ of }: { of: number | undefined }) => (of ? <Badge tone="good">{of}</Badge> : null)
