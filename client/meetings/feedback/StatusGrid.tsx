/*
 * Draws a table with a line for each student and a column for each form in gridForms. The state in
 * a cell comes from the campaign's 'Main' records in Feedback, the lines from the class in
 * Classyear. The pencil opens feedbackForm with the student of the line and without a giver, so
 * that form has no need to ask whom it is about.
 */
import { Pencil } from 'lucide-preact'
import type { RollLine } from '../../../contract/classes/classyear.ts'
import { type ClassFeedback, studentsAsked } from '../../../contract/meetings/feedback.ts'
import { gridForms } from '../../../contract/meetings/questionnaires.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { Classyear, Feedback } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Badge } from '../../kit/Badge.tsx'
import { IconButton } from '../../kit/Button.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'

const tones = { NA: 'plain', 'Not Done': 'waiting', Done: 'good' } as const
/**
 * Object.keys gives plain strings, hence the cast. The order of the keys is the order of the
 * columns.
 */
const forms = Object.keys(gridForms) as (keyof typeof gridForms)[]

/** Which kinds of feedback have been given for each student, and the way to fill one in. */
export function StatusGrid({ of: round }: { of: ClassFeedback }) {
  const { _id: feedbackRef, classId } = round
  const asked = useSubscription('classesone', classId)
  // The key joins student and subType with a space, so a cell finds its state without searching
  // the records. If two records share a key, the later one in the result counts.
  const statuses = new Map<string, keyof typeof tones>(
    Feedback.find({ type: 'Main', feedbackRef }).map(each => [
      `${each.studentId} ${each.subType}`,
      each.feedback ? 'Done' : 'Not Done',
    ]),
  )
  // A single finished form is enough. A record without feedback is 'Not Done' and doesn't count.
  const isDone = ({ studentID }: RollLine) =>
    forms.some(form => statuses.get(`${studentID} ${gridForms[form].subType}`) === 'Done')
  const aClass = Classyear.findOne(classId)
  const students = studentsAsked(round, aClass)
  const columns = forms.map((form): Column<RollLine> => {
    const { column, subType, heading } = gridForms[form]
    return [
      column,
      ({ studentID: studentId, studentName }) => {
        // Without any record the state is 'NA', which is different from 'Not Done', where a record
        // exists but its feedback is still empty.
        const status = statuses.get(`${studentId} ${subType}`) ?? 'NA'
        return (
          <div class="-my-2 flex items-center max-sm:justify-between">
            <Badge tone={tones[status]}>{status}</Badge>
            <IconButton
              icon={Pencil}
              label={`${heading} for ${studentCalled({ studentName })}`}
              class="*:size-4"
              onClick={() =>
                slidePanel.showPanel('feedbackForm', { form, feedbackRef, classId, studentId, studentName })
              }
            />
          </div>
        )
      },
    ]
  })
  // Whoever has a finished form keeps a line even if studentsAsked leaves them out. The test with
  // includes compares objects and not ids, so studentsAsked has to return the very objects of
  // studentList. Without a class there are no lines.
  return (
    <Arrived of={asked}>
      <Table
        rows={aClass?.studentList?.filter(each => students.includes(each) || isDone(each)) ?? []}
        columns={[['Id - Student Name', each => `${each.studentID}-${studentCalled(each)}`], ...columns]}
      />
    </Arrived>
  )
}
