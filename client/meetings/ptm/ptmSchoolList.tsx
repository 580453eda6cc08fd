/*
 * Lists the current school's parent-teacher meetings that are open to the staff, each with a link
 * to the screen where a student's family is looked up. The subscription fills the shared cache and
 * the query picks from it.
 */
import { ChevronRight, Users } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { state } from '../../core/person/state.ts'
import { useFreshPickLists } from '../../core/school/pickLists.ts'
import { SchoolPtm } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'

/** The meetings for which the staff can record who came. */
export default function PtmSchoolList() {
  const asked = useSubscription('ptmSchoolListActive')
  useFreshPickLists('teachlist')
  // The cache is also filled by the management's list, which includes hidden meetings, so the
  // query has to ask for showHide itself. A record without the flag is left out as well. Since
  // only shown meetings pass, the status in the card can be the fixed text 'Shown'.
  return (
    <Page title={_('ptmSchoolList_1', 'PTM List')} icon={Users}>
      <p class="text-base-content/70 italic">{_('ptmSchoolList_2', 'Update records for a PTM')}</p>
      <Cards of={SchoolPtm.find({ schoolID: state.school, recType: 'Main', showHide: true })} asked={asked}>
        {({ _id, desc, startDate, endDate }) => (
          <RecordCard
            title={desc}
            actions={
              <a class="btn btn-ghost" href={linkTo('/ptmSchoolListOne/:id', _id)}>
                {_('ptmSchoolList_8', 'Select')} <ChevronRight size={18} />
              </a>
            }
          >
            <Details
              of={[
                [_('ptmSchoolList_3', 'Start Dt'), formatDay(startDate)],
                [_('ptmSchoolList_4', 'End Dt'), formatDay(endDate)],
                [_('ptmSchoolList_5', 'Status'), _('ptmSchoolList_6', 'Shown')],
              ]}
            />
          </RecordCard>
        )}
      </Cards>
    </Page>
  )
}
