/*
 * Shows the school's vehicles as cards and, where a position is known, as dots on a map. One
 * subscription is opened for the school, and vehicles, devices and device statuses are read from
 * their caches. A vehicle is joined to its status by the device's IMEI for the map, and to a
 * device by id in the forms.
 */
import { BusFront, FileSpreadsheet, Pencil, Plus } from 'lucide-preact'
import { type Vehicle as VehicleRecord, VehicleSchema } from '../../../contract/transport/fleet.ts'
import { sightingBy } from '../../../contract/transport/tracking.ts'
import { state } from '../../core/person/state.ts'
import { DeviceStatus, GpsDevice, Vehicle } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { MapView } from '../../kit/map/MapView.tsx'
import type { Mark } from '../../kit/map/marks.ts'
import { Page } from '../../kit/Page.tsx'
import { redDot } from '../colours.ts'

/**
 * The fields that the edit form offers. The vehicle's code isn't among them, so it is set when the
 * vehicle is added and stays as it is here.
 */
const changeable = [
  'registrationNo',
  'make',
  'model',
  'capacity',
  'gpsDevice',
  'insurance',
  'serviceDoneOn',
  'serviceDueOn',
] as const

/**
 * A function rather than a constant, because the choices come from the caches: each drawing of a
 * form lists the devices and their vehicles as they are then.
 */
const looks = () => ({
  gpsDevice: {
    choices: GpsDevice.find({ schoolID: state.school }).map(({ _id, deviceName, deviceCode, imei }) => {
      // Whoever fits it to another vehicle takes it out of that one.
      const bus = Vehicle.findOne({ gpsDevice: _id })?.vCode
      // The stored value is the device's id. A device named Tracker with code 7 and IMEI 123,
      // fitted to vehicle B2, reads 'Tracker[7 123], in B2'; an unfitted one ends at the bracket.
      return { value: _id, label: `${deviceName}[${deviceCode} ${imei}]${bus ? `, in ${bus}` : ''}` }
    }),
  },
})

/**
 * Gives one mark or none, so that flatMap can leave out vehicles that have no IMEI, no status in
 * the cache or no known position.
 */
function marksOf({ _id, vCode, registrationNo, gpsDeviceImei: imei }: VehicleRecord): Mark[] {
  const device = imei ? DeviceStatus.findOne({ imei }) : undefined
  const at = device && sightingBy(device)?.at
  // Avoids saying the same thing twice: code B2 with registration B2 reads 'B2', while code B2
  // with registration X9 reads 'B2-X9'.
  const text = vCode === registrationNo ? vCode : `${vCode}-${registrationNo}`
  return at ? [{ id: _id, at, look: redDot, text, open: true }] : []
}

/** The school's vehicles, and where their devices last saw them. */
export default function Vehicles() {
  const asked = useSubscription('gpsDevices', state.school)
  const vehicles = Vehicle.find({ schoolID: state.school })
  return (
    <Page
      title={_('vehicle_1', 'Vehicle List')}
      icon={BusFront}
      wide
      actions={
        <FormButton
          icon={Plus}
          label="Add Vehicle"
          title="Add Vehicle"
          schema={VehicleSchema}
          looks={looks()}
          stamp={{ schoolID: state.school }}
          save={vehicle => call('insertVehicle', vehicle)}
          stays
        />
      }
    >
      <a class="btn btn-soft justify-self-start" href="/gpsinputdata/31">
        <FileSpreadsheet size={18} /> Use Excel format to update
      </a>
      <MapView class="h-100" marks={vehicles.flatMap(marksOf)} />
      <Cards of={vehicles} asked={asked} empty="No Data">
        {each => (
          <RecordCard title={`${each.vCode} - ${each.registrationNo}`} actions={<Changes of={each} />}>
            <Details
              of={[
                ['Make : ', each.make],
                ['Model: ', each.model],
                ['Capacity: ', each.capacity],
              ]}
            />
          </RecordCard>
        )}
      </Cards>
    </Page>
  )
}

/**
 * Shares the schema with the form for adding, but narrows it to the changeable fields and saves
 * straight to the collection by id.
 */
const Changes = ({ of }: { of: VehicleRecord }) => (
  <>
    <FormButton
      look="ghost"
      icon={Pencil}
      label="Edit"
      title="Edit Vehicle"
      schema={VehicleSchema}
      record={of}
      fields={changeable}
      looks={looks()}
      save={change => Vehicle.update(of._id, change)}
      stays
    />
    <DeleteButton
      warning="You won't be able to revert this!"
      run={() => Vehicle.remove(of._id)}
      done="Your file has been deleted."
    />
  </>
)
