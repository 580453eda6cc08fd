import type { ComponentChildren, ComponentProps } from 'preact'
import type { Student as StudentRecord } from '../../contract/people/student.ts'
import { Student } from '../core/caches.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Points } from './Badge.tsx'
import { Page } from './Page.tsx'
import { Missing } from './states.tsx'

interface Props extends Omit<ComponentProps<typeof Page>, 'children'> {
  /** A function is called once the student's record is here. */
  children: ComponentChildren | ((student: StudentRecord) => ComponentChildren)
}

/** The frame of a page about the student in context. Nothing that it holds is carried over to another student. */
export function StudentPage({ children, ...page }: Props) {
  const asked = useSubscription('studentone', state.ssel)
  const student = Student.findOne(state.ssel)
  // A list may have brought the name of a student whose pages are refused.
  if (!student || asked.error !== undefined)
    return (
      <Page {...page} actions={undefined}>
        <Missing of={asked}>No student is chosen.</Missing>
      </Page>
    )
  return (
    <Page key={student._id} {...page}>
      <p>
        {_('stdAttendence_1', 'For')} <b>{student.studentName}</b> <Points of={student.points} />
      </p>
      {typeof children === 'function' ? children(student) : children}
    </Page>
  )
}
