/*
 * Lets a teacher see, add and edit plans. Cards come from the Classplan cache for the employee in
 * context, and both forms check against PlanSchema and write through the same cache object.
 * EditPlan is passed as a child of PlanActions, so it appears on drafts only.
 */
import { ClipboardList, Pencil, Plus } from 'lucide-preact'
import { withYear } from '../../../contract/classes/years.ts'
import { addDays, addMonths, eachMonth, formatDay, today, weekdayOf } from '../../../contract/days.ts'
import { type Plan, PlanSchema, planTexts } from '../../../contract/planning/plans.ts'
import { ownEmployee, ownLists } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { Classplan } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'
import { PlanActions } from './PlanActions.tsx'
import { aboutPlan, PlanCard } from './PlanCard.tsx'

/** The plans of the employee in context. Plans are written in one's own name only. */
export default function WeeklyPlan() {
  const teacherId = state.employee
  const asked = useSubscription('planTeacher', teacherId)
  // Adding is offered on one's own page only: the class choices in AddPlan come from the signed-in
  // person's lists, not from teacherId.
  const isOwn = teacherId === ownEmployee()
  return (
    <Page title={_('weeklyplanner_1', 'Planner')} icon={ClipboardList} actions={isOwn && <AddPlan />}>
      <Cards of={Classplan.find({ teacherId }, { sort: { creationDt: -1 } })} asked={asked}>
        {plan => (
          <PlanCard
            of={plan}
            withStatus
            actions={
              <PlanActions of={plan}>
                <EditPlan of={plan} />
              </PlanActions>
            }
          />
        )}
      </Cards>
    </Page>
  )
}

/** A year of Mondays, from today on. */
function mondays() {
  // Days until the next Monday, with Monday as 1: on a Monday (8 - 1) % 7 is 0, so today itself is
  // first, and on a Wednesday (8 - 3) % 7 is 5.
  const first = addDays(today(), (8 - weekdayOf(today())) % 7)
  // 53 entries put the last Monday 52 weeks after the first. Inside this callback the underscore
  // is the unused element and hides the text function of that name.
  const days = Array.from({ length: 53 }, (_, week) => addDays(first, 7 * week))
  return days.map(value => ({ value, label: formatDay(value, 'YYYY-MMM-DD') }))
}

/**
 * Unlike the Mondays, the months also reach back half a year, so a monthly plan can be entered for
 * a month already begun or past.
 */
const months = () =>
  eachMonth(addMonths(today(), -6), addMonths(today(), 18)).map(value => ({
    value,
    label: formatDay(value, 'MM-YYYY'),
  }))

function AddPlan() {
  // Before the lists are there, or for someone who teaches no class, this is empty; the form then
  // has no class to choose and shows the hint instead. The whole list also goes to withYear along
  // with each class.
  const classes = ownLists()?.classtlist ?? []
  return (
    <FormButton
      label={_('weeklyplanner_2', 'Add')}
      icon={Plus}
      title={_('weeklyplanner_3', 'Insert Weekly Plan')}
      submit={_('weeklyplanner_6', 'Insert')}
      reset={_('weeklyplanner_7', 'Reset')}
      done="Inserted. "
      wide
      stays
      schema={PlanSchema}
      looks={{
        classId: {
          choices: classes.map(aClass => ({ value: aClass.id, label: withYear(aClass.desc, aClass, classes) })),
          hint: classes.length ? undefined : 'Plans are for the classes that one teaches, and you have none.',
        },
        startMonday: { input: 'select', choices: mondays() },
        startMonth: { input: 'select', choices: months() },
      }}
      start={{ schoolId: state.school }}
      save={plan => Classplan.insert(plan)}
    />
  )
}

/**
 * Only the texts can be changed. Class, period and subject are shown above the fields as plain
 * details, because fields limits the form to planTexts; moving a plan to another week means adding
 * a new one.
 */
const EditPlan = ({ of }: { of: Plan }) => (
  <FormButton
    label="Edit"
    icon={Pencil}
    look="ghost"
    class="px-2"
    title={_('weeklyplanner_14', 'Update Plan')}
    submit={_('weeklyplanner_23', 'Update')}
    done="Inserted. "
    wide
    schema={PlanSchema}
    fields={planTexts}
    record={of}
    save={change => Classplan.update(of._id, change)}
  >
    <Details of={[...aboutPlan(of), [_('weeklyplanner_10', 'Subject'), of.subject]]} />
  </FormButton>
)
