import { wrong } from '../core/access.ts'

/** Refuses with the words that the form would have said at a field. */
export function refuse(problems: Partial<Record<string, string>> | undefined) {
  const [problem] = Object.values(problems ?? {})
  if (problem) throw wrong(problem)
}
