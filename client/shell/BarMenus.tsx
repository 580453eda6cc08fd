import { ChevronDown } from 'lucide-preact'
import { useId } from 'preact/hooks'
import { type Job, useJob } from '../core/work/jobs.ts'
import { officeMenus } from './officeMenus.ts'

/** The menus of the top bar: each opens with all its groups in view. */
export default function BarMenus() {
  return (
    <nav class="flex" aria-label="Administration">
      {officeMenus().map(({ name, groups }) => (
        <BarMenu key={name} name={name} groups={groups} />
      ))}
    </nav>
  )
}

/** About as many lines as fit under each other. */
const lines = 18

function BarMenu({ name, groups }: { name: string; groups: ReturnType<typeof officeMenus>[number]['groups'] }) {
  const id = useId()
  const total = groups.reduce((sum, group) => sum + group.entries.length + 1, 0)
  return (
    <>
      <button type="button" class="bar-link gap-1" popovertarget={id}>
        {name} <ChevronDown size={16} />
      </button>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the entries are links and buttons of their own */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: any press in it closes it */}
      <div
        id={id}
        popover="auto"
        class="bar-menu"
        style={{ columnCount: Math.ceil(total / lines) }}
        onClick={event => event.currentTarget.hidePopover()}
      >
        {groups.map(({ title, entries }, index) => (
          <ul key={index} class="break-inside-avoid pb-3" aria-label={title}>
            {title && <li class="px-3 py-1 font-semibold text-base-content/70 text-xs">{title}</li>}
            {entries.map(([text, to]) => (
              <li key={text}>{typeof to === 'string' ? <a href={to}>{text}</a> : <JobEntry text={text} job={to} />}</li>
            ))}
          </ul>
        ))}
      </div>
    </>
  )
}

function JobEntry({ text, job }: { text: string; job: Job }) {
  const start = useJob(job, text, 'This works on all records of the school and may take a while.')
  return (
    <button type="button" aria-busy={start.busy || undefined} onClick={start}>
      {text}
    </button>
  )
}
