import { useSignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'
import { connected } from '../core/service/connection.ts'
import { toast } from '../core/work/notices.ts'

/** Draws the screen anew every so many seconds: for what grows old by itself. Answers how often it has. */
export function useTicks(seconds: number) {
  const ticks = useSignal(0)
  useEffect(() => {
    const timer = setInterval(() => ticks.value++, seconds * 1000)
    return () => clearInterval(timer)
  }, [seconds])
  return ticks.value
}

/**
 * Has devices asked where they are: at once, every so many seconds, and when the connection is back. Nothing is asked while
 * `about` is missing. A failure is said once, until it has worked again.
 */
export function useRefresh(seconds: number, about: string | undefined, refresh: (about: string) => Promise<unknown>) {
  const ticks = useTicks(seconds)
  const isFailing = useRef(false)
  useEffect(() => {
    if (!about || !connected.value) return
    refresh(about).then(
      () => (isFailing.current = false),
      () => {
        if (!isFailing.current) toast.info('problem', 'Info')
        isFailing.current = true
      },
    )
  }, [ticks, about, connected.value])
}
