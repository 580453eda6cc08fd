import { useEffect, useRef } from 'preact/hooks'
import type { Answered } from '../../core/service/answers.ts'

/**
 * Asks again when the records that an answer was made of are no longer those that arrived: what somebody records elsewhere
 * shows here at once. The stamp tells one state of these records from another.
 */
export function useNews(answer: Answered<unknown>, arrived: boolean, stamp: unknown) {
  const seen = useRef<{ stamp: unknown }>(undefined)
  useEffect(() => {
    if (!arrived) return
    if (seen.current && seen.current.stamp !== stamp) answer.again()
    seen.current = { stamp }
  }, [arrived, stamp])
}
