/*
 * Shows what one student has answered in an assessment, entry by entry. Each entry is paired with
 * the answer that carries its id, drawn with its key, and, if it is a question, followed by a
 * verdict and the score. The caller can add its own actions below each entry, and takes the
 * heading for the student from responseOf.
 */
import type { ComponentChildren } from 'preact'
import { studentCalled } from '../../contract/people/names.ts'
import type { QuizResponse } from '../../contract/quizzes/calls.ts'
import { inOrder, isQuestion, type QuizAnswer, type QuizEntry } from '../../contract/quizzes/quiz.ts'
import { _ } from '../core/texts/index.ts'
import { AnswerChoices } from '../kit/AnswerChoices.tsx'
import { Details } from '../kit/Details.tsx'
import { Answer, Entry } from './Entry.tsx'

export const responseOf = ({ studentName, studentId }: QuizResponse['std']) => ({
  title: `${_('clsQuizMainListStd_43', 'Response of')}: ${studentCalled({ studentName })}`,
  about: `${_('clsQuizMainListStd_44', 'Student')} ${_('clsQuizMainListStd_45', 'Id')}: ${studentId}`,
})

/**
 * The student is left out because the entries don't name them; that part goes to responseOf.
 */
interface Props extends Omit<QuizResponse, 'std'> {
  /** What can be done about an entry. */
  actions?: (entry: QuizEntry, answer: QuizAnswer | undefined) => ComponentChildren
}

/** Every entry of an assessment, with what one student has answered and scored. */
export const Response = ({ det, detStd, actions }: Props) =>
  inOrder(det).map(entry => {
    // Undefined if the student has left this entry out: the choices then get an empty value and
    // the verdict says so. Actions are asked for either way, and for placeholders too.
    const answer = detStd.find(each => each.questionId === entry._id)
    return (
      <article key={entry._id} class="card-box grid grid-cols-1 gap-3">
        <Entry of={entry} keyLabel={_('clsQuizMainListStd_42', 'Correct Answer is')}>
          <AnswerChoices of={entry} value={answer?.ans ?? ''} />
        </Entry>
        {isQuestion(entry) && <Outcome to={entry} of={answer} />}
        {actions?.(entry, answer)}
      </article>
    )
  })

/**
 * Gives the words and their text colour. A missing answer is settled first, whatever mark is
 * stored with it.
 */
function verdictOn(answer: QuizAnswer | undefined): [words: string, colour: string] {
  if (!answer?.ans) return [_('clsQuizMainListStd_47', 'Student did not Answer'), '']
  const answered = _('clsQuizMainListStd_48', 'Student Answered')
  // Not marked yet. This has to come before the tests below, which would take undefined for a
  // wrong answer.
  if (answer.ecorrect === undefined) return [answered, '']
  // Not fully right but with a mark: ecorrect false and emark 1 is partly correct, while emark 0
  // falls through to not correct.
  if (!answer.ecorrect && answer.emark) return [`${answered} - Answer Partly Correct`, 'text-warning']
  return answer.ecorrect
    ? [answered + _('clsQuizMainListStd_49', ' - Answer Correct'), 'text-success']
    : [answered + _('clsQuizMainListStd_50', ' - Answer Not Correct'), 'text-error']
}

function Outcome({ to, of }: { to: QuizEntry; of: QuizAnswer | undefined }) {
  const [verdict, colour] = verdictOn(of)
  return (
    <div class="grid grid-cols-1 gap-1.5 rounded-field bg-base-200 p-3">
      <p class={`font-semibold ${colour}`}>{verdict}</p>
      <Details
        sparse
        of={[
          [_('clsQuizMainListStd_51', 'Student Score for this is'), of?.emark],
          [_('clsQuizMainListStd_52', 'Student Answer was'), of?.ans && <Answer to={to} is={of.ans} />],
        ]}
      />
    </div>
  )
}
