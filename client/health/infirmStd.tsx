/*
 * Draws a student's medical page: a button for the summary, and two tabs with the events and the
 * tests. StudentPage hands over the student, whose _id goes to the summary panel and to both tabs.
 * The events are subscribed to here and then read from the StudentMed cache, and a press on one
 * opens it in the side panel.
 */
import { ExternalLink, Stethoscope } from 'lucide-preact'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { ldatet } from '../core/school/helpers.ts'
import { StudentMed } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { FaceButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Cards, RecordCard } from '../kit/Cards.tsx'
import { StudentPage } from '../kit/StudentPage.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Tests } from './checkUps/Tests.tsx'
import { newestFirst, Writers } from './events/EventCard.tsx'
import { noneOf } from './none.ts'

/** The medical page of the student in context. */
export default function InfirmStd() {
  // The content is a function of the student, so nothing in it has to cope with a missing one. The
  // tabs are functions too, which leaves it to Tabs when to draw each.
  return (
    <StudentPage title={_('infirmStd_1', 'Medical')} icon={Stethoscope}>
      {({ _id }) => (
        <>
          <div class="flex flex-wrap items-center justify-between gap-2">
            <i class="text-base-content/70 text-sm">{_('infirmStd_0', 'Medical Information')} .......</i>
            <Button look="soft" onClick={() => slidePanel.showPanel('stdMedSumm', { std: _id })}>
              {_('infirmStd_2', 'Get Summary')}....
            </Button>
          </div>
          <Tabs
            tabs={[
              [_('infirmStd_3', 'Events'), () => <Events of={_id} />],
              [_('infirmStd_4', 'Tests'), () => <Tests of={_id} />],
            ]}
          />
        </>
      )}
    </StudentPage>
  )
}

function Events({ of: studentId }: { of: string }) {
  // The subscription's state goes to Cards beside the list and the text for an empty one, so an
  // empty cache alone needn't be read as "no events".
  const asked = useSubscription('infirmStd', state.school, studentId)
  const view = (id: string) => slidePanel.showPanel('infirmOne', { id })
  return (
    <Cards of={StudentMed.find({ studentId }, newestFirst)} asked={asked} empty={noneOf('events', studentId)}>
      {event => (
        <RecordCard
          title={event.shortDesc ?? 'Medical event'}
          actions={
            <FaceButton
              label={_('infirmStd_10', 'View')}
              icon={ExternalLink}
              look="ghost"
              onClick={() => view(event._id)}
            />
          }
        >
          <Writers of={event} created={ldatet(event.createdDt)} at={_('infirmStd_8', 'at')} />
        </RecordCard>
      )}
    </Cards>
  )
}
