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
