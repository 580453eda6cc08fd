/*
 * Finds bus stops near a place and links to their routes. The device's position, if it can be had,
 * fills the form in advance; otherwise a place is marked by hand. Submitting sends the place to
 * the service, and the stops that come back are kept outside the component and shown in a table
 * under the form.
 */
import { useSignal } from '@preact/signals'
import { MapPinned } from 'lucide-preact'
import { useEffect } from 'preact/hooks'
import { place, record } from '../../contract/fields.ts'
import { writePosition } from '../../contract/position.ts'
import type { NearStop } from '../../contract/transport/routes.ts'
import { currentPosition } from '../core/device/position.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { personal, state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Table } from '../kit/Table.tsx'
import { AmongStops } from './stops/AmongStops.tsx'

const Where = record({ location: place('Select your Location') })

/**
 * Held at module level, so the last result is still there when the screen is left and opened
 * again.
 */
const found = personal<NearStop[]>([])

/** Which routes stop near a place. */
export default function GpsSearch() {
  const here = useSignal<string | undefined>(undefined)
  // The empty list of dependencies makes this run once, when the screen opens. A refusal is only
  // logged and leaves `here` undefined.
  useEffect(() => {
    // Whoever doesn't share it marks a place.
    currentPosition().then(at => (here.value = writePosition(at)), console.warn)
  }, [])
  // If the call fails, the lines after it don't run and the earlier result stays on the screen.
  const search = async (location: string | undefined) => {
    const stops = await call('gpsSearch', { schoolID: state.school!, location })
    if (stops.length) toast.success('Success we found routes. ', 'Success!')
    else toast.info('Sorry! no nearby routes found. ', 'Info!')
    // Set for an empty answer too, which removes the former table.
    found.value = stops
    // The device's position was only a start for the form; after a search it is no longer offered.
    here.value = undefined
  }
  return (
    <Page title={_('gpsSearch_1', 'Search Bus Information and Route')} icon={MapPinned}>
      <Card>
        <AmongStops>
          <RecordForm
            schema={Where}
            start={{ location: here.value }}
            looks={{ location: { label: _('gpsSearch_2', 'Select your Location') } }}
            submit={_('gpsSearch_3', 'Search Routes')}
            done=""
            save={({ location }) => search(location)}
            passing
          />
        </AmongStops>
      </Card>
      {found.value.length > 0 && <Found stops={found.value} />}
    </Page>
  )
}

/**
 * A stop without a route description gets an empty cell instead of a link. The link is built from
 * `rid`, which falls back to an empty string.
 */
const Found = ({ stops }: { stops: NearStop[] }) => (
  <Card title={_('gpsSearch_4', 'Search Result')}>
    <Table
      rows={stops}
      columns={[
        [_('gpsSearch_5', 'Stop Name'), stop => stop.stopName],
        [
          _('gpsSearch_6', 'Route'),
          ({ rdesc, rid = '' }) =>
            rdesc && (
              <a class="link link-primary" href={linkTo('/gps/:id', rid)}>
                {rdesc} ({rid})
              </a>
            ),
        ],
        [
          `${_('gpsSearch_7', 'Distance')} ${_('gpsSearch_8', 'from your location')} ${_('gpsSearch_9', 'in meters')}`,
          stop => stop.distance,
        ],
      ]}
    />
  </Card>
)
