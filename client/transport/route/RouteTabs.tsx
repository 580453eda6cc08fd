/*
 * Shows what belongs to a route under tabs: its stops, the people on it and its reports. The
 * user's role and the address the page was opened by decide which tabs and tools appear. Edits and
 * links to the sheets stand inside the tabs, and the route record passed down from the page feeds
 * them all.
 */
import { FileSpreadsheet, MapPin, Pencil } from 'lucide-preact'
import { AbtClass, type Classyear as Route } from '../../../contract/classes/classyear.ts'
import { servingIn } from '../../../contract/classes/stays.ts'
import { routeStaff, transportOffice } from '../../../contract/transport/roles.ts'
import { routeFields, routeLooks } from '../../../contract/transport/routes.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { routeName } from '../../core/navigation/router.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Classyear } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Passengers } from './Passengers.tsx'
import { RouteReports } from './RouteReports.tsx'

type Of = { of: Route }
/**
 * Taken from the props of Tabs, so the list built below follows any change there.
 */
type Tab = Parameters<typeof Tabs>[0]['tabs'][number]

/** Whoever comes only to watch the bus gets no tools. */
const onlyWatches = () => routeName() === 'clsGPSshowMain'
/**
 * A function, not a constant, because role and address can change after the module has loaded.
 * Somebody of the office who comes by clsGPSshowMain gets false here, but true by the office's own
 * address.
 */
const mayEdit = () => allowed(transportOffice) && !onlyWatches()

/**
 * Stops are there for everybody. Route staff get Details as well, and Report unless they only
 * watch: on clsGPSshowMain they see two tabs, elsewhere three. People doesn't check the role
 * again, so the condition here is what keeps it from others.
 */
export function RouteTabs({ of }: Of) {
  const tabs: Tab[] = [[_('gpsshow_9', 'Routes'), () => <Stops of={of} />]]
  if (allowed(routeStaff)) tabs.push([_('gpsshow_10', 'Details'), () => <People of={of} />])
  if (allowed(routeStaff) && !onlyWatches()) tabs.push([_('gpsshow_11', 'Report'), () => <RouteReports of={of} />])
  return <Tabs tabs={tabs} />
}

/**
 * The kind and the route's id reach the sheet page as the record and the class in its state, which
 * pick the layout and the route to load.
 */
const SheetLink = ({ of, kind, label }: Of & { kind: number; label: string }) => (
  <a class="btn btn-soft" href={linkTo('/gpsinputdatai/:id', kind, { class: of._id })}>
    <FileSpreadsheet size={18} /> {label}
  </a>
)

/**
 * The rows are the stops held in the route record itself; a route without that list shows the
 * empty text.
 */
const Stops = ({ of }: Of) => (
  <>
    {mayEdit() && (
      <div class="flex flex-wrap gap-2">
        <EditRoute of={of} />
        <SheetLink of={of} kind={301} label="Stops" />
        <ActionButton
          look="soft"
          icon={MapPin}
          label="Coords"
          run={() => call('refreshCoord', of._id)}
          done={['Info', 'Recalculated locations for Student']}
          failed={['Error', 'Problem calculating locations for Student ']}
          toast
        />
      </div>
    )}
    <Card title={_('gpsshow_12', 'Route Information')}>
      <Table
        rows={of.busStop ?? []}
        empty="This route has no stops yet."
        columns={[
          [_('gpsshow_13', 'Stop Code'), stop => stop.code],
          [_('gpsshow_14', 'Stop Name'), stop => stop.stopName],
          [<TwoLines of={[_('gpsshow_15', 'Stop'), _('gpsshow_16', 'Number')]} />, stop => stop.stopNum],
          [_('gpsshow_17', 'Pick Up time'), stop => stop.pickUp],
          [_('gpsshow_18', 'Drop time'), stop => stop.drop],
          [_('gpsshow_19', 'Charge'), stop => stop.chrg],
        ]}
      />
    </Card>
  </>
)

/**
 * A component of its own so that the devices are subscribed to only where the button is drawn,
 * which mayEdit decides. The label given after routeLooks wins over one for the same field there.
 * Pick lists are outdated only once the update has succeeded.
 */
function EditRoute({ of }: Of) {
  useSubscription('gpsDevices', state.school)
  return (
    <FormButton
      look="soft"
      icon={Pencil}
      label="Route"
      title={`Edit Bus Route - ${of.class1}`}
      schema={AbtClass}
      record={of}
      fields={routeFields}
      looks={{ ...routeLooks, classDescriptionLong: { label: 'Bus route Description - Detail' } }}
      isShownFirst
      save={change => Classyear.update(of._id, change).then(outdatePickLists)}
      stays
      wide
    />
  )
}

const People = ({ of }: Of) => (
  <>
    {mayEdit() && (
      <div class="flex flex-wrap gap-2">
        <SheetLink of={of} kind={191} label="Students" />
        <SheetLink of={of} kind={201} label="Staff" />
      </div>
    )}
    <Passengers of={of} />
    <Card title={_('gpsshow_31', 'Driver Teacher Support staff')}>
      <Table
        rows={servingIn(of)}
        named={1}
        empty="Nobody works on this route yet."
        columns={[
          [_('gpsshow_32', 'ID'), each => each.teacherID],
          [_('gpsshow_22', 'Name'), each => each.teacherName],
          [_('gpsshow_33', 'Role'), each => each.headTeacher],
        ]}
      />
    </Card>
  </>
)
