/*
 * Lists the student's internal reviews for the school team, one link for each year's record. The
 * subscription asks the service for the records, while the rows are read from the local cache; the
 * link carries the record's id to the page of that year.
 */
import { linkTo } from '../../core/navigation/addresses.ts'
import { acting } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Missing } from '../../kit/states.tsx'
import { RowContent, row, TeamPage } from './NoteParts.tsx'

/** The years in which a student was reviewed. */
export default function StdInternal() {
  // Without an acting person the request carries an empty string in place of undefined.
  const asked = useSubscription('studentother', state.student, 'InternalDiary', acting.value ?? '')
  // The -1 sorts downwards, so 2025 stands above 2024.
  const years = StudentOther.find({ studentID: state.student, msgType: 'InternalDiary' }, { sort: { currYear: -1 } })
  return (
    <TeamPage title={_('stdInternal_0', 'Internal Review Records- only visible to school team')}>
      {!years.length && <Missing of={asked} />}
      {years.map(({ _id, currYear }) => (
        <a key={_id} class={row} href={linkTo('/stdInternalOne/:id', _id)}>
          <RowContent title={_('stdInternal_1', 'Internal Review')}>{currYear}</RowContent>
          <span class="sr-only">{_('stdInternal_2', 'Goto')}</span>
        </a>
      ))}
    </TeamPage>
  )
}
