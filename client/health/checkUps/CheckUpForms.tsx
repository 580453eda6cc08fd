/*
 * Provides the form for a new check-up and the form for changing one, both built from the same
 * schema and list of findings. The new form also asks for student and observation date, and stamps
 * school and class from the class record. Its records get the MedicalDiary type, by which the
 * lists find them. The change form offers the findings alone, so student and date stay as first
 * entered.
 */
import { dateOf } from '../../../contract/days.ts'
import { type CheckUp, CheckUpSchema } from '../../../contract/health/records.ts'
import { state } from '../../core/person/state.ts'
import { studentChoices } from '../../core/school/classChoices.ts'
import { Classyear, StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'

const findings = ['hgt', 'wgt', 'visionL', 'visionR', 'dental', 'aler', 'drnote', 'attachURL'] as const
/**
 * Spread into both forms so that they confirm with the same message; as const keeps the pair a
 * tuple and not a loose array of strings.
 */
const said = { done: ['success', 'Record has been posted'] as const }

/** Takes the check-ups of the class in context, one student after the other. */
export function NewCheckUp() {
  // Called before the early return below, since hooks must run in the same order on every render.
  const asked = useSubscription('classesone', state.class)
  const aClass = Classyear.findOne(state.class)
  if (!aClass) return <Missing of={asked}>No class is chosen.</Missing>
  // The roll number is left out when there is none: student 12 with roll number 3 reads "Id:12
  // Roll No:3", otherwise just "Id:12".
  const students = studentChoices(({ studentID, rollNo }) => `Id:${studentID}${rollNo ? ` Roll No:${rollNo}` : ''}`)
  return (
    <Card>
      <RecordForm
        schema={CheckUpSchema}
        fields={['studentID', 'observationDate', ...findings]}
        looks={{ studentID: { choices: students } }}
        about={[aClass._id]}
        start={day => ({ observationDate: dateOf(day) })}
        stamp={{ schoolID: aClass.schoolID, classId: aClass._id }}
        save={record => StudentOther.insert({ ...record, msgType: 'MedicalDiary' })}
        submit="Insert"
        {...said}
      />
    </Card>
  )
}

/**
 * Saves through an update of the given record's _id, with no stamp, so school, class and type are
 * not written again.
 */
export const ChangeCheckUp = ({ of }: { of: CheckUp }) => (
  <Card>
    <RecordForm
      schema={CheckUpSchema}
      fields={findings}
      record={of}
      save={change => StudentOther.update(of._id, change)}
      submit="Update"
      {...said}
    />
  </Card>
)
