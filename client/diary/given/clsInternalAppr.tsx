/*
 * Offers the form for a new appreciation or award. NewAppraisal gets the list of fields and, under
 * `looks`, their choices and conditions, so this component holds no form state itself. The chosen
 * `msgType` steers which of the other fields apply.
 */
import { ownWords } from '../../../contract/diary/appraisals.ts'
import { studentChoices } from '../../core/school/classChoices.ts'
import { aurl } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { citation, NewAppraisal } from './AppraisalForms.tsx'

/**
 * The values are the stored `msgType`s, which GivenParts branches on; only the labels are free to
 * change.
 */
const types = [
  { value: 'Appreciation', label: 'Appreciation Badges' },
  { value: 'Reco', label: 'Awards/Certificate' },
]

/**
 * The description waits until one of the two types is chosen, and files are for awards only. Its
 * `when` is written after the spread of `citation`, so it wins over one that came from there.
 */
export default function ClsInternalAppr() {
  // Until the answer has a value, `ownWords` is the sole choice.
  const badges = useAnswer('badgeListAppr').value ?? [ownWords]
  return (
    <NewAppraisal
      title="New Appreciation or Award"
      fields={['studentID', 'observationDate', 'shortDesc', 'msgType', 'bid', 'description', 'attachFiles', 'points']}
      looks={{
        studentID: { choices: studentChoices(({ studentID }) => `Id:${studentID}`) },
        msgType: { choices: types },
        bid: { label: 'Badge', choices: badges.map(({ value, label, url }) => ({ value, label, picture: aurl(url) })) },
        description: { ...citation, when: { msgType: { $in: ['Appreciation', 'Reco'] } } },
        attachFiles: { when: { msgType: 'Reco' } },
        points: { hint: 'Left empty or 0, the points of the badge are given.' },
      }}
    />
  )
}
