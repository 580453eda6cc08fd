/*
 * Loads one employee by id and shows contact details, classes, profile and awards, read only. The
 * id comes in as a prop and not from the shared state, so the panel can be open beside a page
 * about somebody else. Classes and profile are drawn by the same sections as on the employee's own
 * page.
 */
import { IdCard } from 'lucide-preact'
import { Teacher } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Photo } from '../../kit/Photo.tsx'
import { Missing } from '../../kit/states.tsx'
import { Awards } from '../Achievements.tsx'
import { EmployeeClasses, Profile } from './Sections.tsx'

/** The chosen employee as colleagues know each other, for the side panel. */
export default function SchlTeacherInfo({ employee }: { employee: string }) {
  const asked = useSubscription('teachershortlistone', employee)
  // Waits for the subscription even if the cache already holds a record with this id, so nothing
  // is drawn from it before the answer has arrived. If the subscription is ready and there is
  // still no such employee, of stays undefined.
  const of = asked.ready ? Teacher.findOne(employee) : undefined
  // Without a record the title falls back to a general one and Missing takes over, with the
  // subscription to go by. The awards are tested with !! because a bare length of 0 would be
  // printed as the text '0'.
  return (
    <Page title={of?.teacherName ?? _('schlTeacherInfo_0', 'Employee Info')} icon={IdCard}>
      {of ? (
        <>
          <Card>
            <div class="flex flex-wrap-reverse items-end justify-between gap-4">
              <Details
                of={[
                  [_('schlTeacherInfo_2', 'Designation'), of.designation],
                  [_('schlTeacherInfo_3', 'Employee Category'), of.otherRole],
                  [_('schlTeacherInfo_4', 'Status'), of.status ? 'Active' : 'Not Active'],
                  [_('schlTeacherInfo_5', 'Gender'), of.gender],
                  [_('schlTeacherInfo_6', 'Mobile No'), of.mobileNo],
                  [_('schlTeacherInfo_7', 'Mail Id'), of.mailID],
                  [_('schlTeacherInfo_1', 'Employee Id'), of.empID],
                ]}
              />
              <Photo of={of.picture_url?.src} name={of.teacherName} class="size-24 rounded-box text-2xl sm:size-37" />
            </div>
          </Card>
          <EmployeeClasses of={of} />
          <Profile of={of} />
          {!!of.tbadge?.length && (
            <Card title={_('schlTeacherInfo_22', 'Awards & Badges')}>
              <Awards of={of.tbadge} on={_('schlTeacherInfo_23', 'Awarded on')} />
            </Card>
          )}
        </>
      ) : (
        <Missing of={asked} rows={6} />
      )}
    </Page>
  )
}
