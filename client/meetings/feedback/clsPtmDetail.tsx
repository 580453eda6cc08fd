/*
 * Shows one campaign with its facts, the flags that say whom it asks, a button that launches or
 * hides it, and the grid of who has answered. MasterDetail finds the record through campaigns and
 * hands it to the function inside as round. Everything below is drawn from that round, so the
 * badges and the button's message follow its launch value.
 */
import { Rocket } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import { lookOf } from '../../../contract/fields.ts'
import { type ClassFeedback, ClassFeedbackSchema } from '../../../contract/meetings/feedback.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Details } from '../../kit/Details.tsx'
import { MasterDetail } from '../../kit/masters/MasterDetail.tsx'
import { campaigns } from './campaigns.ts'
import { StatusGrid } from './StatusGrid.tsx'

/**
 * These are the flags of campaigns.ts, in another order within the groups. A flag added there
 * appears here only if it is added here too. Each name must also be a field of
 * ClassFeedbackSchema, from which Flags takes the label.
 */
const flags = {
  'School Feedback': ['sklParent', 'sklStudent', 'sklTeacher'],
  'Student Feedback': ['stdParent', 'stdStudent', 'stdTeacher', 'stdSelf'],
  'Teacher Feedback': ['teachParent', 'teachStudent', 'teachTeacher', 'teachSelf'],
} as const

/** A campaign: whom it asks, whether it is launched, and who has answered. */
export default function ClsPtmDetail() {
  const asked = useSubscription('clsptmdetail', state.record, state.school, state.class)
  // The call to 'ptmins' passes the present launch state and not the wanted one. With launch
  // undefined it sends false and the message says 'launched'; with true it sends true and the
  // message says 'hidden'.
  return (
    <MasterDetail
      of={campaigns}
      asked={asked}
      edit="Edit"
      title="Feedback Campaign Detail"
      classMenu
      about={formatcls()}
      wide
    >
      {round => (
        <div class="grid grid-cols-1 gap-5">
          <Details
            of={[
              ['Description', round.desc],
              ['Class Id', round.classId],
              ['Class', `${round.class1} ${round.section ?? ''}`],
              ['Year', round.year],
              ['Start Date', formatDay(round.startDate)],
              ['End Date', formatDay(round.endDate)],
              ['Launched', <YesNo of={round.launch} />],
            ]}
          />
          <Flags of={round} />
          <ActionButton
            label="Launch Feedback Campaign"
            icon={Rocket}
            class="justify-self-start"
            run={() => call('ptmins', round._id, !!round.launch)}
            done={`Feedback campaign has been ${round.launch ? 'hidden' : 'launched'}.`}
          />
          <StatusGrid of={round} />
        </div>
      )}
    </MasterDetail>
  )
}

/**
 * A flag that was never set is undefined and gets the plain tone, just as false does.
 */
const YesNo = ({ of }: { of: boolean | undefined }) => <Badge tone={of ? 'good' : 'plain'}>{yesOrNo(of)}</Badge>

const Flags = ({ of }: { of: ClassFeedback }) => (
  <div class="grid gap-x-8 gap-y-4 lg:grid-cols-3">
    {Object.entries(flags).map(([heading, names]) => (
      <section key={heading}>
        <h3 class="mb-1 font-semibold">{heading}</h3>
        {names.map(name => (
          <p key={name} class="flex items-center justify-between gap-3 py-1 text-sm">
            {lookOf(ClassFeedbackSchema.entries[name]).label}: <YesNo of={of[name]} />
          </p>
        ))}
      </section>
    ))}
  </div>
)
