/*
 * Offers the form for a new review of a student in the class in context. The subjects come from
 * the cached class record, and NewAppraisal does the rest from the fields and choices it is given.
 */
import { generalReview } from '../../../contract/diary/appraisals.ts'
import { subjectChoice } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { studentChoices } from '../../core/school/classChoices.ts'
import { Classyear } from '../../core/service/caches.ts'
import { NewAppraisal } from './AppraisalForms.tsx'

/**
 * `msgType` is set in `start` but is not a field, so a record made here is a review. The thumb
 * starts as 'Positive' and can be changed.
 */
export default function ClsInternalreview() {
  // Two defaults are needed: one for a class that is not in the cache, one for a class without
  // subjects. Either way the general review remains to choose.
  const { subList = [] } = Classyear.findOne(state.class) ?? {}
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
        studentID: { choices: studentChoices(({ rollNo = '' }) => `Roll No:${rollNo}`) },
        subId: { choices: [{ value: generalReview.subId, label: 'General Review' }, ...subjects] },
      }}
    />
  )
}
