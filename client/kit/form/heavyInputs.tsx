/*
 * Wraps files, picture, place and rich text inputs so that their modules come by dynamic import,
 * apart from the form's own code, with a skeleton for the meantime.
 */
import type { ComponentType } from 'preact'
import { late } from '../late.tsx'
import type { InputProps } from './input.ts'

type Input = ComponentType<InputProps<any>>

const heavy = (load: () => Promise<{ default: Input }>): Input =>
  late(load, { Meanwhile: () => <div class="skeleton h-24" /> })

export const heavyInputs: Record<string, Input> = {
  files: heavy(() => import('../files/FilesInput.tsx')),
  picture: heavy(() => import('../files/PictureInput.tsx')),
  place: heavy(() => import('./PlaceInput.tsx')),
  rich: heavy(() => import('../rich/RichInput.tsx')),
}
