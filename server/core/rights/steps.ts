import { isParty, type Steps } from '../../../contract/steps.ts'
import { Refused, wrong } from './access.ts'

/** The state that a step leads to, if it is for one of these parties to take and the record is ready for it. */
export function takeStep<S extends Steps, Name extends keyof S & string>(
  steps: S,
  name: Name,
  state: string,
  parties: readonly string[],
): S[Name]['to'] {
  const step = Object.hasOwn(steps, name) ? steps[name] : undefined
  if (!step || !isParty(step, parties)) throw new Refused()
  if (!step.from.includes(state)) throw wrong(`This can't be done while the status is "${state}".`)
  return step.to
}
