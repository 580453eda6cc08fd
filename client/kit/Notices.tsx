/*
 * Draws a dialog for each open question, with the toasts beside them, and hands the outcome to the
 * question's own `answer`: a list of texts in the order of `inputs` when it is confirmed,
 * undefined when it is called off. Until then the entries live in the dialog, and `QuestionInput`
 * only shows one of them and reports changes.
 */
import { useSignal } from '@preact/signals'
import { useEffect, useId } from 'preact/hooks'
import { type AskedQuestion, type Input, questions } from '../core/work/notices.ts'
import { Button } from './Button.tsx'
import { Dialog } from './Dialog.tsx'
import { AskFirst } from './discarding.ts'
import { Label } from './form/words.tsx'
import { OddHint } from './OddHint.tsx'
import { Toasts } from './Toasts.tsx'

/** What the application tells and asks outside of its screens. */
export const Notices = () => (
  <>
    {questions.value.map(question => (
      <QuestionDialog key={question.id} {...question} />
    ))}
    <Toasts />
  </>
)

/** Only what is typed is too dear to be lost to a stray press. */
const isChosen = ({ type }: Input) => type === 'select' || type === 'radio'

/**
 * A question without inputs is confirmed with an empty list, so `[]` and undefined mean opposite
 * things. `firm` takes away Escape and the press beside the dialog; without `cancel` the cross
 * goes too, and only the submit button ends it.
 */
function QuestionDialog({
  title,
  text,
  confirm,
  cancel,
  inputs = [],
  refuse,
  danger,
  step,
  firm,
  about,
  answer,
}: AskedQuestion) {
  // By the index of the inputs, whose values count only at the first drawing. The key by question
  // id gives the next question answers of its own.
  const answers = useSignal(inputs.map(input => input.value ?? ''))
  const problem = useSignal<string | undefined>(undefined)
  // The fields keep what was typed: ' Anna ' stays there while `refuse` and `answer` get 'Anna'. A
  // password goes out untouched, since blanks may belong to it.
  const give = (event: Event) => {
    event.preventDefault()
    // What is pasted brings blanks along.
    const trimmed = answers.value.map((text, i) => (inputs[i]!.type === 'password' ? text : text.trim()))
    // A text from `refuse` shows below the inputs and keeps the question open. An empty one, or no
    // `refuse` at all, lets the answer out.
    problem.value = refuse?.(trimmed)
    if (!problem.value) answer(trimmed)
  }
  const isOnce = firm && !cancel
  useEffect(() => {
    if (!isOnce) return
    // Preventing this event makes the browser ask before the page is left or reloaded, as the
    // question can't be called off.
    const askFirst = (event: Event) => event.preventDefault()
    addEventListener('beforeunload', askFirst)
    // It has to be the same function that was added, or the browser would go on asking after the
    // answer.
    return () => removeEventListener('beforeunload', askFirst)
  }, [])
  return (
    <Dialog
      title={title}
      onClose={isOnce ? undefined : () => answer(undefined)}
      light={!firm && inputs.every(isChosen)}
    >
      <AskFirst when={inputs.some((input, i) => !isChosen(input) && answers.value[i] !== (input.value ?? ''))} />
      <form onSubmit={give} class="grid gap-4" data-question>
        {step && (
          <ol class="steps" aria-label={`Step ${step.at} of ${step.of}`}>
            {Array.from({ length: step.of }, (_, index) => (
              <li key={index} class={`step grid-rows-1 ${index < step.at ? 'step-primary' : ''}`} />
            ))}
          </ol>
        )}
        {(about || text) && (
          <div class="dialog-lead grid gap-1">
            {about && !String(text).includes(about) && <b>{about}</b>}
            {text && <div class="whitespace-pre-line">{text}</div>}
          </div>
        )}
        {inputs.map((input, i) => (
          <QuestionInput
            key={input.label ?? i}
            {...input}
            title={title}
            autofocus={i === 0}
            value={answers.value[i]!}
            onValue={value => (answers.value = answers.value.with(i, value))}
          />
        ))}
        {problem.value && (
          <p class="problem" role="alert">
            {problem.value}
          </p>
        )}
        <div class="flex flex-wrap justify-end gap-2">
          {cancel && (
            <Button look="ghost" autofocus={danger && !inputs.length} onClick={() => answer(undefined)}>
              {cancel}
            </Button>
          )}
          <Button type="submit" look={danger ? 'error' : 'primary'} autofocus={!inputs.length && !firm && !danger}>
            {confirm ?? 'OK'}
          </Button>
        </div>
      </form>
    </Dialog>
  )
}

/** Typing takes the place of what stands there, as in a browser’s own prompt. Whoever comes back to the window goes on typing. */
const selectText = (field: HTMLInputElement | null) => field?.select()

interface QuestionInputProps extends Input {
  title?: string
  onValue: (value: string) => void
  autofocus: boolean
  required?: boolean
}

/**
 * `value`, `autofocus` and `required` travel in `rest` to the select, textarea or input. What is
 * taken out by name, as `choices` and `oddIn`, would otherwise be spread onto the element as well.
 */
export function QuestionInput({
  title,
  label,
  type = 'text',
  choices = [],
  oddIn,
  onValue,
  ...rest
}: QuestionInputProps) {
  // Ties the radios of one input together: if two groups in a form shared a name, choosing in one
  // would clear the other.
  const name = useId()
  const change = (event: { currentTarget: { value: string } }) => onValue(event.currentTarget.value)
  // One question without a label is what the title asks.
  const named = { 'aria-label': label ? undefined : title }
  // Each radio has a label of its own, so the group gets a fieldset and can't stand in the single
  // label that holds the other kinds.
  if (type === 'radio')
    return (
      <fieldset class="grid gap-1" {...named}>
        {label && (
          <legend class="mb-1 text-sm">
            <Label of={{ label, required: rest.required }} />
          </legend>
        )}
        {choices.map((choice, i) => (
          <label key={choice.value} class="flex min-h-10 items-center gap-3">
            <input
              type="radio"
              autofocus={rest.autofocus && i === 0}
              class="radio radio-primary"
              name={name}
              checked={rest.value === choice.value}
              value={choice.value}
              onChange={change}
            />
            {choice.label}
          </label>
        ))}
      </fieldset>
    )
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control stands in each branch
    <label class="field">
      {label && (
        <span>
          <Label of={{ label, required: rest.required }} />
        </span>
      )}
      {type === 'select' ? (
        <select class="select" onChange={change} {...named} {...rest}>
          {choices.map(choice => (
            <option key={choice.value} value={choice.value}>
              {choice.label}
            </option>
          ))}
        </select>
      ) : type === 'textarea' ? (
        <textarea class="textarea" rows={4} onInput={change} {...named} {...rest} />
      ) : (
        <input
          ref={rest.autofocus ? selectText : null}
          class="input"
          type={type as 'text'}
          onInput={change}
          {...named}
          {...rest}
        />
      )}
      <OddHint says={oddIn?.(rest.value ?? '')} />
    </label>
  )
}
