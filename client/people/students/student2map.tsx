import { MapPin } from 'lucide-preact'
import { StudentFormPage } from './StudentForm.tsx'

/** Where the student in context lives. */
export default function Student2map() {
  return (
    <StudentFormPage title={() => 'Student Location Details Update'} icon={MapPin} sections={{ '': ['loc'] }}>
      {({ studentName }) => (
        <p>
          Name: <b>{studentName}</b>
        </p>
      )}
    </StudentFormPage>
  )
}
