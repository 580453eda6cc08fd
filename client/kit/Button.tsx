import type { LucideIcon } from 'lucide-preact'
import type { ButtonHTMLAttributes } from 'preact'

interface Props extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'icon'> {
  /** Shows that the work it started still runs. */
  busy?: boolean
  look?: 'primary' | 'soft' | 'ghost' | 'error'
}

const looks = { primary: 'btn-primary', soft: 'btn-soft', ghost: 'btn-ghost', error: 'btn-error' }

export function Button({ busy, look = 'primary', class: more, children, ...rest }: Props) {
  return (
    <button type="button" class={`btn ${looks[look]} ${more ?? ''}`} aria-busy={busy || undefined} {...rest}>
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
