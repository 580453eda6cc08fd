import { useEffect, useReducer, useRef } from 'preact/hooks'
import { place } from '../core/navigation/router.ts'
import { useScope } from '../core/work/entry.ts'

/** The tabs that were chosen at this visit, by where they stand: the latest first. */
const remembered = (): Record<string, string[] | undefined> => history.state?.tabs ?? {}

/** Which of these tabs the person chose. Each visit remembers it: going back and loading anew lead to the same one. */
export function useChosenTab(labels: string[]) {
  const scope = useScope()
  const { visit } = place.value
  const [, redraw] = useReducer<number, void>(times => times + 1, 0)
  // A screen on the left stays from one visit to the next, and so does its tab.
  const shown = useRef<string | undefined>(undefined)
  const chosen = [...(remembered()[scope] ?? []), shown.current].find(each => labels.includes(each!))
  shown.current = chosen

  const remember = (label: string) => {
    const others = remembered()[scope]?.filter(each => !labels.includes(each)) ?? []
    history.replaceState({ ...history.state, tabs: { ...remembered(), [scope]: [label, ...others] } }, '')
  }
  useEffect(() => {
    if (chosen) remember(chosen)
  }, [visit])
  const choose = (label: string) => {
    remember(label)
    redraw()
  }
  return [chosen, choose] as const
}
