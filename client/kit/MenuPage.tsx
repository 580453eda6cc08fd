import type { Role } from '../../contract/access.ts'
import type { FeatureName } from '../../contract/setup/features.ts'
import { menus } from '../../contract/texts/menus.ts'
import { allowed } from '../core/person/session.ts'
import { offers, shows } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { type Job, useJob } from '../core/work/jobs.ts'
import { NoData } from './states.tsx'

type MenuText = keyof typeof menus
type TitleKey = { [Key in MenuText]: `${Key}t` extends MenuText ? Key : never }[MenuText]

/** An entry's title and the line about it: by the title's key, or as they stand where they don't follow the language. */
export type Words = TitleKey | readonly [title: string, text: string]

/** What it is called on its page, where it leads, and what the top bar calls it, `true` for the same. Where it has no name, it doesn't stand. */
type MenuEntry = readonly [onPage: Words | undefined, to: string | Job, inBar?: string | true, limits?: Limits]

interface Limits {
  heldBy?: readonly Role[]
  /** What takes it out of the top bar when it is switched off. */
  shownBy?: FeatureName
}

/** Entries that stand together in the top bar: for the administrators, unless it says more. */
export interface MenuGroup extends Limits {
  title?: string
  entries: readonly MenuEntry[]
}

const textOf = (key: MenuText) => _(key, menus[key])
const inFull = (words: Words) => (typeof words === 'string' ? ([textOf(words), textOf(`${words}t`)] as const) : words)

/** A page that leads on: a banner, and an area's screens and jobs with a line about each. The top bar has its `groups` too. */
export function menuPage(
  title: string,
  subtitle: string | (() => string),
  menu: () => MenuGroup | readonly MenuGroup[],
) {
  const groups = () => [menu()].flat()
  const MenuPage = () => (
    <>
      <MenuBanner title={title} subtitle={typeof subtitle === 'string' ? subtitle : subtitle()} />
      <MenuWall entries={groups().flatMap(group => group.entries)} />
    </>
  )
  return Object.assign(MenuPage, { groups })
}

export const MenuBanner = ({ title, subtitle }: { title: string; subtitle: string }) => (
  <header
    class="grid h-40 content-center justify-items-center gap-1 bg-center bg-cover px-4 text-center text-white sm:h-50"
    style={{ backgroundImage: 'linear-gradient(rgb(0 0 0 / 0.35), rgb(0 0 0 / 0.65)), url("/i1.png")' }}
  >
    <h1 class="font-bold text-2xl sm:text-4xl">{title}</h1>
    <p class="sm:text-xl">{subtitle}</p>
  </header>
)

function MenuWall({ entries }: { entries: MenuEntry[] }) {
  const offered = entries.flatMap(([words, to, , { heldBy } = {}]) =>
    words && (!heldBy || allowed(heldBy)) && (typeof to !== 'string' || offers(to)) ? [[words, to] as const] : [],
  )
  if (!offered.length) return <NoData>Nothing in this menu is for your role.</NoData>
  return (
    <nav class="menu-wall">
      {offered.map(([words, to]) =>
        typeof to === 'string' ? (
          <a key={to} class={cardLook} href={to}>
            <CardWords of={inFull(words)} />
          </a>
        ) : (
          <JobCard key={to.name} of={inFull(words)} job={to} />
        ),
      )}
    </nav>
  )
}

/** What the person at this device finds of a group in the top bar. */
export const barEntries = ({ entries }: MenuGroup) =>
  entries.flatMap(([words, to, text, { heldBy, shownBy } = {}]) =>
    text && (!heldBy || allowed(heldBy)) && (!shownBy || shows(shownBy))
      ? [[text === true ? inFull(words!)[0] : text, to] as const]
      : [],
  )

type InFull = ReturnType<typeof inFull>

function JobCard({ of, job }: { of: InFull; job: Job }) {
  const start = useJob(job, ...of)
  return (
    <button type="button" class={cardLook} aria-busy={start.busy || undefined} onClick={start}>
      <CardWords of={of} busy={start.busy} />
    </button>
  )
}

const cardLook = 'card-box grid w-full gap-1 text-left hover:ring-primary/40'

const CardWords = ({ of: [title, text], busy }: { of: InFull; busy?: boolean }) => (
  <>
    <b class="text-primary wrap-anywhere">
      {title} {busy && <span class="loading loading-spinner loading-xs" />}
    </b>
    <span class="text-base-content/70 text-sm">{text}</span>
  </>
)
