/*
 * Moves a text through one line from right to left, or lets it rest in a scroll box. One signal
 * decides which of the two is rendered, the button flips it, and the effect animates the moving
 * one.
 */
import { useSignal } from '@preact/signals'
import { Pause, Play } from 'lucide-preact'
import { useEffect, useRef } from 'preact/hooks'
import { IconButton } from './Button.tsx'
import { Html } from './Html.tsx'
import { ScrollBox } from './ScrollBox.tsx'

const pixelsInSecond = 60

/** A text that passes by in one line. Whoever stops it, or wants less motion, reads it standing still. */
export function Ticker({ of }: { of: string }) {
  const moves = useSignal(!matchMedia('(prefers-reduced-motion: reduce)').matches)
  const line = useRef<HTMLDivElement>(null)

  useEffect(() => {
    if (!moves.value) return
    const text = line.current!
    const room = text.parentElement!.clientWidth
    // One pass goes from the right edge until the text's end has left. With a room of 300 and a
    // text of 900 it is 1200 pixels in 20 seconds, begun at 300 / 1200, where the offset is 0.
    const way = room + text.scrollWidth
    const run = text.animate(
      { translate: [`${room}px`, `${-text.scrollWidth}px`] },
      // It begins where it can be read.
      { duration: (way / pixelsInSecond) * 1000, iterationStart: room / way, iterations: Infinity },
    )
    return () => run.cancel()
  }, [of, moves.value])

  return (
    <div class="flex items-center gap-2">
      <div class="grow overflow-hidden">
        {moves.value ? (
          <div ref={line} class="w-max [&_*]:inline [&_*]:whitespace-nowrap!">
            <Html of={of} />
          </div>
        ) : (
          <ScrollBox label="The text at rest" class="max-h-16 bg-transparent! bg-none!">
            <Html of={of} />
          </ScrollBox>
        )}
      </div>
      <IconButton
        icon={moves.value ? Pause : Play}
        label={moves.value ? 'Stop the text' : 'Let the text pass by'}
        onClick={() => (moves.value = !moves.value)}
      />
    </div>
  )
}
