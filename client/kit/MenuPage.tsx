import { type Job, useJob } from '../core/jobs.ts'
import { _, type TextKey } from '../core/texts/index.ts'

export interface MenuEntry {
  title: string
  text: string
  to: string | Job
  when?: boolean
}

type Described = { [K in TextKey]: `${K}t` extends TextKey ? K : never }[TextKey]

/** An entry's title and the line about it: a key where they follow the language, else the two texts. */
export type Words = Described | readonly [title: string, text: string]

export function entry(words: Words, to: string | Job, when?: boolean): MenuEntry {
  const [title, text] = typeof words === 'string' ? [_(words), _(`${words}t` as TextKey)] : words
  return { title, text, to, when }
}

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
  <header class="menu-banner">
    <h1>{title}</h1>
    <p>{subtitle}</p>
  </header>
)

const MenuWall = ({ entries }: { entries: MenuEntry[] }) => (
  <nav class="menu-wall">
    {entries
      .filter(({ when = true }) => when)
      .map(({ title, text, to }) =>
        typeof to === 'string' ? (
          <a key={to} class="menu-card card-box" href={to}>
            <b>{title}</b>
            <span>{text}</span>
          </a>
        ) : (
          <JobCard key={to.name} title={title} text={text} job={to} />
        ),
      )}
  </nav>
)

function JobCard({ title, text, job }: { title: string; text: string; job: Job }) {
  const start = useJob(job, title, text)
  return (
    <button type="button" class="menu-card card-box" aria-busy={start.busy || undefined} onClick={start}>
      <b>
        {title} {start.busy && <span class="loading loading-spinner loading-xs" />}
      </b>
      <span>{text}</span>
    </button>
  )
}
