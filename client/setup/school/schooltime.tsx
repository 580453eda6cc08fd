import { Clock } from 'lucide-preact'
import { SchoolFields, SchoolPage } from './SchoolPage.tsx'

/** The timetable of the classes that have none of their own. */
export default function Schooltime() {
  return (
    <SchoolPage title="School Common TimeTable" icon={Clock}>
      {of => <SchoolFields of={of} fields={['schooltime']} />}
    </SchoolPage>
  )
}
