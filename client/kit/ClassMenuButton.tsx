import { signal } from '@preact/signals'
import { Menu } from 'lucide-preact'
import { IconButton } from './Button.tsx'

/** Whether the menu of the class in context lies over the page. */
export const classMenuOpen = signal(false)

export const ClassMenuButton = () => (
  <IconButton
    icon={Menu}
    label="Class Menu"
    class="-ml-2"
    aria-expanded={classMenuOpen.value}
    onClick={() => (classMenuOpen.value = !classMenuOpen.value)}
  />
)
