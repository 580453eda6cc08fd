/*
 * Lists the school's bus stops twice over, as marks on a map and as cards, both from the same
 * query. Each card links to the detail page with the stop's id as the record, which is how that
 * page knows the chosen stop.
 */
import { ChevronRight, FileSpreadsheet, MapPin, Plus } from 'lucide-preact'
import { linkTo } from '../../core/navigation/addresses.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { MapView } from '../../kit/map/MapView.tsx'
import { Page } from '../../kit/Page.tsx'
import { marksOf, useStops } from './stop.ts'

/** The school's bus stops. */
export default function Maps() {
  const { asked, stops } = useStops()
  // A stop whose location can't be read has no mark on the map but keeps its card, so it can still
  // be opened. The card's title leaves out empty parts: code A1 with the name Market gives
  // "A1-Market", without a name just "A1".
  return (
    <Page
      title={_('maps_1', 'Location List/Bus Stops')}
      icon={MapPin}
      wide
      actions={
        <a class="btn btn-primary" href="/mapsAdd">
          <Plus size={18} /> Add
        </a>
      }
    >
      <a class="btn btn-soft justify-self-start" href="/gpsinputdata/18">
        <FileSpreadsheet size={18} /> Load Bus Stops
      </a>
      <MapView class="h-100" marks={stops.flatMap(stop => marksOf(stop, true))} />
      <Cards of={stops} asked={asked} empty="No Data">
        {({ _id, code, stopName, location }) => (
          <RecordCard
            title={[code, stopName].filter(Boolean).join('-')}
            actions={
              <a class="btn btn-ghost" href={linkTo('/mapsDetail', { record: _id })}>
                Select <ChevronRight size={18} />
              </a>
            }
          >
            <small class="text-base-content/70">{location}</small>
          </RecordCard>
        )}
      </Cards>
    </Page>
  )
}
