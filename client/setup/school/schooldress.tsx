import { Shirt } from 'lucide-preact'
import { SchoolFields, SchoolPage } from './SchoolPage.tsx'

/** What parents read when they order the uniform. */
export default function Schooldress() {
  return (
    <SchoolPage title="School Dress Information" icon={Shirt}>
      {of => <SchoolFields of={of} fields={['schooldress']} />}
    </SchoolPage>
  )
}
