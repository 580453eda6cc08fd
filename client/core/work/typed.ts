import { plainText } from '../../../contract/markup.ts'
import { asking } from './actions.ts'
import { useKept } from './entry.ts'

/** With what stood there when the person began to type. */
interface Entry {
  value: string
  was: string
}

/**
 * What people type into places that follow the school's record, as in a grid: each place shows the record until somebody
 * types there. `about` is as for `useKept`; `stored` tells what the record says in a place.
 */
export function useTyped(about: Parameters<typeof useKept>[0], stored: (place: string) => string) {
  const entered = useKept<Record<string, Entry>>(about, {}, all =>
    Object.entries(all).some(([place, { value }]) => value !== stored(place)),
  )
  const shown = (place: string) => entered.value[place]?.value ?? stored(place)
  return {
    /** For the task that sends all of it at once. */
    entry: entered,
    stored,
    shown,
    isUnsent: (place: string) => shown(place) !== stored(place),
    /** The places in which the person has typed. */
    get places() {
      return Object.keys(entered.value)
    },
    enter(place: string, value = '') {
      const before = entered.value[place]
      // An entry that the record has taken over is saved: typing on begins a new one.
      const was = before && before.value !== stored(place) ? before.was : stored(place)
      entered.value = { ...entered.value, [place]: { value, was } }
    },
    /** Asks before an entry takes the place of something that others have written there since the person began. */
    async mayReplace(places: string[], nameOf = (_place: string) => '') {
      const theirs = places.filter(place => {
        const entry = entered.value[place]
        return entry && ![entry.was, entry.value].includes(stored(place))
      })
      if (!theirs.length) return true
      const said = theirs.slice(0, 5).map(place => `${nameOf(place)}“${plainText(stored(place))}”`)
      const text = `Somebody else has entered this meanwhile: ${said.join(', ')}. Yours would take its place.`
      return !!(await asking.sure(text, 'Yes, replace it!')())
    },
    /** From now on the school's record shows, also when it is changed on another device. Later typing stays. */
    sent(values: Record<string, string>) {
      const later = Object.entries(entered.value).filter(([place, { value }]) => values[place] !== value)
      entered.value = Object.fromEntries(later)
    },
  }
}
export type Typed = ReturnType<typeof useTyped>
