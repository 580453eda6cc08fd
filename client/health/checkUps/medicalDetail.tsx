/*
 * Offers a form that inserts a new check-up for a student of the class in `state.class`. The class
 * record from the `Classyear` cache decides what is shown: the form if it is found, otherwise
 * `Missing` with the subscription. The school and class ids of that record go into the stamp, and
 * `save` adds the `msgType` before the insert into `StudentOther`.
 */
import { dateOf } from '../../../contract/days.ts'
import { CheckUpSchema } from '../../../contract/health/records.ts'
import { state } from '../../core/person/state.ts'
import { studentChoices } from '../../core/school/classChoices.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Classyear, StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { findings, said } from './Findings.tsx'

/** Takes the check-ups of the class in context, one student after the other. */
export default function MedicalDetail({ classMenu }: { classMenu?: boolean }) {
  const asked = useSubscription('classesone', state.class)
  // May find nothing, so whatever reads `aClass._id` or `aClass.schoolID` has to stay inside the
  // truthy branch below.
  const aClass = Classyear.findOne(state.class)
  // The roll number is added only if it is truthy: id 12 with roll number 7 reads "Id:12 Roll
  // No:7", without one just "Id:12".
  const students = studentChoices(({ studentID, rollNo }) => `Id:${studentID}${rollNo ? ` Roll No:${rollNo}` : ''}`)
  return (
    <Page
      title={_('MedicalDetail_1', 'Medical Review for Student')}
      about={formatcls(state.class)}
      classMenu={classMenu}
    >
      {aClass ? (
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
      ) : (
        <Missing of={asked}>No class is chosen.</Missing>
      )}
    </Page>
  )
}
