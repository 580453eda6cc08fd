import { ownWords } from '../../../contract/diary/appraisals.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { aurl } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { citation, NewAppraisal, useClassInContext } from './AppraisalForms.tsx'

const types = [
  { value: 'Appreciation', label: 'Appreciation Badges' },
  { value: 'Reco', label: 'Awards/Certificate' },
]

export default function ClsInternalAppr() {
  const { studentList } = useClassInContext()
  const badges = useAnswer('badgeListAppr').value ?? [ownWords]
  const students = studentList.map(({ _id = '', studentName, studentID }) => ({
    value: _id,
    label: `${studentCalled({ studentName, studentID })} Id:${studentID}`,
  }))
  return (
    <NewAppraisal
      title="New Appreciation or Award"
      fields={['studentID', 'observationDate', 'shortDesc', 'msgType', 'bid', 'description', 'attachFiles', 'points']}
      looks={{
        studentID: { choices: students },
        msgType: { choices: types },
        bid: { label: 'Badge', choices: badges.map(({ value, label, url }) => ({ value, label, picture: aurl(url) })) },
        description: { ...citation, when: { msgType: { $in: ['Appreciation', 'Reco'] } } },
        attachFiles: { when: { msgType: 'Reco' } },
        points: { hint: 'Left empty or 0, the points of the badge are given.' },
      }}
    />
  )
}
