import { useSignal } from '@preact/signals'
import { CircleAlert, CircleCheck, Info, TriangleAlert, X } from 'lucide-preact'
import { useId, useLayoutEffect, useRef } from 'preact/hooks'
import { type AskedQuestion, dismiss, type Input, questions, toasts } from '../core/work/notices.ts'
import { Button, IconButton } from './Button.tsx'
import { Dialog } from './Dialog.tsx'
import { AskFirst } from './discarding.ts'

const marks = {
  success: { Icon: CircleCheck, color: 'text-success' },
  info: { Icon: Info, color: 'text-info' },
  warning: { Icon: TriangleAlert, color: 'text-warning' },
  error: { Icon: CircleAlert, color: 'text-error' },
}

const toastLook =
  'flex items-start gap-3 rounded-box border border-base-300 bg-base-100 py-3 pr-2 pl-4 text-base-content text-sm shadow-lg'

/** What the application tells and asks outside of its screens. */
export function Notices() {
  const area = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (toasts.value.length) lift(area.current!)
    // What they would cover makes room for them.
    const height = toasts.value.length ? area.current!.offsetHeight + 16 : 0
    document.documentElement.style.setProperty('--toasts', `${height}px`)
  })
  return (
    <>
      {questions.value.map(question => (
        <QuestionDialog key={question.id} {...question} />
      ))}
      <div
        // A popover stands above open dialogs.
        popover="manual"
        ref={area}
        class="toast-area"
        role="status"
        aria-live="polite"
      >
        {toasts.value.map(({ id, kind, title, text }) => {
          const { Icon, color } = marks[kind]
          return (
            <div key={id} class={toastLook} role={kind === 'error' ? 'alert' : undefined}>
              <Icon size={20} class={`mt-0.5 shrink-0 ${color}`} />
              <div class="min-w-0 grow wrap-anywhere">
                {title && <b class="block">{title}</b>}
                {text.trim()}
              </div>
              <IconButton icon={X} label="Dismiss" class="-my-2.5" onClick={() => dismiss(id)} />
            </div>
          )
        })}
      </div>
    </>
  )
}

/** Brings the toasts above whatever was opened since. */
function lift(element: HTMLElement) {
  if (element.matches(':popover-open')) element.hidePopover()
  element.showPopover()
}

/** Only what is typed is too dear to be lost to a stray press. */
const isChosen = ({ type }: Input) => type === 'select' || type === 'radio'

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
  answer,
}: AskedQuestion) {
  const answers = useSignal(inputs.map(input => input.value ?? ''))
  const problem = useSignal<string | undefined>(undefined)
  const give = (event: Event) => {
    event.preventDefault()
    // What is pasted brings blanks along.
    const given = answers.value.map((text, i) => (inputs[i]!.type === 'password' ? text : text.trim()))
    problem.value = refuse?.(given)
    if (!problem.value) answer(given)
  }
  return (
    <Dialog title={title} onClose={() => answer(undefined)} light={!firm && inputs.every(isChosen)}>
      <AskFirst when={inputs.some((input, i) => !isChosen(input) && answers.value[i] !== (input.value ?? ''))} />
      <form onSubmit={give} class="grid gap-4">
        {step && (
          <ol class="steps" aria-label={`Step ${step.at} of ${step.of}`}>
            {Array.from({ length: step.of }, (_, place) => (
              <li key={place} class={`step grid-rows-1 ${place < step.at ? 'step-primary' : ''}`} />
            ))}
          </ol>
        )}
        {text && <div>{text}</div>}
        {inputs.map((input, i) => (
          <QuestionInput
            key={input.label ?? i}
            {...input}
            title={title}
            autofocus={i === 0}
            value={answers.value[i]!}
            onValue={value => {
              answers.value = answers.value.with(i, value)
            }}
          />
        ))}
        {problem.value && (
          <p class="problem" role="alert">
            {problem.value}
          </p>
        )}
        <div class="flex flex-wrap justify-end gap-2">
          {cancel && (
            <Button look="ghost" onClick={() => answer(undefined)}>
              {cancel}
            </Button>
          )}
          <Button type="submit" look={danger ? 'error' : 'primary'} autofocus={!inputs.length && !firm}>
            {confirm ?? 'OK'}
          </Button>
        </div>
      </form>
    </Dialog>
  )
}

type QuestionInputProps = Input & { title?: string; onValue: (value: string) => void; autofocus: boolean }

export function QuestionInput({ title, label, type = 'text', choices = [], onValue, ...rest }: QuestionInputProps) {
  const name = useId()
  const change = (event: { currentTarget: { value: string } }) => onValue(event.currentTarget.value)
  // One question without a label is what the title asks.
  const named = { 'aria-label': label ? undefined : title }
  if (type === 'radio')
    return (
      <fieldset class="grid gap-1" {...named}>
        {label && <legend class="mb-1">{label}</legend>}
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
      {label}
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
        <input class="input" type={type as 'text'} onInput={change} {...named} {...rest} />
      )}
    </label>
  )
}
