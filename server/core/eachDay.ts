import type { Day } from '../../contract/days.ts'
import { today } from '../../contract/days.ts'

/**
 * Does the work of a day, now and on each that comes. A timer stands still while the machine sleeps, so one that waited for
 * midnight would be hours late: this one looks at the clock each minute.
 */
export async function eachDay(work: () => Promise<void>) {
  let done: Day | undefined
  async function look() {
    const day = today()
    if (day === done) return
    done = day
    await work()
  }
  setInterval(look, 60_000).unref()
  await look()
}
