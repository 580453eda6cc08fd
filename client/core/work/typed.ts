import { plainText } from '../../../contract/markup.ts'
import { asking } from './actions.ts'
import { useKept } from './entry.ts'

/** With what stood there when the person began to type. */
interface Entry {
  value: string
  was: string
}

/**
 * What people type into cells that follow the school's record, as in a grid: each cell shows the record until somebody
 * types there. `about` is as for `useKept`; `stored` tells what the record says in a cell.
 */
export function useTyped(about: Parameters<typeof useKept>[0], stored: (cell: string) => string) {
  const entered = useKept<Record<string, Entry>>(about, {}, all =>
    Object.entries(all).some(([cell, { value }]) => value !== stored(cell)),
  )
  const shown = (cell: string) => entered.value[cell]?.value ?? stored(cell)
  return {
    key: entered.key,
    /** For the task that sends some of it. What has arrived is told by the record, also after the page went: all else stays. */
    entry: { sending: entered.sending },
    stored,
    shown,
    isUnsent: (cell: string) => shown(cell) !== stored(cell),
    /** The cells in which the person has typed. */
    get cells() {
      return Object.keys(entered.value)
    },
    enter(cell: string, value = '') {
      const before = entered.value[cell]
      // An entry that the record has taken over is saved: typing on begins a new one.
      const was = before && before.value !== stored(cell) ? before.was : stored(cell)
      entered.value = { ...entered.value, [cell]: { value, was } }
    },
    /** Asks before an entry takes the place of something that others have written there since the person began. */
    async mayReplace(cells: string[], nameOf = (_cell: string) => '') {
      const theirs = cells.filter(cell => {
        const entry = entered.value[cell]
        return entry && ![entry.was, entry.value].includes(stored(cell))
      })
      if (!theirs.length) return true
      const quoted = theirs.slice(0, 5).map(cell => `${nameOf(cell)}“${plainText(stored(cell))}”`)
      const text = `Somebody else has entered this meanwhile: ${quoted.join(', ')}. Yours would take its place.`
      return !!(await asking.sure(text, 'Yes, replace it!')())
    },
    /** From now on the school's record shows, also when it is changed on another device. Later typing stays. */
    sent(values: Record<string, string>) {
      const later = Object.entries(entered.value).filter(([cell, { value }]) => values[cell] !== value)
      entered.value = Object.fromEntries(later)
    },
  }
}
export type Typed = ReturnType<typeof useTyped>
