import { useSignal } from '@preact/signals'
import { asking } from '../../core/work/actions.ts'
import { ask, type Input, sentences, toast, useTries } from '../../core/work/notices.ts'
import { Button } from '../Button.tsx'
import { DialogButton } from '../DialogButton.tsx'
import { QuestionInput } from '../Notices.tsx'

/** Something to choose before a report runs. */
interface ReportChoice extends Input {
  label: string
  /** The error for leaving it empty; it may stay so when there is none. */
  missing?: string
  /** While it is empty, an earlier choice stands in, and this is said. */
  otherwise?: { as: string; say: [text: string, title: string] }
}

/** The choices `from` and `to`, of which the second may stay empty. `title` stands over the notice that says so. */
export const period = (title = 'Error!') =>
  ({
    from: { label: 'Date From', type: 'date', missing: 'Date needs to be entered' },
    to: { label: 'Date To', type: 'date', otherwise: { as: 'from', say: ['Defaulting to from Date', title] } },
  }) satisfies Record<string, ReportChoice>

export type Period = Record<'from' | 'to', string>

interface Props<Name extends string> {
  choices: Record<Name, ReportChoice>
  run: (chosen: Record<NoInfer<Name>, string>) => Promise<boolean>
  /** Follows a run that succeeded: a dialog around the form closes here. */
  onDone?: () => void
  submit?: string
}

/** The choices for a report and the button that runs it, on a page or in a dialog. */
export function ReportForm<Name extends string>({ choices, run, onDone, submit = 'Get Report' }: Props<Name>) {
  const all = Object.entries<ReportChoice>(choices)
  const entered = useSignal<Record<string, string>>({})
  const attempt = useTries()
  const enteredFor = (name: string, { value = '' }: ReportChoice) => entered.value[name] ?? value

  async function start() {
    const chosen = Object.fromEntries(all.map(([name, choice]) => [name, enteredFor(name, choice)]))
    const missing = new Set(all.flatMap(([name, choice]) => (!chosen[name] && choice.missing) || []))
    if (missing.size) return void toast.error([...missing].reduce(sentences), 'Error!')
    for (const [name, { otherwise }] of all) {
      if (chosen[name] || !otherwise) continue
      toast.info(...otherwise.say)
      chosen[name] = chosen[otherwise.as]!
      entered.value = { ...entered.value, [name]: chosen[name] }
    }
    if (await run(chosen as Record<Name, string>)) onDone?.()
  }

  return (
    <form
      noValidate
      class="flex flex-wrap items-end gap-3"
      onSubmit={event => {
        event.preventDefault()
        void attempt(start)
      }}
    >
      {all.map(([name, { missing, otherwise: _otherwise, ...input }]) => (
        <div key={name} class={input.type === 'radio' ? 'w-full' : 'min-w-0 grow basis-36 sm:max-w-60'}>
          <QuestionInput
            {...input}
            required={!!missing}
            autofocus={false}
            value={enteredFor(name, input)}
            onValue={value => (entered.value = { ...entered.value, [name]: value })}
          />
        </div>
      ))}
      <footer class="form-buttons grid max-sm:w-full in-[dialog]:w-full sm:justify-start">
        <Button type="submit">{submit}</Button>
      </footer>
    </form>
  )
}

/** A button, and the dialog in which is chosen what its report is about. */
export const ReportButton = <Name extends string>({ title, ...form }: Props<Name> & { title: string }) => (
  <DialogButton label="Run Report" title={title}>
    {close => (
      <>
        <h3 class="mb-3 font-semibold">Select Options</h3>
        <ReportForm {...form} onDone={close} />
      </>
    )}
  </DialogButton>
)

/** Asks whether a report over the whole school is worth the wait. */
export const askToRun = asking.sure('It can take time to run this report!')

/** Asks for two dates in a dialog, which may stay empty where a period `mayBeOpen`. */
export async function askPeriod(mayBeOpen = false): Promise<Period | undefined> {
  const [from, to] =
    (await ask({
      title: 'Select Date Range',
      inputs: [
        { label: 'Date From', type: 'date' },
        { label: 'Date To', type: 'date' },
      ],
      cancel: 'Cancel',
      refuse: dates => (mayBeOpen || dates.every(Boolean) ? undefined : 'You need to select a date :)'),
    })) ?? []
  return from === undefined || to === undefined ? undefined : { from, to }
}
