import { confirm, tell, textOf, toast } from '../core/notices.ts'
import { useTask } from '../core/tasks.ts'
import { _, type TextKey } from '../core/texts/index.ts'

/** Work of the school's office that a menu starts. */
export interface Job {
  /** Jobs of one name run once at a time. */
  name: string
  run: () => Promise<unknown>
  /** Said while it runs. */
  wait?: string
  done: string
}

export interface MenuEntry {
  title: string
  text: string
  to: string | Job
  when?: boolean
}

type Described = { [K in TextKey]: `${K}t` extends TextKey ? K : never }[TextKey]

/** An entry whose texts follow the language. */
export const entry = (key: Described, to: string | Job, when?: boolean): MenuEntry => ({
  title: _(key),
  text: _(`${key}t` as TextKey),
  to,
  when,
})

/** A page that leads on: a banner, and an area's screens and jobs with a line about each. */
export const menuPage = (title: string, subtitle: string | (() => string), entries: () => MenuEntry[]) =>
  function MenuPage() {
    return (
      <>
        <header class="menu-banner">
          <h1>{title}</h1>
          <p>{typeof subtitle === 'string' ? subtitle : subtitle()}</p>
        </header>
        <MenuWall entries={entries()} />
      </>
    )
  }

export const MenuWall = ({ entries }: { entries: MenuEntry[] }) => (
  <nav class="menu-wall">
    {entries
      .filter(({ when = true }) => when)
      .map(({ title, text, to }) =>
        typeof to === 'string' ? (
          <a key={title} class="menu-card card-box" href={to}>
            <b>{title}</b>
            <span>{text}</span>
          </a>
        ) : (
          <JobCard key={title} title={title} text={text} job={to} />
        ),
      )}
  </nav>
)

function JobCard({ title, text, job }: { title: string; text: string; job: Job }) {
  const start = useTask(
    async () => {
      if (!(await confirm(title, text, 'Start'))) return
      if (job.wait) toast.info(job.wait, 'Info')
      try {
        await job.run()
        void tell('Success!', job.done)
      } catch (error) {
        void tell('Error!', `Problem : ${textOf(error)}`)
      }
    },
    { name: job.name },
  )
  return (
    <button type="button" class="menu-card card-box" aria-busy={start.busy || undefined} onClick={start}>
      <b>
        {title} {start.busy && <span class="loading loading-spinner loading-xs" />}
      </b>
      <span>{text}</span>
    </button>
  )
}
