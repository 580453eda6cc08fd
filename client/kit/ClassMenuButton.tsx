import { signal } from '@preact/signals'
import { Menu } from 'lucide-preact'

/** Whether the menu of the class in context lies over the page. */
export const classMenuOpen = signal(false)

export const ClassMenuButton = () => (
  <button
    type="button"
    class="btn btn-ghost btn-square -ml-2"
    aria-label="Class Menu"
    aria-expanded={classMenuOpen.value}
    onClick={() => {
      classMenuOpen.value = !classMenuOpen.value
    }}
  >
    <Menu size={22} />
  </button>
)
