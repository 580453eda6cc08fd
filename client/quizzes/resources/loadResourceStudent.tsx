/*
 * Adds a resource for the student in context; with none chosen, a note replaces the form.
 */
import { state } from '../../core/person/state.ts'
import { _ } from '../../core/texts/index.ts'
import { PersonalResource } from './ResourceForm.tsx'

export default function LoadResourceStudent() {
  return (
    <PersonalResource
      title={_('loadResourceStudent_0', 'Resource Insert (Student)')}
      rType="student"
      to={state.student}
    />
  )
}
