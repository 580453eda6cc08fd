/*
 * Shows one term from the same source and with the same Term view as the list of terms.
 */
import { CalendarRange } from 'lucide-preact'
import { MasterDetail } from '../kit/masters/MasterDetail.tsx'
import { Term, terms } from './Term.tsx'

/** The term in context. */
export default function SchoolAssessDetail() {
  return (
    <MasterDetail of={terms} title="Assessment/Term Detail" icon={CalendarRange}>
      {term => <Term of={term} />}
    </MasterDetail>
  )
}
