/*
 * Draws a small form from a list of field descriptions and hands the typed values to the caller's
 * work. The values, the names of the fields already left, the last failure and the finished state
 * live in signals of the component. Submitting marks all fields as left, stops if one of them is
 * wrong, and otherwise awaits work; what work throws is shown above the button.
 */
import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { textOf } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { TextField } from '../../kit/TextField.tsx'

interface AccountField {
  name: string
  label: string
  type?: 'text' | 'email' | 'password'
  autocomplete?: string
  optional?: boolean
  /** Says what is wrong with the value, given all of them. */
  check?: (value: string, all: Record<string, string>) => string | undefined
}

interface Props {
  title?: ComponentChildren
  fields: AccountField[]
  submit: string
  work: (values: Record<string, string>) => unknown
  /** Stands in place of the form once it is done. */
  done?: string
  /** It is done, and the next page is on its way. */
  leaving?: boolean
  /** Below the form. */
  children?: ComponentChildren
}

/** One form of the accounts pages. A field is checked when it is left, not while it is typed. */
export function AccountForm({ title, fields, submit, work, done, leaving, children }: Props) {
  const values = useSignal<Record<string, string>>({})
  const left = useSignal<string[]>([])
  const problem = useSignal<string | undefined>(undefined)
  const finished = useSignal(false)

  // An empty value is judged here alone, so a field's own check never has to deal with one, and an
  // optional field left empty is accepted. The text returned doubles as a truthy mark for the
  // submit step.
  const wrong = ({ name, optional, check }: AccountField) => {
    const value = values.value[name] ?? ''
    if (!value) return optional ? undefined : 'Required Field'
    return check?.(value, values.value)
  }
  const send = useTask(async () => {
    problem.value = undefined
    // Messages show only for fields that count as left, so without this an untouched empty field
    // would stop the sending and give no reason.
    left.value = fields.map(field => field.name)
    if (fields.some(wrong)) return false
    try {
      await work(values.value)
      // Without a done text the form stays in place after success, and work or the leaving flag
      // has to take it from there.
      finished.value = !!done
    } catch (error) {
      problem.value = textOf(error)
    }
  })

  return (
    <section class="mx-auto grid w-full max-w-sm gap-5 px-5 py-8">
      {title && <h1 class="text-center font-semibold text-2xl">{title}</h1>}
      {finished.value ? (
        <p class="alert alert-success alert-soft" role="status">
          {done}
        </p>
      ) : (
        <form
          class="grid gap-4"
          noValidate
          onSubmit={event => {
            // Keeps the browser from sending the form itself, which would load the page anew.
            event.preventDefault()
            void send()
          }}
        >
          {fields.map((field, i) => (
            <TextField
              key={field.name}
              name={field.name}
              label={field.label}
              type={field.type}
              autocomplete={field.autocomplete as 'on'}
              autocapitalize="none"
              autofocus={i === 0}
              value={values.value[field.name] ?? ''}
              onValue={value => {
                // The signal notices a new object, not a change inside the old one, so the values
                // are copied.
                values.value = { ...values.value, [field.name]: value }
              }}
              onBlur={() => {
                // Passing through an empty field doesn't mark it, so nobody is told off before
                // typing. Once marked, a field stays so, and its message then follows each
                // keystroke.
                if (values.value[field.name]) left.value = [...left.value, field.name]
              }}
              problem={left.value.includes(field.name) ? wrong(field) : undefined}
            />
          ))}
          {problem.value && (
            <p class="alert alert-error alert-soft" role="alert">
              {problem.value}
            </p>
          )}
          <Button type="submit" busy={send.busy || leaving}>
            {submit}
          </Button>
        </form>
      )}
      {children}
      <p class="text-center text-base-content/60 text-xs">Powered by ORBILANE</p>
    </section>
  )
}

/**
 * The second field is named after the first: 'next' gives 'next' and 'nextAgain'. Only the first
 * is needed by work, the other just guards against slips.
 */
export const newPassword = (name = 'password', label = 'Password'): AccountField[] => [
  {
    name,
    label,
    type: 'password',
    autocomplete: 'new-password',
    // Five characters are refused, six pass.
    check: value => (value.length < 6 ? 'Minimum required length: 6' : undefined),
  },
  {
    name: `${name}Again`,
    label: `${label} (again)`,
    type: 'password',
    autocomplete: 'new-password',
    // Looks up the first field by the name given, so both must stand in the same form.
    check: (value, all) => (value === all[name] ? undefined : "Passwords don't match"),
  },
]

export const Note = ({ children }: { children: ComponentChildren }) => (
  <p class="text-center text-base-content/70 text-sm">{children}</p>
)
