/*
 * Shows a class the plans shared with it, as cards without actions or staff rows. The subscription
 * brings plans into the Classplan cache, and the page reads them back from there.
 */
import { ClipboardList } from 'lucide-preact'
import { today } from '../../../contract/days.ts'
import { periodsAway, sharedPlans } from '../../../contract/planning/plans.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Classplan } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards } from '../../kit/Cards.tsx'
import { Page } from '../../kit/Page.tsx'
import { PlanCard } from './PlanCard.tsx'
import { planWindow } from './standing.ts'

/** What the teachers have shared with the class, from the last week and month to the next. */
export default function ClsPlan() {
  const classId = state.class
  const asked = useSubscription('planStudent', classId, ...planWindow())
  // The query holds no dates, so the filter below bounds what is seen: periodsAway of -1, 0 or 1
  // passes, a plan two months ahead doesn't. Newest created come first.
  const plans = Classplan.find({ classId, ...sharedPlans }, { sort: { creationDt: -1 } })
  return (
    <Page title={_('clsPlan_1', 'Planner')} icon={ClipboardList} about={formatcls(classId)}>
      <Cards of={plans.filter(plan => Math.abs(periodsAway(plan, today())) <= 1)} asked={asked}>
        {plan => <PlanCard of={plan} />}
      </Cards>
    </Page>
  )
}
