/*
 * Leads a student through the entries of an assessment, one at a time, and submits each answer on
 * its own. `Answering` holds what the two tabs share: the place in the list and the answers, where
 * what was entered lies over what is stored. `Step` moves that place and shows one entry,
 * `Question` takes the answer and sends it, and `Status` lists how far each question has come. An
 * answer counts as submitted only after the call has succeeded; until then it stays among the
 * entered ones.
 */
import { type Signal, useSignal } from '@preact/signals'
import { ChevronLeft, ChevronRight } from 'lucide-preact'
import { useId, useRef } from 'preact/hooks'
import { isQuestion, openEnded, type Quiz, type QuizEntry, whyClosed } from '../../contract/quizzes/quiz.ts'
import { ClassQuizMainDet, ClassQuizMainDetStd } from '../core/service/caches.ts'
import { account, call } from '../core/service/connection.ts'
import { _ } from '../core/texts/index.ts'
import { asking } from '../core/work/actions.ts'
import { dismiss, toast, toasts } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { type Typed, useTyped } from '../core/work/typed.ts'
import { InView, Written } from '../homework/index.ts'
import { AnswerChoices } from '../kit/AnswerChoices.tsx'
import { Button } from '../kit/Button.tsx'
import { Dot } from '../kit/Dot.tsx'
import { LostFiles, useFiles } from '../kit/files/underWay.tsx'
import { forCopying } from '../kit/form/saving.ts'
import { late } from '../kit/late.tsx'
import { Card } from '../kit/Page.tsx'
import { NoData } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { UnsubmittedAnswers } from '../kit/UnsubmittedAnswers.tsx'
import { Entry } from './Entry.tsx'

/**
 * Loaded by a dynamic import, as only open questions need the editor.
 */
const RichInput = late(() => import('../kit/rich/RichInput.tsx'), { Meanwhile: () => <div class="skeleton h-36" /> })

/** A student's answers by question: what the school has, and over it what was entered and not yet submitted. */
function useAnswers(parentId: string, studentId: string) {
  // A question without a record reads as an empty text, which the code below treats as not
  // answered.
  const records = ClassQuizMainDetStd.find({ parentId, studentId, docType: 'Ans' })
  return useTyped(['answers', parentId, studentId], id => records.find(each => each.questionId === id)?.ans ?? '')
}

interface Props {
  of: Quiz
  studentId: string
}

/** The way through an assessment. Each answer is submitted by itself; one that isn't yet stays where it was entered. */
export function Answering({ of, studentId }: Props) {
  // Kept here and not in `Step`, so that a look at the Status tab doesn't lose the place.
  const index = useSignal(0)
  const answers = useAnswers(of._id, studentId)
  // Whatever the teacher changes meanwhile, no other question slips under the student's hand.
  const { qlist = [], qno } = useRef(of).current
  // The ids are fixed by the ref, but their content is read anew at each rendering. So a corrected
  // text appears, while a deleted entry becomes undefined and keeps its place.
  const entries = qlist.map(id => ClassQuizMainDet.findOne(id))
  // Drops the deleted entries and those that are not questions, which have no answer to report on.
  const questions = entries.flatMap(entry => (entry && isQuestion(entry) ? entry : []))
  return (
    <InView class="min-h-[calc(100dvh-8rem)]">
      <Tabs
        tabs={[
          [
            _('clsQuizMainListStd_25', 'Detail'),
            () => <Step of={of} studentId={studentId} entries={entries} qno={qno} index={index} answers={answers} />,
          ],
          [_('clsQuizMainListStd_26', 'Status'), () => <Status of={questions} answers={answers} />],
        ]}
      />
    </InView>
  )
}

/** One that was deleted since the start leaves its number empty. */
type Entries = (QuizEntry | undefined)[]

interface StepProps extends Props, Pick<Quiz, 'qno'> {
  entries: Entries
  index: Signal<number>
  answers: Typed
}

function Step({ entries, qno, index, ...rest }: StepProps) {
  const at = index.value
  const entry = entries[at]
  if (!entries.length) return <NoData>{_('clsQuizMainListStd_35', 'No Questions')}</NoData>
  // Returns the handler for a button; `beyond` is what it says when there is no entry in that
  // direction.
  const move = (to: number, beyond: string) => () => {
    // "Answer Recorded" was about the question that is left.
    for (const { id, kind } of toasts.peek()) if (kind === 'success') dismiss(id)
    // Asks whether the place exists, not whether it holds an entry. With three entries, -1 and 3
    // only bring the notice, while a deleted one at 1 can still be reached and shows that it was
    // taken out.
    if (to in entries) index.value = to
    else toast.info(beyond, 'Info')
  }
  // The key on `Question` gives each one an instance of its own, so the files, the editor and the
  // busy button of one question don't pass to the next.
  return (
    <div class="card-box grid grid-cols-1 gap-4">
      {/* Above the question they stay where they are, and no notice lies over them. */}
      <div class="flex items-center justify-between gap-1 border-base-300 border-b pb-3">
        <Button look="soft" class="gap-0.5 pr-3 pl-1.5" onClick={move(at - 1, 'Already at the beginning')}>
          <ChevronLeft size={18} /> {_('clsQuizMainListStd_29', 'Prev')}
        </Button>
        <p class="text-center font-semibold text-sm" role="status">
          {at + 1}/{entries.length}
          {_('clsQuizMainListStd_27', ' (To Respond ')}
          {qno})
        </p>
        <Button look="soft" class="gap-0.5 pr-1.5 pl-3" onClick={move(at + 1, 'You are at the end.')}>
          {_('clsQuizMainListStd_30', 'Next')} <ChevronRight size={18} />
        </Button>
      </div>
      {!entry && <NoData>The teacher has taken this question out.</NoData>}
      {entry && (isQuestion(entry) ? <Question key={entry._id} entry={entry} {...rest} /> : <Entry of={entry} />)}
      {!whyClosed(rest.of) && (
        <UnsubmittedAnswers
          questions={entries.flatMap((each, index) =>
            each && index !== at && rest.answers.isUnsent(each._id) ? [index] : [],
          )}
          onGo={to => {
            index.value = to
          }}
        />
      )}
    </div>
  )
}

