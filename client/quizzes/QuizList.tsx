/*
 * Shows the assessments of a class as cards, with a report on the answers beside them, for
 * teachers and for families alike. The teaching flag runs through all of it: it picks the
 * subscription, the filter on the cached assessments, the address a card opens and the lines a
 * card shows. Both subscriptions are handed to the cards, which are drawn from the cache.
 */
import { ListChecks } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { schoolDay } from '../../contract/days.ts'
import { wholeClass } from '../../contract/homework/content.ts'
import type { QuizLine } from '../../contract/quizzes/calls.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { go } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { ldate } from '../core/school/helpers.ts'
import { ClassQuizMain } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Analysis, ContentList, DueDot, dateLines, Goto, isForOwn, ownStudent, shownLine } from '../homework/index.ts'
import { Cards, RecordCard } from '../kit/Cards.tsx'
import { Details } from '../kit/Details.tsx'
import { Dot } from '../kit/Dot.tsx'
import type { Column } from '../kit/report/report.ts'

/**
 * Std Id shows the studentId of a line, whereas opening a row passes its stdId to the panel under
 * the name studentId. They are two separate fields.
 */
const columns: Column<QuizLine>[] = [
  ['Description', 'shortDesc', { pinned: true, width: 150, wrap: true }],
  ['Subject', 'subject'],
  ['Given Dt', 'sdt'],
  ['Submit Dt', 'edt'],
  ['Max Mark', 'eval'],
  ['Questions', 'credits'],
  ['Std Id', 'studentId'],
  ['Std Name', 'studentName'],
  ['Answered', 'answered'],
  ['Scored', 'marks'],
  ['Assessed Questions', 'qAssessed'],
  ['Not Assessed Questions', 'qNotAssessed'],
]

/** The assessments of the class in context: all of them for who is `teaching`, else what the students see. */
export function QuizList({ teaching, actions }: { teaching?: boolean; actions?: ComponentChildren }) {
  // Both subscriptions are called on every render because hooks must keep their order; the one not
  // wanted gets undefined in place of the class.
  const all = useSubscription('classQuizMain', teaching ? state.class : undefined)
  const released = useSubscription('classQuizMainStd', teaching ? undefined : state.class, schoolDay())
  // Newest first. A teacher's filter is the class alone, as spreading false adds nothing; others
  // also need show to be true and the assessment to pass isForOwn with its submit date.
  const quizzes = ClassQuizMain.find(
    { classId: state.class, ...(!teaching && { show: true }) },
    { sort: { createdDt: -1 } },
  ).filter(quiz => teaching || isForOwn(quiz, quiz.submitDt))
  // Undefined for a teacher, and also for a reader without a student of their own. The report then
  // gets true and wholeClass; otherwise it gets false and the student's id.
  const student = teaching ? undefined : ownStudent()?.id
  const open = (id: string) => go(linkTo(teaching ? '/quizMainClsListOne' : '/quizMainClsStdListOne', { record: id }))
  return (
    <ContentList
      title={_('clsQuizMainListStd_1', 'Assessments, Quizzes')}
      icon={ListChecks}
      actions={actions}
      student={student}
      views="getClsQuiz"
      progress={!teaching}
      onOpen={open}
      analysis={
        <Analysis
          run={from => call('reportstdansclsquiz', !student, state.class!, student ?? wholeClass, from)}
          columns={columns}
          onRow={({ _id, stdId }) =>
            slidePanel.showPanel('clsQuizQuestionDispStdMainDisp', { parentId: _id, studentId: stdId })
          }
          download={_('clsQuizMainListStd_17', 'Download Report')}
        />
      }
    >
      <Cards of={quizzes} asked={[all, released]}>
        {quiz => {
          // The order matters here: the given date comes first and is shown to teachers only, the
          // due date second and is shown to everyone.
          const [given, due] = dateLines(quiz)
          return (
            <RecordCard
              title={quiz.shortDesc}
              status={quiz.close ? <Dot colour="red">Closed</Dot> : <DueDot of={quiz} />}
              actions={<Goto to={quiz.shortDesc} onClick={() => open(quiz._id)} />}
            >
              {quiz.lesson && <p class="text-base-content/70">{quiz.lesson}</p>}
              <Details
                sparse
                of={[
                  [_('clsQuizMainListStd_6', 'Subject'), quiz.subject],
                  teaching && shownLine(quiz),
                  teaching && given,
                  due,
                  [_('clsQuizMainListStd_7', 'Created by'), quiz.creationBy],
                  [_('clsQuizMainListStd_8', 'Created on'), ldate(quiz.createdDt)],
                ]}
              />
            </RecordCard>
          )
        }}
      </Cards>
    </ContentList>
  )
}
