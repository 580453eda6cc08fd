/*
 * Manages the bus route in context: its details, the form for its fields and, for administrators,
 * adding, copying and deleting. The route is loaded by the id in the shared state, and the form
 * leads back to the list of routes when it is done.
 */
import { Bus } from 'lucide-preact'
import { className } from '../../../contract/classes/names.ts'
import { go } from '../../core/navigation/router.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { useClassToSetUp } from '../pages/ClassPage.tsx'
import { AddClass } from './AddClass.tsx'
import { DeleteClass, HandOn } from './ClassActions.tsx'
import { OfficeForm } from './OfficeForm.tsx'

/** One bus route with its stops, riders and staff. */
export default function ClassUpdateDirect() {
  const { asked, of } = useClassToSetUp(state.class)
  // The result is not used, so the page does not wait for the devices before it shows the route.
  useSubscription('gpsDevices', state.school)
  // Decides only which buttons appear. The form makes its own choice of fields and checks the role
  // again on saving.
  const isAdmin = allowed(['admin'])
  return (
    <Page title={`Manage ${of?._id ?? 'Bus Route'}`} icon={Bus} actions={isAdmin && <AddClass />}>
      {of ? (
        <>
          <Card>
            <Details
              of={[
                ['Internal Id', of._id],
                ['Code', className(of)],
                ['Description', of.classDescription],
              ]}
            />
            {isAdmin && (
              <div class="mt-4 flex flex-wrap gap-2">
                <HandOn from={of} way="copy" />
                <DeleteClass of={of} />
              </div>
            )}
          </Card>
          <OfficeForm of={of} after={() => go('/gpsaAdmin')} />
        </>
      ) : (
        <Missing of={asked}>There is no such route.</Missing>
      )}
    </Page>
  )
}
