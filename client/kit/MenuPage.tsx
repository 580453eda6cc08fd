import { menus } from '../../contract/texts/menus.ts'
import { offers } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { type Job, useJob } from '../core/work/jobs.ts'
import { NoData } from './states.tsx'

type MenuText = keyof typeof menus
type TitleKey = { [Key in MenuText]: `${Key}t` extends MenuText ? Key : never }[MenuText]

/** An entry's title and the line about it: by the title's key, or as they stand where they don't follow the language. */
export type Words = TitleKey | readonly [title: string, text: string]

type MenuEntry = readonly [words: Words, to: string | Job, when?: boolean]

const textOf = (key: MenuText) => _(key, menus[key])
const inFull = (words: Words) => (typeof words === 'string' ? ([textOf(words), textOf(`${words}t`)] as const) : words)

/** A page that leads on: a banner, and an area's screens and jobs with a line about each. */
export const menuPage = (title: string, subtitle: string | (() => string), entries: () => MenuEntry[]) =>
  function MenuPage() {
    return (
      <>
        <MenuBanner title={title} subtitle={typeof subtitle === 'string' ? subtitle : subtitle()} />
        <MenuWall entries={entries()} />
      </>
    )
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
  const offered = entries.filter(([, to, when = true]) => when && (typeof to !== 'string' || offers(to)))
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