/**
 * For an emptied answer where the school already has one: submitting it takes the stored one back.
 */
const askToWithdraw = asking.toDelete('This takes back the answer that you have given.', 'Yes, take it back!')

function Question({ of, studentId, entry, answers }: Props & { entry: QuizEntry; answers: Typed }) {
  const id = useId()
  const questionId = entry._id
  const pictures = useFiles(answers.key, questionId)
  // Both the flag and the message: the reason why no answer is taken any more, or undefined while
  // answers are open.
  const closed = whyClosed(of, ClassQuizMainDetStd.findOne({ studentId, questionId, docType: 'Ans' }))
  const onValue = (answer: string | undefined) => answers.enter(questionId, answer)

  // The order matters: wait for the files, check, ask, and only then call. Each `false` leaves
  // before anything is sent, with the entered answer untouched. Quiz and student come from the
  // props, so moving to another page during a wait doesn't redirect the answer.
  async function send() {
    if (!(await pictures.settled())) return false
    // Read after the wait for the files, so that what was entered in the meantime goes along.
    const ans = answers.shown(questionId)
    // With nothing entered and nothing stored, this asks for an answer. With B stored and the
    // field emptied, there is no problem, but the withdrawal must be confirmed. With C entered,
    // neither applies.
    const problem = closed ?? (ans || answers.stored(questionId) ? undefined : 'Please give an answer first.')
    if (problem) toast.error(problem, 'Error')
    if (problem || (!ans && !(await askToWithdraw()))) return false
    if (!(await answers.mayReplace([questionId]))) return false
    // The stored answer is read after the last question to the student, with no wait before the
    // call, so `was` is what this page knew when it sent.
    const [answer, was] = [{ questionId, parentId: of._id, studentId, ans }, { ans: answers.stored(questionId) }]
    await call('clsUpdAnsNew', answer, new Date(), account.value, of.classId, was)
    // Reached only if the call succeeded; an error skips it and the answer remains unsubmitted. It
    // names the text that was sent, not what is shown now, since the student may have gone on
    // writing during the call.
    answers.sent({ [questionId]: ans })
  }
  const submit = useTask(send, { done: ['Success', 'Answer Recorded..'], failed: 'error recording ' })

  // Once closed, the stored answer is shown as the one that counts. An open answer that was never
  // submitted appears separately below, to be copied.
  const value = closed ? answers.stored(questionId) : answers.shown(questionId)
  const look = { label: _('clsQuizMainListStd_38', 'Enter your answer'), placeholder: 'Write answer here', height: 100 }
  return (
    <>
      <Entry of={entry} keyLabel={closed && _('clsQuizMainListStd_40', 'Answer is')}>
        <AnswerChoices of={entry} value={value} onValue={closed ? undefined : onValue} />
        {entry.answerType === openEnded &&
          (closed ? (
            <Written of={value} class="rounded-field bg-base-200 p-3" />
          ) : (
            <RichInput
              id={id}
              look={look}
              onValue={onValue}
              value={value || undefined}
              now={() => answers.shown(questionId)}
              files={pictures.of(questionId)}
            />
          ))}
        {closed && entry.answerType === openEnded && answers.isUnsent(questionId) && (
          <>
            <p class="my-2 text-sm">
              {closed} {forCopying}
            </p>
            <Written of={answers.shown(questionId)} class="rounded-field bg-warning/15 p-3" />
          </>
        )}
      </Entry>
      {!closed && <LostFiles of={pictures} />}
      <div class="flex flex-wrap items-center gap-x-4 gap-y-2">
        <Button look={closed ? 'soft' : 'primary'} class="max-sm:w-full" busy={submit.busy} onClick={submit}>
          {_('clsQuizMainListStd_28', 'Submit Answer')}
        </Button>
        <p class="text-sm italic" role="status">
          <Progress of={questionId} answers={answers} />
        </p>
      </div>
    </>
  )
}

function Progress({ of, answers }: { of: string; answers: Typed }) {
  // Checked first, because a stored answer may have been changed since: with A stored and B
  // entered, the student must read that B is not submitted, not that the question is answered.
  if (answers.isUnsent(of)) return <Dot colour="orange">Not submitted yet</Dot>
  if (!answers.stored(of)) return <Dot colour="red">Not answered</Dot>
  return <Dot colour="green">{_('clsQuizMainListStd_34', 'Answered')}</Dot>
}

/**
 * Shows the number that an entry carries itself, whereas `Step` counts places among all entries,
 * including those that are not questions.
 */
const Status = ({ of, answers }: { of: QuizEntry[]; answers: Typed }) => (
  <Card>
    <Table
      rows={of}
      empty={_('clsQuizMainListStd_35', 'No Questions')}
      columns={[
        [_('clsQuizMainListStd_31', 'Q No.'), entry => entry.sequence],
        [_('clsQuizMainListStd_32', 'Description'), entry => <Written of={entry.question} />],
        [_('clsQuizMainListStd_33', 'Marks'), entry => entry.answerMarks],
        [_('clsQuizMainListStd_34', 'Answered'), entry => <Progress of={entry._id} answers={answers} />],
      ]}
    />
  </Card>
)
