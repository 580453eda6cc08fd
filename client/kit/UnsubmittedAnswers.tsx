import { Button } from './Button.tsx'

interface Props {
  /** The numbers of those where something was chosen that the school doesn't have. */
  questions: number[]
  onGo: (question: number) => void
}

/** Whoever chooses an answer and goes on to the next question may think that it is submitted. This says that it isn't. */
export function UnsubmittedAnswers({ questions, onGo }: Props) {
  if (!questions.length) return null
  return (
    <div class="flex items-center justify-between gap-2 rounded-field bg-warning/15 py-1.5 pr-1.5 pl-3 text-sm">
      <p>{questions.length === 1 ? 'Another answer is' : `${questions.length} other answers are`} not submitted yet.</p>
      <Button look="ghost" onClick={() => onGo(questions[0]!)}>
        Go there
      </Button>
    </div>
  )
}
