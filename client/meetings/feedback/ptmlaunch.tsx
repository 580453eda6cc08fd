/*
 * Shows a campaign to the person signed in and offers the questionnaires it asks of them. askedOf
 * compares the campaign with the person's own lists and gives a section for each role, with its
 * flags. Each flag becomes an Offer, which opens feedbackForm in the side panel with the campaign,
 * the class and the role.
 */
import { MessageSquareHeart } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import type { ClassFeedback } from '../../../contract/meetings/feedback.ts'
import { askedOf, type FeedbackFlag, type Giver } from '../../../contract/meetings/open.ts'
import type { FormName } from '../../../contract/meetings/questionnaires.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ownLists } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { Classptm } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Button } from '../../kit/Button.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Named } from '../../kit/whose.tsx'

const roles: Record<Giver, string> = { student: 'Student', parent: 'Parent', teacher: 'Teacher' }

/**
 * The Record type demands an entry for each FeedbackFlag, so a new flag doesn't compile until it
 * has its wording and form here. The wording completes the sentence 'To give feedback …:' and also
 * names the line.
 */
const offers: Record<FeedbackFlag, [about: string, form: FormName]> = {
  sklStudent: ['about School', 'fsklStudent'],
  stdStudent: ['about your friends in class', 'fstdStudent'],
  teachStudent: ['about your Teacher in class', 'fteachStudent'],
  stdSelf: ['about yourself', 'fstdSelf'],
  stdParent: ['about your ward', 'fstdParent'],
  teachParent: ['about a Teacher in class', 'fteachParent'],
  sklParent: ['about School', 'fsklParent'],
  sklTeacher: ['about School', 'fsklTeacher'],
  stdTeacher: ['about a Student', 'fstdTeacher'],
  teachTeacher: ['about a Colleague', 'fteachTeacher'],
  teachSelf: ['on yourself', 'bteachSelf'],
}

/** What a campaign asks of the person who is signed in. */
export default function Ptmlaunch() {
  // A person may have no class in context. That is passed as an explicit null.
  const asked = useSubscription('clsptmdetail', state.record, state.school, state.class ?? null)
  const round = Classptm.findOne(state.record)
  // Without a campaign there are no sections, which is why round! holds wherever a section is
  // drawn.
  const sections = round ? askedOf(round, ownLists()) : []
  // The closing message depends on the sections alone. A campaign that asks nothing of this person
  // therefore shows both its card and the message.
  return (
    <Page title="Feedback" icon={MessageSquareHeart}>
      {round && (
        <Card>
          <Details
            of={[
              ['Description', round.desc],
              ['Class', `${round.class1} ${round.section ?? ''}`],
              ['Start Date', formatDay(round.startDate)],
              ['End Date', formatDay(round.endDate)],
            ]}
          />
          <p class="mt-3 text-sm">
            The school sees who has given feedback, but not what anybody answered. If you want it to know something,
            please write a message.
          </p>
        </Card>
      )}
      {sections.map(({ giver, flags }) => (
        <Card key={giver} title={`As a ${roles[giver]} you can give feedback..`}>
          <ul class="divide-y divide-base-300">
            {flags.map(flag => (
              <Offer key={flag} round={round!} giver={giver} flag={flag} />
            ))}
          </ul>
        </Card>
      ))}
      {!sections.length && (
        <Missing of={asked}>You probably have come here by mistake or you are not supposed to give feedback</Missing>
      )}
    </Page>
  )
}

/**
 * Offers one questionnaire in one role. The same flag leads to the same form whatever the giver
 * is; the giver only travels along.
 */
function Offer({ round, giver, flag }: { round: ClassFeedback; giver: Giver; flag: FeedbackFlag }) {
  // For stdParent this gives 'about your ward' and the form 'fstdParent'.
  const [about, form] = offers[flag]
  // No student is passed on, as none is known here. The giver lets the form work out whom the
  // person can answer for, and ask if there are several.
  const open = () =>
    slidePanel.showPanel('feedbackForm', { form, feedbackRef: round._id, classId: round.classId, giver })
  return (
    <Named as="li" name={about} class="flex items-center justify-between gap-3 py-2">
      <span>To give feedback {about}:</span>
      <Button id={`b${flag}`} look="soft" onClick={open}>
        Click here
      </Button>
    </Named>
  )
}
