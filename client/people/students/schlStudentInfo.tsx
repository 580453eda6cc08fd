/*
 * Shows one student in brief, picked by the id passed in and not by the student in context. The
 * subscription asks for the record, the cache yields it once that is ready, and the cards below
 * are drawn from it. Mail and address each pass a check from withheld.ts first, and the withheld
 * text takes their place where it fails.
 */
import { GraduationCap } from 'lucide-preact'
import { studentCalled } from '../../../contract/people/names.ts'
import { withheld } from '../../../contract/words.ts'
import { Student } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Photo } from '../../kit/Photo.tsx'
import { Missing } from '../../kit/states.tsx'
import { knowsAddress, needsTold, showsContacts } from '../withheld.ts'
import { ParentsAndFamily, StudentClasses } from './Sections.tsx'

/** A student at a glance, for the side panel. */
export default function SchlStudentInfo({ student }: { student: string }) {
  const asked = useSubscription('student1', student)
  // Reading waits for ready because a list may have cached a part of the record. Its gaps would
  // pass for answers, such as "No" at the allergy details.
  const of = asked.ready ? Student.findOne(student) : undefined
  // Until there is a record, the title falls back to the general one and Missing gets the
  // subscription to tell how things stand. The family card is left out when contact is absent or
  // empty.
  return (
    <Page title={of ? studentCalled(of) : _('schlStudentInfo_1', 'Student Info')} icon={GraduationCap}>
      {of ? (
        <>
          <Card>
            <div class="flex flex-wrap-reverse items-end justify-between gap-4">
              <Details
                sparse
                of={[
                  [_('schlStudentInfo_2', 'Gender'), of.gender],
                  ['Admission Number', of.admissionNo],
                  [_('schlStudentInfo_3', 'Email'), showsContacts(of._id) ? of.mailID : withheld],
                  [_('schlStudentInfo_4', 'Address'), knowsAddress(of) ? of.address : withheld],
                  [_('stdInfo_23', 'Allergy Details'), needsTold(of) || 'No'],
                ]}
              />
              <Photo of={of.picture} name={studentCalled(of)} class="size-24 rounded-box text-2xl sm:size-37" />
            </div>
          </Card>
          <StudentClasses of={of} />
          {!!of.contact?.length && <ParentsAndFamily of={of} brief />}
        </>
      ) : (
        <Missing of={asked} rows={6} />
      )}
    </Page>
  )
}
