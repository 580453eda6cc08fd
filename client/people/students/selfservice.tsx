/*
 * Lets a conduct certificate for the student in context be saved as a text file that is put
 * together in the browser. The page subscribes to the record and reads it from the cache. A click
 * passes it to certificateOf, and the resulting Blob goes to saveFile.
 */
import { Download, ScrollText } from 'lucide-preact'
import { formatDay, today } from '../../../contract/days.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student as StudentRecord } from '../../../contract/people/student.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Student } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { saveFile } from '../../kit/save.ts'
import { Missing } from '../../kit/states.tsx'

/** Documents that the family of the student in context can fetch by itself. */
export default function Selfservice() {
  const asked = useSubscription('studentone', state.student)
  // The cache is read without waiting for the subscription, so a record that is already there
  // shows at once. Missing appears while there is none.
  const student = Student.findOne(state.student)
  const title = student ? `Student ${studentCalled(student)}(${student.studentID}) - Self Service` : 'Self Service'
  return (
    <Page title={title} icon={ScrollText}>
      {student ? (
        <Card>
          <div class="flex items-center justify-between gap-2">
            Conduct Certificate
            <ActionButton
              look="soft"
              icon={Download}
              label="Download"
              run={() => saveFile('Conduct Certificate.txt', certificateOf(student))}
            />
          </div>
        </Card>
      ) : (
        <Missing of={asked}>No student is chosen.</Missing>
      )}
    </Page>
  )
}

/** The records know nothing of conduct: that and the signature are left for the school. */
function certificateOf({ studentName, admissionNo, doj, dol }: StudentRecord) {
  // Without a leaving day the period ends today: a student who joined on 1 June and is still here
  // gets "from 1 June to" the current day. If no school is known the first entry is undefined,
  // which join writes as an empty line.
  const lines = [
    school()?.schoolName,
    'CONDUCT CERTIFICATE',
    `${studentCalled({ studentName })} (admission number ${admissionNo}) has been a student of this school`,
    `from ${formatDay(doj)} to ${formatDay(dol ?? today())}.`,
    'Conduct and character: ______________________',
    'Date, seal and signature of the principal: ______________________',
  ]
  // The doubled line break leaves a blank line between entries, which also gives room to write by
  // hand at the last two.
  return new Blob([lines.join('\r\n\r\n')], { type: 'text/plain' })
}
