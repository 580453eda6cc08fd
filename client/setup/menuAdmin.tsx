/*
 * Shows every school in the cache as a card, with buttons for its options and its deletion, and a
 * button above to add one. A card does not open the options itself: it reports the click, the page
 * notes the school's id, and that id opens the one shared dialog. The list, or the notice that
 * there is none, waits for the subscription.
 */
import { useSignal } from '@preact/signals'
import { SlidersHorizontal } from 'lucide-preact'
import type { School as SchoolRecord } from '../../contract/setup/school.ts'
import { aurl } from '../core/school/helpers.ts'
import { School } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { DeleteButton } from '../kit/ActionButton.tsx'
import { IconButton } from '../kit/Button.tsx'
import { MenuBanner } from '../kit/MenuPage.tsx'
import { orPlaceholder } from '../kit/Photo.tsx'
import { Arrived, NoData } from '../kit/states.tsx'
import { CreateSchool } from './CreateSchool.tsx'
import { SchoolSwitches } from './SchoolSwitches.tsx'

/** The schools of the service, for its operator. */
export default function MenuAdmin() {
  const asked = useSubscription('adminSchool')
  // One value does two jobs: it says whether the dialog is open and for which school. Closing
  // means setting it back to undefined.
  const open = useSignal<string | undefined>(undefined)
  // Read from the cache without a filter, so whatever schools the cache holds are drawn.
  const schools = School.find()
  return (
    <>
      <MenuBanner title="Super Admin" subtitle="Menu" />
      <div class="flex justify-center p-3">
        <CreateSchool label="Add School" />
      </div>
      <Arrived of={asked}>
        <div class="menu-wall">
          {schools.map(school => (
            <SchoolCard key={school._id} school={school} onOptions={() => (open.value = school._id)} />
          ))}
        </div>
        {!schools.length && <NoData>There is no school yet.</NoData>}
      </Arrived>
      {open.value && (
        <SchoolSwitches
          title={`Update School Options ${open.value}`}
          code={open.value}
          onClose={() => (open.value = undefined)}
        />
      )}
    </>
  )
}

/**
 * Deleting sends the school's id to the server and changes nothing in the cache here, so the card
 * stays until the school is gone from the cache.
 */
function SchoolCard({ school, onOptions }: { school: SchoolRecord; onOptions: () => void }) {
  // The id serves as the visible code, as the name in the button labels and as the schoolId to
  // delete. A school without contacts gets an empty list. Contact parts that are missing leave no
  // gap: 'Ann', 'Head', no phone, mobile '0123' and no mail give just "Ann", "Head" and "0123",
  // because the trim removes the stray space and the filter drops empty parts.
  const { _id: code, schoolName, address, contact = [], pcloudlogo } = school
  return (
    <section class="card-box grid gap-2" aria-label={code}>
      <header class="flex items-start gap-3">
        <img
          class="size-[30px] shrink-0 rounded-full object-cover"
          src={aurl(pcloudlogo)}
          alt=""
          onError={orPlaceholder}
        />
        <div class="min-w-0">
          <h2 class="wrap-anywhere font-semibold">
            {code} - {schoolName}
          </h2>
          <p class="text-base-content/70 text-sm">{address}</p>
        </div>
      </header>
      {contact.map(({ mainContact, role, mainContactPhone = '', mainContactMobile = '', mailID }, index) => (
        <address key={index} class="wrap-anywhere text-sm not-italic">
          {[mainContact, role, `${mainContactPhone} ${mainContactMobile}`.trim(), mailID].filter(Boolean).join('\n')}
        </address>
      ))}
      <footer class="-mb-2 flex justify-end border-base-300 border-t pt-1">
        <IconButton icon={SlidersHorizontal} label={`Options of ${code}`} onClick={onOptions} />
        <DeleteButton
          bare
          label={`Delete ${code}`}
          warning={`You will not be able to recover this. School is deleted for ever! ${code}`}
          run={() => call('deleteSchool', { schoolId: code })}
          done="School has been deleted."
        />
      </footer>
    </section>
  )
}
