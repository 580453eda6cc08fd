import { aurl } from '../core/school/helpers.ts'

interface Props {
  of: string | undefined
  name: string
  /** Size and shape. */
  class?: string
}

/** Somebody's picture; the first letters of the name where there is none. */
export const Photo = ({ of, name, class: look = 'size-12 rounded-full' }: Props) =>
  of ? (
    <img
      src={aurl(of)}
      alt=""
      loading="lazy"
      class={`shrink-0 bg-base-300 object-cover ${look}`}
      onError={orPlaceholder}
    />
  ) : (
    <span
      aria-hidden="true"
      class={`grid shrink-0 place-items-center bg-primary/10 font-semibold text-primary ${look}`}
    >
      {name
        .split(/\s+/)
        .slice(0, 2)
        .map(word => word[0])}
    </span>
  )

/** For pictures that may be gone. */
export const orPlaceholder = ({ currentTarget: picture }: { currentTarget: HTMLImageElement }) => {
  if (!picture.src.endsWith('/no-pic.jpg')) picture.src = '/no-pic.jpg'
}
