/*
 * Shows bus routes as searchable cards with their drivers, the latest device data and whether the
 * bus is moving. Subscriptions fill the caches, and a refresh every minute has the service update
 * the device statuses. Each card joins its route to a device status by IMEI and to its drivers by
 * id. Adding or deleting a route also marks the pick lists as outdated, since they would otherwise
 * go on offering the old set of routes.
 */
import { Bus, ChevronRight, Plus, Search } from 'lucide-preact'
import type { Classyear as Route } from '../../contract/classes/classyear.ts'
import { classIdOf } from '../../contract/classes/names.ts'
import { withYear } from '../../contract/classes/years.ts'
import { NewRoute } from '../../contract/transport/routes.ts'
import { driversOf, engineOf, isUnderWay } from '../../contract/transport/tracking.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { routeName } from '../core/navigation/router.ts'
import { allowed, school } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { ldatet } from '../core/school/helpers.ts'
import { outdatePickLists } from '../core/school/pickLists.ts'
import { Classyear, DeviceStatus, GPSCoord, Teacher } from '../core/service/caches.ts'
import { call, question } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { DeleteButton } from '../kit/ActionButton.tsx'
import { RecordCard } from '../kit/Cards.tsx'
import { Details } from '../kit/Details.tsx'
import { Dot } from '../kit/Dot.tsx'
import { FormButton } from '../kit/form/FormDialog.tsx'
import { Page } from '../kit/Page.tsx'
import { InactiveSwitch, SearchList } from '../kit/SearchList.tsx'
import { useRefresh } from './clock.ts'
import { green, red } from './colours.ts'
import { TripActions } from './TripActions.tsx'

/** The school's routes, and whether their buses are under way. */
export default function GpsAll() {
  const routes = useSubscription('gpsAll')
  useSubscription('gpsDevices', state.school)
  // Besides asking the devices, its ticks redraw this screen each minute, even when no new data
  // comes.
  useRefresh(60, state.school, code => question('gpsUpdAllDeviceStatus', code))
  // Taken anew at each drawing and shared by the cards, so they judge movement against the same
  // moment, and a bus that falls silent can be seen to have stopped.
  const now = new Date()
  return (
    <Page title={_('gpsAll_0', 'Bus Routes')} icon={Bus} wide actions={<AddRoute />}>
      <div class="flex flex-wrap gap-2">
        <a class="btn btn-soft" href="/gpsSearch">
          <Search size={18} /> {_('gpsAll_5', 'Routes')}
        </a>
        <InactiveSwitch />
      </div>
      <SearchList
        index="ClassIndex"
        typeOfClass="BusRoute"
        placeholder="Search Class here"
        asked={routes}
        empty="No results found"
      >
        {route => <RouteCard of={route} now={now} />}
      </SearchList>
    </Page>
  )
}

const AddRoute = () => (
  <FormButton
    label={_('gpsAll_4', 'Add')}
    icon={Plus}
    title="Add Bus Routes"
    schema={NewRoute}
    start={{ status: true, year: school()?.currYear }}
    stamp={values => {
      // Spread after the form's values, so the school and the type of class can't be overridden by
      // them. The id is derived from both together, which means the values that enter it must be
      // final by the time the form is stamped.
      const kind = { schoolID: state.school, typeOfClass: 'BusRoute' }
      return { ...kind, _id: classIdOf({ ...values, ...kind }) }
    }}
    save={route => call('insBusRoute', route).then(outdatePickLists)}
    stays
  />
)

/**
 * Routes of the same school and name, the given one among them. They are handed to withYear along
 * with the route when its title is made.
 */
const namesakes = ({ schoolID, class1 }: Route) => Classyear.find({ schoolID, class1 })

function RouteCard({ of, now }: { of: Route; now: Date }) {
  // Without an IMEI no lookup is made, and the three device lines are left out of the details.
  const device = of.busGpsDeviceImei ? DeviceStatus.findOne({ imei: of.busGpsDeviceImei }) : undefined
  const drivers = driversOf(of)
  // A driver who isn't in the Teacher cache is shown by the entry at the same position in
  // busDriver, so both lists must keep the same order.
  const names = drivers.map((id, index) => Teacher.findOne(id)?.teacherName ?? of.busDriver![index])
  const status = of.status ? 'Active' : 'Not Active'
  return (
    <RecordCard
      title={withYear(of.classDescription || of.class1, of, namesakes(of))}
      status={<Motion underWay={isUnderWay(of, device, GPSCoord.findOne(drivers[0]), now)} />}
      actions={<Actions of={of} />}
    >
      <small class="-mt-3 min-h-4 text-base-content/70">{of.busNoReg}</small>
      <Details
        of={[
          [
            'Status: ',
            <Dot colour={of.status ? green : red} name={status}>
              {status}
            </Dot>,
          ],
          ['Driver: ', names.join(', ') || 'Not Available'],
          device && ['Last Update: ', ldatet(device.createdAt)],
          device && ['Speed(km/hr): ', device.speed],
          device && ['Engine: ', engineOf(device)],
        ]}
      />
      {allowed(['gpsadmin']) && <TripActions of={of} />}
    </RecordCard>
  )
}

function Motion({ underWay }: { underWay: boolean }) {
  // The same sentence serves as label and tooltip, because the icon tells the two states apart by
  // colour alone.
  const said = underWay ? 'The bus is under way' : 'The bus is not under way'
  return (
    <span
      role="img"
      aria-label={said}
      title={said}
      class={`grid size-9 shrink-0 place-items-center rounded-full bg-black ${underWay ? 'text-green-400' : 'text-red-500'}`}
    >
      <Bus size={20} />
    </span>
  )
}

/**
 * The screen is used under more than one address: from gpsaAdmin a route opens its admin page,
 * from elsewhere the ordinary one.
 */
const pageOf = (id: string) => (routeName() === 'gpsaAdmin' ? linkTo('/gpsAdmin/:id', id) : linkTo('/gps/:id', id))

/**
 * The warning names the route by class1, whereas the card's title prefers the description. The
 * pick lists are outdated only after the removal has succeeded.
 */
const Actions = ({ of }: { of: Route }) => (
  <>
    <DeleteButton
      label="Del"
      warning={`You are going to delete ${withYear(of.class1, of, namesakes(of))} and will not be able to recover this!`}
      run={() => Classyear.remove(of._id).then(outdatePickLists)}
      done="BusRoute has been deleted."
    />
    <a class="btn btn-ghost" href={pageOf(of._id)}>
      {_('gpsSearch_10', 'Goto')} <ChevronRight size={18} />
    </a>
  </>
)
