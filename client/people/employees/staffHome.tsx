/*
 * Greets the employee in context with a short card and offers tiles that lead to the employee's
 * pages. The id comes from state.employee, which must be set before the page is of use. The card
 * depends on the loaded record while the tiles do not, so the ways onward are there even before
 * the record is.
 */
import { CalendarOff, FolderOpen, IdCard } from 'lucide-preact'
import { leaveOffice } from '../../../contract/attendance/roles.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Teacher } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Points } from '../../kit/Badge.tsx'
import { Details } from '../../kit/Details.tsx'
import { Photo } from '../../kit/Photo.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Tiles } from '../../kit/Tiles.tsx'

/** The home of an employee, and the ways to the employee's pages. */
export default function StaffHome() {
  // Only the id in context is asked for; the record itself is read from the cache below.
  const asked = useSubscription('teachershortlistone', state.employee)
  // Read without waiting for asked.ready, unlike in the side panel about a colleague: a record
  // already in the cache is shown at once.
  const employee = Teacher.findOne(state.employee)
  // Arrived has no content here; it only stands in for the card as long as there is no record. The
  // tile for managing leave depends on allowed(leaveOffice), the others are unconditional.
  return (
    <div class="home-content">
      <h1 class="font-semibold text-lg">{_('staffHome_0', 'Staff Menu')}</h1>
      {employee ? (
        <div class="card-box grid gap-3">
          <div class="flex items-center gap-3">
            <Photo of={employee.picture_url?.src} name={employee.teacherName} class="size-16 rounded-full text-lg" />
            <h2 class="min-w-0 grow font-semibold">
              {employee.teacherName} <Points of={employee.points} />
            </h2>
            <img src="/teacher.png" alt="" class="size-12 shrink-0 md:max-lg:hidden" />
          </div>
          <Details
            of={[
              [_('staffHome_1', 'Employee Id'), employee.empID],
              [_('staffHome_2', 'Designation'), employee.designation],
              [_('staffHome_3', 'Employee Category'), employee.otherRole],
            ]}
          />
        </div>
      ) : (
        <Arrived of={asked} />
      )}
      <Tiles
        of={[
          { icon: IdCard, lines: [_('schlHomeTile_52', 'Staff'), _('staffHome_9', 'Info')], href: '/teacherInfo' },
          {
            icon: FolderOpen,
            lines: [_('schlHomeTile_52', 'Staff'), _('clsHomeTile_9', 'Resources')],
            href: '/staffres',
          },
          {
            icon: CalendarOff,
            lines: [_('schlHomeTile_50', 'Apply Leave'), _('staffHome_8', 'Manage Leave')],
            href: '/staffLeaveRequet',
            when: allowed(leaveOffice),
          },
        ]}
      />
    </div>
  )
}
