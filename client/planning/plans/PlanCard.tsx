/*
 * Shows one plan as a card: subject on top, a badge for its place in time, then the facts and the
 * texts. Students and staff share it, and withStatus adds the rows that only staff need. The lines
 * about class and period are built once in aboutPlan, which serves the details, the card's name
 * and the edit form elsewhere.
 */
import type { ComponentChildren } from 'preact'
import { formatDay, today } from '../../../contract/days.ts'
import { type Plan, periodsAway, planTexts, progresses } from '../../../contract/planning/plans.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordCard } from '../../kit/Cards.tsx'
import { Details, type Line, Texts } from '../../kit/Details.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { Html } from '../../kit/Html.tsx'

/** In the order of `planTexts`. */
const headings = () => [
  _('clsPlan_8', 'Monday'),
  _('clsPlan_9', 'Tuesday'),
  _('clsPlan_10', 'Wednesday'),
  _('clsPlan_11', 'Thursday'),
  _('clsPlan_12', 'Friday'),
  _('clsPlan_13', 'Saturday'),
  _('clsPlan_14', 'Sunday'),
  _('clsPlan_15', 'Plan'),
]

/**
 * Keyed by the stored progress value, so a new value needs a colour here besides its label in
 * progresses. These colours are the card's own; the report takes its colours from overallStatus.
 */
const progressColours = { onTarget: 'green', aheadOfPlan: 'darkgreen', lagging: 'orange', completed: 'darkgreen' }

/** Which class, subject and week or month a plan is about. */
export const aboutPlan = (plan: Plan): Line[] => [
  [_('clsPlan_2', 'Class'), `${plan.classIdClass ?? ''} ${plan.classIdSection ?? ''} (${plan.classId.split('-')[1]})`],
  plan.planType === 'Weekly'
    ? [_('clsPlan_4', 'Starting Week'), formatDay(plan.startMonday, 'YYYY-MMM-DD')]
    : [_('clsPlan_5', 'For Month'), formatDay(plan.startMonth, 'MMM, YYYY')],
]

interface Props {
  of: Plan
  /** For staff, who see drafts and hidden plans too. */
  withStatus?: boolean
  actions?: ComponentChildren
}

/**
 * Without withStatus the two staff rows become false instead of a line. The name joins the subject
 * with the values of aboutPlan, dropping their labels, so that cards of the same subject differ by
 * class and period.
 */
export const PlanCard = ({ of, withStatus, actions }: Props) => (
  <RecordCard
    title={`${_('clsPlan_3', 'Subject')}: ${of.subject}`}
    name={[of.subject, ...aboutPlan(of).map(([, value]) => value)].join(', ')}
    status={<PeriodBadge of={of} />}
    actions={actions}
  >
    <Details
      of={[
        ...aboutPlan(of),
        [_('clsPlan_7', 'Teacher'), of.teacherName],
        withStatus && [_('weeklyplanner_13', 'Status'), of.status === 'final' ? 'Final/Released' : 'Draft'],
        [_('clsPlan_6', 'Progress'), progressOf(of)],
        withStatus && ['Shared', yesOrNo(of.share)],
      ]}
    />
    <hr class="my-1 border-base-300" />
    <Texts
      of={headings().map((heading, index) => {
        // Heading and text are matched by index alone, so a change in the order or number of
        // planTexts must be made in headings too. An empty text stays empty in the pair and gets
        // no Html element.
        const text = of[planTexts[index]!]
        return [heading, text && <Html key={heading} of={text} class="overflow-x-auto" />]
      })}
    />
  </RecordCard>
)

function PeriodBadge({ of }: { of: Plan }) {
  // Negative is past, zero present, positive to come. This counts whole periods, so it can differ
  // from overallStatus by a day: a week starting Monday 2028-02-07 is already 0 away on Sunday the
  // 6th, hence 'Current', while overallStatus still says 'Not begun'.
  const away = periodsAway(of, today())
  const [word, colour] = away < 0 ? ['Old', 'black'] : away > 0 ? ['Planned', 'orange'] : ['Current', 'green']
  return (
    <small class="text-base-content/70">
      <Dot colour={colour}>{word}</Dot>
    </small>
  )
}

function progressOf({ status, progress }: Plan) {
  // Asked before progress, so a plan put back to draft shows NA even if it still holds a progress
  // from earlier.
  if (status !== 'final') return _('clsPlanT_8', 'NA')
  if (!progress)
    return (
      <Dot colour="currentcolor" name="none">
        No update
      </Dot>
    )
  return <Dot colour={progressColours[progress]}>{progresses.find(each => each.value === progress)?.label}</Dot>
}
