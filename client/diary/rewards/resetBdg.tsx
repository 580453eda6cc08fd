/*
 * Sets reward points back to nothing for the people picked in a form, and lists the last resets so
 * that they can be taken back. The subscriptions fill the caches from which the form's choices are
 * read. After a reset, and after one is taken back, the list of last resets is asked for again, so
 * it follows what the service holds.
 */
import { RotateCcw, Undo2 } from 'lucide-preact'
import { namesOf } from '../../../contract/classes/years.ts'
import { type LastReset, PointsReset } from '../../../contract/diary/requests.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { counted } from '../../../contract/words.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Classyear, Student, Teacher } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Named } from '../../kit/whose.tsx'

/**
 * Offers employees whose status is true. The label shows the record's `_id`, but the value that
 * the form sends is `teacherID`.
 */
const employees = () =>
  Teacher.find({ schoolID: state.school, status: true }).map(({ _id, teacherID, teacherName }) => ({
    value: teacherID,
    label: `${teacherName}(${_id})`,
  }))

/**
 * Here it is the other way round than for employees: the value is the record's `_id`, and the
 * label shows `studentID`. No status is asked for, so every student of the school in the cache is
 * offered.
 */
const students = () =>
  Student.find({ schoolID: state.school }).map(
    ({ _id, admissionNo = '', studentName, studentID, currClasses = [] }) => {
      const classes = currClasses.length ? `Class:${namesOf(currClasses).join(',')}` : ''
      return {
        value: _id,
        label: `${admissionNo} ${studentCalled({ studentName, studentID })}(Id:${studentID} ${classes})`,
      }
    },
  )

/**
 * Dropping empty parts keeps a class without a section from ending in a stray space. Class "5",
 * section "B", description "Science" and year 2025 give "5 B - Science(2025)"; without a section
 * it is "5 - Science(2025)".
 */
const classes = () =>
  Classyear.find({ schoolID: state.school, status: true }).map(
    ({ _id, class1, section, classDescription = '', year }) => ({
      value: _id,
      label: `${[class1, section].filter(Boolean).join(' ')} - ${classDescription}(${year})`,
    }),
  )

/**
 * The keys are field names of the PointsReset schema. The functions are handed over uncalled,
 * because the caches may still be empty when this module loads.
 */
const looks = {
  bdgSeleEmp: { choices: employees },
  bdgSeleStd: { choices: students },
  bdgSeleCls: { choices: classes },
}

/** Lets some or all begin again at no points. They keep their badges and awards. */
export default function ResetBdg() {
  useSubscription('classes1', 'resetpoint')
  useSubscription('teachers')
  useSubscription('studentshortlist')
  const last = useAnswer('lastBdgResets', state.school)
  return (
    <Page title="Reset Reward Points" icon={RotateCcw}>
      <Card>
        <RecordForm
          schema={PointsReset}
          looks={looks}
          stamp={{ school: state.school }}
          below={<p class="text-base-content/70 text-sm">Points go back to 0 at once. Badges and awards stay.</p>}
          save={async request => {
            // The reset has to be finished before the list is asked for again, or the answer could
            // lack it. If the call fails, the error goes on to the form and the list stays as it
            // was.
            await call('resetBdgPoint', request)
            last.again()
          }}
          passing
        />
      </Card>
      {!!last.value?.length && (
        <Card title="Last Resets">
          <ul class="divide-y divide-base-300">
            {last.value.map(reset => (
              <TakeBack key={reset.id} of={reset} after={last.again} />
            ))}
          </ul>
        </Card>
      )}
    </Page>
  )
}

/**
 * One earlier reset with its button. `whose` is left out with its colon when it is empty, so the
 * text is then just the number of people. The same text names the list item.
 */
function TakeBack({ of: { id, whose, by, at, people }, after }: { of: LastReset; after: () => void }) {
  const reset = [counted(people, 'person', 'people'), whose].filter(Boolean).join(': ')
  return (
    <Named as="li" name={reset} class="flex flex-wrap items-center justify-between gap-2 py-2 text-sm">
      <span>
        {reset}
        <span class="block text-base-content/70">{`${by}, ${ldatet(at)}`}</span>
      </span>
      <ActionButton
        label="Take Back"
        icon={Undo2}
        look="soft"
        ask={asking.sure('They get the points back that they had. What they have earned since then stays.')}
        run={() => call('undoBdgReset', state.school!, id)}
        done="The points are back."
        after={after}
      />
    </Named>
  )
}
