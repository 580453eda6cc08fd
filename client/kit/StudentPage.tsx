import { Lock } from 'lucide-preact'
import type { ComponentChildren, ComponentProps } from 'preact'
import { isOwnStudent, type Who } from '../../contract/access.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student as StudentRecord } from '../../contract/people/student.ts'
import { allowed, usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { Student } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Points } from './Badge.tsx'
import { Page } from './Page.tsx'
import { Missing, Placeholder } from './states.tsx'

interface Props extends Omit<ComponentProps<typeof Page>, 'children'> {
  /** For what the service gives only to the family and to an office: who that is, and what the others are told. */
  keptFor?: [office: Who, why: string]
  /** A function is called once the student's record is here. */
  children: ComponentChildren | ((student: StudentRecord) => ComponentChildren)
}

/** The frame of a page about the student in context. Nothing that it holds is carried over to another student. */
export function StudentPage({ keptFor, children, ...page }: Props) {
  const asked = useSubscription('studentone', state.student)
  const student = Student.findOne(state.student)
  // A list may have brought the name of a student whose pages are refused.
  if (!student || asked.error !== undefined)
    return (
      <Page {...page} actions={undefined}>
        <Missing of={asked}>No student is chosen.</Missing>
      </Page>
    )
  const isKept = keptFor && !isOwnStudent(usrRole.value, student._id) && !allowed(keptFor[0])
  const content = () => (typeof children === 'function' ? children(student) : children)
  return (
    <Page key={student._id} {...page}>
      <p>
        {_('stdAttendence_1', 'For')} <b>{studentCalled(student)}</b> <Points of={student.points} />
      </p>
      {isKept ? <Placeholder icon={Lock}>{keptFor[1]}</Placeholder> : content()}
    </Page>
  )
}
