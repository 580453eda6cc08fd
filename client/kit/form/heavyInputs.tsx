import { signal } from '@preact/signals'
import type { ComponentType } from 'preact'
import { useEffect } from 'preact/hooks'
import type { InputProps } from './input.ts'

type Input = ComponentType<InputProps<any>>

/** An input whose code comes with the first form that shows it. */
function heavy(load: () => Promise<{ default: Input }>): Input {
  const loaded = signal<Input | undefined>(undefined)
  return function HeavyInput(props) {
    useEffect(() => {
      if (loaded.value) return
      load().then(module => {
        loaded.value = module.default
      })
    }, [])
    const Input = loaded.value
    return Input ? <Input {...props} /> : <div class="skeleton h-24" />
  }
}

export const heavyInputs: Record<string, Input> = {
  files: heavy(() => import('../files/FilesInput.tsx')),
  picture: heavy(() => import('../files/PictureInput.tsx')),
  place: heavy(() => import('./PlaceInput.tsx')),
  rich: heavy(() => import('../rich/RichInput.tsx')),
}
