import { Clock } from 'lucide-preact'
import { textPage } from './SchoolPage.tsx'

/** The timetable of the classes that have none of their own. */
export default textPage('School Common TimeTable', Clock, 'schooltime')
