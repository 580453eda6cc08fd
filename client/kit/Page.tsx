import type { LucideIcon } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { mayRunClass } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { ClassMenuButton } from './ClassMenuButton.tsx'

interface Props {
  title: ComponentChildren
  icon?: LucideIcon
  /** Offers the way to the other pages of the class in context. */
  classMenu?: boolean
  /** The class, student or whatever the page is about. */
  about?: ComponentChildren
  /** At the right of the title, where every page has its "Add". */
  actions?: ComponentChildren
  /** For tables of many columns. */
  wide?: boolean
  children: ComponentChildren
}

/** The frame of a screen: what it is, and its content. */
export function Page({ title, icon: Icon, classMenu, about, actions, wide, children }: Props) {
  // The menu's button stands where the icon would.
  const hasMenu = classMenu && mayRunClass(state.class)
  return (
    <section class={`mx-auto grid w-full grid-cols-1 gap-4 px-3 py-4 sm:px-5 ${wide ? 'max-w-7xl' : 'max-w-3xl'}`}>
      <header class="flex min-h-10 flex-wrap items-center gap-2">
        {/* It keeps to the left of a button, and gives way to several: those take a line of their own. */}
        <div class="flex min-w-0 flex-1 basis-33 flex-wrap items-center gap-2">
          <div class="flex min-w-0 items-center gap-2">
            {hasMenu && <ClassMenuButton />}
            <h1 class="flex items-center gap-2 text-balance font-semibold text-lg leading-snug">
              {Icon && !hasMenu && <Icon class="shrink-0 text-primary" size={22} />}
              {title}
            </h1>
          </div>
          {about && <span class="badge badge-soft badge-primary h-auto min-h-6">{about}</span>}
        </div>
        {actions && <div class="ml-auto flex flex-wrap justify-end gap-2">{actions}</div>}
      </header>
      {children}
    </section>
  )
}

export const Card = ({ title, children }: { title?: ComponentChildren; children: ComponentChildren }) => (
  <div class="card-box">
    {title && <h2 class="mb-3 font-semibold">{title}</h2>}
    {children}
  </div>
)
