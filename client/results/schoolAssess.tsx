import { CalendarRange } from 'lucide-preact'
import { MasterList } from '../kit/masters/MasterList.tsx'
import { Term, terms } from './Term.tsx'

/** The terms and examinations under which marks are entered. Classes choose theirs from these. */
export default function SchoolAssess() {
  return (
    <MasterList
      of={terms}
      title="Assessment/Term List"
      icon={CalendarRange}
      add="Add Term"
      load="/inputdata/7"
      card={({ desc }) => desc}
      view={{ title: 'View Assessment/Term Detail', show: term => <Term of={term} /> }}
    />
  )
}
