import { useSignal } from '@preact/signals'
import { type CampaignQuestion, sliderPoints, ticksOf } from '../../../contract/wellbeing/question.ts'
import { AnswerChoices } from '../../kit/AnswerChoices.tsx'
import { Html } from '../../kit/Html.tsx'
import { Slider } from '../../kit/Slider.tsx'

/** What a question's input holds before anybody touches it: a slider stands at its last tick. */
export const blankAnswer = ({ answerType }: CampaignQuestion) => String(sliderPoints[answerType] ?? '')

interface Props {
  of: CampaignQuestion
  /** Without it the input can be tried, and nobody hears of it. */
  value?: string
  onValue?: (value: string) => void
  disabled?: boolean
}

/** A question, with the input that its type of answer wants. */
export function QuestionpOneDisp({ of, disabled, ...given }: Props) {
  const tried = useSignal<string | undefined>(undefined)
  const value = given.value ?? tried.value ?? blankAnswer(of)
  const onValue = (answer: string) => {
    tried.value = answer
    given.onValue?.(answer)
  }
  const ticks = ticksOf(of)
  return (
    <fieldset class="grid min-w-0 gap-3" disabled={disabled}>
      <Html of={of.question} class="font-medium" />
      <AnswerChoices of={of} value={value} onValue={onValue} />
      {of.answerType === '3' && (
        <textarea
          class="textarea field-sizing-content min-h-24 w-full disabled:text-base-content"
          rows={3}
          placeholder="Enter your answer"
          aria-label="Your answer"
          value={value}
          onInput={event => onValue(event.currentTarget.value)}
        />
      )}
      {ticks.length > 0 && (
        <Slider label="Select on slider" ticks={ticks} value={Number(value)} onValue={at => onValue(String(at))} />
      )}
    </fieldset>
  )
}
