import { strength } from '../core/service/probe.ts'

const words = ['No connection', 'Slow connection', 'Good connection']

/** Heights of the three bars, the tallest first. */
const barHeights = (now: number) => [2, 1, 0].map(bar => (bar <= now && now > 0 ? 1 + 10 * bar : 1))

/** How strong the connection is, as bars. */
export function Signal() {
  const now = strength.value
  return (
    <span class="inline-flex h-[21px] items-end gap-0.5" role="img" aria-label={words[now]}>
      {barHeights(now).map((height, bar) => (
        <span key={bar} class="w-1.5 rounded-xs bg-current" style={{ height: `${height}px` }} />
      ))}
    </span>
  )
}
