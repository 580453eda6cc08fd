import { Points } from '../../kit/Badge.tsx'

interface Props {
  sname: string | undefined
  points: number | undefined
  /** What the page is. */
  title: string
}

/** Says above a page which student it is about. */
export const TopStdHeader = ({ sname, points, title }: Props) => (
  <header class="border-base-300 border-b px-3 py-2">
    <div class="flex items-center gap-2">
      <h1 class="truncate font-semibold">{sname}</h1>
      <Points of={points} />
    </div>
    <p class="truncate text-sm italic">{title}</p>
  </header>
)
