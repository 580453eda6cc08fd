/*
 * Shows one form for one student and one day, set up by `block` as either the parent's or the
 * student's part of the diary. useStudentDay brings the saved day, whose block fills the form, and
 * `save` sends the answers back together with the day, the class and the student.
 */
import { formatDay } from '../../../contract/days.ts'
import { ParentAnswers, StudentAnswers } from '../../../contract/diary/entries.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type StudentDay, updateOf, useStudentDay } from './DayParts.tsx'

/**
 * The keys are spelled unevenly, "dairyParent" but "diaryStudent", and must stay so, because they
 * are looked up as they stand. `texts` gets a number appended: the parent's submit label is found
 * under "dairyParent_2".
 */
const blocks = {
  parent: { schema: ParentAnswers, dtype: 'dairyParentO', texts: 'dairyParent' },
  student: { schema: StudentAnswers, dtype: 'dairyStudentO', texts: 'diaryStudent' },
} as const

interface Props {
  of: StudentDay
  block: keyof typeof blocks
  title: string
}

/** What the parent or the student says of a day. It opens with what they said before. */
export function EntryForm({ of, block, title }: Props) {
  const { asked, diary } = useStudentDay(of)
  const { schema, dtype, texts } = blocks[block]
  // The day, the class and the ids are spread after the answers, so they win over an answer of the
  // same name. What stood there before goes along as a separate argument.
  async function save(answers: ParentAnswers & StudentAnswers, _record: never, was: object) {
    await call(
      'dairyUpdate',
      { ...answers, ...updateOf(of.classId, of.day), dtype, studentID: of.studentID },
      { ...was },
    )
  }
  return (
    <Page title={`${title} ${of.studentID} ${studentCalled(of)}`}>
      <p>
        {_(`${texts}_1`, 'Date')} : {formatDay(of.day, 'DD-MMM-YYYY')}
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
            submit={_(`${texts}_2`, 'Insert')}
            reset={_(`${texts}_3`, 'Reset')}
          />
        </Card>
      </Arrived>
    </Page>
  )
}
