import { Shirt } from 'lucide-preact'
import { SchoolPage, SchoolText } from './SchoolPage.tsx'

/** What parents read when they order the uniform. */
export default function Schooldress() {
  return (
    <SchoolPage title="School Dress Information" icon={Shirt}>
      {of => <SchoolText of={of} field="schooldress" />}
    </SchoolPage>
  )
}
