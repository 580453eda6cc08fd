import { formatDay } from '../../../contract/days.ts'
import { ParentAnswers, StudentAnswers } from '../../../contract/diary/entries.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { acting } from '../../core/person/acting.ts'
import { call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type StudentDay, updateOf, useStudentDay } from './DayParts.tsx'

const blocks = {
  parent: { schema: ParentAnswers, dtype: 'dairyParentO' },
  student: { schema: StudentAnswers, dtype: 'dairyStudentO' },
} as const

interface Props {
  of: StudentDay
  block: keyof typeof blocks
  words: Record<'title' | 'date' | 'submit' | 'reset', string>
}

/** What the parent or the student says of a day. It opens with what they said before. */
export function EntryForm({ of, block, words }: Props) {
  const { asked, diary } = useStudentDay(of)
  const { schema, dtype } = blocks[block]
  async function save(answers: ParentAnswers & StudentAnswers, _record: never, was: object) {
    if (block === 'parent' && acting.value === 'Student') {
      toast.error('Should be entered by parent only')
      return false
    }
    await call(
      'dairyUpdate',
      { ...answers, ...updateOf(of.classId, of.day), dtype, studentID: of.studentID },
      { ...was },
    )
  }
  return (
    <Page title={`${words.title} ${of.studentID} ${studentCalled(of)}`}>
      <p>
        {words.date} : {formatDay(of.day, 'DD-MMM-YYYY')}
      </p>
      <p class="text-base-content/70 text-sm">Read by the student, the parents and the teachers of the class</p>
      <Arrived of={asked}>
        <Card>
          <RecordForm
            schema={schema}
            start={diary && { ...diary[block], _id: diary._id }}
            about={[of.day, of.studentID]}
            save={save}
            after={() => slidePanel.closePanel()}
            submit={words.submit}
            reset={words.reset}
          />
        </Card>
      </Arrived>
    </Page>
  )
}
