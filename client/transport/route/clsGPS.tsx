/*
 * Works out which route the signed-in driver drives and hands its id to the shared route page. The
 * account supplies the candidates, while the route record comes from the cache that the page's
 * subscription fills, so it can be missing at first. Around the map stand two disabled buttons and
 * one that deletes the driver's reported positions.
 */
import { useEffect } from 'preact/hooks'
import { usrRole } from '../../core/person/session.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { Classyear, GPSCoord } from '../../core/service/caches.ts'
import { toast } from '../../core/work/notices.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { RoutePage } from './RoutePage.tsx'

/** The route that the driver drives. */
export default function ClsGPS() {
  const { driverOf, alist } = usrRole.value ?? {}
  const { classtlist = [], empIdf } = alist?.addInfo ?? {}
  // Those of the running year come first. The account may still name last year's.
  const routes = classtlist.filter(each => each.type === 'BusRoute')
  // Relies on the newest year being first. With r5 and r6 of this year and r3 of last year,
  // driverOf r6 gives r6, but driverOf r3 fails the year test and falls back to r5. Without any
  // route the id is undefined.
  const { id } = routes.find(each => each.id === driverOf && each.year === routes[0]!.year) ?? routes[0] ?? {}
  const route = Classyear.findOne(id)
  // Stays false until the route is loaded, so the error doesn't flash up during loading.
  const lacksBus = !!route && !route.busNo
  useEffect(() => {
    if (lacksBus) toast.error('Problem no Vehicle Number', 'Error!')
  }, [lacksBus])
  // The delete button is disabled without a track, which is why its run may take the track for
  // granted.
  const track = GPSCoord.findOne(empIdf)
  return (
    <RoutePage
      id={id}
      title={of => `${headingOf(of)} Track my Vehicle - ${of?.busNoReg ?? of?.busNo ?? ''}`}
      above={
        <div class="flex flex-wrap items-center gap-2">
          <Button disabled>Start GPS</Button>
          <Button disabled>Stop GPS</Button>
          <small class="text-base-content/70">This page sends no positions.</small>
        </div>
      }
      below={
        <DeleteButton
          label="Delete Data"
          class="justify-self-start text-error"
          disabled={!track}
          warning="The positions that your phone has reported will be deleted."
          run={() => GPSCoord.remove(track!._id)}
        />
      }
    />
  )
}
