/*
 * Lets the employee in context edit the fields listed in selfEdited, with the same schema as the
 * office's form but fewer questions. The record is loaded by subscription, read from the cache and
 * saved back through it.
 */
import { Pencil } from 'lucide-preact'
import { SchemasteacherForm, selfEdited } from '../../../contract/people/employee.ts'
import { allowed, school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Teacher } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { useStillIn } from '../StillIn.tsx'

/** What employees keep up to date about themselves. */
export default function TeacherFormSelf() {
  useSubscription('teacherSingle', state.employee)
  const employee = Teacher.findOne(state.employee)
  // Called even while employee is still undefined, because hooks must run in the same order at
  // each render.
  const stillIn = useStillIn(employee)
  // With the school's switch on, only an admin may change phoneNo. If it is '111', sending '111'
  // again passes, while '222' is refused with a message at the field.
  const fixedNumber = !!school()?.optSklTeacherShrNo && !allowed(['admin'])
  return (
    <Page title="Edit" icon={Pencil} about={employee?.teacherName}>
      <Card>
        <RecordForm
          schema={SchemasteacherForm}
          fields={selfEdited}
          record={employee}
          {...stillIn.form}
          refuse={({ phoneNo }) =>
            fixedNumber && phoneNo && phoneNo !== employee?.phoneNo
              ? { phoneNo: 'Not allowed to edit Shareable No. Contact Admin' }
              : undefined
          }
          save={(change, { _id }) => Teacher.update(_id, stillIn.answered(change))}
          submit="Update"
          done=" record has been updated"
          failed="Some problem with record update!"
        />
      </Card>
    </Page>
  )
}
