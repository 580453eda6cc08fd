import { HeartHandshake } from 'lucide-preact'
import { StudentFormPage } from './StudentForm.tsx'

/** The special needs of the student in context. */
export default function Student2med() {
  return (
    <StudentFormPage
      title={name => `Special needs for ${name}`}
      icon={HeartHandshake}
      sections={{ '': ['splAbled', 'allergies'] }}
    />
  )
}
