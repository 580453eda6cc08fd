import { type Job, useJob } from '../core/work/jobs.ts'
import { NoData } from './states.tsx'

interface MenuEntry {
  title: string
  text: string
  to: string | Job
  when?: boolean
}

/** An entry's title and the line about it. */
export type Words = readonly [title: string, text: string]

export const entry = ([title, text]: Words, to: string | Job, when?: boolean): MenuEntry => ({ title, text, to, when })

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
  const offered = entries.filter(({ when = true }) => when)
  if (!offered.length) return <NoData>Nothing in this menu is for your role.</NoData>
  return (
    <nav class="menu-wall">
      {offered.map(entry =>
        typeof entry.to === 'string' ? (
          <a key={entry.to} class={cardLook} href={entry.to}>
            <CardWords {...entry} />
          </a>
        ) : (
          <JobCard key={entry.to.name} {...entry} job={entry.to} />
        ),
      )}
    </nav>
  )
}

function JobCard({ title, text, job }: Pick<MenuEntry, 'title' | 'text'> & { job: Job }) {
  const start = useJob(job, title, text)
  return (
    <button type="button" class={cardLook} aria-busy={start.busy || undefined} onClick={start}>
      <CardWords title={title} text={text} busy={start.busy} />
    </button>
  )
}

const cardLook = 'card-box grid w-full gap-1 text-left hover:ring-primary/40'

const CardWords = ({ title, text, busy }: Pick<MenuEntry, 'title' | 'text'> & { busy?: boolean }) => (
  <>
    <b class="text-primary wrap-anywhere">
      {title} {busy && <span class="loading loading-spinner loading-xs" />}
    </b>
    <span class="text-base-content/70 text-sm">{text}</span>
  </>
)
