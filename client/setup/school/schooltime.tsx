import { Clock } from 'lucide-preact'
import { SchoolPage, SchoolText } from './SchoolPage.tsx'

/** The timetable of the classes that have none of their own. */
export default function Schooltime() {
  return (
    <SchoolPage title="School Common TimeTable" icon={Clock}>
      {of => <SchoolText of={of} field="schooltime" />}
    </SchoolPage>
  )
}
