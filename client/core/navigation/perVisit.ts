import { type Day, today } from '../../../contract/days.ts'
import { choosing } from '../device/clock.ts'
import { personal } from '../person/state.ts'
import { address } from './router.ts'

/** For a choice that several parts of a page share, such as a filter. The next visit begins anew; Back finds it as it was. */
export function perVisit<T>(start: T) {
  const chosen = personal<{ visit: number; value: T } | undefined>(undefined)
  return {
    get value(): T {
      return chosen.value?.visit === address.value.visit ? chosen.value.value : start
    },
    set value(value: T) {
      chosen.value = { visit: address.peek().visit, value }
    },
  }
}

/** The day that a page is about, today to begin with. What is entered there goes to that day, so it outlives a look elsewhere. */
export function dayPerVisit() {
  const chosen = perVisit<Day | undefined>(undefined)
  return Object.assign(choosing(chosen), {
    /** It doesn't turn any more: what is entered on the page is for this day. */
    keep() {
      chosen.value ??= today()
    },
  })
}
