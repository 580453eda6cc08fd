import { School } from 'lucide-preact'
import { SchoolFields, SchoolPage } from './SchoolPage.tsx'

/** Where the school is, and whom to ask there. */
export default function SchoolForm() {
  return (
    <SchoolPage title="School Details Update" icon={School}>
      {of => <SchoolFields of={of} fields={['schoolName', 'address', 'location', 'contact']} />}
    </SchoolPage>
  )
}
