/*
 * Presents one assessment to a student or parent and puts the questions below it once the button
 * is pressed. The outer component settles whose assessment it is and subscribes for that student;
 * the inner one looks up the attempt, says whether answering is still open, and counts the
 * presses. A reader without a student of their own sees the description but gets no button.
 */
import { useSignal } from '@preact/signals'
import { ListChecks } from 'lucide-preact'
import { dayAt } from '../../contract/days.ts'
import { isPastDue, wholeClass } from '../../contract/homework/content.ts'
import { isRevealed, type Quiz, whyClosed } from '../../contract/quizzes/quiz.ts'
import { mayOpenClass } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { ClassQuizMain, ClassQuizMainDetStd } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { dateLines, ItemPage, ownStudent, Written } from '../homework/index.ts'
import { Button } from '../kit/Button.tsx'
import { Details } from '../kit/Details.tsx'
import { Answering } from './Answering.tsx'

/** One assessment for a student or a parent: what it is about, and then its questions one by one. */
export default function ClsQuizMainStd() {
  const student = ownStudent()
  const asked = useSubscription('classQuizMainOneStd', state.class, state.record, student?.id ?? wholeClass)
  // Keyed by student, so a change of student starts afresh with the questions shut.
  return (
    <ItemPage
      title={_('clsQuizMainListStd_18', 'Assessments, Quizzes Main')}
      icon={ListChecks}
      of={ClassQuizMain.findOne(state.record)}
      asked={asked}
    >
      {quiz => <Sitting key={student?.id} of={quiz} studentId={student?.id} studentName={student?.studentName} />}
    </ItemPage>
  )
}

function Sitting({ of, studentId, studentName }: { of: Quiz; studentId?: string; studentName?: string }) {
  // A count and not a flag, because it is also the key of the questions: a second press goes from
  // 1 to 2 and mounts them anew, without their earlier local state.
  const starts = useSignal(0)
  // The score line waits until the attempt has a maxmark: marks 7, maxmark 10 and qNotAssessed 2
  // read as 7 / 10 (2 not marked yet).
  const attempt = studentId ? ClassQuizMainDetStd.findOne({ parentId: of._id, studentId, docType: 'Main' }) : undefined
  // Both the test and the reason to show, though a past due date has its own wording. Closing
  // doesn't take the button away: a student can still open the questions then, while an open
  // assessment also asks mayOpenClass.
  const closed = whyClosed(of)
  const start = () => {
    starts.value++
  }
  return (
    <>
      <div class="card-box grid grid-cols-1 gap-3">
        <h2 class="wrap-anywhere font-semibold text-lg">{of.shortDesc}</h2>
        <Details
          sparse
          of={[
            [_('clsQuizMainListStd_6', 'Subject'), of.subject],
            ...dateLines(of),
            [_('clsQuizMainListStd_20', 'Lesson'), of.lesson],
            attempt?.maxmark !== undefined && [
              _('clsQuizMainListStd_88', 'Scored'),
              `${attempt.marks} / ${attempt.maxmark}${attempt.qNotAssessed ? ` (${attempt.qNotAssessed} not marked yet)` : ''}`,
            ],
          ]}
        />
        <Written of={of.longDesc} />
        {studentId && (closed || mayOpenClass(of.classId)) && (
          <Button look={starts.value ? 'soft' : 'primary'} class="h-auto min-h-12" onClick={start}>
            {_('clsQuizMainListStd_21', 'Click here to Answer as')} {studentName}
          </Button>
        )}
        {attempt && (
          <p class="text-base-content/70 text-sm">
            {_('clsQuizMainListStd_22', 'You Answered on')} {dayAt(attempt.createdDt)}.{' '}
            {!closed &&
              _('clsQuizMainListStd_23', 'You can check and correct your answer, if you have already answered.')}
          </p>
        )}
        {closed && (
          <p class="font-medium text-error text-sm">
            {isPastDue(of) ? _('clsQuizMainListStd_24', 'Date for submission/answering is over.') : closed}
          </p>
        )}
        {closed && studentId && (
          <p class="text-sm">The button still opens the questions{isRevealed(of) && ', with the right answers'}.</p>
        )}
      </div>
      {studentId && starts.value > 0 && <Answering key={starts.value} of={of} studentId={studentId} />}
    </>
  )
}
