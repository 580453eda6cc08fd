/*
 * Shows one medical event, as a page or in the side panel. A panel passes the id, and without one
 * state.record is used. The event is read from the StudentMed cache; while none is found, NotThere
 * gets the subscription's state instead.
 */
import { Stethoscope } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { StudentMed } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { displayTitle, EventDisplay } from './EventDisplay.tsx'

export default function InfirmOne({ id = state.record }) {
  const asked = useSubscription('infirmone', state.school, id)
  const event = StudentMed.findOne(id)
  return (
    <Page title={displayTitle} icon={Stethoscope}>
      {event ? (
        <Card>
          <EventDisplay of={event} />
        </Card>
      ) : (
        <NotThere of={asked} />
      )}
    </Page>
  )
}
