/*
 * Lists a class's plans for staff, drafts and hidden ones included, and links to the report. Plans
 * are read from the cache that the subscription fills, and the buttons on a card depend on who is
 * looking.
 */
import { today } from '../../../contract/days.ts'
import { periodsAway } from '../../../contract/planning/plans.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { leads } from '../../core/school/leads.ts'
import { Classplan, Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards } from '../../kit/Cards.tsx'
import { Page } from '../../kit/Page.tsx'
import { PlanActions } from './PlanActions.tsx'
import { PlanCard } from './PlanCard.tsx'
import { planWindow } from './standing.ts'

/**
 * Applied after sorting and filtering, so past plans don't use up the number, and beyond it the
 * plans created earliest are left out.
 */
const mostPlans = 100

/** All present and coming plans of the class, for its staff. */
export default function ClsPlanT() {
  const classId = state.class
  const asked = useSubscription('planClass', classId, ...planWindow())
  // planWindow reaches back a week and a month, so finished periods can be in the cache; keeping 0
  // and above drops them. The student page keeps -1 as well.
  const plans = Classplan.find({ classId }, { sort: { creationDt: -1 } }).filter(
    plan => periodsAway(plan, today()) >= 0,
  )
  const employee = ownEmployee()
  // Whoever leads the class gets the buttons on each card, other staff only on plans whose
  // teacherId is their own.
  const managesAll = leads(Classyear.findOne(classId))
  return (
    <Page
      title={_('clsPlanT_1', 'Class Planner')}
      classMenu
      about={formatcls(classId)}
      wide
      actions={
        <a class="btn btn-soft" href="/classPlannerReport">
          {_('clsPlanT_2', 'Report')}
        </a>
      }
    >
      <Cards of={plans.slice(0, mostPlans)} asked={asked}>
        {plan => (
          <PlanCard
            of={plan}
            withStatus
            actions={(managesAll || plan.teacherId === employee) && <PlanActions of={plan} bare />}
          />
        )}
      </Cards>
    </Page>
  )
}
