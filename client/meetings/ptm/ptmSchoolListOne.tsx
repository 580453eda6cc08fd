/*
 * Searches the attendance records of one meeting and opens the chosen student's record in a slide
 * panel. The meeting's id comes from state.record and steers the subscription, the search and the
 * title. Typing changes a signal, which renders the page again with a new search text.
 */
import { useSignal } from '@preact/signals'
import { Users } from 'lucide-preact'
import { hasAttended, type SchoolPtmAttendance } from '../../../contract/meetings/ptm.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { SchoolPtm } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { useSearch } from '../../core/work/search.ts'
import { Badge } from '../../kit/Badge.tsx'
import { Button } from '../../kit/Button.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { Page } from '../../kit/Page.tsx'
import { Pager } from '../../kit/Pager.tsx'
import { SearchBox } from '../../kit/SearchBox.tsx'

/** Finds the student whose family has come to a meeting. */
export default function PtmSchoolListOne() {
  const asked = useSubscription('ptmSchoolListOne', state.record)
  const text = useSignal('')
  // pId ties the search to this meeting; without it, records of the same student from other
  // meetings could be found too.
  const found = useSearch('SchoolPtmIndex', text.value, { pId: state.record })
  // Serves only the page's title, which does without a description until the record has arrived.
  const meeting = SchoolPtm.findOne({ _id: state.record, recType: 'Main' })
  return (
    <Page title={_('ptmSchoolListOne_1', 'PTM Update Status')} icon={Users} about={meeting?.desc}>
      <p class="text-base-content/70 italic">{_('ptmSchoolListOne_2', 'Update records for a PTM')}</p>
      <SearchBox found={found} placeholder="Search Student here" onSearch={typed => (text.value = typed)} />
      <Pager of={found} />
      <Cards
        of={found.rows.filter(each => each.recType === 'Student')}
        asked={asked}
        empty={_('ptmSchoolListOne_4', 'No results found')}
      >
        {record => <StudentCard of={record} />}
      </Cards>
    </Page>
  )
}

function StudentCard({ of }: { of: SchoolPtmAttendance }) {
  const { _id, studentName, studentID, mainClass } = of
  // Has three outcomes: true gives 'Attended', false gives 'Absent', and undefined shows no badge.
  // That is why the badge tests for undefined and not for a falsy value.
  const attended = hasAttended(of)
  // The panel finds the record by this _id and recType 'Student', the same type that the page's
  // filter lets through.
  const select = () => slidePanel.showPanel('ptmSchoolUpdAns', { id: _id })
  return (
    <article class="card-box flex items-center gap-2 py-3 text-sm" aria-label={studentName}>
      <div class="wrap-anywhere grow">
        <h2 class="font-semibold text-base">{studentName}</h2>
        <p>{studentID}</p>
        <p>{mainClass}</p>
      </div>
      {attended !== undefined && <Badge tone={attended ? 'good' : 'plain'}>{attended ? 'Attended' : 'Absent'}</Badge>}
      <Button look="soft" onClick={select}>
        {_('ptmSchoolListOne_5', 'Select')}
      </Button>
    </article>
  )
}
