import type { LucideIcon } from 'lucide-preact'
import type { ButtonHTMLAttributes } from 'preact'
import { useContext, useId } from 'preact/hooks'
import { Whose } from './whose.tsx'

interface Props extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'icon'> {
  /** Shows that the work it started still runs. */
  busy?: boolean
  look?: 'primary' | 'soft' | 'ghost' | 'error'
}

const looks = { primary: 'btn-primary', soft: 'btn-soft', ghost: 'btn-ghost', error: 'btn-error' }

export function Button({ busy, look = 'primary', class: more, children, ...rest }: Props) {
  const ownId = useId()
  const id = rest.id ?? ownId
  const whose = useContext(Whose)
  const named = whose && !rest['aria-label'] ? { id, 'aria-labelledby': `${id} ${whose}` } : {}
  return (
    <button type="button" class={`btn ${looks[look]} ${more ?? ''}`} aria-busy={busy || undefined} {...named} {...rest}>
      {busy && <span class="loading loading-spinner loading-sm" />}
      {children}
    </button>
  )
}

interface IconProps extends Omit<Props, 'children'> {
  icon: LucideIcon
  /** What it does, for whoever doesn't see the picture. */
  label: string
}

/** A button that shows a picture and no words. */
export const IconButton = ({ icon: Icon, label, class: more = '', ...rest }: IconProps) => (
  <Button look="ghost" class={`btn-square shrink-0 ${more}`} aria-label={label} {...rest}>
    {!rest.busy && <Icon size={20} />}
  </Button>
)
