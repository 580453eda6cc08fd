/*
 * Sets up the shared student form with the single field `loc` and a child that names the student
 * whose location is being changed.
 */
import { MapPin } from 'lucide-preact'
import { studentCalled } from '../../../contract/people/names.ts'
import { StudentFormPage } from './StudentForm.tsx'

/** Where the student in context lives. */
export default function Student2map() {
  return (
    <StudentFormPage title={() => 'Student Location Details Update'} icon={MapPin} sections={{ '': ['loc'] }}>
      {student => (
        <p>
          Name: <b>{studentCalled(student)}</b>
        </p>
      )}
    </StudentFormPage>
  )
}
