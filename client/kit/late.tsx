import { signal } from '@preact/signals'
import type { ComponentType } from 'preact'
import { useEffect } from 'preact/hooks'

/** A part whose code comes with the first page that shows it. */
export function late<P extends object>(
  load: () => Promise<{ default: ComponentType<P> }>,
  Meanwhile: ComponentType = () => null,
): ComponentType<P> {
  const loaded = signal<ComponentType<P> | undefined>(undefined)
  return function Late(props) {
    useEffect(() => {
      if (loaded.value) return
      load().then(module => {
        loaded.value = module.default
      })
    }, [])
    const Part = loaded.value
    return Part ? <Part {...props} /> : <Meanwhile />
  }
}
