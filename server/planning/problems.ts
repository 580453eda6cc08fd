import { wrong } from '../core/access.ts'

/** Refuses with what a form would have said at its field. */
export function assertNone(problem: Record<string, string> | undefined) {
  if (problem) throw wrong(Object.values(problem).join('. '))
}
