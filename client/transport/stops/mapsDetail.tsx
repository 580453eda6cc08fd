/*
 * Shows the stop whose id is the current record, on a map and as details, and offers to edit or
 * delete it. Editing opens a panel that looks the stop up again by itself, while deleting outdates
 * the pick lists and goes back to the list.
 */
import { MapPin, Pencil } from 'lucide-preact'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { MapView } from '../../kit/map/MapView.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { backToStops, marksOf, useStops } from './stop.ts'

const title = 'Location/Bus Stop Detail'

/** The stop that was chosen in the list. */
export default function MapsDetail() {
  const { asked, chosen } = useStops()
  // Also reached while the stops are still loading, so the subscription is passed on to tell what
  // is the matter.
  if (!chosen)
    return (
      <Page title={title} icon={MapPin}>
        <NotThere of={asked} />
      </Page>
    )
  // Holds one mark or none. With an unreadable location marks[0] is undefined and the map gets no
  // centre.
  const marks = marksOf(chosen)
  return (
    <Page title={title} icon={MapPin}>
      <div class="flex flex-wrap gap-2">
        <FaceButton icon={Pencil} label="Edit" onClick={() => slidePanel.showPanel('mapsDetailUpd')} />
        <DeleteButton
          run={() => SchoolOther.remove(chosen._id).then(outdatePickLists)}
          done="Location has been deleted."
          after={backToStops}
        />
      </div>
      <MapView class="h-88" centre={marks[0]?.at} marks={marks} />
      <Card title={`Bus Stop Code : ${chosen.code ?? ''}`}>
        <Details
          of={[
            ['Stop Name :', chosen.stopName],
            ['Rate :', chosen.rates],
            ['Location co-ordinates :', chosen.location],
          ]}
        />
      </Card>
    </Page>
  )
}
