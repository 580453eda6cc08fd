/*
 * Draws a route's map with stops, the bus and its trail, and the viewer, and tells how far the bus
 * is. The bus comes from the route's tracking device if it has one, otherwise from the positions
 * of its drivers. The viewer's position comes from OwnPosition through lastPosition, or else from
 * the profile. All is worked out anew at each drawing from the caches and the given now, so a
 * distance goes stale only as fast as the caller renews now.
 */
import { useEffect } from 'preact/hooks'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { hasLeft } from '../../../contract/classes/stays.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { kilometresBetween, readPosition } from '../../../contract/position.ts'
import { positionOf } from '../../../contract/transport/busStops.ts'
import { routeStaff } from '../../../contract/transport/roles.ts'
import {
  type DeviceState,
  driversOf,
  engineOf,
  isFresh,
  type Sighting,
  sightingAmong,
  sightingBy,
  trackingImei,
} from '../../../contract/transport/tracking.ts'
import { lastPosition } from '../../core/device/position.ts'
import { isFamily } from '../../core/person/acting.ts'
import { allowed, user } from '../../core/person/session.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { DeviceStatus, GPSCoord } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { Details } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { MapView } from '../../kit/map/MapView.tsx'
import type { Mark } from '../../kit/map/marks.ts'
import { Card } from '../../kit/Page.tsx'
import { red } from '../colours.ts'
import { OwnPosition } from './OwnPosition.tsx'

/** In metres: from where the distance shows, and from where it is announced. */
const [near, veryNear] = [5000, 500]

/** A bus from above, heading north. */
const busShape = 'M12 .5l5 4.5V22a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 7 22V5zM9 6v3h6V6z'

/** The map of a route with its bus, and how far that is from the viewer. */
export function LiveMap({ of, now }: { of: Classyear; now: Date }) {
  const imei = trackingImei(of)
  const device = imei ? DeviceStatus.findOne({ imei }) : undefined
  // A route with an imei relies on that device alone: while its status is not in the cache there
  // is no bus, even if a driver has a position.
  const bus = imei ? device && sightingBy(device) : sightingAmong(GPSCoord.find({ _id: { $in: driversOf(of) } }), now)
  const held = lastPosition.value ?? readPosition(user.value?.profile?.location?.loc)
  // Kilometres become metres: 0.42 gives 420, which is under both limits. Without a viewer's
  // position or a fresh sighting it is Infinity, so that neither the notice nor the toast appears,
  // though an older sighting may still be on the map.
  const metres = held && bus && isFresh(bus.when, now) ? 1000 * kilometresBetween(held, bus.at) : Infinity

  const isHere = metres < veryNear
  // It hangs on isHere alone, so the toast comes once as the bus gets within 500 metres and not at
  // each new position. It comes again only after the bus has been farther off.
  useEffect(() => {
    if (isHere) toast.info(`Bus is ${metres.toFixed(2)}m away`)
  }, [isHere])

  const own: Mark[] = held ? [{ id: 'own', at: held, look: { pin: '#e05aa6' }, text: 'My Position' }] : []
  // The map follows the mark whose id is bus, which marksOf sets. A trail of three points gets the
  // radii 5, 4 and 3.
  return (
    <>
      <MapView
        vendor
        class="h-88"
        zoom={15}
        centre={held}
        follow="bus"
        marks={[...placesOf(of), ...own, ...(bus ? marksOf(bus) : [])]}
      />
      {metres < near && (
        <p class={`alert alert-soft font-semibold text-base ${isHere ? 'alert-success' : 'alert-info'}`}>
          {_('gpsshow_3', 'Bus is')} {metres.toFixed(2)}m {_('gpsshow_4', 'away.')}
        </p>
      )}
      <Card>
        <About route={of} device={device} bus={bus} />
        <OwnPosition held={held} />
      </Card>
    </>
  )
}

function placesOf({ busStop = [], studentList = [] }: Classyear): Mark[] {
  // Where children live is shown to route staff only, and not while they act as family.
  const showsHomes = allowed(routeStaff) && !isFamily()
  const homes = (showsHomes ? studentList : [])
    .filter(each => !hasLeft(each))
    .map(each => ({ point: each.loc, pin: '#1d6fe0', text: `${each.studentID} - ${studentCalled(each)}` }))
  const stops = busStop.map(each => ({ point: each.loc?.coordinates, pin: red, text: each.stopName }))
  // Places without a usable position are dropped. The id joins text and position, so two stops of
  // the same name stay apart.
  return [...homes, ...stops].flatMap(({ point, pin, text }) => {
    const at = positionOf(point)
    return at ? { id: `${text} ${at}`, at, look: { pin }, text } : []
  })
}

/** The trail thins out behind the bus. */
const marksOf = ({ at, heading, trail }: Sighting): Mark[] => [
  ...trail.map((point, age) => ({
    id: `trail ${age}`,
    at: point,
    look: { dot: '#a30000', radius: 2 + (3 * (trail.length - age)) / trail.length },
  })),
  { id: 'bus', at, look: { shape: busShape, colour: 'red', size: 36, turn: heading }, text: 'Bus' },
]

const About = ({ route, device, bus }: { route: Classyear; device?: DeviceState; bus?: Sighting }) => (
  <div class="grid gap-2">
    <h2 class="wrap-anywhere font-semibold">
      {_('gpsshow_0', 'Information about')} {route.classDescription} ({route._id})
    </h2>
    {route.classDescriptionLong && <Html of={route.classDescriptionLong} />}
    <Details
      of={[
        [`${_('gpsshow_1', 'Vehicle')} No: `, route.busNoReg || _('gpsshow_2', 'Not Available')],
        device && ['Engine: ', engineOf(device)],
        !!device?.loc && ['Current Location: ', device.loc],
        device && ['Speed: ', `${device.speed} km/hr at ${ldatet(device.createdAt)}`],
        !device && ['Last Update: ', bus ? ldatet(bus.when) : 'The bus has reported no position today.'],
      ]}
    />
  </div>
)
