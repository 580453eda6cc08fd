import { useEffect, useReducer, useRef } from 'preact/hooks'
import { address } from '../core/navigation/router.ts'
import { useScope } from '../core/work/entry.ts'

/** The tabs that were chosen at this visit, by where they stand: the latest first. */
const remembered = (): Record<string, string[] | undefined> => history.state?.tabs ?? {}

/** Which of the tabs of these names the person chose. Each visit remembers it: going back and loading anew lead to the same one. */
export function useChosenTab(names: string[]) {
  const scope = useScope()
  const { visit } = address.value
  const [, redraw] = useReducer<number, void>(times => times + 1, 0)
  // A screen on the left stays from one visit to the next, and so does its tab.
  const shown = useRef<string | undefined>(undefined)
  const chosen = [...(remembered()[scope] ?? []), shown.current].find(each => names.includes(each!))
  shown.current = chosen

  const remember = (name: string) => {
    const others = remembered()[scope]?.filter(each => !names.includes(each)) ?? []
    history.replaceState({ ...history.state, tabs: { ...remembered(), [scope]: [name, ...others] } }, '')
  }
  useEffect(() => {
    if (chosen) remember(chosen)
  }, [visit])
  const choose = (name: string) => {
    remember(name)
    redraw()
  }
  return [chosen, choose] as const
}
