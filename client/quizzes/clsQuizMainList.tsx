/*
 * Adds a button for creating assessments to the teacher's list. Its form follows QuizSchema,
 * stamps the new record with the school and class in context, and inserts it into the same cache
 * from which the list draws its cards.
 */
import { Plus } from 'lucide-preact'
import { QuizSchema } from '../../contract/quizzes/quiz.ts'
import { state } from '../core/person/state.ts'
import { ClassQuizMain } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { subjectLook } from '../homework/index.ts'
import { FormButton } from '../kit/form/FormDialog.tsx'
import { QuizList } from './QuizList.tsx'

export default function ClsQuizMainList() {
  return (
    <QuizList
      teaching
      actions={
        <FormButton
          label={_('clsQuizMainListStd_53', 'Add')}
          icon={Plus}
          title={_('clsQuizMainListStd_54', 'Create Assessment')}
          wide
          stays
          about={[state.class]}
          schema={QuizSchema}
          looks={{ subId: subjectLook }}
          stamp={{ schoolID: state.school, classId: state.class }}
          save={quiz => ClassQuizMain.insert(quiz)}
        />
      }
    />
  )
}
