/*
 * Shows one questionnaire and stores its answers. It is opened in two ways: from the status grid
 * with a student already given, or from a campaign's page with a giver, for whom the possible
 * students are worked out from the class roll. The form name picks the questions and also the
 * cache that the answers go into.
 */
import { isOwnStudent } from '../../../contract/access.ts'
import { hasLeft } from '../../../contract/classes/stays.ts'
import type { Giver } from '../../../contract/meetings/open.ts'
import { answerProblem, type FormName, questionnaires } from '../../../contract/meetings/questionnaires.ts'
import { FeedbackQuestionSchema } from '../../../contract/meetings/questions.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Classyear, Feedback, SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'

interface Props {
  form: FormName
  /** The campaign. */
  feedbackRef: string
  classId: string
  /** From the status grid: the student of the line. */
  studentId?: string
  studentName?: string
  /** From a campaign's page: as what the person answers. */
  giver?: Giver
}

/** A teacher can answer for any student of the class, a family for its own. */
const studentsOf = (giver: Giver, classId: string) =>
  (Classyear.findOne(classId)?.studentList ?? [])
    .filter(each => !hasLeft(each) && (giver === 'teacher' || isOwnStudent(usrRole.value, each._id)))
    .map(each => ({ value: each.studentID!, label: `${studentCalled(each)}(${each.studentID})` }))

/** Any of the questionnaires. Where it isn't plain for which student it counts, it asks that first. */
export default function FeedbackForm({ form, feedbackRef, classId, studentId, studentName, giver }: Props) {
  // studentsOf reads the roll from Classyear, so its list is empty until the class is there.
  // Arrived gets the state of this subscription.
  const asked = useSubscription('classesone', classId)
  const questionnaire = questionnaires[form]
  const { heading, questions, subType } = questionnaire
  // Without a giver the student comes from the grid, and without a subType no list of students is
  // made.
  const students = giver && subType ? studentsOf(giver, classId) : []
  // One student alone is taken without asking. A parent with one child in the class sees no
  // choice, a parent with two does.
  const chooses = students.length > 1
  // The stamp takes the first student it finds: the one chosen, the one from the grid, or the
  // first of the list. With two children the list's first would slip in unnoticed, so precheck
  // insists on a choice. Problems with the answers are reported before a missing student. In save,
  // type and schoolID follow the answers and so win over fields of the same name.
  return (
    <Page title={heading} about={studentName}>
      <Arrived of={asked}>
        <div class="max-w-lg">
          <RecordForm
            schema={FeedbackQuestionSchema}
            about={[feedbackRef, form, studentId]}
            fields={chooses ? ['studentId', ...questions] : questions}
            looks={{ studentId: { choices: students } }}
            precheck={entered =>
              answerProblem(questionnaire, entered) ??
              (chooses && !entered.studentId ? { studentId: 'Please choose the student.' } : undefined)
            }
            stamp={entered => ({ feedbackRef, form, studentId: entered.studentId ?? studentId ?? students[0]?.value })}
            save={answers =>
              (form === 'teacherFeedback' ? SchoolOther : Feedback).insert({
                ...answers,
                type: 'feedback',
                schoolID: state.school,
              })
            }
            reset="Reset"
          />
        </div>
      </Arrived>
    </Page>
  )
}
