import type { ComponentChildren } from 'preact'
import { colours } from './looks.ts'

interface Props {
  /** Where buttons of the page lead to. */
  id?: string
  title: string | undefined
  background?: string
  children: ComponentChildren
}

/** A part of a school's page, in a colour that the school chose. */
export const Section = ({ id, title, background, children }: Props) => (
  <section
    id={id}
    tabIndex={-1}
    class="school-colours px-7 md:px-10 py-10 outline-none md:py-14"
    style={colours(background)}
  >
    <div class="mx-auto grid max-w-6xl grid-cols-1 gap-6">
      <h2 class="text-center font-bold text-2xl md:text-3xl">{title}</h2>
      {children}
    </div>
  </section>
)

/** Scrolls to a part of the page. The next key press belongs there. */
export function showSection(id: string) {
  const section = document.getElementById(id)
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches
  section?.scrollIntoView({ behavior: still ? 'auto' : 'smooth' })
  section?.focus({ preventScroll: true })
}
