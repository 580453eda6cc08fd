import type { Day } from '../../../contract/days.ts'

/** Said to people: the request can't or won't be served. */
export class Refused extends Error {
  constructor(
    text = 'You are not authorised',
    readonly refused = true,
  ) {
    super(text)
  }
}

/** Keeps why it refuses for the log: the asker could learn from it what isn't theirs to know. */
export const barred = (reason: string) => Object.assign(new Refused(), { cause: reason })

/** Says what is wrong with a request that the asker has every right to make. */
export const wrong = (text: string) => new Refused(text, false)

/** Somebody else was first: what the asker knows of the matter no longer holds. */
export class Overtaken extends Refused {
  constructor(text = 'Somebody else has just changed this, so nothing was saved. Please look at it as it is now.') {
    super(text, false)
  }
}

/** Refuses with the first thing that a form would have said at its fields, if it would have said any. */
export function refuseFor(problems: Partial<Record<string, string>> | undefined) {
  const problem = Object.values(problems ?? {}).find(Boolean)
  if (problem) throw wrong(problem)
}

/** For a method that is asked about the days from one to another. One that is empty sets no bound. */
export function assertPeriod(from: Day, to: Day) {
  if (from && to && to < from) throw wrong('The period would end before it starts.')
}

/** For whoever runs the server; while it is developed, also where and why somebody wasn't authorised. */
export function log(error: unknown) {
  if (!(error instanceof Refused) || (error.refused && process.env.NODE_ENV === 'development')) console.error(error)
}
