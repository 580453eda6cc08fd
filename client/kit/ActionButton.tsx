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

export function FaceButton({ label, icon: Icon, bare, ...rest }: Face & { busy?: boolean; onClick: () => void }) {
  if (Icon && bare) return <IconButton icon={Icon} label={label} {...rest} look={rest.look ?? 'ghost'} />
  return (
    <Button {...rest}>
      {Icon && !rest.busy && <Icon size={18} />}
      {label}
    </Button>
  )
}

/** A button that asks, does and tells the outcome. */
export function ActionButton<T, R>({ label, icon, bare, look, class: more, disabled, ...action }: Face & Action<T, R>) {
  const act = useAction({ ...action, label })
  return (
    <FaceButton
      label={label}
      icon={icon}
      bare={bare}
      look={look}
      disabled={disabled}
      class={more}
      busy={act.busy}
      onClick={act}
    />
  )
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
