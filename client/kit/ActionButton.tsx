import { type LucideIcon, Trash2 } from 'lucide-preact'
import type { ComponentChildren, ComponentProps } from 'preact'
import { type Action, asking, useAction } from '../core/work/actions.ts'
import { Button, IconButton } from './Button.tsx'

/** What a button shows: words, a picture with words, or a picture alone. */
export interface Face extends Pick<ComponentProps<typeof Button>, 'look' | 'class'> {
  label: string
  icon?: LucideIcon
  /** Shows only the picture: the label is for whoever doesn't see it. */
  bare?: boolean
  disabled?: boolean
}

type Pressed = Pick<ComponentProps<typeof Button>, 'busy'> & { onClick: () => void }

/** It heeds nothing but its face: what else a button was given is about what it does. */
export function FaceButton({ label, icon: Icon, bare, look, class: more, disabled, busy, onClick }: Face & Pressed) {
  const shared = { class: more, disabled, busy, onClick }
  if (Icon && bare) return <IconButton icon={Icon} label={label} look={look ?? 'ghost'} {...shared} />
  return (
    <Button look={look} {...shared}>
      {Icon && !busy && <Icon size={18} />}
      {label}
    </Button>
  )
}

/** A button that asks, does and tells the outcome. */
export function ActionButton<T, R>(action: Face & Action<T, R>) {
  const act = useAction(action)
  return <FaceButton {...action} busy={act.busy} onClick={act} />
}

interface Deleting<R> extends Partial<Face>, Omit<Action<true, R>, 'done'> {
  /** What is lost, where the usual warning doesn't say it. */
  warning?: ComponentChildren
  /** Said under "Deleted!". */
  done?: string | ((result: R) => string)
}

export const DeleteButton = <R,>({ warning, done = 'Record has been deleted.', ...rest }: Deleting<R>) => (
  <ActionButton<true, R>
    label="Delete"
    icon={Trash2}
    look="ghost"
    class="text-error"
    ask={asking.toDelete(warning)}
    done={result => ['Deleted!', typeof done === 'string' ? done : done(result)]}
    {...rest}
  />
)
