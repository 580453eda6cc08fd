import { personal } from '../person/state.ts'
import { place } from './router.ts'

/** For a choice that several parts of a page share, such as a filter. The next visit begins anew; Back finds it as it was. */
export function perVisit<T>(start: T) {
  const chosen = personal<{ visit: number; value: T } | undefined>(undefined)
  return {
    get value(): T {
      return chosen.value?.visit === place.value.visit ? chosen.value.value : start
    },
    set value(value: T) {
      chosen.value = { visit: place.peek().visit, value }
    },
  }
}
