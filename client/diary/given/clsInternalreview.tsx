import { generalReview } from '../../../contract/diary/appraisals.ts'
import { studentCalled, subjectChoice } from '../../../contract/people/names.ts'
import { NewAppraisal, useClassInContext } from './AppraisalForms.tsx'

export default function ClsInternalreview() {
  const { studentList, subList } = useClassInContext()
  const students = studentList.map(({ _id = '', studentName, rollNo = '' }) => ({
    value: _id,
    label: `${studentCalled({ studentName })} Roll No:${rollNo}`,
  }))
  const subjects = subList.map(each => ({ value: each.subId, label: subjectChoice(each) }))
  return (
    <NewAppraisal
      title="New Review"
      start={{ msgType: 'InternalDiary', status: 'Positive' }}
      fields={[
        'studentID',
        'observationDate',
        'status',
        'subId',
        'description',
        'rating',
        'attachFiles',
        'shareReview',
      ]}
      looks={{
        studentID: { choices: students },
        subId: { choices: [{ value: generalReview.subId, label: 'General Review' }, ...subjects] },
      }}
    />
  )
}
