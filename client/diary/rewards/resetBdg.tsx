import { RotateCcw } from 'lucide-preact'
import { PointsReset } from '../../../contract/diary/requests.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { namesOf } from '../../../contract/setup/years.ts'
import { state } from '../../core/person/state.ts'
import { Classyear, Student, Teacher } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { saving } from '../../kit/form/saving.ts'
import { Card, Page } from '../../kit/Page.tsx'

const employees = () =>
  Teacher.find({ schoolID: state.school, status: true }).map(({ _id, teacherID, teacherName }) => ({
    value: teacherID,
    label: `${teacherName}(${_id})`,
  }))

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

const classes = () =>
  Classyear.find({ schoolID: state.school, status: true }).map(
    ({ _id, class1, section, classDescription = '', year }) => ({
      value: _id,
      label: `${[class1, section].filter(Boolean).join(' ')} - ${classDescription}(${year})`,
    }),
  )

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
  return (
    <Page title="Reset Reward Points" icon={RotateCcw}>
      <Card>
        <RecordForm
          schema={PointsReset}
          looks={looks}
          stamp={() => ({ school: state.school })}
          below={
            <p class="text-base-content/70 text-sm">
              Points go back to 0 at once and for good. Badges and awards stay.
            </p>
          }
          save={request => call('resetBdgPoint', request)}
          {...saving}
          passing
        />
      </Card>
    </Page>
  )
}
