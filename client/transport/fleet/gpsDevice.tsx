/*
 * Lists the GPS devices of the current school and lets them be added, edited and deleted. A
 * subscription brings the records into the GpsDevice cache, and the list is read from that cache.
 * Adding goes through a service method of its own, whereas edits and deletions are made on the
 * cache's collection by the record's id.
 */
import { FileSpreadsheet, Pencil, Plus, Satellite, Trash2 } from 'lucide-preact'
import { type GpsDevice as Device, GpsDeviceSchema } from '../../../contract/transport/fleet.ts'
import { state } from '../../core/person/state.ts'
import { GpsDevice } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'

/**
 * A new device starts out as active unless the form changes it.
 */
const inUse = { status: true }

/** The tracking devices that the school's vehicles can carry. */
export default function GpsDevices() {
  // The query further down reads whatever the cache holds, so it filters by school itself; this
  // handle goes to Cards along with the records.
  const asked = useSubscription('gpsDeviceList', state.school)
  return (
    <Page
      title={_('gpsDevice_1', 'GPS Device List')}
      icon={Satellite}
      wide
      actions={
        <FormButton
          icon={Plus}
          label="Add GPS Device"
          title="Add GPS Device"
          schema={GpsDeviceSchema}
          start={inUse}
          stamp={{ schoolID: state.school }}
          save={device => call('insertGpsDevice', device)}
          stays
        />
      }
    >
      <a class="btn btn-soft justify-self-start" href="/gpsinputdata/32">
        <FileSpreadsheet size={18} /> Use Excel format to update
      </a>
      <Cards of={GpsDevice.find({ schoolID: state.school })} asked={asked} empty="No Data">
        {device => (
          <RecordCard title={`Device Code : ${device.deviceCode}`} actions={<Changes of={device} />}>
            <Details
              of={[
                ['Device Name : ', device.deviceName],
                ['Number: ', device.sim],
                ['IMEI: ', device.imei],
              ]}
            />
          </RecordCard>
        )}
      </Cards>
    </Page>
  )
}

/**
 * The edit form is given the record itself, and what it saves is applied as a change to that
 * record's id. Deletion puts its question through `ask`, separately from the removal in `run`.
 * Both use the collection directly, unlike adding, which calls insertGpsDevice.
 */
const Changes = ({ of }: { of: Device }) => (
  <>
    <FormButton
      look="ghost"
      icon={Pencil}
      label="Edit"
      title="Edit GPS Device"
      schema={GpsDeviceSchema}
      record={of}
      save={change => GpsDevice.update(of._id, change)}
      stays
    />
    <ActionButton
      look="ghost"
      class="text-error"
      icon={Trash2}
      label="Delete"
      ask={asking.toDelete()}
      run={() => GpsDevice.remove(of._id)}
      done={['sucess', 'Deleted']}
      toast
    />
  </>
)
