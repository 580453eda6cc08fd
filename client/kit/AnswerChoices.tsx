import { useSignal } from '@preact/signals'
import { useId } from 'preact/hooks'
import { type ChoiceQuestion, chosenIn, optionsOf, takesSeveral } from '../../contract/choices.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from './Html.tsx'

interface Props {
  of: ChoiceQuestion
  /** The chosen positions: "2", "1,3", or empty. Without it the options can be tried, and nobody hears of it. */
  value?: string
  /** Without it, a `value` is only to be read. */
  onValue?: (value: string) => void
}

/**
 * The options of a question, each a line that a thumb can't miss: yes or no (`pollResRadio1`), one (`pollResRadio`) or
 * several (`pollResCheck`). A question of another type shows nothing here.
 */
export function AnswerChoices({ of, value, onValue }: Props) {
  const name = useId()
  const tried = useSignal('')
  const options = optionsOf(of)
  if (!options.length) return null

  const several = takesSeveral(of)
  const chosen = chosenIn(value ?? tried.value)
  const choose = (position: string) => {
    const others = several ? chosen.filter(each => each !== position) : []
    tried.value = (several && chosen.includes(position) ? others : [...others, position].sort()).join()
    onValue?.(tried.value)
  }
  return (
    <fieldset class="grid min-w-0 gap-2" disabled={value !== undefined && !onValue}>
      <legend class="mb-2 text-base-content/70 text-sm">
        {several ? _('clsQuizMainListStd_37', 'You can select multiple') : _('clsQuizMainListStd_36', 'Select one')}
      </legend>
      {options.map(({ position, label }) => (
        <label
          key={position}
          class="flex min-h-12 items-center gap-3 rounded-field border border-base-300 px-3 py-2 text-base has-enabled:cursor-pointer has-checked:border-primary has-checked:bg-primary/5"
        >
          <input
            type={several ? 'checkbox' : 'radio'}
            class={`disabled:opacity-70 ${several ? 'checkbox checkbox-primary' : 'radio radio-primary'}`}
            name={name}
            value={position}
            checked={chosen.includes(position)}
            onChange={() => choose(position)}
          />
          <Html of={label} class="min-w-0 grow" />
        </label>
      ))}
    </fieldset>
  )
}
