import type { ComponentChildren } from 'preact'
import { chosenIn, isChoice, optionsOf } from '../../contract/choices.ts'
import { isQuestion, openEnded, type QuizEntry } from '../../contract/quizzes/quiz.ts'
import { _ } from '../core/texts/index.ts'
import { Written } from '../homework/index.ts'
import { AnswerChoices } from '../kit/AnswerChoices.tsx'
import { Details } from '../kit/Details.tsx'

/** A choice by its positions, each with its option; any other answer as it was written. */
export function Answer({ to, is }: { to: QuizEntry; is: string }) {
  if (!isChoice(to)) return <Written of={is} />
  const labels = new Map<string, string>(optionsOf(to).map(({ position, label }) => [position, label]))
  return chosenIn(is).map(position => (
    <div key={position} class="flex gap-1.5">
      <span class="shrink-0">{position}.</span>
      <Written of={labels.get(position)} />
    </div>
  ))
}

interface Props {
  of: QuizEntry
  /** What it is answered with. */
  children?: ComponentChildren
  /** Names the key. Without it neither key nor explanation show. */
  keyLabel?: string
}

/** A question or a placeholder (`clsQuizQuestionDisp`, and `clsQuizQuestionDispStd` in a student's response). */
export const Entry = ({ of, keyLabel, children }: Props) => (
  <div class="grid grid-cols-1 gap-3">
    <div class="flex items-start gap-2.5">
      {of.sequence && <span class="badge badge-soft badge-primary shrink-0">{of.sequence}</span>}
      <Written of={of.question} class="min-w-0 grow text-base" />
    </div>
    {children}
    {isQuestion(of) && (
      <Details
        sparse
        of={[
          [_('clsQuizMainListStd_39', 'Marks/Points'), of.answerMarks],
          !!keyLabel && [keyLabel, of.answer && <Answer to={of} is={of.answer} />],
          !!keyLabel && [
            _('clsQuizMainListStd_41', 'Answer Description is'),
            of.answerDescription && <Written of={of.answerDescription} />,
          ],
        ]}
      />
    )}
  </div>
)

/** The entries as students will meet them, with their keys. What is entered here goes nowhere. */
export const Preview = ({ of }: { of: QuizEntry[] }) =>
  of.map(entry => (
    <div key={entry._id} class="card-box">
      <Entry of={entry} keyLabel={_('clsQuizMainListStd_40', 'Answer is')}>
        <AnswerChoices of={entry} />
        {entry.answerType === openEnded && (
          <textarea
            class="textarea w-full"
            rows={4}
            placeholder={_('clsQuizMainListStd_38', 'Enter your answer')}
            aria-label={_('clsQuizMainListStd_38', 'Enter your answer')}
          />
        )}
      </Entry>
    </div>
  ))
