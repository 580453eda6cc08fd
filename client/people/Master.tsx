import type { LucideIcon } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { choose } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { classChoices } from '../core/school/classChoices.ts'
import { headingOf } from '../core/school/classInContext.ts'
import { toast } from '../core/work/notices.ts'
import { Chooser } from '../kit/form/Chooser.tsx'
import type { Entry } from '../kit/form/options.ts'
import { Card, Page } from '../kit/Page.tsx'
import { ToChoose } from '../kit/states.tsx'

// What the office's screens for students and for employees have in common

interface Props {
  title: string
  icon: LucideIcon
  /** The button that makes a record. */
  add: ComponentChildren
  links: [name: string, href: string][]
  /** Of the choice of somebody. */
  label: string
  people: readonly Entry[]
  /** Whom the page is about. */
  by: 'student' | 'employee'
  children: ComponentChildren
}

export function Master({ title, icon, add, links, label, people, by, children }: Props) {
  const chosen = people.find(each => each.value === state[by])
  return (
    <Page title={title} icon={icon} actions={add} wide>
      <nav class="flex flex-wrap gap-2" aria-label="Many at once">
        {links.map(([name, href]) => (
          <a key={href} class="btn btn-soft" href={href}>
            {name}
          </a>
        ))}
      </nav>
      <Card>
        <Chooser label={label} options={people} value={state[by]} onValue={one => choose({ [by]: one })} />
      </Card>
      {children}
      {!chosen && <ToChoose>Choose somebody to see and change the record.</ToChoose>}
    </Page>
  )
}

export const activeClasses = (): Entry[] => classChoices(of => `${headingOf(of)} ${of.classDescription ?? ''}`.trim())

/** For the dialog of an action on somebody, whose outcome the service puts into words. */
export const actionOn = <T,>(
  idSelected: string,
  /** Without a text nothing was done. */
  send: (action: T, was: Record<string, unknown>) => Promise<string | false>,
) => ({
  look: 'soft' as const,
  stays: true,
  stamp: () => ({ idSelected, schoolID: state.school }),
  async save(action: T, _: never, was: Record<string, unknown>) {
    const said = await send(action, was)
    if (said) toast.success(said, 'Success!')
    return !!said
  },
  done: undefined,
  failed: 'Some problem with  record update! ',
})

/** How the dialog of leaving asks for the day. */
export const lastDayLooks = ({ status, dol, leaving }: Pick<Student | Teacher, 'status' | 'dol' | 'leaving'>) => ({
  lastDate: { hint: dol && (status || leaving) ? 'Empty the day to take the leaving back.' : undefined },
})
